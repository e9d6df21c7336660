/*
 * Plays messages through the MIDI output and judges them by the sound, then follows messages from
 * keyboards and plugged devices to their listeners. In the sound tests a Studio sends notes,
 * listen moves the engine on frame by frame, and the Sound it returns is asked for onsets, peaks
 * or the strength of a key. Instruments are loaded on workers, so a note may need some listening
 * before it can be judged. What a keyboard sends likewise waits for a frame before listeners hear
 * it.
 */
#include <fmt/ranges.h>

#include <cmath>
#include <set>
#include <span>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/midi/GeneralMidi.h"
#include "engine/midi/MidiIn.h"
#include "engine/midi/MidiOutDevices.h"
#include "engine/midi/MidiSong.h"
#include "engine/midi/MidiSplitter.h"
#include "tests/Sound.h"
#include "tests/Stage.h"
#include "tests/engine/SongFeeder.h"

using namespace engine;

namespace {

constexpr int rate = Mixer::rate;
constexpr int organ = 16, flute = 73, claves = 75;
constexpr float silence = 0.001f;

/// A stage on which only time passes, without pictures.
struct Studio : Stage {
    MidiOut& out = engine.midi.out;

    // Time passes in whole frames, so the last one may overshoot; the Sound therefore covers the
    // time that really passed. The song is fed before each update, so its messages are there when
    // the engine moves on.
    Sound listen(double seconds, SongFeeder* song = nullptr, const std::function<double()>& frame = nullptr) {
        const double start = audio().now();
        while (audio().now() < start + seconds) {
            if (song) song->feed();
            engine.update(frame ? frame() : 1 / 60.);
        }
        return Sound(audio().now() - start);
    }
    /// Once all echo has gone.
    float peakLater() {
        listen(1.2);
        return listen(0.1).peak();
    }
};

MidiFile packaged(const std::string& name) {
    return MidiFile::read(MidiSong::load("songs/" + name + ".mid.bytes")->bytes());
}

}  // namespace

TEST_CASE("notes keep their distance to a millisecond, at any speed and frame rate") {
    MidiFile song{.tracks = {{}}};
    // The gaps widen, from 408 ticks to 422 to 436 and so on, so no steady frame rate fits them
    // all and rounding to frames would show.
    for (int i = 0; i < 10; ++i)
        song.tracks[0].push_back(MidiEvent::noteOn(401 * i + 7 * i * i, 10, claves, 100));
    Studio studio;
    for (double speed : {0.25, 1., 3.})
        for (int frameRate : {30, 120, 0}) {
            INFO("speed ", speed, ", frames a second (0 is uneven) ", frameRate);
            SongFeeder feeder(song, speed);
            // A frame rate of 0 draws a new length for each frame, between 1/120 and 1/30 second.
            const auto frame = [&] { return 1. / (frameRate ? frameRate : Random::whole(30, 120)); };
            const auto onsets = studio.listen(song.seconds() / speed + 0.5, &feeder, frame).onsets();
            REQUIRE(onsets.size() == song.tracks[0].size());
            std::set<double> delays;
            for (std::size_t i = 0; i < onsets.size(); ++i)
                delays.insert(onsets[i] - feeder.secondsOf(song.tracks[0][i]));
            // The set is sorted, so this is the longest delay minus the shortest. The delay as a
            // whole may be up to 5 milliseconds off, but the notes among themselves less than 1.
            CHECK(*delays.rbegin() - *delays.begin() < 0.001);
            CHECK(std::abs(*delays.begin() - MidiOut::delay) < 0.005);
        }
}

TEST_CASE("what a finger plays is heard without the delay") {
    Studio studio;
    // Loading comes first, or its time would be counted into the onset.
    studio.out.prepare(GeneralMidi::percussionKit);
    studio.listen(0.1);
    studio.out.noteOn(claves, 100, percussionChannel, MidiOut::atOnce);
    CHECK(studio.listen(0.2).onsets().at(0) < 0.005);
}

