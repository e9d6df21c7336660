/*
 * Plays whole karaoke levels with a simulated singer and checks stars, volumes, words and
 * progress. Karaoke opens the level, with a Room and a Singer if an echo is given, and singFor
 * lets the singer look at the bars after each frame. Once their speed is steady the singer lays
 * the whole song in the room, so its settings have to be changed before the first singFor. The
 * last cases feed pitches, scores and words to their classes directly.
 */
#include <doctest/doctest.h>

#include "courses/content/CourseProgress.h"
#include "engine/core/Log.h"
#include "shared/Narrator.h"
#include "tests/piano/PianoChild.h"
#include "tests/singing/Singer.h"

using namespace engine;
using namespace Kelvaro;
using namespace Kelvaro::Notation;

namespace {

struct Karaoke : Play {
    const double frame;
    // The singer keeps a reference to the room, so the room is declared first and destroyed last.
    std::optional<Room> room;
    std::optional<Singer> singer;

    Karaoke(const std::string& level, std::optional<Room::Echo> echo, int framesPerSecond = 30,
            int width = 320, int height = 180)
        : Play({.width = width,
                .height = height,
                .drawsEveryFrame = false,
                .framesPerSecond = framesPerSecond}),
          frame(1. / framesPerSecond) {
        // Drops what was logged earlier, so that the destructor judges the lines of this game
        // alone.
        takeLogLines();
        if (echo) singer.emplace(room.emplace(*echo));
        wait(0.5);
        openPianoLevel(*this, "Singing/" + level, 1);
    }
    ~Karaoke() {
        for (const auto& line : takeLogLines()) CHECK_MESSAGE(line.level < LogLevel::Error, line.text);
    }

    // Ends early once the score board is there. The singer has to look after each frame with that
    // frame's length, from which it works out the speed of the bars.
    void singFor(double seconds) {
        for (; seconds > 0 && !Singer::seesTheBoard(); seconds -= frame) {
            wait(0);
            if (singer) singer->look(frame);
        }
    }
    /// The stars in the player's record afterwards.
    int singToTheEnd() {
        // 60 s is a limit, not the song's length; REQUIRE ends the case if the board hasn't come
        // by then.
        singFor(60);
        REQUIRE(Singer::seesTheBoard());
        return UserManagerScript::instance->pdata().GetLevelGroupSavedStars("Piano", 0);
    }
    static KaraokeController& controller() { return *world().find<KaraokeController>(); }
    static KaraokeSentence& presentLine() { return *world().find<KaraokeSentencePlane>()->senctenceB; }
};

constexpr Room::Echo headphones{};

float bandVolume() { return audio().volume(AudioGroup::Music); }

}  // namespace

TEST_CASE("a singer wins three stars in any octave, through a hitch, and beside the loudspeaker too") {
    struct Case {
        std::string level;
        Room::Echo echo;
        int framesPerSecond;
        double transposition, lateness;
    };
    // The first singer is an octave low and 0.1 s late, at 30 frames a second; the second sings in
    // place while the loudspeaker returns at half gain after 0.15 s.
    for (const Case& each :
         {Case{"Karaoke1", headphones, 30, -12, 0.1}, Case{"Karaoke2", {0.15, 0.5f}, 60, 0, 0}}) {
        CAPTURE(each.level);
        Karaoke game(each.level, each.echo, each.framesPerSecond);
        game.singer->transposition = each.transposition;
        game.singer->lateness = each.lateness;
        game.singFor(12);
        // One update of 0.2 s stands for six frames at 30 a second, or twelve at 60. The voice is
        // already laid out on the sound's clock and doesn't wait for the picture.
        game.engine().update(0.2);
        game.singFor(2);
        game.engine().setFocus(false);
        // An update between the two calls lets the game run while it is without focus, though no
        // time passes.
        game.engine().update(0);
        game.engine().setFocus(true);
        CHECK(game.singToTheEnd() == 3);
        CHECK(Karaoke::controller().freqSpanTotalScore > 0.9);
        CHECK_FALSE(microphone().isRecording());
        game.wait(2);
        // The points are looked for after 2 s on the board, not at once.
        game.see(fmt::format("{} / 100000", Karaoke::controller().points()));
    }
}

