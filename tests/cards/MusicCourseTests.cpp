/*
 * Goes through the music courses by taps, from the menu over the map into the games and back, and
 * then checks the packaged content without playing it. winNextLevel is one round trip that begins
 * and ends on the map, so it can be repeated until a category or a course is done. Stars and gifts
 * are looked up again after a restart, which shows that they were saved. The content tests read
 * the MIDI files through tunesIn and beginningsIn, and hold them against what the levels before
 * have taught.
 */
#include "app/localization/LocalizationManager.h"
#include "courses/content/CourseProgress.h"
#include "courses/map/categories/SkillGameMenu.h"
#include "engine/analytics/Analytics.h"
#include "engine/midi/MidiFile.h"
#include "engine/midi/MidiSong.h"
#include "engine/ui/forms/ScrollView.h"
#include "shared/Speech.h"
#include "tests/cards/CardChild.h"

using namespace engine;
using namespace Kelvaro;
using enum SharedUtil::LevelTypeEnum;
using enum LevelLocationScript::State;

namespace {

/// Gets everywhere by taps.
struct Pupil : CardChild {
    Pupil() { player().hasGivenReviewOrFeedabck = true; }

    static PlayerIconMovementScript& avatar() {
        return *world().find<PlayerIconMovementScript>(/*inactiveToo=*/true);
    }
    static SkillGameMenu& menu() { return *world().find<SkillGameMenu>(); }
    static bool isShown(const std::string& name) { return world().findByName(name) != nullptr; }
    // Works from the course's content and the player alone, so no map needs to be open.
    static std::string starsOf(const std::string& id) {
        return CourseProgress(*assets().content<KelvaroCourseSO>("courses/" + id + ".json"), player())
            .starsText();
    }

    void comeBackTomorrow() {
        heard.reset();
        restart();
        wait(1);
    }

    void choose(const std::string& title, const std::string& scene) {
        open("StartSelectionScreen_Current");
        wait(0.5);
        tap("theoryButton");
        wait(4);
        // This course lies at the far end of the row and has to be scrolled into view before it
        // can be tapped.
        if (title == "Reading notes")
            world().findByName("theory")->get<ScrollView>()->setHorizontalPosition(1);
        wait(0.2);
        tap(title);
        waitForScene(scene);
        wait(2);
    }

    /// Sees the cards through that the avatar comes to, and plays the level behind them.
    void winNextLevel() {
        // Kept now, as playing leaves the map and the way back must end in the same scene.
        const std::string mapScene = scenes().activeName();
        waitUntil([] { return isShown("levelEntry") || world().find<LearningCard>(); }, "a node to open");
        // Several cards may follow one another, and the level's panel comes when the last is
        // closed.
        while (const auto* card = world().find<LearningCard>()) {
            CHECK(card->learningCard->speech);
            wait(1);
            tap("learningCard/face/close");
        }
        waitUntil([] { return isShown("levelEntry"); }, "a level's panel");
        wait(0.6);
        INFO(app().kelvaroLevel->name());
        // Asked before the tap, while the level is still selected on the map.
        const std::string scene = app().sceneOfSelectedLevel();
        tap("playButton");
        waitForScene(scene);
        wait(0.2);
        // The cast gives both branches the type void, as the conditional operator needs.
        scene == "MemorySkillGame" ? playCards(/*isRight=*/true) : void(playToTheEnd(/*isRight=*/true));
        waitUntil([] { return isShown("done"); }, "the end screen");
        wait(1.5);
        tap("done");
        waitForScene(mapScene);
        wait(0.5);
        // The avatar stands on the level just won, so the stars are read from its place.
        CHECK(avatar().currentLocation().levelStarCount == 3);
    }
};

void winCategory(const std::string& button, int category) {
    Pupil child;
    child.open("MusicMap_Listening");
    child.wait(2);
    const int stars = child.menu().skillGameItems.at(category).starsAvailable;
    child.tap("buttons/" + button);
    // Three stars a level: with 12 to be had it plays four levels, and the tokens are 40 * 12 / 3
    // = 160. After the third level won is 9, and the new instrument is shown before the next can
    // be played.
    for (int won = 3; won <= stars; won += 3) {
        child.winNextLevel();
        if (won == 9) child.waitUntil([&] { return child.isShown("unlock"); }, "the new instrument");
    }
    child.wait(6);
    CHECK(child.player().kelvaroTokens == 40 * stars / 3);
    child.missing("playButton");  // it hasn't walked on into the next category
    if (button == "keyboard") {
        child.waitUntil([&] { return child.isShown("dressUp"); }, "the gift");
        child.tap("dressUp/card/close");
    }
    child.waitUntil([&] { return child.isShown("totalCount"); },
                    "the menu, as there is nothing left to play");
    child.wait(1);
    // A finished category can be entered again, and leaving it by the menu must not lower the
    // count.
    child.tap("buttons/" + button);  // to play again
    child.wait(0.2);
    child.doubleTap("backToMenu");
    child.wait(1);
    child.see(fmt::format("{0} / {0}", stars));

    child.comeBackTomorrow();
    child.open("MusicMap_Listening");
    child.wait(2);
    child.see(fmt::format("{0} / {0}", stars));
}

/// When each note of a track begins, in ticks, and its pitch: all that is heard of it on a drum.
using Beginnings = std::vector<std::pair<std::int64_t, int>>;

// A track that is missing throws at at(), and one without notes fails the REQUIRE: an empty list
// would pass the comparisons of the tests below without having been compared.
Beginnings beginningsIn(const std::string& path, int trackNr = 1) {
    const auto song = MidiFile::read(MidiSong::load(path)->bytes());
    Beginnings found;
    for (const MidiEvent& event : song.tracks.at(std::size_t(trackNr)))
        if (event.isNoteOn()) found.emplace_back(event.absoluteTime, event.data1);
    REQUIRE_FALSE(found.empty());
    return found;
}

/// The packaged tunes of a folder whose names end so.
std::vector<std::string> tunesIn(const std::string& folder, const std::string& ending) {
    std::vector<std::string> paths;
    for (const auto& file : std::filesystem::directory_iterator(assets().folder() / folder)) {
        const std::string name = file.path().filename(), wanted = ending + ".mid.bytes";
        // The ending has to be a whole word. For "rhythm" both "rhythm.mid.bytes" and "Slow
        // rhythm.mid.bytes" are taken, but "polyrhythm.mid.bytes" is not.
        if (name == wanted || name.ends_with(" " + wanted)) paths.push_back(folder + "/" + name);
    }
    REQUIRE_FALSE(paths.empty());
    return paths;
}

}  // namespace

