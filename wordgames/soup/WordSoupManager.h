#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "wordgames/content/GameplayObjects.h"
#include "wordgames/content/WordGameData.h"
#include "wordgames/host/GameHost.h"
#include "wordgames/soup/LetterGrid.h"
#include "wordgames/soup/WordSoupItemHandler.h"
#include "wordgames/spelling/modes/ConnectLine.h"
#include "wordgames/status/GameStatusUI.h"

namespace Kelvaro {

/// A word search: the child draws a line over each word of a list. Every word is a round of the scorer.
class WordSoupManager : public engine::Component {
public:
    struct PlacedWordSoupWord {
        std::string word;
        LetterGrid::Cells cells;  // first letter first
    };

    int gridRows = 4, gridCols = 4;
    int maxPlaceWordTries = 5;

    /// By the level's number, for levels without a list of their own. Any word's picture is looked for here.
    std::vector<engine::Ref<GameplayObjects>> wordSoupData;
    engine::Ref<WordSoupData> wordSoupDataExtra;  // the level's own list, or none
    engine::Ref<WordSoupData> rudeWords;
    int selectedLevelIndex = 0;
    bool forceLevelIndex = false;  // it stays as the scene has it

    engine::Ref<engine::SceneObject> wordGrid, placedWordList, foundWordsLines;
    std::shared_ptr<engine::Template> letterTemplate, placedWordTemplate, foundLineTemplate;
    std::vector<engine::Color> lineColors;  // in turn
    engine::Ref<ConnectLine> dragLine;      // hidden; each finger gets a copy
    engine::Ref<engine::AudioSource> pop;   // ticks as a selection changes
    engine::Ref<GameStatusUI> gameStatusUI;
    engine::Ref<GameHost> host;

    /// What the next grid is made of. Capitals, blanks and empty lines do no harm.
    std::vector<std::string> words;
    std::vector<std::string> placedWords, foundWords;     // in lower case
    std::vector<PlacedWordSoupWord> placedWordSoupWords;  // those not yet found
    std::vector<engine::Ref<WordSoupItemHandler>> cells;  // row by row

    bool isWon() const { return !foundWords.empty() && placedWordSoupWords.empty(); }
    WordSoupItemHandler& cellAt(LetterGrid::Cell cell) const { return *cells.at(letters_.indexOf(cell)); }

    /// Makes a new grid, of the level's words or of `words` as they are.
    void resetGame(bool getNewWords);
    void RestartLevel();
    void getHint();
    void victory();

    ConnectLine& beginLine(WordSoupItemHandler& first);
    /// Lights what the lines lie over that are being drawn.
    void showSelections();
    /// Scores what a line was drawn over, forwards or backwards. A single letter is no try, unless it is a
    /// word.
    void check(const WordSoupItemHandler::Selection& selection);
    void didNotFindWord();
    /// As it was given, and with picture and sound, where a set of the scene has them.
    GameplayObject getWordData(const std::string& word) const;

    void onStart() override;

    FIELDS(gridRows, gridCols, maxPlaceWordTries, wordSoupData, rudeWords, selectedLevelIndex,
           forceLevelIndex, wordGrid, placedWordList, foundWordsLines, letterTemplate, placedWordTemplate,
           foundLineTemplate, lineColors, dragLine, pop, gameStatusUI, host)
    OPERATIONS(RestartLevel, getHint)

private:
    void fillWordsFromData();
    void resetGrid();
    void resetWordList();
    void placeWords(std::vector<std::string> shuffled);
    void printOutGrid() const;
    void makeCells();
    void makeWordList();
    void foundWord(const std::string& word, const WordSoupItemHandler::Selection& selection);
    void markAsFound(const std::string& word, const WordSoupItemHandler::Selection& selection);
    engine::Routine correctWordFound(Narrator::Clip readName);
    /// The one that is hidden just there, or else any that the letters spell; or none.
    std::string wordUnder(const WordSoupItemHandler::Selection& selection) const;
    Gesture nextGesture() const;

    LetterGrid letters_;
    std::vector<PlacedWordSoupWord> hidden_;  // also those that were found
};

}  // namespace Kelvaro