TEST_CASE(
    "a key of one's own, talk and the app's own singing win no star, and the way goes on all the same") {
    Karaoke game("Karaoke3", Room::Echo{0.03, 0.5f});
    float most = 0.05f;
    SUBCASE("silent") { game.singer->isSilent = true; }
    // Four semitones are no multiple of twelve, so no octave makes these notes right.
    SUBCASE("a key of one's own") { game.singer->transposition = -4; }
    SUBCASE("talk") {
        game.singer->talks = true;
        // Talk meets the right pitch by chance now and then, so it may reach 0.2 where the others
        // must stay below 0.05.
        most = 0.2f;
    }
    CHECK(game.singToTheEnd() == 0);
    CHECK(Karaoke::controller().freqSpanTotalScore < most);
    // No star was won, and still the next level is reached.
    CHECK(UserManagerScript::instance->pdata().GetTopLevelNr("Piano") == 1);
}

TEST_CASE(
    "a soft voice beside the loudspeaker wins stars, and one that isn't heard at least the next level") {
    bool isMuted = false;
    SUBCASE("14 dB below the usual") {}
    SUBCASE("a muted microphone") { isMuted = true; }
    Karaoke game("Karaoke1", Room::Echo{0.03, 0.5f});
    game.singer->loudness -= 14;
    // Has to come after the constructor, in which Room installs its own function; this one
    // replaces it and delivers zeros.
    if (isMuted) microphone().room = [](std::span<float> samples) { std::ranges::fill(samples, 0); };
    game.singFor(4);
    if (isMuted) game.see("noMicrophone");
    game.singFor(4);
    // The band is kept at 0.3 for a voice that is heard, and returns to full volume if none is.
    CHECK(bandVolume() == (isMuted ? 1 : 0.3f));
    const int stars = game.singToTheEnd();
    CHECK((isMuted ? stars == 0 : stars >= 2));
    if (isMuted) game.missing("Needs more practice.");
    CHECK(UserManagerScript::instance->pdata().GetTopLevelNr("Piano") == 1);
}

TEST_CASE("words, recordings and bars keep one time, and without a microphone the way goes on") {
    Karaoke game("Karaoke1", std::nullopt, 20);
    game.singFor(1);
    game.see("noMicrophone");
    CHECK(world().find<Narrator>()->isSaying(AudioClip::load("speech/singing/no-microphone.ogg")));
    Karaoke::controller().useTicksLine = true;
    game.see("Twinkle, Twinkle, Little Star");
    CHECK(bandVolume() == 0.3f);
    MidiSeqKaraokeScript& song = *world().find<NotationController>()->midiSeqKaraokeScript;
    const auto singUpTo = [&](int beat) {
        while (song.heardTicks() < 480 * (beat + 0.2)) game.wait(0);
    };
    const auto sungLetters = [] {
        return std::ranges::count_if(Karaoke::presentLine().sentenceText().characters(),
                                     [](const TextCharacter& letter) { return letter.colors.has_value(); });
    };
    singUpTo(7);
    CHECK(sungLetters() == 0);
    CHECK(bandVolume() == 1);  // there is no voice that it could drown
    singUpTo(9);
    // The first note starts at beat 8, so at 9.2 the second has begun and the whole word is
    // coloured. std::string gives its 8 letters; the bare literal would count its closing zero as
    // well.
    CHECK(sungLetters() == std::ssize(std::string("Twinkle,")));
    // The new size may lay the text out anew, and the letters must keep their colours.
    game.resize(480, 270);
    game.wait(0);
    CHECK(sungLetters() == std::ssize(std::string("Twinkle,")));
    // Both recordings stand 0.125 s ahead of heardTime, give or take 5 ms.
    for (const AudioSource* recording : {song.audioMusic(), song.audioVocals()})
        CHECK(std::abs(recording->time() - 0.125 - song.heardTime()) < 0.005);
    CHECK(song.audioVocals()->volume == 0.2f);
    CHECK(Karaoke::controller().GetMidiVocalsCurrentVolume() > 0.005);
    singUpTo(16);
    CHECK(Karaoke::presentLine().sentenceText().layout().text() == "How I wonder what you are!");
    CHECK(sungLetters() == 3);

    CHECK(game.singToTheEnd() == 0);
    CHECK(UserManagerScript::instance->pdata().GetTopLevelNr("Piano") == 1);
}