TEST_CASE("every level of instruments is reached by taps and played to three stars") {
    // The number is the category's index in the menu's skillGameItems and has to belong to the
    // button named before it.
    winCategory("instruments", 0);
}
TEST_CASE("every level of rhythm is reached by taps and played to three stars") { winCategory("rhythm", 1); }
TEST_CASE("every level of melody is reached by taps and played to three stars") { winCategory("melody", 2); }
TEST_CASE("every level of the keyboard is reached by taps and played to three stars") {
    winCategory("keyboard", 3);
}

TEST_CASE("a star in every category wins the key, behind whose gate the notes are played to the diploma") {
    Pupil child;
    child.choose("Listen closely", "MusicMap_Listening");
    child.tap("keyNode");
    // Without the stars the tap on the key wins nothing.
    CHECK_FALSE(child.player().HasCollectedKey("ListeningKey"));
    for (const auto& node : child.avatar().mapManagerScript->nodes())
        if (node->object().siblingIndex() == 1)
            child.player().SetLevelGroupSavedStars("Listening", node->levelNr, 1);
    // Opened again, so that the map is built with the stars that were set behind its back.
    child.open("MusicMap_Listening");
    child.wait(2);
    child.tap("keyNode");
    child.waitForScene("StartSelectionScreen_Current");

    child.choose("Reading notes", "MusicMap_Notes");
    child.tap("avatar");
    // Nine levels with three stars each are the 27 that are looked for after the restart.
    for (int level = 0; level < 9; ++level) child.winNextLevel();
    child.waitUntil([&] { return child.isShown("dressUp"); }, "the gift");
    child.wait(1);
    child.tap("dressUp/card/close");
    child.waitUntil([&] { return child.isShown("diploma"); }, "the diploma");
    child.comeBackTomorrow();
    CHECK(child.starsOf("Notes") == "27/27");
    CHECK(child.player().HasBoughtKelvaroStoreItem("ZorbekGlasses2"));
}

TEST_CASE("the menu leads to the jam and back, and the entry panel sets the player's difficulty") {
    Pupil child;
    child.open("MusicMap_Listening");
    child.wait(2);
    child.tap("jamNode");
    child.waitForScene("JamScene1");
    child.wait(1);
    child.press("escape");
    child.waitForScene("MusicMap_Listening");
    // With stars on level 1 the avatar has to walk on to level 2.
    child.player().SetLevelGroupSavedStars("Listening", 1, 2);
    child.open("MusicMap_Listening");
    child.wait(2);
    child.tap("buttons/instruments");
    child.wait(3);
    CHECK(child.avatar().currentLevel == 2);
    // A level of instruments is played on the cards, so its panel has no choice of input.
    child.missing("usbKeys");
    child.tap("advanced");
    child.see("Advanced");
    CHECK(child.player().difficulty == 2);
    CHECK(std::ranges::count(analytics().entries(), "DifficultyChange", &Reports::Entry::name) == 1);
}

TEST_CASE("a keyboard level's panel offers what to play on") {
    Pupil child;
    child.open("MusicMap_Piano");
    child.wait(1);
    // Walks straight to the node, whose panel opens on arrival; the levels before it needn't be
    // won.
    child.avatar().MoveToLocation(*child.avatar().mapManagerScript->nodes().at(3));
    child.wait(3.5);
    child.tap("usbKeys");
    child.see("Plug in a USB keyboard");
    child.tap("ownInstrument");
    child.missing("Plug in a USB keyboard");
    CHECK(child.player().inputMethod == 1);
    // One report for each of the two taps, the USB keys and then the own instrument, which is
    // input method 1.
    CHECK(std::ranges::count(analytics().entries(), "InputMethodChanged", &Reports::Entry::name) == 2);
}

