#include "engine/audio/SdlAudio.h"

#include <SDL2/SDL.h>
#include <libintl.h>

#include <algorithm>
#include <mutex>
#include <stdexcept>
#include <string_view>
#include <thread>

#include "engine/core/Contains.h"

namespace engine {

namespace {

constexpr const char* dummyName = "Dummy Output";

std::mutex sdlInUse;  // never taken on a device's thread

/// SDL keeps some memory for each thread that calls it, and frees none when that ends.
void freeWithThread() {
    struct Memory {
        ~Memory() { SDL_TLSCleanup(); }
    };
    thread_local const Memory memory;
    std::ignore = memory;
}

/// SDL's sound for a look at it.
class SdlSound {
public:
    SdlSound() { freeWithThread(); }
    ~SdlSound() {
        if (isUp_) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    std::vector<std::string> names(int isCapture) const {
        std::vector<std::string> found;
        for (int i = 0, count = isUp_ ? SDL_GetNumAudioDevices(isCapture) : 0; i < count; ++i)
            if (const char* name = SDL_GetAudioDeviceName(i, isCapture)) found.emplace_back(name);
        return found;
    }

private:
    const std::lock_guard<std::mutex> lock_{sdlInUse};
    const bool isUp_ = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
};

/// As PulseAudio calls it in the language of the desktop. PipeWire has only the English name.
const std::string& nameOfDummy() {
    static const std::string name = [] {
        const locale_t desktop = newlocale(LC_CTYPE_MASK | LC_MESSAGES_MASK, "", nullptr);
        if (!desktop) return std::string(dummyName);
        const locale_t before = uselocale(desktop);
        std::string translated = dgettext("pulseaudio", dummyName);
        uselocale(before);
        freelocale(desktop);
        return translated;
    }();
    return name;
}

}  // namespace

SdlAudio::SdlAudio(const Wanted& wanted, Callback callback, void* owner)
    : callback_(callback), owner_(owner) {
    freeWithThread();
    const std::lock_guard lock(sdlInUse);
    // Set up anew for each try: the sound server may have come up since.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) throw std::runtime_error(SDL_GetError());
    SDL_AudioSpec form{};
    form.freq = wanted.rate;
    form.format = AUDIO_F32SYS;
    form.channels = Uint8(wanted.channels);
    form.samples = Uint16(wanted.bufferFrames);
    form.userdata = this;
    form.callback = [](void* self, Uint8* stream, int bytes) {
        const auto& device = *static_cast<SdlAudio*>(self);
        device.callback_(device.owner_,
                         {reinterpret_cast<float*>(stream), std::size_t(bytes) / sizeof(float)});
    };
    const int isCapture = wanted.direction == Direction::In;
    const char* name = wanted.name.empty() ? nullptr : wanted.name.c_str();
    // Asked first, since some drivers write a page of errors when they open nothing.
    const bool isThere = SDL_GetNumAudioDevices(isCapture) != 0;
    if (isThere) id_ = SDL_OpenAudioDevice(name, isCapture, &form, nullptr, /*allowed_changes=*/0);
    if (id_) return;
    const std::string why = isThere ? SDL_GetError() : "none is connected";
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    throw std::runtime_error(why);
}

SdlAudio::~SdlAudio() {
    pause();
    std::thread([id = id_] {
        freeWithThread();
        SDL_CloseAudioDevice(id);
        const std::lock_guard lock(sdlInUse);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }).detach();
}

std::vector<std::string> SdlAudio::names(Direction direction) {
    return SdlSound().names(direction == Direction::In);
}

std::string SdlAudio::preferred(Direction direction) {
    const int isCapture = direction == Direction::In;
    const SdlSound sound;
    const auto found = sound.names(isCapture);
    // ALSA's own default is what a person has set up there, and is no device by name.
    if (found.empty() || std::string_view(SDL_GetCurrentAudioDriver()) == "alsa") return {};
    char* told = nullptr;
    SDL_AudioSpec form;
    SDL_GetDefaultAudioInfo(&told, &form, isCapture);
    const std::string preferred = told ? told : "";
    SDL_free(told);
    // SDL may hear only later that the desktop prefers another now.
    return contains(found, preferred) ? preferred : found.front();
}

bool SdlAudio::hasLoudspeaker() {
    return std::ranges::any_of(names(Direction::Out), [](const std::string& name) {
        return name != dummyName && name != nameOfDummy();
    });
}

void SdlAudio::start() { SDL_PauseAudioDevice(id_, 0); }
void SdlAudio::pause() { SDL_PauseAudioDevice(id_, 1); }

bool SdlAudio::isUnplugged() const { return SDL_GetAudioDeviceStatus(id_) == SDL_AUDIO_STOPPED; }

}  // namespace engine
