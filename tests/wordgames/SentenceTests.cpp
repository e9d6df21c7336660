#include "tests/wordgames/GameTable.h"

using namespace engine;
using namespace Kelvaro;

namespace {

constexpr auto sentenceGame = KelvaroReadingLevelType::Fablink;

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
    CHECK(table.status().faults == 1);

    table.play.tap("bar/go");
    table.play.tap("hintButton");
    table.skip(0.5);
    CHECK(barOf(game) == "go||go.|");
    table.put("on", 1);
    CHECK(game.isRoundOpen());  // the hint only shows its word
    table.put("go", 0);
    CHECK_FALSE(game.isRoundOpen());
    CHECK(table.storedStars() == 1);
}

TEST_CASE("a level takes its five sentences by its number, and has each one read") {
    GameTable table;
    KelvaroReadingLevel& level = table.levelOf(sentenceGame);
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
    level.sentenceDataSO->sentence = {"Hello", "Où  est-il?", "1 2 3 4 5 6 7 8 9 10 11 extraordinarily"};
    level.sentenceDataSO->sceneNr = {"x", "99"};
    table.sitAt(sentenceGame);
    table.playLevel();
    CHECK(table.status().correct == 3);
}
