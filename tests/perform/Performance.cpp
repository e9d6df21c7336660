/*
 * Runs one level frame by frame while a simulated child or singer reacts to what the game shows,
 * and gathers the result. play() starts an app of its own, prepares microphone and level, calls
 * playOn() and then adds stars and errors; playOn() alone serves a game that is already open. Both
 * kinds of player go through passFrames(), which keeps the time, causes the disturbances and gives
 * up after the longest time allowed.
 */
#include "tests/perform/Performance.h"

#include "engine/core/Log.h"
#include "skillgames/piano/UserTempo.h"
#include "tests/singing/Singer.h"

using namespace Kelvaro;

namespace {

using Keys = PianoChild::Keys;
using Manner = PianoChild::Manner;
using Slip = PianoChild::Slip;
using Hands = PianoChild::Hands;

/// Calls `frame` for each that passes, until it says that the level is over.
template <class Frame>
bool passFrames(Play& play, const Performance& how, const Frame& frame) {
    const double frameTime = 1. / how.framesPerSecond;
    // Time is counted in frames, not by the clock: 120 seconds at 30 per second are 3600 rounds,
    // however fast they run. The player acts before the frame passes, so the game meets its input
    // in that same frame.
    for (double time = 0; time < how.longest; time += frameTime) {
        if (frame(frameTime)) return true;
        play.wait(0);
        // True in one round only, the one whose frame reaches the moment. A comparison for
        // equality could miss it, as the sum of frame times seldom hits it exactly.
        const auto comes = [&](double moment) { return time < moment && time + frameTime >= moment; };
        // The remainder is smaller than a frame once every two seconds, which gives 000.png,
        // 002.png and so on.
        if (!how.pictures.empty() && std::fmod(time, 2) < frameTime)
            play.shot(how.pictures / fmt::format("{:03.0f}.png", time));
        if (!how.isDisturbed) continue;
        if (comes(10.6)) {
            // The player is told of the same 0.2 seconds as the engine, or its sense of time would
            // lag behind the music. An end seen in this extra call is noticed in the next round.
            frame(0.2);
            play.engine().update(0.2);
        } else if (comes(14)) {
            play.engine().setFocus(false);
            // Eight frames without any time pass while the focus is away.
            for (int i = 0; i < 8; ++i) play.engine().update(0);
            play.engine().setFocus(true);
        }
    }
    return false;
}

}  // namespace

std::string Performance::name() const {
    static const std::map<Keys, std::string> keysNames{{Keys::OnScreen, "on the screen"},
                                                       {Keys::Midi, "MIDI keyboard"},
                                                       {Keys::OwnInstrument, "microphone"}};
    // Right has no entry, since name() then gives the timing instead. A value missing from any of
    // these maps makes at() throw, so a new one has to be added here.
    static const std::map<Manner, std::string> mannerNames{{Manner::Wrong, "wrong"},
                                                           {Manner::Still, "still"},
                                                           {Manner::Restless, "restless"},
                                                           {Manner::Scale, "up and down"},
                                                           {Manner::Talk, "talk"}};
    static const std::map<Slip, std::string> slipNames{
        {Slip::None, ""},        {Slip::KeyTwice, ", a key twice"},     {Slip::TwoKeys, ", two keys at once"},
        {Slip::Left, ", slips"}, {Slip::PutRight, ", slips put right"}, {Slip::Talk, ", with talk"}};
    static const std::map<Hands, std::string> handsNames{{Hands::Sure, ""},
                                                         {Hands::Bouncing, ", bouncing"},
                                                         {Hands::InOctaves, ", in octaves"},
                                                         {Hands::Resting, ", a hand rests"},
                                                         {Hands::Heard, ", heard as well"}};
    // The command line finds a performance by this text, so whatever sets two of them apart must
    // be in it. Level Piano6 with the defaults gives "Piano/Piano6, on the screen, on time, 30". A
    // book read aloud goes before humming, and humming before singing.
    return fmt::format("{}, {}, {}{}{}{}{}{}, {}", level,
                       !television.empty() ? television
                       : isHummed          ? "hummed"
                       : isSung()          ? "sung"
                                           : keysNames.at(keys),
                       manner == Manner::Right ? timing() : mannerNames.at(manner), slipNames.at(slip),
                       handsNames.at(hands), transposition ? fmt::format(", {} off", transposition) : "",
                       softness > 0 ? ", softly" : "", take > 1 ? fmt::format(", take {}", take) : "",
                       framesPerSecond);
}