TEST_CASE("the same song gives the same samples, as loud as other music") {
    const auto render = [] {
        Studio studio;
        SongFeeder feeder(packaged("this-old-man"));
        return studio.listen(10, &feeder);
    };
    const Sound sound = render();
    // Each render has a Studio of its own, so nothing carries over. bool() keeps doctest from
    // taking the comparison apart and printing both lists of samples when it fails.
    CHECK(bool(sound.samples == render().samples));
    CHECK(sound.decibels() > -32);
    CHECK(sound.peak() < 0.7);
}

TEST_CASE("a song's tune is heard through its band") {
    Studio studio;
    SongFeeder feeder(packaged("twinkle-twinkle"));
    const double beat = 60. / 96;
    const Sound sound = studio.listen(16 * beat, &feeder);
    const int tune[] = {60, 60, 67, 67, 69, 69, 67};
    for (int i = 0; i < std::ssize(tune); ++i) {
        INFO("note ", i);
        // The tune comes in after 8 beats of 0.625 seconds, and each note is measured in the
        // middle of its beat: the first at 8.5 * 0.625 = 5.3125 seconds, the seventh at 9.0625.
        const double middle = (8.5 + i) * beat;
        for (int other = 57; other <= 71; ++other)
            if (other != tune[i]) CHECK(sound.strength(tune[i], middle) > sound.strength(other, middle));
    }
}

TEST_CASE("the synthesizer is loaded when it is first needed, and tidying up is no need") {
    Studio studio;
    studio.out.noteOff(60, 0);
    studio.out.allPedalsOff();
    studio.out.allSoundOff();
    studio.out.resetAllControllers();
    studio.listen(0.1);
    CHECK_FALSE(studio.out.isInitialized());
    studio.out.noteOn(69, 100, 0);
    CHECK(studio.out.isLoading());
    studio.listen(0.2);
    CHECK(studio.out.isInitialized());
    CHECK_FALSE(studio.out.isLoading());
    // The note was sent before the synthesizer was there, and must still sound, at its own key and
    // not the one beside it.
    const Sound sound = studio.listen(0.2);
    CHECK(sound.strength(69) > 10 * sound.strength(70));
}

TEST_CASE("many instruments are let go between two screens once they are silent, and play again") {
    Studio studio;
    // The 0.4 seconds give the instrument time to load. No note off follows, so the organ sounds
    // on until allSoundOff.
    const auto strike = [&] { studio.out.noteOn(69, 100, 0), studio.listen(0.4); };
    studio.out.programChange(organ, 0);
    strike();
    studio.out.rest();
    CHECK(studio.out.isInitialized());  // there are few
    // Letting go takes both many instruments and silence. These twelve meet the first condition,
    // while the organ note still fails the second.
    for (int program = 40; program < 52; ++program) studio.out.prepare(program);
    studio.out.rest();
    CHECK(studio.out.isInitialized());  // it is heard
    studio.out.allSoundOff();
    CHECK(studio.peakLater() < silence);
    studio.out.rest();
    CHECK_FALSE(studio.out.isInitialized());
    strike();
    const Sound sound = studio.listen(0.2);
    CHECK(sound.strength(69) > 10 * sound.strength(70));
}

TEST_CASE("a note waits for its instrument unless it ends first, and the sound goes on meanwhile") {
    Studio studio;
    studio.out.programChange(organ, 0);
    studio.out.noteOn(60, 100, 0);
    studio.listen(0.3);

    // With all workers held up, only the sound goes on.
    std::atomic<bool> isHeld = true;
    // Each task blocks a worker until isHeld changes, so the flute can't be loaded while the organ
    // is already sounding.
    for (int i = 0; i < 3; ++i) tasks().onWorker([&] { isHeld.wait(true); });
    studio.out.programChange(flute, 1);
    studio.out.noteOn(74, 100, 1);
    studio.out.noteOn(77, 100, 1);
    // This note has come and gone before its instrument is there, so it must be dropped, not
    // played late.
    studio.out.noteOff(77, 1);
    audio().beginFrame(0.3);
    const Sound meanwhile(0.11);
    // The value has to change before the notification: a waiter that wakes and still finds true
    // goes back to sleep.
    isHeld = false;
    isHeld.notify_all();
    CHECK(meanwhile.strength(60) > 30 * meanwhile.strength(74));

    const Sound after = studio.listen(0.3);
    CHECK(after.strength(74, 0.15) > 30 * after.strength(77, 0.15));
}

