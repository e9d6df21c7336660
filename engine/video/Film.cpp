/*
 * Decodes the pictures of a film in order with FFmpeg, whose functions are looked up in libraries
 * loaded at run time. The constructor opens the input, sets up the decoder and decodes the first
 * picture, and throws if any of that fails. From then on the decoder stays one picture ahead:
 * `next` is decoded but not yet due, `due` is the one to show. `pictureAt` moves forward until
 * `next` lies beyond the time asked for, and converts just the last picture it reached.
 */
#include "engine/video/Film.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

#include <stdexcept>

#include "engine/core/SharedLibrary.h"

namespace engine {

namespace {

/// The other libraries come with the one for formats, and their functions are found through it.
struct AvLibrary : SharedLibrary {
    // The name carries the major version of the headers compiled in, because the structs used
    // below may be laid out differently in another one.
    AvLibrary() : SharedLibrary("libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR)) {
        av_log_set_level(AV_LOG_QUIET);
    }

    LIBRARY_FUNCTION(av_log_set_level);
    LIBRARY_FUNCTION(av_dict_set);
    LIBRARY_FUNCTION(av_dict_free);
    LIBRARY_FUNCTION(avformat_alloc_context);
    LIBRARY_FUNCTION(avformat_open_input);
    LIBRARY_FUNCTION(avformat_find_stream_info);
    LIBRARY_FUNCTION(avformat_close_input);
    LIBRARY_FUNCTION(av_find_best_stream);
    LIBRARY_FUNCTION(av_read_frame);
    LIBRARY_FUNCTION(avcodec_alloc_context3);
    LIBRARY_FUNCTION(avcodec_parameters_to_context);
    LIBRARY_FUNCTION(avcodec_open2);
    LIBRARY_FUNCTION(avcodec_send_packet);
    LIBRARY_FUNCTION(avcodec_receive_frame);
    LIBRARY_FUNCTION(avcodec_free_context);
    LIBRARY_FUNCTION(av_packet_alloc);
    LIBRARY_FUNCTION(av_packet_unref);
    LIBRARY_FUNCTION(av_packet_free);
    LIBRARY_FUNCTION(av_frame_alloc);
    LIBRARY_FUNCTION(av_frame_free);
};

struct ScaleLibrary : SharedLibrary {
    ScaleLibrary() : SharedLibrary("libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR)) {}

    LIBRARY_FUNCTION(sws_getCachedContext);
    LIBRARY_FUNCTION(sws_scale);
    LIBRARY_FUNCTION(sws_freeContext);
};

template <class Library>
const Library& loaded() {
    // Made at the first call and shared by all films from then on.
    static const Library library;
    return library;
}

void insist(bool holds, const char* otherwise) {
    if (!holds) throw std::runtime_error(otherwise);
}

}  // namespace

struct Film::Decoder {
    // The libraries stand before the packet and the frames because members are set up in this
    // order, and those are allocated through `av`.
    const AvLibrary& av = loaded<AvLibrary>();
    const ScaleLibrary& scale = loaded<ScaleLibrary>();
    CancelToken token;
    AVFormatContext* input = nullptr;
    AVStream* stream = nullptr;
    AVCodecContext* codec = nullptr;
    SwsContext* converter = nullptr;
    AVPacket* packet = av.av_packet_alloc();
    AVFrame *due = av.av_frame_alloc(), *next = av.av_frame_alloc();
    int width = 0, height = 0;
    std::int64_t firstStamp = 0;

    // Also runs when `open` or `start` throws, with some of these still null; FFmpeg's functions
    // for freeing accept that.
    ~Decoder() {
        scale.sws_freeContext(converter);
        av.av_frame_free(&due);
        av.av_frame_free(&next);
        av.av_packet_free(&packet);
        av.avcodec_free_context(&codec);
        av.avformat_close_input(&input);
    }

