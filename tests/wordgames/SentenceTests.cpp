/*
 * Builds sentences by moving words between a pool and the slots of a bar, and compares the whole
 * bar as one string. Tests write their sentences into the level's data before sitAt opens it, then
 * move words with put, with drags, or with single steps of hold, move and release where the
 * finger's path matters. The closing mark belongs to the last slot and not to a word, so expected
 * bars end in it even while that slot is empty.
 */
#include "shared/Speech.h"
#include "tests/wordgames/GameTable.h"

using namespace engine;
using namespace Kelvaro;

namespace {

constexpr auto sentenceGame = KelvaroReadingLevelType::Fablink;

// Puts a "|" after each slot's text, so an empty slot shows as nothing before its bar: "go||go.|"
// is three slots with the middle one empty.
std::string barOf(const SentenceGameManager& game) {
    std::string bar;
    for (const auto& slot : game.slots) bar += slot->textField->text + "|";
    return bar;
}

}  // namespace

TEST_CASE("words go in and out of the sentence bar, and a wrong sentence stays to be put right") {
    GameTable table;
    table.levelOf(sentenceGame).sentenceDataSO->sentence = {"go on go"};
    table.sitAt(sentenceGame);
    const SentenceGameManager& game = table.sentences();
    CHECK(barOf(game) == "||    .|");
    table.put("go", 0);
    table.put("on", 0);  // sends the other back
    table.put("go", 1);
    table.put("go", 2);
    CHECK(barOf(game) == "on|go|go.|");
    // The third word fills the bar, and only then is the sentence judged: one fault, and the words
    // stay where they are.
    CHECK(table.status().faults == 1);

    const Rect word = table.play.placeOf("bar/go");
    table.play.hold(1, "bar/go");
    table.play.move(1, "pictures");  // and thinks again
    table.play.move(1, word.center());
    table.play.release(1);
    CHECK(barOf(game) == "on|go|go.|");
    table.play.hold(1, "bar/go");
    table.play.move(1, word.center() + Vec2(30, 10));  // a tap that slips
    table.play.release(1);
    table.play.tap("hintButton");
    table.skip(0.5);
    // The slipped tap took "go" out of the middle. The hint then showed the right first word in
    // slot 0, where "on" had been.
    CHECK(barOf(game) == "go||go.|");
    table.put("on", 1);
    CHECK(game.isRoundOpen());  // the hint only shows its word
    table.put("go", 0);
    CHECK_FALSE(game.isRoundOpen());
    CHECK(table.storedStars() == 1);
}

TEST_CASE("the picture stays above the sentence bar when the window gets another shape") {
    GameTable table;
    table.play.resize(240, 180);
    table.sitAt(sentenceGame);
    table.play.resize(320, 180);
    table.skip(0.5);
    // y grows upwards, so the picture's lower edge has to lie above the bar's upper edge.
    CHECK(table.play.placeOf("pictures/frame").min.y > table.play.placeOf("bar").max().y);
}

TEST_CASE("a tap that slips takes a long word out, though its slot shrinks away from the finger") {
    GameTable table;
    table.levelOf(sentenceGame).sentenceDataSO->sentence = {"Lighthouses shine"};
    table.sitAt(sentenceGame);
    table.put("Lighthouses", 0);
    // The finger goes down 50 from the slot's right edge and slips 30 towards it. Once the slot
    // shrinks, that point may lie outside, and the word must come out all the same.
    const Vec2 end = table.play.placeOf("bar/Lighthouses").max() - Vec2(20);
    table.play.hold(1, table.play.placeName(end - Vec2(30, 0)));
    table.play.move(1, end);
    table.skip(0.2);
    table.play.release(1);
    CHECK(barOf(table.sentences()) == "|    .|");
}