TEST_CASE("no note is left sounding") {
    // The endings share one Studio, and their order matters: the pedal pressed in the last but one
    // is still down in the last, where the note off alone can't end the note. A time such as 0.03
    // says how many seconds ago a message was due, but the order of sending decides, so it ends
    // even a note that was due later.
    const std::pair<const char*, std::function<void(MidiOut&)>> endings[] = {
        {"note off", [](MidiOut& out) { out.noteOff(60, 3); }},
        {"note off that was due before its note on", [](MidiOut& out) { out.noteOff(60, 3, 0.03); }},
        {"velocity 0", [](MidiOut& out) { out.noteOn(60, 0, 3); }},
        {"all sound off that was due before", [](MidiOut& out) { out.allSoundOff(0.03); }},
        {"a note off for every key of every channel",
         [](MidiOut& out) {
             // Number 444, for example, is key 60 on channel 3: 444 / 128 = 3 and 444 % 128 = 60.
             // That one must not get lost in the flood.
             for (int key = 0; key < 128 * midiChannelCount; ++key) out.noteOff(key % 128, key / 128);
         }},
        {"sound off under the pedal",
         [](MidiOut& out) {
             out.controlChange(MidiController::sustainPedal, 127, 3);
             out.channelSoundOff(3);
         }},
        {"the pedal, still down from before, is lifted",
         [](MidiOut& out) {
             out.noteOff(60, 3);
             out.allPedalsOff();
         }},
    };
    Studio studio;
    studio.out.programChange(organ, 3);
    for (const auto& ending : endings) {
        INFO(std::string(ending.first));
        studio.out.noteOn(60, 100, 3);
        REQUIRE(studio.peakLater() > 10 * silence);
        // The same key is struck again while it still sounds, so one ending has to silence both
        // strikes.
        studio.out.noteOn(60, 100, 3);
        ending.second(studio.out);
        CHECK(studio.peakLater() < silence);
    }
}

TEST_CASE("cutting the sound is quick and has no click, and spares what is sent after it") {
    // A click is a leap between two neighbouring samples. The steepest step of the flute itself is
    // the limit that the fade after allSoundOff must keep to.
    const auto greatestJump = [](const Sound& sound) {
        float jump = 0;
        for (std::size_t i = 1; i < sound.samples.size(); ++i)
            jump = std::max(jump, std::abs(sound.samples[i] - sound.samples[i - 1]));
        return jump;
    };
    Studio studio;
    studio.out.programChange(flute, 0);
    studio.out.noteOn(60, 100, 0);
    const Sound before = studio.listen(1);
    studio.out.allSoundOff();
    CHECK(greatestJump(studio.listen(0.15)) <= greatestJump(before));
    CHECK(studio.listen(0.05).peak() < before.peak() / 5);

    studio.out.allSoundOff();
    // This was due 0.02 seconds ago, earlier than the cut, but it is sent after it and therefore
    // lives.
    studio.out.noteOn(60, 100, 0, 0.02);
    CHECK(studio.peakLater() > before.peak() / 2);
}

TEST_CASE("controllers and the pitch wheel act on their channel, and any channel can play the drums") {
    Studio studio;
    studio.out.programChange(flute, 2);
    studio.out.noteOn(69, 100, 2);
    // Both data bytes at 127 push the wheel to its top, which raises the note by two semitones,
    // from 69 to 71.
    studio.out.send({MidiCommand::PitchBend, 2, 127, 127});
    const Sound bent = studio.listen(0.5);
    CHECK(bent.strength(71, 0.3) > 10 * bent.strength(69, 0.3));
    studio.out.controlChange(MidiController::volume, 0, 2);
    CHECK(studio.peakLater() < silence);

    studio.out.programChange(flute, percussionChannel);
    studio.out.programChange(GeneralMidi::percussionKit, 4);
    for (int channel : {percussionChannel, 4}) {
        studio.out.noteOn(claves, 100, channel);
        CHECK(studio.listen(0.5).onsets().size() == 1);
    }
}