TEST_CASE("sung pitches open, extend and close their spans") {
    Karaoke game("Karaoke1", std::nullopt, 10);
    game.singFor(6);
    FreqSpans& spans = *world().find<FreqSpans>();
    // The half tick puts the time in the middle of a tick, so that rounding can't move it to the
    // one before.
    const auto sing = [&](int note, int ticks) {  // from the start of the song's first note, a D
        const double time =
            world().find<NotationController>()->midiSeqKaraokeScript->TicksToTime(3840.5 + ticks);
        spans.AddShowNoteHeightFreqSpan(note, 30, time);
        return spans.lastFreqSpan();
    };
    // 66 is four semitones from the D at 62 and opens a wrong span, which 67 extends. 73 is a
    // semitone below a D in a higher octave: it opens a correct span that is shown at 62, and the
    // D at 50 extends that one.
    const FreqSpan* wrong = sing(66, 0);
    CHECK_FALSE(wrong->correct);
    CHECK(wrong->offsetHeightStrength == 1);
    CHECK(sing(67, 10) == wrong);
    const FreqSpan* close = sing(73, 20);
    CHECK(close->correct);
    CHECK(close->midiNote == 62);
    CHECK(sing(50, 140) == close);
    CHECK(close->note->correctTicks == 150);
    // 121 ticks after the last pitch a new span begins, while steps of 120 and 119 ticks still
    // extend one. At 490 the step is 110, but the first note has ended at 480, so the span belongs
    // to another note.
    const FreqSpan* afterGap = sing(62, 261);
    CHECK(afterGap != close);
    CHECK(sing(62, 380) == afterGap);
    CHECK(sing(62, 490)->note != afterGap->note);
    CHECK(Karaoke::controller().freqSpanTotalScore == doctest::Approx(1. / 42));
}

TEST_CASE("lanes, a note's score and the lines of the words") {
    using enum PitchHeightType;
    for (const auto [note, lane] : {std::pair(62, Normal), {61, Low}, {74, High}, {98, None}, {25, None}})
        CHECK(PitchLanes().FindMidiNotePitchHeight(note) == lane);
    CHECK(PitchLanes().GetAdjustedKaraokeBaseLineFromMidiNoteMod12(72, Normal) == 4);
    // Seen from 66, the nearest notes with the name of 72 are 72 and 60, six semitones up or down;
    // the lower one is expected.
    CHECK(PitchLanes{66}.GetAdjustedKaraokeBaseLineFromMidiNoteMod12(72, Normal) == -6);

    // Full marks don't need the whole note: this one begins 20 ticks late, ends 10 early and has
    // 200 as its last number, less than half of the 480 ticks.
    CHECK(NoteScore{960, 1440, 980, 1430, 200}.CalculateScore() == 1);
    CHECK(NoteScore{960, 1440, 1296, 1320, 20}.CalculateScore() == doctest::Approx(0.48333));
    CHECK(NoteScore{960, 1440}.CalculateScore() == 0);

    // Line breaks are cut from the words, and 10 is added to the ticks. The second word has no end
    // of its own and gets 960 + 240 + 10 = 1210. The numbers in the link names run on across the
    // lines, while linkNr begins again at 0 in each.
    const KaraokeWords song({{{"ab\n", 480}}, {{"cd\r\n", 960}}, {{"ef", 1440, 1500}}}, 10);
    CHECK(song.lyrics == std::vector<std::string>{R"(<link="lyrw0">ab</link><link="lyrw1">cd</link>)",
                                                  R"(<link="lyrw2">ef</link>)"});
    CHECK(song.words[1].endTicks == 1210);
    CHECK(song.words[2].endTicks == 1510);
    CHECK(song.words[2].linkNr == 0);

    // With a melody, a word without an end takes that of its note, 1400, instead of 960 + 240 =
    // 1200. The file is written and read back first.
    const MidiFile melody = MidiFile::read(
        MidiFile{480, {{}, {MidiEvent::noteOn(960, 1, 60, 90), MidiEvent::noteOff(1400, 1, 60)}}}.write());
    CHECK(KaraokeWords({{{"ab", 480}}, {{"cd", 960}}}, 0, melody.tracks[1]).words[1].endTicks == 1400);
}
