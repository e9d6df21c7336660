/*
 * Plays the listening games as a child would, so that tests can drive them: it picks a level,
 * waits for a round, works out which answers are right and taps them. A test calls begin and then
 * playToTheEnd, or awaitRound followed by one answer for that round. The list in heard is shared
 * by all steps: awaitRound keeps emptying it until the round begins, and hearTune and
 * hearInstruments read what has come since. Where sound and screen don't fit together, Refused is
 * thrown instead of an answer being guessed.
 */
#pragma once

#include <fmt/format.h>

#include <functional>
#include <optional>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/midi/MidiFile.h"
#include "playalong/NotationController.h"
#include "playerdata/UserManagerScript.h"
#include "skillgames/answers/MusicOptionButton.h"
#include "skillgames/round/SkillGameManagerBase.h"
#include "tests/band/Heard.h"
#include "tests/play.h"

/// A child at the listening games. What is right it takes from the notes that reach the MIDI output and from
/// what the screen shows, never from the game's own record.
struct Listener : Play {
    using Answers = std::vector<int>;
    using Game = Kelvaro::SkillGameManagerScript;
    using Type = Kelvaro::SharedUtil::LevelTypeEnum;

    static inline const std::string map = "Listening";

    explicit Listener(const Options& options = {.width = 320,
                                                .height = 180,
                                                .drawsEveryFrame = false,
                                                .framesPerSecond = 10})
        : Play(options) {
        use(Hand::Touch);
        heard.emplace();
    }

    std::optional<Heard> heard;

    // Valid only while a game is open. The instance is null again once the child has left, so
    // neither this nor board may be called then.
    static Game& game() { return *Game::instance; }
    static Kelvaro::scoreScript& board() { return *game().scoreGOScript; }
    static Kelvaro::PData& player() { return Kelvaro::userManager().pdata(); }
    static Kelvaro::KelvaroCourseSO& course() {
        return *engine::assets().content<Kelvaro::KelvaroCourseSO>("courses/Listening.json");
    }
    static Kelvaro::KelvaroLevelSO& level(const std::string& name) {
        return *engine::assets().content<Kelvaro::KelvaroLevelSO>("courses/" + name + ".json");
    }

    /// As the first level of `map`, without walking there.
    void begin(const std::string& name, std::optional<int> difficulty = {}) {
        choose(name, difficulty);
        open("SkillGameFlexLS");
    }
    void choose(const std::string& name, std::optional<int> difficulty = {}) {
        if (!Kelvaro::GameManagerScript::instance->services.firebaseReady) {
            open("SkillGameDay");
            wait(1);
        }
        // Set up only where the map has no entry yet, so that choosing a second level doesn't
        // touch the stars already saved.
        if (!player().HasLevelGroupSavedStars(map)) player().SetupLevelGroupSavedStars(map);
        Kelvaro::KelvaroLevelSO& chosen = level(name);
        // This changes the level object itself, not a copy. Without a difficulty the level keeps
        // its own.
        if (difficulty) chosen.difficulty = *difficulty;
        Kelvaro::GameManagerScript& app = *Kelvaro::GameManagerScript::instance;
        app.visit(Kelvaro::LevelVisit::onMapOf(course()).to(chosen, 0));
    }

    // Asks before it waits, so a condition that already holds costs no time. After that it asks
    // every 0.1 seconds, one frame at the default rate, and throws once more than longest seconds
    // have gone by, so a test can't hang.
    void waitUntil(const std::function<bool()>& holds, const std::string& what, double longest = 60) {
        for (double waited = 0; !holds(); waited += 0.1) {
            if (waited > longest) throw Refused("waited in vain for " + what);
            wait(0.1);
        }
    }
    /// False where the game ends instead.
    bool awaitRound() {
        // Each try that fails also drops the notes heard so far. What sounds between two rounds
        // therefore isn't mistaken for the question of the next.
        const auto hasBegun = [this] {
            if (game().gameEnded || game().firstPassDone) return true;
            heard->take();
            return false;
        };
        waitUntil(hasBegun, "a round");
        return !game().gameEnded;
    }

