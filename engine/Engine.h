#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

#include "engine/analytics/Analytics.h"
#include "engine/animation/Tweens.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/cloud/Cloud.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/files/Saves.h"
#include "engine/files/Settings.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Colliders.h"
#include "engine/input/Input.h"
#include "engine/input/Touches.h"
#include "engine/microphone/Microphone.h"
#include "engine/midi/Midi.h"
#include "engine/outside/Links.h"
#include "engine/outside/PushMessages.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/tasks/Tasks.h"
#include "engine/text/Fonts.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Focus.h"

namespace engine {

/// Everything that the app gets from outside.
struct Surroundings {
    std::string title;
    std::string bundleId = "kelvaro";  // what the desktop and the outside services know the app by
    std::string version = "1.0";
    std::filesystem::path assetsFolder;    // what is packaged with the app
    std::filesystem::path dataFolder;      // what it keeps; empty: where the desktop wants it
    std::filesystem::path cloudFile;       // of the outside services on this device; empty: beside the data
    std::string cloudAddress;              // of a server that has them instead
    std::filesystem::path microphoneFile;  // a recording that is heard in place of the microphone
    std::string link;                      // with which the app was opened
    int width = 1280, height = 720;        // 0: a window that suits the screen
    bool isFullscreen = false;
    bool hasWindow = true;         // else it runs out of sight, and the same way every time
    std::uint64_t seed = 1;        // of all that is left to chance
    std::optional<DateTime> date;  // at the start, else that of the computer
};

/// All services of one run, stepped frame by frame.
class Engine {
public:
    explicit Engine(const Surroundings& surroundings);
    /// Tells the components that the app ends, and finishes what they save.
    ~Engine();

    /// One frame, that many seconds after the one before.
    void step(double seconds) {
        update(seconds);
        draw();
    }
    void update(double seconds);
    void draw();
    /// Tells the components, and pauses the sound while the app has no focus.
    void setFocus(bool hasFocus);
    bool hasFocus() const { return device.hasFocus(); }

    Tasks tasks;
    Files files;
    Saves saves;
    Settings settings;
    Assets assets;
    Audio audio;
    Midi midi;
    Microphone microphone;
    Cloud cloud;
    Analytics analytics;
    Links links;
    PushMessages pushMessages;
    Input input;
    Touches touches;
    Colliders colliders;
    Canvases canvases;
    Focus focus;
    Graphics graphics;
    Device device;
    Fonts fonts;
    Tweens tweens;
    Scenes scenes;
    World world;

private:
    void startNew();
    void fixedSteps();
    const std::optional<DateTime> startDate_;
};

}  // namespace engine