TEST_CASE("the closed hi-hat ends the open one, whenever it is struck") {
    constexpr int closed = 42, open = 46;
    Studio studio;
    // Strikes the open hi-hat 0.03 seconds back in time, then a second key with velocity 1, so
    // soft that it hardly weighs in the result. The first 0.3 seconds are skipped and the next 0.3
    // measured; the cut and a second of quiet keep one call from ringing into the next.
    const auto ringing = [&](int second, double ago) {
        studio.out.noteOn(open, 127, percussionChannel, 0.03);
        studio.out.noteOn(second, 1, percussionChannel, ago);
        studio.listen(0.3);
        const double decibels = studio.listen(0.3).decibels();
        studio.out.allSoundOff();
        studio.listen(1);
        return decibels;
    };
    // The claves leave the hi-hat ringing, so this is its natural loudness. A damped one must be 6
    // decibels lower, about half the amplitude.
    const double undamped = ringing(claves, 0);
    for (int samples : {0, 32}) CHECK(ringing(closed, double(samples) / rate) < undamped - 6);
}

#ifdef __SANITIZE_ADDRESS__
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, std::size_t),
                                                         void (*)(const volatile void*));

TEST_CASE("while a song is mixed, not even the library asks for memory or frees it") {
    // The hooks are plain function pointers, so their lambdas can't capture and the counter has to
    // be static. With one counter per thread, what workers allocate doesn't count.
    static thread_local int count = 0;
    REQUIRE(__sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++count; },
                                                      [](const volatile void*) { ++count; }));
    Studio studio;
    studio.out.prepare(organ);
    studio.out.prepare(flute);
    studio.listen(0.1);
    std::vector<float> stereo(2 * rate / 10);
    for (int round = 0; round < 20; ++round) {
        studio.out.programChange(round % 2 ? organ : flute, round % 3);
        for (int note = 20; note < 100; ++note)
            studio.out.noteOn(note, 100, round % 3);  // more than it has voices
        if (round % 5 == 4) studio.out.allSoundOff();
        // This comes before the counter is cleared, so what it allocates isn't held against the
        // mixer.
        audio().endFrame();
        count = 0;
        audio().mixer.mix(stereo.data(), rate / 10);
        // Copied first, because CHECK may itself allocate and move the counter.
        const int whileMixing = count;
        CHECK(whileMixing == 0);
    }
    // Silence would need no memory either; this shows that the mixer was really at work.
    CHECK(std::ranges::max(stereo) > silence);
}
#endif

TEST_CASE("listeners hear each message as it is sent, sorted into keys and pedals") {
    Studio studio;
    MidiSplitter splitter;
    std::vector<std::string> heard;
    const auto noting = [&](const char* what) {
        return [&heard, what](auto key, int value, int channel) {
            heard.push_back(fmt::format("{} {} {} {}", what, int(key), value, channel));
        };
    };
    splitter.onNoteOn.connect(noting("on"));
    splitter.onNoteOff.connect(noting("off"));
    splitter.onPedalOn.connect(noting("down"));
    splitter.onPedalOff.connect(noting("up"));
    studio.out.onMessage.connect([&](ShortMessage message) { splitter.take(message); });

    // A note on with velocity 0 is heard as a note off, and a pedal is down from 64 on, so 63
    // lifts it. The program change carries the sustain pedal's number but isn't taken for a pedal.
    // Key 128 and channels 16 and -1 are out of range and reach no listener, nor does a note once
    // fireMidiOutEvents is false.
    studio.out.send(ShortMessage::fromStatus(0x92, 60, 70));
    studio.out.noteOn(60, 0, 2);
    studio.out.controlChange(MidiController::softPedal, 64, 1);
    studio.out.controlChange(MidiController::sustainPedal, 63, 1);
    studio.out.programChange(MidiController::sustainPedal, 1);
    studio.out.noteOn(128, 70, 0);
    studio.out.noteOn(60, 70, 16);
    studio.out.noteOn(60, 70, -1);
    studio.out.fireMidiOutEvents = false;
    studio.out.noteOn(76, 40, percussionChannel);
    CHECK(heard == std::vector<std::string>{"on 60 70 2", "off 60 0 2", "down 2 64 1", "up 0 63 1"});
}

