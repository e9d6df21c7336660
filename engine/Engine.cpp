/*
 * Owns the parts of the engine and runs them through each frame. The constructor sets them up for
 * a run with or without a window, and the destructor shuts them down. A frame is `update`, which
 * moves the clock on, steps every part in a fixed order and lays out the canvases, and then
 * `draw`. Time is kept in static fields that all parts share, so it has to be set before any of
 * them is stepped.
 */
#include "engine/Engine.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace engine {

namespace {

// The fields are static and outlive an engine, so one made later in the same process would
// otherwise go on from the old time.
void resetTime() {
    Time::now = Time::realNow = Time::fixedNow = 0;
    Time::delta = Time::realDelta = 0;
    Time::scale = 1;
    Time::fixedDelta = 1 / 60.f;
    Time::frame = 0;
}

}  // namespace

// Without a window, sound and microphone get no device. `cloud` may ask `files` for its folder, so
// `files` must be declared before it: members are made in the order of their declaration.
Engine::Engine(const Surroundings& surroundings)
    : tasks(surroundings.hasWindow ? Tasks::Pace::Free : Tasks::Pace::Settled),
      files(surroundings.dataFolder, surroundings.bundleId),
      assets(surroundings.assetsFolder),
      audio(/*hasDevice=*/surroundings.hasWindow),
      microphone(/*hasDevices=*/surroundings.hasWindow, surroundings.microphoneFile),
      cloud(surroundings.cloudFile.empty() ? files.folder().parent_path() / "cloud.sqlite"
                                           : surroundings.cloudFile,
            surroundings.cloudAddress, /*holdsFrames=*/!surroundings.hasWindow),
      graphics({surroundings.title, surroundings.width, surroundings.height, surroundings.hasWindow,
                surroundings.isFullscreen}),
      device({surroundings.bundleId, surroundings.version}, surroundings.hasWindow),
      fonts(surroundings.assetsFolder / "fonts/fonts.conf"),
      startDate_(surroundings.date) {
    resetTime();
    Random::seed(surroundings.seed);
    scenes.onActiveChanged.connect([this](const auto&, const auto&) { midi.out.resetChannels(); });
    // Comes last, when the clock and the random numbers are ready.
    if (!surroundings.link.empty()) links.open(surroundings.link);
}

Engine::~Engine() {
    world.tell([](Component& component) { component.onAppQuit(); });
    analytics.writeLog();
    // Finished twice: once while the cloud is still open, for work that components began on
    // quitting, and again for what closing it may leave.
    tasks.finish();
    cloud.close();
    tasks.finish();
}

void Engine::update(double seconds) {
    Time::realDelta = float(seconds);
    Time::realNow += seconds;
    // Only `now` and `delta` follow the scale. At scale 0 they stand still, while the real time
    // and the frame count go on.
    Time::delta = float(seconds) * Time::scale;
    Time::now += seconds * Time::scale;
    ++Time::frame;
    // With a start date, the date depends only on the seconds passed in, so a run can be repeated
    // exactly; otherwise it is the system's.
    Time::date = startDate_ ? startDate_->plus(Time::realNow) : DateTime(std::chrono::system_clock::now());

    tasks.step(Time::realNow);
    cloud.step();
    audio.beginFrame(seconds);
    graphics.passTime(float(seconds));
    scenes.step();
    input.beginFrame();
    world.beginFrame(Time::now);
    microphone.step(seconds);
    touches.step();
    focus.step();
    // Comes before the steps, so that what was added since the last frame has started when it is
    // first stepped.
    startNew();
    fixedSteps();
    world.frameStep();
    tweens.step();
    world.lateFrameStep();
    startNew();  // nothing is drawn before it has started
    world.sweep();
    canvases.layOut();
    world.beforeDraw();
    audio.endFrame();
}

void Engine::draw() {
    graphics.draw();
    world.endOfFrame();
    world.sweep();
}

/// Whoever starts may want to know how large things are.
void Engine::startNew() {
    // The layout is done only if something is new, as this runs twice a frame.
    if (world.hasNew()) canvases.layOut();
    world.startNew();
}

void Engine::fixedSteps() {
    constexpr int mostAtOnce = 10;  // after a long pause the rest is left out
    // Catches up in equal steps: at 1/60 a frame of 0.05 seconds gives about three. After a pause
    // of one second 10 of some 60 are run.
    for (int i = 0; i < mostAtOnce && Time::fixedNow + Time::fixedDelta <= Time::now; ++i) {
        Time::fixedNow += Time::fixedDelta;
        world.fixedStep();
    }
    // Drops what is still owed, or the following frames would each run ten steps until they had
    // caught up.
    if (Time::fixedNow + Time::fixedDelta <= Time::now) Time::fixedNow = Time::now;
}

void Engine::setFocus(bool hasFocus) {
    // Without this, components would be told again of a state they already know.
    if (this->hasFocus() == hasFocus) return;
    audio.setPaused(!hasFocus);
    device.setFocus(hasFocus);
    // Every component hears of the focus before the first hears of the pause; gaining focus
    // reports a pause of false.
    world.tell([hasFocus](Component& component) { component.onAppFocus(hasFocus); });
    world.tell([hasFocus](Component& component) { component.onAppPause(!hasFocus); });
}

}  // namespace engine
