/*
 * Converts between the float samples of an AudioClip and the bytes of a 16-bit PCM WAV file.
 * WavHeader::of builds the one header that belongs to given sizes; encodeWav writes it and
 * decodeWav demands it field for field. A file with further chunks or another sample depth thus
 * gives null.
 */
#include "challenges/recordings/WavFile.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace Kelvaro {

using namespace engine;

namespace {

struct WavHeader {
    char riff[4] = {'R', 'I', 'F', 'F'};
    std::uint32_t restLength = 0;
    char kind[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    std::uint32_t formatLength = 16;
    std::uint16_t format = 1, channels = 0;
    std::uint32_t rate = 0, byteRate = 0;
    std::uint16_t blockAlign = 0, bits = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    std::uint32_t dataLength = 0;

    static WavHeader of(std::uint16_t channels, std::uint32_t rate, std::uint32_t dataLength) {
        // One second of mono at 44100 has 88200 data bytes, a restLength of 88236, which leaves
        // out the first 8 bytes, and a blockAlign of 2.
        return {.restLength = dataLength + 36,
                .channels = channels,
                .rate = rate,
                .byteRate = rate * channels * 2,
                .blockAlign = std::uint16_t(channels * 2),
                .dataLength = dataLength};
    }
    bool operator==(const WavHeader&) const = default;
};
// The header is copied to and from bytes as it lies in memory, so it must have no padding.
static_assert(sizeof(WavHeader) == 44);

constexpr float loudestSample = 32767;

}  // namespace

std::string encodeWav(const AudioClip& clip) {
    std::vector<std::int16_t> samples;
    // Clamping keeps the cast in range, and the cast cuts toward zero: 0.5 becomes 16383.5 and is
    // stored as 16383.
    for (float sample : clip.samples())
        samples.push_back(std::int16_t(std::clamp(sample, -1.f, 1.f) * loudestSample));
    const auto header = WavHeader::of(clip.channels(), clip.rate(), samples.size() * 2);
    std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
    return bytes.append(reinterpret_cast<const char*>(samples.data()), header.dataLength);
}

std::shared_ptr<AudioClip> decodeWav(const std::string& bytes) {
    WavHeader header;
    if (bytes.size() <= sizeof header) return nullptr;
    std::memcpy(&header, bytes.data(), sizeof header);
    const bool isPlayable =
        header.channels >= 1 && header.channels <= 2 && header.rate >= 8000 && header.rate <= 192000;
    // The channels are checked first, so the blockAlign is 2 or 4 by the time the remainder is
    // taken, never 0.
    if (!isPlayable || header != WavHeader::of(header.channels, header.rate, bytes.size() - sizeof header) ||
        header.dataLength % header.blockAlign != 0)
        return nullptr;
    std::vector<std::int16_t> whole(header.dataLength / 2);
    std::memcpy(whole.data(), bytes.data() + sizeof header, header.dataLength);
    std::vector<float> samples(whole.size());
    std::ranges::transform(whole, samples.begin(), [](float sample) { return sample / loudestSample; });
    return std::make_shared<AudioClip>("recording", header.channels, int(header.rate), std::move(samples));
}

}  // namespace Kelvaro