TEST_CASE("the router gives each track of each sender a channel of its own while there are any") {
    Studio studio;
    MidiRouter& router = midi().router;
    Object first;
    auto second = std::make_unique<Object>();
    std::vector<int> channels;
    for (int track = 0; track < 8; ++track)
        for (const Object* sender : {&first, second.get()})
            channels.push_back(router.channelOf(*sender, track));
    // The senders ask in turn, so first gets 1, 3, 5 and second 2, 4, 6. Channel 9 is left out, 0
    // comes last, and the sixteenth request gets -1.
    CHECK(channels == std::vector{1, 2, 3, 4, 5, 6, 7, 8, 10, 11, 12, 13, 14, 15, 0, -1});
    CHECK(router.channelOf(first, 1) == 3);
    router.freeTrack(first, 2);
    // A -1 isn't remembered: the request that came away empty before now gets the channel just
    // freed.
    CHECK(router.channelOf(*second, 7) == 5);
    // A destroyed sender gives back its channels, so 2 can be had again.
    second.reset();
    CHECK(router.channelOf(first, 20) == 2);

    router.reset();
    CHECK(router.channelOf(first, 20) == 1);
    std::vector<ShortMessage> sent;
    studio.out.onMessage.connect([&](ShortMessage message) { sent.push_back(message); });
    for (int channel : {1, 1, percussionChannel, -1}) router.setProgram(channel, flute);
    router.setProgram(1, GeneralMidi::noProgram);
    router.refreshAll();
    // Two messages leave in all, both for the flute on channel 1: the drum channel, channel -1 and
    // noProgram cause none.
    CHECK(sent == std::vector(2, ShortMessage{MidiCommand::ProgramChange, 1, flute}));
}

TEST_CASE("what a keyboard plays arrives in the frame, and having none is no error") {
    takeLogLines();
    Stage stage(R"([{"name": "a", "MidiIn": {}}])");
    MidiIn& in = stage.the<MidiIn>();
    std::vector<ShortMessage> heard;
    in.onMessage.connect([&](ShortMessage message) { heard.push_back(message); });
    // The bytes are received on another thread, which is joined before the check. So they are
    // surely in, yet listeners hear nothing until a frame passes them on.
    std::jthread([&] {
        const std::vector<std::uint8_t> messages[] = {{0x91, 60, 80}, {0xF8},   {0xF2, 1, 1}, {0x91, 60}, {},
                                                      {0x91, 60, 0},  {0xC0, 5}};
        for (const auto& bytes : messages) in.receive(bytes);
    }).join();
    CHECK(heard.empty());
    stage.frames(2);
    // Three of seven messages remain. The system messages F8 and F2, the note cut short and the
    // empty message are dropped, while C0 is whole with a single data byte.
    CHECK(heard == std::vector<ShortMessage>{{MidiCommand::NoteOn, 1, 60, 80},
                                             {MidiCommand::NoteOff, 1, 60, 0},
                                             {MidiCommand::ProgramChange, 0, 5}});
    for (const LogLine& line : takeLogLines()) CHECK_MESSAGE(line.level == LogLevel::Info, line.text);
}

