#include "engine/audio/SdlAudio.h"

#include <SDL2/SDL.h>

#include <mutex>
#include <stdexcept>

namespace engine {

namespace {
std::mutex sdlInUse;  // never taken on a device's thread
}

SdlAudio::SdlAudio(const Wanted& wanted, Callback callback, void* owner)
    : callback_(callback), owner_(owner) {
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
    const std::lock_guard lock(sdlInUse);
    SDL_CloseAudioDevice(id_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

std::vector<std::string> SdlAudio::names(Direction direction) {
    const std::lock_guard lock(sdlInUse);
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return {};
    std::vector<std::string> found;
    const int isCapture = direction == Direction::In;
    for (int i = 0, count = SDL_GetNumAudioDevices(isCapture); i < count; ++i)
        if (const char* name = SDL_GetAudioDeviceName(i, isCapture)) found.emplace_back(name);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return found;
}

void SdlAudio::start() { SDL_PauseAudioDevice(id_, 0); }

bool SdlAudio::isUnplugged() const { return SDL_GetAudioDeviceStatus(id_) == SDL_AUDIO_STOPPED; }

}  // namespace engine
