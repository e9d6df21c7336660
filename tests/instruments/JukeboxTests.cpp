/*
 * Works the jukebox as a person would and judges it by the sound that comes out. `Listener` opens
 * the scene, taps and drags its controls, and measures loudness and pitch over stretches of played
 * time. One test plays the songs through a Bandstand instead, at ten times the speed, and counts
 * notes rather than listening. The last looks at the lyrics and takes pictures.
 */
#include "tests/instruments/Jukebox.h"

#include "engine/scene/SceneReader.h"
#include "tests/Sound.h"
#include "tests/instruments/Bandstand.h"
#include "tests/play.h"

using namespace engine;
using namespace Kelvaro;

namespace {

constexpr int melodyTrack = 1;
// A gap lies between the two on purpose: a sound at -50 counts as neither heard nor silent.
constexpr double audible = -45, silent = -60;  // decibels

/// A person at the jukebox, with ears.
struct Listener : Play {
    Listener(int width, int height) : Play({.width = width, .height = height, .drawsEveryFrame = false}) {
        auto root = SceneObject::makeSceneRoot("Jukebox");
        // The file holds just the list of objects, so it is wrapped to make a scene of it.
        readScene(Json{{"objects", parseJson(testFile("instruments/Jukebox.json"), "Jukebox")}}, "Jukebox",
                  *root);
        jukebox = world().openScene(std::move(root)).getBelow<Jukebox>();
        player = jukebox->player;
        wait(0.2);
    }

    // Presses the slider, drags to `share` of its width at half its height, and lets go. On a
    // track that starts at 100 and is 200 wide, 0.3 is at 160.
    void slide(const std::string& row, float share) {
        const Rect track = placeOf(row + "/Slider/Touch");
        hold(1, row + "/Slider/Touch");
        move(1, track.min + track.size * Vec2(share, 0.5f));
        release(1);
    }
    Sound listen(double seconds) {
        // Taken from the audio clock, so that exactly what was played meanwhile is examined, even
        // if the wait isn't exactly `seconds` long.
        const double start = audio().now();
        wait(seconds);
        return Sound(audio().now() - start);
    }
    /// Once the echo has gone.
    double loudnessLater() {
        wait(1);
        return listen(0.1).decibels();
    }

    /// The next notes of the tune have to be heard, each with its pitch and at its time.
    void expectMelody(int noteCount) {
        // With 480 ticks to a quarter, tempo 120 and half speed, that is 480 ticks a second.
        const double ticksPerSecond = player->PPQN * jukebox->tempo() / 60 * jukebox->speed();
        const MidiTrack& track = player->tracks()[melodyTrack];
        std::vector<std::pair<int, double>> expected;  // note and seconds from now
        for (const MidiEvent& event : track) {
            // Notes that began before the current position are left out, as their start can't be
            // heard any more.
            if (!event.isNoteOn() || event.absoluteTime < player->ticks) continue;
            const double length = double(noteOffOf(track, event)->absoluteTime - event.absoluteTime);
            // Notes shorter than 0.2 seconds may be over before they are measured: 96 ticks at 480
            // a second are just 0.2 and stay, 95 are left out.
            if (length / ticksPerSecond < 0.2 || std::ssize(expected) == noteCount) continue;
            expected.emplace_back(event.data1, (double(event.absoluteTime) - player->ticks) / ticksPerSecond);
        }
        REQUIRE(std::ssize(expected) == noteCount);
        // Each note is measured a tenth of a second after it comes out, past its attack; the
        // recording goes on 0.15 seconds beyond the last such moment.
        constexpr double settled = MidiOut::delay + 0.1;
        const Sound sound = listen(expected.back().second + settled + 0.15);
        for (const auto& [note, seconds] : expected) {
            INFO("note ", note, " after ", seconds, " seconds");
            const double strength = sound.strength(note, seconds + settled);
            CHECK(strength > 0.001);
            // The right pitch has to be stronger than its neighbours and the octave below. The
            // octave above isn't compared, as a note's own overtones sound there.
            for (int step : {-12, -2, -1, 1, 2})
                CHECK(strength > sound.strength(note + step, seconds + settled));
        }
    }