TEST_CASE("a piano that sends each key twice strikes it once, hears nothing back, and only in front") {
    Stage stage(R"([{"name": "a", "MidiIn": {}, "MidiOutDevices": {}}])");
    MidiIn& in = stage.the<MidiIn>();
    std::string told, sent;
    in.onMessage.connect([&](ShortMessage message) {
        told += message.isNoteOn() ? "down " : "up ";
        midi().out.send(message, MidiOut::atOnce);
    });
    stage.the<MidiOutDevices>().onSend.connect([&](ShortMessage message, const auto& from) {
        if (message.isNoteOn()) sent += fmt::format("{}", fmt::join(from, "+"));
    });
    const auto play = [&](std::uint8_t status, std::uint8_t velocity, const std::string& keyboard) {
        in.receive(std::array<std::uint8_t, 3>{status, 60, velocity}, keyboard);
    };
    play(0x90, 80, "Piano");
    play(0x91, 70, "Piano");
    play(0x90, 80, "Cable");
    stage.frames(2);
    // Three strikes of key 60, on two channels and from two devices, become one note on, which
    // names both devices. The key then stays down until Cable lets go as well.
    CHECK(sent == "Cable+Piano");
    play(0x90, 0, "Piano");
    play(0x91, 0, "Piano");
    stage.frames(2);
    CHECK(told == "down ");
    SUBCASE("another child strikes the same key meanwhile") {
        // This is real time, not stage time. A strike right after the first counts as its copy, as
        // Cable's did above; after 100 milliseconds it is a new one.
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        play(0x90, 80, "Toy");
        stage.frames(2);
        CHECK(told == "down down ");
        play(0x90, 0, "Toy");
        play(0x90, 0, "Cable");
        stage.frames(2);
        CHECK(told == "down down up ");
        return;
    }
    // doctest runs the test from its top for each subcase, so these three are different ways to
    // end the same held key and share the checks below.
    SUBCASE("the last key goes up") { play(0x90, 0, "Cable"); }
    SUBCASE("the last cable is pulled") { in.releaseKeys("Cable"); }
    SUBCASE("another window was in front, and nobody knows what was pulled meanwhile") {
        stage.engine.setFocus(false);
        stage.engine.setFocus(true);
    }
    stage.engine.setFocus(false);
    // Without focus this strike isn't heard, so told gains its one "up" but no second "down".
    play(0x90, 80, "Piano");
    stage.frames(2);
    CHECK(told == "down up ");
}

namespace {

struct Desk {
    bool hasSequencer = false;
    std::vector<std::string> devices;
    std::string broken;
};

/// A port on a desk where devices come and go.
struct Socket {
    // Static, because PluggedPorts makes its own Sockets, which the test can't reach: it plugs
    // devices in and pulls them out by changing this.
    static inline Desk desk;

    static bool isPossible() { return desk.hasSequencer; }
    Socket() = default;
    explicit Socket(unsigned number) {
        if (desk.devices[number] == desk.broken) throw std::runtime_error("it is broken");
    }
    unsigned getPortCount() const { return unsigned(desk.devices.size()); }
    std::string getPortName(unsigned number) const { return desk.devices[number]; }
};

}  // namespace

TEST_CASE("MIDI devices are found as they are plugged in, and missed when they are pulled out") {
    Stage stage;
    PluggedPorts<Socket> ports;
    const auto look = [&] {
        stage.seconds(0.6);
        // The answer names what has gone, then the open ports sorted by name. An entry without a
        // port, such as a device that failed to open, is passed over.
        std::string open;
        for (const std::string& gone : ports.follow()) open += "without " + gone + ": ";
        for (const auto& [name, port] : ports.all())
            if (port) open += name + " ";
        return open;
    };
    Socket::desk = {.broken = "Flute"};
    CHECK(look().empty());
    Socket::desk.hasSequencer = true;
    Socket::desk.devices = {"Midi Through 14:0", "Piano 20:0", "RtMidi Input Client 128:0"};
    CHECK(look() == "Piano 20:0 ");
    const Socket* piano = ports.all().at("Piano 20:0").get();
    takeLogLines();
    Socket::desk.devices = {"Flute", "Drums 24:0", "Piano 20:0"};
    CHECK(look() == "Drums 24:0 Piano 20:0 ");
    // The piano has moved from number 1 to 2 but keeps its Socket. Ports are known by their names,
    // so a connection survives when the numbers shift.
    CHECK(ports.all().at("Piano 20:0").get() == piano);
    Socket::desk.devices.pop_back();
    CHECK(look() == "without Piano 20:0: Drums 24:0 ");
    CHECK(takeLogLines().size() == 1);  // of the broken one, once
    // The number before the last colon tells devices apart: 20:0 and 20:1 are two ports of one
    // device, while 24:0 belongs to another with the same name.
    CHECK(areOfOneDevice("Piano:Piano MIDI 1 20:0", "Piano:Piano MIDI 2 20:1"));
    CHECK_FALSE(areOfOneDevice("Piano:Piano MIDI 1 20:0", "Piano:Piano MIDI 1 24:0"));
}