    static auto answers() { return Kelvaro::SkillGame::SkillGameManagerBase::FindOptionButtons(); }
    void tapAnswer(int nr) {
        // Answers count from 0 here but from 1 on the screen: nr 2 taps answer3/card. In the
        // rhythm tapping game there is one thing to tap, and nr isn't used.
        tap(game().levelType == Type::typeRhythmTap ? "played" : fmt::format("answer{}/card", nr + 1));
    }

    /// Listens to the round that has begun.
    Answers rightAnswers() {
        // Except for typeRhythmTap, each branch waits until something sounds and may use up the
        // notes, so this is called once per round.
        switch (game().levelType) {
            case Type::typeInstrument:
            case Type::typeInstrumentQuick:
                return picturesOfWhatSounds();
            case Type::typeMelody:
            case Type::typeRhythm:
                return pagesOfWhatSounds();
            case Type::typeRhythmTap:
                return {0};
            default:
                return cardThatSoundsRight();
        }
    }
    void answerRight() {
        for (int nr : rightAnswers()) tapAnswer(nr);
    }
    void answerWrong() {
        const Answers right = rightAnswers();
        // Takes the lowest number that isn't right: with 0 and 1 right it taps 2, with only 1
        // right it taps 0.
        int nr = 0;
        while (std::ranges::count(right, nr)) ++nr;
        tapAnswer(nr);
    }
    /// Gives the number of rounds.
    int playToTheEnd(bool isRight) {
        int rounds = 0;
        for (; awaitRound(); ++rounds) {
            isRight ? answerRight() : answerWrong();
            // firstPassDone must have been cleared by the answer. If it were still set, awaitRound
            // would return at once and the same round would be counted twice.
            if (game().firstPassDone) throw Refused("the round isn't over");
        }
        return rounds;
    }

private:
    /// For each note its pitch, 0 on a drum, and its moment in hundredths of the whole.
    using Tune = std::vector<std::pair<int, long>>;

    // Moments are relative to the first and last note, so neither tempo nor unit matters: notes at
    // 0, 1 and 4 seconds give 0, 25 and 100, and so do ticks 0, 480 and 1920. That is what makes a
    // heard tune comparable with a written one. No notes give an empty tune.
    static Tune tuneOf(const std::vector<Heard::Note>& notes) {
        Tune tune;
        for (const Heard::Note& note : notes)
            tune.emplace_back(
                note.channel == engine::percussionChannel ? 0 : note.note,
                std::lround(100 * (note.at - notes.front().at) / (notes.back().at - notes.front().at)));
        return tune;
    }
    static bool isAlike(const Tune& one, const Tune& other) {
        // Both must have the same number of notes and the same pitches in order. Moments may
        // differ by two hundredths, because what is heard is timed by frames: 25 fits 27 but not
        // 28.
        return std::ranges::equal(one, other, [](auto a, auto b) {
            return a.first == b.first && std::abs(a.second - b.second) <= 2;
        });
    }
    static Tune writtenOn(const engine::SceneObject& holder) {
        // The song lies beside its page under the same name: a page "x.svg.txt" belongs to
        // "x.bytes".
        const std::string page = holder.getBelow<Kelvaro::Notation::NotationController>()->svgFile->path();
        const std::string song = page.substr(0, page.find(".svg.txt")) + ".bytes";
        std::vector<Heard::Note> notes;
        const auto file = engine::MidiFile::read(*engine::assets().text(song));
        // The notes are taken from the second track, and at throws if there is none. Times stay in
        // ticks, which tuneOf evens out.
        for (const engine::MidiEvent& event : file.tracks.at(1))
            if (event.isNoteOn())
                notes.push_back({event.data1, 0, event.message().channel, double(event.absoluteTime)});
        return tuneOf(notes);
    }