    Ref<Jukebox> jukebox;
    Ref<MidiSeqKaraokeScript> player;
};

}  // namespace

TEST_CASE("the jukebox plays every song, with pause, seek, speed, tempo and each track muted") {
    Listener person(1280, 720);
    const auto songs = Jukebox::allSongs();
    REQUIRE(songs.size() >= 10);
    for (const auto& song : songs) {
        INFO(song->name());
        person.tap(song->name());
        person.slide("Speed", 0.27f);
        person.slide("Position", 0.3f);
        person.tap("play");
        const Sound band = person.listen(1.5);
        CHECK(band.decibels() > audible);
        CHECK(band.peak() < 0.9f);

        person.tap("pause");
        // Noted before the wait of more than a second, so an equal position afterwards shows that
        // the pause holds.
        const double pausedAt = person.player->ticks;
        CHECK(person.loudnessLater() < silent);
        CHECK(person.player->ticks == pausedAt);

        // Mutes all but the melody, so that single pitches can be told apart.
        for (int track = 2; person.player->IsValidTrackNr(track); ++track)
            person.tap(fmt::format("track{}", track));
        person.tap("play");
        person.expectMelody(3);

        person.slide("Speed", 0.5f);
        person.slide("Tempo", 0.1f);
        // Moved after speed and tempo, so that the song hasn't run on while those were dragged and
        // the position can be checked right away.
        person.slide("Position", 0.6f);
        CHECK(person.player->ticks / person.player->totalTicks == doctest::Approx(0.6).epsilon(0.01));
        person.expectMelody(4);

        // The melody was the last track still heard, so the song now runs on in silence until
        // track 2 is switched on again.
        person.tap("track1");
        CHECK(person.loudnessLater() < silent);
        person.tap("track2");
        CHECK(person.listen(1.5).decibels() > audible - 10);

        // So near the end that half a second is enough to finish.
        person.slide("Position", 0.998f);
        person.wait(0.5);
        CHECK(person.player->state() == MidiSeqStates::Finished);
    }
}

TEST_CASE("every song is played from its first note to its last") {
    Bandstand band(R"("useMidiRouter": true, "speed": 10)");
    for (const auto& song : Jukebox::allSongs()) {
        INFO(song->name());
        const MidiFile file = MidiFile::read(song->bytes());
        band.load(file);
        band.player.Play();
        // Ten times as fast, a song of 120 seconds takes 12. At 11.99 it must still play, and at
        // 12.01 it must be over.
        band.pass(file.seconds() / 10 - 0.01);
        CHECK(band.player.state() == MidiSeqStates::Playing);
        band.pass(0.02);
        CHECK(band.player.state() == MidiSeqStates::Finished);
        // Starts at minus the notes that were heard and adds those in the file: 300 heard of 302
        // leave 2, and a note played twice makes it negative. Taking the notes also empties the
        // list for the next song.
        auto missing = -std::ssize(band.notes());
        for (const MidiTrack& track : file.tracks)
            missing += std::ranges::count_if(track, &MidiEvent::isNoteOn);
        CHECK(missing == 0);
    }
}

TEST_CASE("the jukebox shows what is sung, and bears a tap on everything") {
    // The first size is spelled out as a pair, from which the type of the list is deduced.
    for (auto [width, height] : {std::pair(1920, 1080), {1024, 768}}) {
        Listener person(width, height);
        person.tapEverything();
        person.tap("twinkle-twinkle");
        person.tap("track4");
        person.tap("play");
        person.wait(4);
        person.see("Twinkle, twinkle, little star,");
        person.shot(fmt::format("jukebox-{}x{}.png", width, height));
    }
}