TEST_CASE("placed words are said when they are touched, are dragged on, and a hint's word is to hand") {
    GameTable table;
    table.levelOf(sentenceGame).sentenceDataSO->sentence = {"We swim fast"};
    table.sitAt(sentenceGame);
    const SentenceGameManager& game = table.sentences();
    table.put("swim", 0);
    table.put("fast", 1);
    table.put("We", 2);
    CHECK(barOf(game) == "swim|fast|We.|");
    table.skip(8.5);
    table.play.see("hand");  // shows a way out
    table.play.hold(1, "bar/fast");
    CHECK(game.host->narrator->isSaying(spokenWord("fast")));
    table.play.move(1, "bar/We");
    table.play.release(1);
    // "fast" takes the place of "We" and gets the full stop there, while "We" goes back to the
    // pool.
    CHECK(barOf(game) == "swim||fast.|");
    table.skip(0.5);
    table.play.see("pool/place/We");

    table.put("We", 1);
    table.play.tap("hintButton");
    table.skip(0.5);
    // The hint needs "We" in slot 0, so it sends "swim" away and also frees the "We" that lay in
    // slot 1. Otherwise the child would have no such word to drag.
    CHECK(barOf(game) == "We||fast.|");
    // The slot still goes by its empty name, since the hint only shows a word there.
    table.play.drag("pool/place/We", "bar/Empty Slot 0");
    table.skip(0.5);
    table.put("swim", 1);
    CHECK_FALSE(game.isRoundOpen());
}

TEST_CASE("a word is right with or without its capital, and is written as its place has it") {
    GameTable table;
    table.levelOf(sentenceGame).sentenceDataSO->sentence = {"The sea and the sun"};
    table.sitAt(sentenceGame);
    // The two spellings are placed crosswise, "the" first and "The" fourth. Each slot then shows
    // the spelling of its own place, and neither counts as a fault.
    table.put("the", 0);
    table.play.tap("hintButton");
    for (const auto& [word, slot] : {std::pair("sea", 1), {"and", 2}, {"The", 3}, {"sun", 4}})
        table.put(word, slot);
    CHECK(barOf(table.sentences()) == "The|sea|and|the|sun.|");
    CHECK(table.status().faults == 0);
}

TEST_CASE("the sentence's own mark ends the bar, whichever word lies last") {
    GameTable table;
    // The mark may follow a blank, and it may be longer than one character.
    for (const auto& [sentence, mark] :
         {std::pair("Can we swim?", "?"), {"We can swim !", "!"}, {"We can swim...", "..."}}) {
        table.levelOf(sentenceGame).sentenceDataSO->sentence = {sentence};
        table.sitAt(sentenceGame);
        const SentenceGameManager& game = table.sentences();
        const std::string end = mark + std::string("|");
        CHECK(barOf(game) == "||    " + end);
        table.put("swim", 0);
        // The sentence's first word goes into the last slot: for "Can we swim?" the bar reads
        // "swim||Can?|". playRound then has to sort this out.
        table.put(game.currentWords[0], 2);
        CHECK(barOf(game) == "swim||" + game.currentWords[0] + end);
        table.playRound();
        CHECK(barOf(game) == game.currentWords[0] + "|" + game.currentWords[1] + "|swim" + end);
        CHECK_FALSE(game.isRoundOpen());
    }
}

TEST_CASE("a level takes its five sentences by its number, and has each one read") {
    GameTable table;
    KelvaroReadingLevel& level = table.levelOf(sentenceGame);
    // resize adds "We swim" only for the new entries up to 15 and leaves earlier ones as they are.
    // Level number 2 begins at 2 * 5 = 10, the entry that is changed next.
    level.sentenceDataSO->sentence.resize(15, "We swim");
    level.sentenceDataSO->sentence[10] = "We dig";
    table.sitAt(sentenceGame, 2);
    CHECK(table.sentences().currentSentence == "We dig");
    table.play.missing("pictures");

    table.sitAt(sentenceGame, 3);
    table.play.see("picture1");
    table.playRound();
    CHECK(table.sentences().host->narrator->isSaying(
        level.quizDataSoundsSO->findAudioClip("seaside-sentences-11")));
}

TEST_CASE("typed sentences of any shape can be built") {
    GameTable table;
    KelvaroReadingLevel& level = table.levelOf(sentenceGame);
    level.useQuestionsInOrder = true;
    // One word alone, a doubled blank with an accented letter, and a dozen words that end in a
    // long one.
    level.sentenceDataSO->sentence = {"Hello", "Où  est-il?", "1 2 3 4 5 6 7 8 9 10 11 extraordinarily"};
    // This list is shorter than the sentences and holds an entry that is no number. Neither may
    // keep a sentence from being built.
    level.sentenceDataSO->sceneNr = {"x", "99"};
    table.sitAt(sentenceGame);
    table.playLevel();
    CHECK(table.status().correct == 3);
}
