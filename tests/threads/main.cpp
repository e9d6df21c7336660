/*
 * Runs the engine in real time under a stream of random changes, while a second thread presses
 * keys, and tells by its exit status whether enough was played and heard. The main function writes
 * a tone as microphone input, points SDL at files through the environment, makes the Engine and
 * then a Commotion, which starts songs, microphone and key thread. In each turn it sleeps,
 * measures the time that has passed, does the changes that are due and updates the engine.
 * Listener counts pitches and levels meanwhile, and the file of played sound is measured at the
 * end.
 */
#include <fmt/format.h>

#include <chrono>
#include <cmath>
#include <fstream>
#include <numbers>
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Random.h"
#include "engine/device/FramePace.h"
#include "engine/midi/MidiIn.h"
#include "instruments/listening/MicrophoneFeed.h"
#include "instruments/listening/SoundRecorder.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "tests/Help.h"
#include "tests/TemporaryFolder.h"

// Plays, seeks and listens at once, in real time and with real sound threads, for the thread
// sanitizer to watch. Loudspeaker and microphone are files.

using namespace engine;
using namespace Kelvaro;

namespace {

/// Counts what the microphone brings.
class Listener : public Component, public IDetectionDriver {
public:
    int pitches = 0, levels = 0;

    // Adds one for a record with a note and nothing for one whose MidiNote is 0, so silence can't
    // pass for a pitch.
    void ProcessPitchRecord(const Pitch::PitchRecord& record) override { pitches += record.MidiNote != 0; }
    void onCreate() override {
        rec = std::make_shared<SoundDetection::SoundRecorder>();
        rec->Setup();
        rec->VolumeChanged.connect([this](const auto&) { ++levels; });
        rec->SetRecordingDevice(rec->defaultRecordingDeviceName);
        rec->SetBufferProperties(5, 0.05);
    }
};
REGISTER(Listener);

void writeTone(const std::filesystem::path& file, double seconds) {
    std::ofstream out(file, std::ios::binary);
    // Writes bare 32-bit floats in one channel, without a header: 2 seconds make 2 * Mixer::rate
    // samples.
    for (int i = 0; i < seconds * Mixer::rate; ++i) {
        const auto sample = float(0.3 * std::sin(2 * std::numbers::pi * 440 * i / Mixer::rate));
        out.write(reinterpret_cast<const char*>(&sample), sizeof sample);
    }
}

double secondsOfSound(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    long audible = 0;
    // Reading fails at the end of the file, also in the middle of a sample, and that ends the
    // loop.
    for (float sample; in.read(reinterpret_cast<char*>(&sample), sizeof sample);)
        audible += std::abs(sample) > 0.001f;
    // The file holds two samples for each moment, one per channel, hence the division by 2. Sound
    // in only one channel counts half.
    return double(audible) / 2 / Mixer::rate;
}

std::vector<std::string> songPaths() {
    std::vector<std::string> paths;
    for (const auto& file : std::filesystem::directory_iterator(assets().folder() / "songs"))
        if (file.path().extension() == ".bytes") paths.push_back("songs/" + file.path().filename().string());
    return paths;
}

/// Two song players, a recording, a keyboard and a microphone, and a child who can't leave them alone.
class Commotion {
public:
    explicit Commotion(Engine& engine) : engine_(engine) {
        for (auto*& player : players_) {
            player = &world().add("player").add<MidiSeqKaraokeScript>();
            player->setInstrumentByTrackName = player->useInstrumentTrack = player->useMidiRouter = true;
            playAnother(*player);
        }
        recording_.clip = AudioClip::load("sounds/start-tune.ogg");
        recording_.volume = 0;  // what is heard is to be the songs
        keyboard_.onMessage.connect([](ShortMessage message) { midi().out.send(message, MidiOut::atOnce); });
        feed_.useMicrophone = true;
        feed_.StartStopRecordingIfNeeded();
        // Needs the recorder that Listener::onCreate has made.
        listener.rec->StartRecording();
    }