    void open(const std::string& address) {
        // Allocated here rather than by `avformat_open_input`, so that the callback is in place
        // while opening waits. It keeps the address of this decoder, which therefore mustn't move.
        // If opening fails, FFmpeg frees the context and sets `input` to null.
        input = av.avformat_alloc_context();
        input->interrupt_callback = {
            [](void* self) { return int(static_cast<Decoder*>(self)->token.isCancelled()); }, this};
        AVDictionary* options = nullptr;
        // What comes from the web mustn't name files of this device.
        const bool isOnWeb = address.starts_with("http");
        av.av_dict_set(&options, "protocol_whitelist", isOnWeb ? "http,https,tcp,tls" : "file", 0);
        av.av_dict_set(&options, "tls_verify", "1", 0);
        av.av_dict_set(&options, "rw_timeout", "10000000", 0);  // microseconds
        const int result = av.avformat_open_input(&input, address.c_str(), nullptr, &options);
        av.av_dict_free(&options);
        insist(result >= 0 && av.avformat_find_stream_info(input, nullptr) >= 0, "it can't be read");
    }

    void start() {
        const AVCodec* kind = nullptr;
        const int index = av.av_find_best_stream(input, AVMEDIA_TYPE_VIDEO, -1, -1, &kind, 0);
        insist(index >= 0, "it holds no pictures");
        stream = input->streams[index];
        codec = av.avcodec_alloc_context3(kind);
        insist(av.avcodec_parameters_to_context(codec, stream->codecpar) >= 0 &&
                   av.avcodec_open2(codec, kind, nullptr) >= 0 && decodeNext(),
               "its pictures can't be decoded");
        // Taken from a decoded picture; `convertDue` scales later ones to this size, so it holds
        // for the whole film.
        width = next->width;
        height = next->height;
        firstStamp = next->best_effort_timestamp;
    }

    // Feeds packets until the codec has a picture, skipping those of other streams. When reading
    // fails, at the end or by an error, the empty packet makes the codec hand out what it still
    // holds, and after that the result is false.
    bool decodeNext() {
        int result;
        while ((result = av.avcodec_receive_frame(codec, next)) == AVERROR(EAGAIN)) {
            if (av.av_read_frame(input, packet) < 0)
                av.avcodec_send_packet(codec, nullptr);  // asks for what it still holds
            else if (packet->stream_index == stream->index)
                av.avcodec_send_packet(codec, packet);
            av.av_packet_unref(packet);
        }
        return result >= 0;
    }

    double timeOfNext() const {
        // With a time base of 1/90000, a first stamp of 9000 and a next one of 12000, this is
        // 3000/90000, or about 0.033 seconds.
        return (double(next->best_effort_timestamp) - double(firstStamp)) * av_q2d(stream->time_base);
    }

    Bitmap convertDue() {
        // The converter is used again as long as size and format stay the same, and replaced when
        // they change in mid-stream.
        converter =
            scale.sws_getCachedContext(converter, due->width, due->height, AVPixelFormat(due->format), width,
                                       height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
        insist(converter, "its colours are of an unknown kind");
        // The converter writes in blocks, and so a little beyond the last row.
        Bitmap picture(width, height + 1);
        std::uint8_t* const planes[4]{picture.pixels.data()};
        const int strides[4]{width * 4};
        scale.sws_scale(converter, due->data, due->linesize, 0, due->height, planes, strides);
        // Drops the spare row and corrects the height in one go: 1920 by 1081 becomes 1920 by
        // 1080, with 8,294,400 bytes.
        picture.pixels.resize(std::size_t(width) * --picture.height * 4);
        return picture;
    }
};

Film::Film(const std::string& address, CancelToken token) : decoder_(std::make_unique<Decoder>()) {
    decoder_->token = token;
    decoder_->open(address);
    decoder_->start();
}

Film::~Film() = default;

Vec2 Film::size() const { return Vec2(decoder_->width, decoder_->height); }

std::optional<Bitmap> Film::pictureAt(double seconds) {
    bool isNew = false;
    // With pictures at 0, 0.04, 0.08 and 0.12, asking for 0.1 stops with 0.08 due; asking for 0.11
    // then gives none, as does an earlier time. `hasEnded_` is tested first because `next` holds
    // no picture after a failed decoding. The last picture is still returned by the call that sets
    // it.
    while (!hasEnded_ && decoder_->timeOfNext() <= seconds) {
        std::swap(decoder_->due, decoder_->next);
        hasEnded_ = !decoder_->decodeNext();
        isNew = true;
    }
    if (!isNew) return std::nullopt;
    return decoder_->convertDue();
}

}  // namespace engine
