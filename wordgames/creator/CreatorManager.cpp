/*
 * Turns the lines typed on a page into a level's content and runs that level's scene on top of the
 * form. The Play methods share one path: `read` filters the page into `usable_`, the method fills
 * its level from there, and `play` loads the scene, hides the form and rewires the score board.
 * `unloadAdditiveScene` is the way back to the form. `page_`, `usable_` and `playing_` outlast the
 * call, because later remarks and a replay still need them.
 */
#include "wordgames/creator/CreatorManager.h"

#include "app/GameManagerScript.h"
#include "app/localization/Worded.h"
#include "engine/audio/SpeakingVoice.h"
#include "engine/core/Contains.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/tasks/Tasks.h"
#include "engine/text/Characters.h"
#include "shared/Speech.h"
#include "wordgames/dictionary/CourseWords.h"
#include "wordgames/soup/WordSoupManager.h"
#include "wordgames/status/GameStatusUI.h"

namespace Kelvaro {

using namespace engine;

REGISTER(CreatorManager);

namespace {

/// With picture and sound where the app knows the word.
std::vector<GameplayObject> illustrated(const std::vector<TypedLine>& lines) {
    const std::vector<GameplayObject> known = allPicturedWords();
    std::vector<GameplayObject> found;
    for (const TypedLine& line : lines)
        for (const std::string& word : line) {
            const auto match = std::ranges::find(known, lowerCase(word), &GameplayObject::word);
            found.push_back(match == known.end() ? GameplayObject{word} : *match);
            // The typed spelling replaces the known one: the level's lists hold the typed text,
            // and `GameplayObjects::find` compares exactly.
            found.back().word = word;
            if (!found.back().readName) found.back().readName = spokenWord(word);
        }
    return found;
}

/// In the order of the texts.
std::vector<std::shared_ptr<AudioClip>> spokenClips(const CreatorManager::Script& script) {
    std::vector<std::shared_ptr<AudioClip>> clips;
    for (const auto& [clipName, text] : script) clips.push_back(speak(text, clipName));
    return clips;
}

/// A recorded word, under the name by which a game asks for it.
std::shared_ptr<AudioClip> recordedClip(const std::string& clipName, const std::string& word) {
    const auto recording = recordingOf("words", word);
    if (!recording) return nullptr;
    // Games find a clip by its own name, so the samples go into a new clip with that name and the
    // recording keeps its own.
    return std::make_shared<AudioClip>(clipName, recording->channels(), recording->rate(),
                                       recording->samples());
}

}  // namespace

// The form

void CreatorManager::addMoreLines() {
    if (!form->object().getBelow<CreatorPage>()->addMoreLines())
        formNotice->text = worded("creator_all_lines", "More than {0} lines don't fit.",
                                  std::to_string(CreatorPage::mostLines));
}

void CreatorManager::leave() {
    // Closed pages are asked too, since their text would be lost as well.
    const auto pages = form->object().getAll<CreatorPage>(/*inactiveToo=*/true);
    if (std::ranges::any_of(pages, &CreatorPage::holdsText))
        askLeave->show();
    else
        onLeave();
}

void CreatorManager::selectQuiz(bool isHard, bool hasStories) {
    quizEasyLevel->quizDataSO->hardMode = isHard;
    quizEasyLevel->quizDataSO->storyMode = hasStories;
    // Column 0 is the question, 1 the right answer, 2 to 4 the wrong ones and 5 the story. `typed`
    // returns only the shown columns, packed together, so a story from column 5 arrives as field
    // 3.
    quizPage->resetInputsUI(isHard       ? std::vector{0, 1, 2, 3, 4}
                            : hasStories ? std::vector{0, 1, 2, 5}
                                         : std::vector{0, 1, 2});
}

bool CreatorManager::read(const Page& page, const LineRules& rules) {
    // Both members must be set before `showRemarks`, which writes to the page and judges by the
    // usable lines. The remarks appear even when the result is false.
    page_ = page;
    usable_ = usableLines(page->typed(), rules);
    showRemarks(usable_.leftOut);
    return !usable_.lines.empty();
}

void CreatorManager::showRemarks(const std::vector<LeftOutLine>& leftOut) {
    page_->showRemarks(leftOut);
    // Having no usable line at all takes precedence over some being left out.
    formNotice->text = usable_.lines.empty() ? worded("creator_nothing", "There is nothing to play yet.")
                       : leftOut.empty()     ? ""
                                             : worded("creator_some_left_out", "Some lines were left out.");
    overlayNotice->text = worded("creator_left_out", "Left out.") + " " + describe(leftOut);
    overlayNotice->object().parent()->setActive(!leftOut.empty());
}

// What each game is given

void CreatorManager::PlayWordSoup() {
    if (!read(wordSoupPage, {.mostLines = 8, .mostLetters = 8, .mostWords = 1, .isSpelled = true})) return;
    wordSoupLevel->wordSoupData->wordlist = usable_.column(0);
    run(play(wordSoupLevel));
}

void CreatorManager::PlayWordSpell() {
    if (!read(wordSpellPage, {.mostLines = 6, .mostLetters = 9, .isSpelled = true})) return;
    // `words` refers to the level's own list, so the pictures set below land in the level.
    auto& words = wordSpellLevel->spellingObjects->objects = illustrated(usable_.lines);
    for (GameplayObject& word : words)
        if (!word.displayImage) word.displayImage = unknownWordPicture;
    run(play(wordSpellLevel));
}

void CreatorManager::PlayConnect() {
    if (!read(connectPage, {.mostLines = 9, .mostLetters = 16, .linesPerRound = 3})) return;
    GameplayObjects& set = *connectLevel->catagory;
    set.objects = illustrated(usable_.lines);
    // `find` searches `objects` alone, so the topic needs an entry there to have its picture and
    // sound.
    set.objects.push_back(pairsTopic);
    // The first of every three names the round's topic; filling all of them covers each round.
    set.catagoryNames.assign(usable_.lines.size(), pairsTopic.word);
    set.catagoryObjects = usable_.column(0);
    set.catagory2Objects = usable_.column(1);
    run(play(connectLevel));
}

/// A line is a round: a heading and its three words, twice.
void CreatorManager::PlaySort() {
    // Fields 0 and 4 are the headings, 1 to 3 and 5 to 7 their words. Headings must differ from
    // each other, and so must the six words.
    if (!read(sortPage, {.mostLines = 3, .mostLetters = 14, .distinctFields = {{0, 4}, {1, 2, 3, 5, 6, 7}}}))
        return;
    GameplayObjects& set = *sortLevel->catagory;
    set.objects = illustrated(usable_.lines);
    set.catagoryNames = usable_.column(0);
    set.catagory2Names = usable_.column(4);
    // The level keeps its lists between plays and the loop appends, so they have to start empty.
    set.catagoryObjects = set.catagory2Objects = {};
    for (const TypedLine& line : usable_.lines) {
        // The end is exclusive, so this takes fields 1 to 3. The first line fills entries 0 to 2
        // and the second 3 to 5, in step with one heading per line.
        set.catagoryObjects.insert(set.catagoryObjects.end(), line.begin() + 1, line.begin() + 4);
        set.catagory2Objects.insert(set.catagory2Objects.end(), line.begin() + 5, line.end());
    }
    run(play(sortLevel));
}

void CreatorManager::PlayFablink() {
    if (!read(fabLinkPage, {.mostLines = CreatorPage::mostLines, .mostLetters = 60, .mostWords = 8})) return;
    const auto& sentences = fabLinkLevel->sentenceDataSO->sentence = usable_.column(0);
    Script script;
    const std::string& bank = fabLinkLevel->quizDataSoundsSO->fileName;
    // Names count from 1: with the bank "s" the third sentence is "s3".
    for (int number = 0; const auto& sentence : sentences)
        script.emplace_back(bank + std::to_string(++number), sentence);
    run(play(fabLinkLevel, script));
}

void CreatorManager::PlayQuiz() {
    const bool hasStories = quizEasyLevel->quizDataSO->storyMode;
    // With stories, field 3 is the story and not an answer, so only fields 1 and 2 have to differ.
    const LineRules::Fields answers = hasStories ? LineRules::Fields{1, 2} : LineRules::Fields{1, 2, 3, 4};
    const LineRules rules{.mostLines = hasStories ? 5u : 10u,
                          .mostLetters = 200,
                          .endsAtGap = true,
                          .distinctFields = {answers}};
    if (!read(quizPage, rules)) return;
    run(play(quizEasyLevel, scriptOf(GetQuizDataSo())));
}

/// The level's quiz, filled with what was typed.
const QuizDataSO& CreatorManager::GetQuizDataSo() const {
    // Const covers only this object; the level behind the Ref is overwritten.
    QuizDataSO& quiz = *quizEasyLevel->quizDataSO;
    // An unused list is emptied, which also removes what an earlier quiz left in it. Field 3 feeds
    // either `wrongAnswer2` or `story`, as no quiz choice turns on both modes.
    const auto columnIf = [this](bool isUsed, int field) {
        return isUsed ? usable_.column(field) : TypedLine();
    };
    quiz.questions = usable_.column(0);
    quiz.correctAnswer = usable_.column(1);
    quiz.wrongAnswer = usable_.column(2);
    quiz.wrongAnswer2 = columnIf(quiz.hardMode, 3);
    quiz.wrongAnswer3 = columnIf(quiz.hardMode, 4);
    quiz.story = columnIf(quiz.storyMode, 3);
    return quiz;
}

CreatorManager::Script CreatorManager::scriptOf(const QuizDataSO& quiz) const {
    Script script;
    const auto add = [&](const std::vector<std::string>& texts, const char* ending) {
        for (int number = 0; const std::string& text : texts)
            script.emplace_back(
                fmt::format("{}_{}{}", quizEasyLevel->quizDataSoundsSO->fileName, ++number, ending), text);
    };
    add(quiz.story, "");
    // In story mode the bare name belongs to the story, so questions get a "q". With the bank "b",
    // the second line then gives "b_2", "b_2q", "b_2a" and "b_2b".
    add(quiz.questions, quiz.storyMode ? "q" : "");
    add(quiz.correctAnswer, "a");
    add(quiz.wrongAnswer, "b");
    add(quiz.wrongAnswer2, "c");
    add(quiz.wrongAnswer3, "d");
    return script;
}

// The game on top

Routine CreatorManager::play(Level level, Script script) {
    // Blocks the form while this routine waits, so that it can't start a second game. The failure
    // branch and `unloadAdditiveScene` release it.
    form->interactable = false;
    gettingReady->setActive(!script.empty());  // only speaking takes long
    if (!script.empty()) {
        // Only texts without a recording are spoken. This changes the order of the clips, which is
        // harmless to a search by name.
        Script unrecorded;
        std::vector<std::shared_ptr<AudioClip>> clips;
        for (const auto& [clipName, text] : script)
            if (const auto clip = recordedClip(clipName, text))
                clips.push_back(clip);
            else
                unrecorded.emplace_back(clipName, text);
        // The lambda has its own copy of the script, so the background work doesn't depend on this
        // routine's variables.
        const auto speaking = inBackground([unrecorded] { return spokenClips(unrecorded); });
        co_await until([speaking] { return speaking.isFinished(); });
        std::ranges::copy(speaking.result(), std::back_inserter(clips));
        level->quizDataSoundsSO->audio = clips;
    }
    playing_ = level;
    // Comes before the load, because a word game's scene asks the game manager what to play, as
    // `LevelChoice::current` does.
    if (const auto game = GameManagerScript::instance)
        game->visit(LevelVisit{.mapScene = scenes().activeName(), .isTrial = true}.to(*level, 0));
    const auto load = scenes().load(level->scene, LoadMode::Additive);
    // A failed load must end the wait too, or the form would stay blocked.
    co_await until([load] { return load->isDone || load->hasFailed; });
    gettingReady->hide();
    if (load->hasFailed) {
        form->interactable = true;
        formNotice->text = worded("creator_not_opened", "The game can't be opened.");
        co_return;
    }
    // Set only after success: while this is empty, `unloadAdditiveScene` does nothing.
    additiveScene = level->scene;
    form->object().hide();
    formCamera->hide();  // the game's takes over, also for the overlay
    takeOverGame();
    overlayCanvas->show();
    // Gives the new scene a frame before its placed words are checked.
    co_await nextFrame();
    noteWordsWithoutRoom();

    constexpr float timeToRead = 8;  // seconds
    // Closing the game sooner stops this routine, so it can't hide the notice of a later game.
    co_await seconds(timeToRead);
    overlayNotice->object().parent()->hide();
}

/// A game's ways out lead to a map. Here they don't.
void CreatorManager::takeOverGame() {
    // Every scene played from here needs a `GameStatusUI` with a child "home" and a score board.
    auto& status = *world().find<GameStatusUI>();
    status.object().child("home")->hide();
    JScoreBoard& board = *status.jScoreBoard;
    board.onAgain.bindings.clear();
    board.onContinue.bindings.clear();
    board.onContinue.connect(*this, [this] { unloadAdditiveScene(); });
    board.onAgain.connect(*this, [this] {
        unloadAdditiveScene();
        // Must follow the unloading, which stops this component's routines and would stop the
        // replay too.
        run(replay());
    });
}

void CreatorManager::noteWordsWithoutRoom() {
    const auto* soup = world().find<WordSoupManager>();
    if (!soup) return;
    // `showRemarks` replaces all remarks, so the earlier ones are passed along again.
    std::vector<LeftOutLine> leftOut = usable_.leftOut;
    for (std::size_t i = 0; i < usable_.lines.size(); ++i)
        if (!contains(soup->placedWords, lowerCase(usable_.lines[i][0])))
            leftOut.push_back({usable_.numbers[i], worded("creator_no_room", "No room in this grid.")});
    std::ranges::sort(leftOut, {}, &LeftOutLine::number);
    showRemarks(leftOut);
}

Routine CreatorManager::replay() {
    // The unloading has just released the form, so it is blocked again for the frame in between.
    form->interactable = false;
    co_await nextFrame();  // the old game is gone then
    // No script is needed, as the level's bank still holds the clips from the first play.
    run(play(playing_));
}

void CreatorManager::unloadAdditiveScene() {
    if (additiveScene.empty()) return;
    stopRoutines();
    // The exchange empties the name, so a second call returns at the top.
    scenes().unload(std::exchange(additiveScene, {}));
    overlayCanvas->hide();
    formCamera->show();
    form->object().show();
    form->interactable = true;
}

}  // namespace Kelvaro