std::string Performance::timing() const { return lateness < 0 ? "early" : lateness > 0 ? "late" : "on time"; }

Performance::Outcome Performance::play() const {
    // Empties the log, so that the lines taken at the end belong to this performance.
    engine::takeLogLines();
    Play play(
        {.width = width, .height = height, .drawsEveryFrame = false, .framesPerSecond = framesPerSecond});
    play.wait(0.5);
    // Without a microphone there is no room, and playOn() gets a null pointer.
    std::optional<Room> room;
    if (hasMicrophone()) {
        room.emplace(echo);
        // Has to be set before the level opens, which goes by the player's input method.
        UserManagerScript::instance->pdata().inputMethod = SkillGame::noteRecognition;
    }
    openPianoLevel(play, level, SkillGame::mediumPlayer);
    Outcome outcome = playOn(play, room ? &*room : nullptr);
    const PData& player = UserManagerScript::instance->pdata();
    // Read from the saved data, so the stars count only if the game has really stored them.
    // playOn() leaves both of these fields at their defaults.
    outcome.stars = player.GetLevelGroupSavedStars("Piano", 0);
    outcome.goesOn = player.GetTopLevelNr("Piano") > 0;
    for (const auto& line : engine::takeLogLines())
        if (line.level >= engine::LogLevel::Error) outcome.errors.push_back(line.text);
    return outcome;
}

Performance::Outcome Performance::playOn(Play& play, Room* room) const {
    const KelvaroLevelSO* open = GameManagerScript::instance->kelvaroLevel.get();
    // The tempo depends on the player's difficulty, and the lateness in beats is measured against
    // it.
    const double tempo =
        SkillGame::FindUserTempoFromLevel(open, UserManagerScript::instance->pdata().difficulty);
    Outcome outcome;
    if (isSung()) {
        // A song needs a room, so it must not be null here; hasMicrophone() is true for every
        // song, and play() therefore makes one.
        Singer singer(*room);
        singer.isSilent = manner == Manner::Still;
        singer.talks = manner == Manner::Talk;
        singer.transposition = transposition;
        // Take 1 gets 0, take 2 gets 1000: each take is another child, yet the same one in every
        // run.
        singer.seed = std::uint32_t(1000 * (take - 1));
        if (!television.empty()) singer.television = "books/" + television + ".ogg";
        if (isHummed) singer.voice = MadeSound::Source::Humming;
        // From beats to seconds: 0.375 beats at a tempo of 100 are 0.375 × 60 / 100 = 0.225
        // seconds.
        singer.lateness = lateness * 60 / tempo;
        singer.loudness -= softness;
        outcome.hasEnded = passFrames(play, *this, [&](double frameTime) {
            singer.look(frameTime);
            if (const auto* controller = engine::world().find<Notation::KaraokeController>())
                outcome.sung = std::max(outcome.sung, controller->freqSpanTotalScore);
            // The highest score so far is kept, so it outlasts a controller that has gone by the
            // time the board is seen.
            return Singer::seesTheBoard();
        });
        // A song has no counts of notes; right, wrong and missed stay 0.
        return outcome;
    }
    PianoChild child(play);
    child.keys = keys;
    child.manner = manner;
    child.slip = slip;
    child.hands = hands;
    child.transposition = transposition;
    child.softness = softness;
    child.lateness = lateness;
    child.tempo = tempo;
    child.room = room;
    outcome.hasEnded = passFrames(play, *this, [&](double frameTime) {
        // The end is looked for first, so the child doesn't press anything on the closing screen.
        if (PianoChild::seesTheEnd()) return true;
        child.look(frameTime);
        return false;
    });
    // The counts are read from the game itself, also when the time ran out, so it must still be in
    // the world.
    const auto& game = *engine::world().find<SkillGame::SkillGameManagerPiano>();
    outcome.right = game._correctNoteCount;
    outcome.wrong = game._wrongNoteCount;
    outcome.missed = game._missedNoteCount;
    outcome.stray = game.strayStrokeCount;
    return outcome;
}