    static bool isPlaying() {
        return game().characterScripts().players().at(0)->state() == Kelvaro::MidiSeqStates::Playing;
    }
    Tune hearTune() {
        // If the tune is already playing this returns at once, and the notes since the start of
        // the round are still in the list.
        waitUntil(isPlaying, "a tune");
        waitUntil([] { return !isPlaying(); }, "its end");
        // Takes the notes out of the list, so the next tune starts from an empty one.
        return tuneOf(std::exchange(heard->notes, {}));
    }
    /// Programs, and drums as negative numbers.
    std::set<int> hearInstruments() {
        waitUntil([this] { return !heard->notes.empty(); }, "a note");
        // The first note may come from one of several instruments; this gives the others time to
        // join in.
        wait(1.5);
        std::set<int> sounds;
        // Drums are told apart by key and other instruments by program. The minus sign keeps them
        // apart, so snare 38 becomes -38 and can't be taken for program 38.
        for (const Heard::Note& note : heard->notes)
            sounds.insert(note.channel == engine::percussionChannel
                              ? -note.note
                              : engine::midi().out.programOf(note.channel));
        return sounds;
    }
    static int soundOf(const engine::Picture& picture) {
        using Kelvaro::Util::GameHelper;
        // The picture's file name without its extension says what it shows. The result is coded as
        // in hearInstruments, so the two can be compared.
        const std::string name = std::filesystem::path(picture.path()).stem();
        const std::map<std::string, int> drums{{"bass-drum", -36}, {"snare", -38}, {"hi-hat", -42}};
        return drums.contains(name)
                   ? drums.at(name)
                   : GameHelper::InstrumentToProgramEnum(GameHelper::FindInstrumentByName(name));
    }
    static Kelvaro::SkillGame::MusicOptionButton& card(int nr) {
        return dynamic_cast<Kelvaro::SkillGame::MusicOptionButton&>(*answers().at(nr));
    }
    static bool isLit(int nr) { return card(nr).borderImage->color == Kelvaro::AnswerColor::sounding; }

    Answers picturesOfWhatSounds() {
        const std::set<int> sounds = hearInstruments();
        Answers right;
        for (int nr = 0; nr < std::ssize(answers()); ++nr)
            if (sounds.contains(soundOf(*card(nr).buttonImage->picture))) right.push_back(nr);
        // With two sounds and only one matching picture the counts are 1 and 2, and the round is
        // refused.
        if (right.size() != sounds.size()) throw Refused("something sounds that isn't offered");
        return right;
    }
    Answers pagesOfWhatSounds() {
        const Tune tune = hearTune();
        Answers right;
        for (const auto* answer : answers())
            if (isAlike(writtenOn(answer->object()), tune)) right.push_back(answer->answerId);
        if (right.size() != 1) throw Refused(fmt::format("{} pages fit what was heard", right.size()));
        return right;
    }
    bool soundsRight() {
        // In every type but typeInstrumentFind the tune has to match the page on the canvas.
        // There, the instrument in the main character's hands must be the only one that sounds.
        if (game().levelType != Type::typeInstrumentFind)
            return isAlike(hearTune(), writtenOn(*engine::world().findByTag("NotationCanvas")));
        const auto held = game().characterScripts().GetMainCharacterScript()->currentActiveInstrumentName;
        return hearInstruments() == std::set{Kelvaro::Util::GameHelper::InstrumentToProgramEnum(held)};
    }
    Answers cardThatSoundsRight() {
        // The cards light up one after the other, and each is judged while its turn lasts. The
        // search stops at the first that fits, so later cards aren't heard.
        for (int nr = 0; nr < std::ssize(answers()); ++nr) {
            waitUntil([nr] { return isLit(nr); }, "a card to light up");
            if (soundsRight()) return {nr};
            waitUntil([nr] { return !isLit(nr); }, "its light to go out");
            // Clears what is left of this card, since hearInstruments leaves its notes in the list
            // and they would count for the next one.
            heard->take();
        }
        throw Refused("no card sounds right");
    }
};