TEST_CASE("a level's panel shows only the choices that its game takes") {
    struct Case {
        const char* map;
        int level;
        bool isDifficulty, isInput;
    };
    Pupil child;
    for (const auto& [map, level, isDifficulty, isInput] :
         {Case{"Piano", 0, false, true}, Case{"Piano", 1, true, true}, Case{"Singing", 0, false, false},
          Case{"Singing", 2, false, false}, Case{"Singing", 3, true, false}}) {
        CAPTURE(map);
        CAPTURE(level);
        child.open(std::string("MusicMap_") + map);
        child.wait(1);
        child.avatar().MoveToLocation(*child.avatar().mapManagerScript->nodes().at(level));
        child.wait(4);
        // Looked for first, since without an open panel the choices would be missing as well and
        // the checks for false would hold.
        child.see("playButton");
        CHECK(child.isShown("advanced") == isDifficulty);
        CHECK(child.isShown("usbKeys") == isInput);
    }
}

TEST_CASE("every question of the guessing game is spoken, and has a card") {
    Pupil child;
    for (const std::string name :
         {"Listening/InstrumentGuess", "Listening/RhythmGuess", "Listening/MelodyGuess", "Listening/Keys1",
          "Listening/Keys2", "Listening/Keys3", "Notes/Names1", "Notes/Names2", "Notes/Lengths"}) {
        const KelvaroLevelSO& level = child.level(name);
        // A question and its answer share an index, by which CardChild finds the card to tap.
        CHECK(level.eduCardGuessInstructions.size() == level.correctLearningCards.size());
        // The names of the notes are spoken too, so "Find C!" needs a recording for its letter and
        // another for its syllable.
        for (const auto& question : level.eduCardGuessInstructions)
            for (const bool areNotesSung : {false, true})
                CHECK(recordingOf("questions",
                                  LocalizationManager::instance->NameNotes(question, areNotesSung)));
    }
}

TEST_CASE("no music level asks for what hasn't been taught") {
    Pupil child;
    const auto load = [](const std::string& id) {
        return assets().content<KelvaroCourseSO>("courses/" + id + ".json");
    };
    const KelvaroCourseSO &listening = *load("Listening"), &notes = *load("Notes");
    for (const auto* levels : {&listening.instrumentLevels, &listening.rhythmLevels, &listening.melodyLevels,
                               &listening.pianoLevels, &notes.levels}) {
        // Begins anew with each list, so no category may count on cards that another one has
        // shown.
        std::set<const LearningCardSO*> taught;
        for (const auto& level : *levels) {
            CAPTURE(level->name());
            // Added before the check, so a level may ask for the cards that it shows itself. The
            // wrong answers must be known as well, not only the right ones.
            for (const auto& card : level->learningCards) taught.insert(card.get());
            for (const auto* asked : {&level->correctLearningCards, &level->incorrectLearningCards})
                for (const auto& card : *asked) CHECK_MESSAGE(taught.contains(card.get()), card->name());
        }
    }

    std::set<int> taught;
    for (const auto& level : load("Piano")->levels) {
        // Levels without stars neither teach nor are checked.
        if (!level->givesStars()) continue;
        CAPTURE(level->name());
        std::set<int> played;
        for (const std::string& tune : tunesIn(level->folderPath, level->filePath))
            for (const auto& [ticks, pitch] : beginningsIn(tune, level->mainMidiTrackNr))
                played.insert(pitch);
        // A level of this type brings in its notes: all that it plays is known from then on. The
        // other levels may use only what has been gathered by then.
        if (level->levelType == typePianoLS) taught.insert(played.begin(), played.end());
        // Needs both ranges sorted, as sets are. With 60, 62 and 64 taught, a tune of 60 and 64
        // passes and one with 65 fails.
        CHECK(std::ranges::includes(taught, played));
    }
}

TEST_CASE("no two answers of a listening game sound alike") {
    Pupil child;
    std::vector<std::vector<std::string>> games{{}};
    for (const char* card : {"Walking", "Running", "Slow", "Resting"})
        games[0].push_back(fmt::format("tunes/cards/{}.mid.bytes", card));
    for (const auto& [kind, name] : {std::pair("Rhythms", "rhythm"), {"Melodies", "melody"}})
        for (const auto& song :
             std::filesystem::directory_iterator(assets().folder() / fmt::format("tunes/{}/Exercises", kind)))
            games.push_back(tunesIn(song.path().lexically_relative(assets().folder()), name));
    for (const auto& tunes : games) {
        // The beginnings are the key, so two tunes whose notes start alike are the same even if
        // one holds them longer.
        std::map<Beginnings, std::string> heard;
        for (const std::string& tune : tunes) {
            // A key that is there already isn't replaced; emplace returns the earlier entry, which
            // names the tune that sounds the same.
            const auto [same, isNew] = heard.emplace(beginningsIn(tune), tune);
            CHECK_MESSAGE(isNew, tune, " sounds like ", same->second);
        }
    }
}