    void doSomething() {
        MidiSeqKaraokeScript& player = *players_[std::size_t(Random::whole(0, 1))];
        // The deeds capture by reference, which is enough because the one picked runs before this
        // method returns.
        std::vector<std::function<void()>> deeds{
            [&] { playAnother(player); },
            [&] { player.Seek(Random::value() * player.duration(), true, false); },
            [&] { player.SetBar(Random::whole(0, player.barCount() - 1), true, false); },
            [&] { player.SetSpeed(Random::real(0.25f, 3)); },
            [&] { player.state() == MidiSeqStates::Playing ? player.Pause() : player.Continue(); },
            [&] { player.SetMuteTrackStatus(Random::whole(1, 4), Random::value() < 0.5); },
            [&] { midi().out.programChange(Random::whole(0, 127), 0); },
            [&] { recording_.isPlaying() ? recording_.setTime(Random::real(0, 30)) : recording_.play(); },
            [&] { restartMicrophone(); },
            [&] { lookAway(); }};
        Random::pick(deeds)();
    }

    // Stands before the private members because members are initialised in the order of their
    // declaration, and feed_ is added to this component's object.
    Listener& listener = world().add("ears").add<Listener>();

private:
    void playAnother(MidiSeqKaraokeScript& player) {
        player.Initialize(MidiSong::load(Random::pick(songs_)));
        player.Play();
    }
    void restartMicrophone() {
        feed_.StopMicRecording();
        feed_.StartMicRecording();
        listener.rec->StartRecording();
    }
    // The update between the two calls lets the engine run once without focus, with no time
    // passing.
    void lookAway() {
        engine_.setFocus(false);
        engine_.update(0);
        engine_.setFocus(true);
    }
    void pressKeys(std::stop_token stop) {
        for (int count = 0; !stop.stop_requested(); ++count) {
            // Note-on for key 72, with velocity 1 at even counts and 0 at odd ones. In MIDI a
            // note-on with velocity 0 releases the key, so presses and releases take turns.
            keyboard_.receive(std::array<std::uint8_t, 3>{0x90, 72, std::uint8_t(count % 2 ? 0 : 1)});
            std::this_thread::sleep_for(std::chrono::milliseconds(90));
        }
    }

    Engine& engine_;
    std::vector<std::string> songs_ = songPaths();
    std::array<MidiSeqKaraokeScript*, 2> players_{};
    MicrophoneFeed& feed_ = listener.object().add<MicrophoneFeed>();
    AudioSource& recording_ = world().add("recording").add<AudioSource>();
    MidiIn& keyboard_ = world().add("keyboard").add<MidiIn>();
    // Must stay the last member: the thread uses keyboard_ from its start, and as it is destroyed
    // first, it is told to stop and joined while keyboard_ still exists.
    std::jthread fingers_{[this](std::stop_token stop) { pressKeys(stop); }};
};

}  // namespace

int main(int count, char** arguments) {
    if (isAskedForHelp(count, arguments, "kelvaro_threads [SECONDS]\n")) return 0;
    const double seconds = count > 1 ? std::stod(arguments[1]) : 60;
    // Declared before the engine, so it is destroyed after it.
    const TemporaryFolder folder;
    const auto sung = folder.path / "sung.raw", played = folder.path / "played.raw";
    writeTone(sung, seconds);
    // SDL looks at these variables when it opens its drivers, so they have to be set before the
    // Engine is made.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILEIN", sung.c_str(), 1);
    setenv("SDL_DISKAUDIOFILE", played.c_str(), 1);

    Engine engine(
        {.assetsFolder = KELVARO_ASSETS, .dataFolder = folder.path / "data", .width = 64, .height = 64});
    Commotion commotion(engine);
    FramePace pace;
    int deeds = 0;
    for (double time = 0; time < seconds;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(15));
        const double frame = pace.secondsSinceLast();
        time += frame;
        // Keeps to four deeds a second on average, however long the frames are: after a frame of
        // half a second, two are done at once.
        for (; deeds < 4 * time; ++deeds) commotion.doSomething();
        engine.update(frame);
    }
    // A run of 60 s succeeds only with more than 15 s of audible sound, and with at least one
    // pitch and one level.
    const double heard = secondsOfSound(played);
    const Listener& listener = commotion.listener;
    fmt::print("{} changes in {} s; {:.0f} s of music played, {} pitches and {} levels heard\n", deeds,
               seconds, heard, listener.pitches, listener.levels);
    // Threads that had nothing to do prove nothing.
    return heard > seconds / 4 && listener.pitches > 0 && listener.levels > 0 ? 0 : 1;
}
