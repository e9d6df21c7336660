/*
 * Supplies the steps from which the song games build their rounds: loading the level's songs,
 * choosing options and a right answer, and getting instruments and buttons ready. A round first
 * gets its options from randomOptions() or optionsFrom() and passes them to offer(), which writes
 * them to the shared gameRound(). notationFiles() and the next random draw read them from there.
 */
#include "skillgames/listening/SongGame.h"

#include "engine/scene/World.h"
#include "skillgames/answers/MusicOptionsPanel.h"

using namespace engine;

namespace Kelvaro::SkillGame {

using Util::GameHelper;

namespace {

SongGame::Numbers songPool() {
    return GameHelper::LoadMidiOptionsStatic(SongGame::gameRound().skillGameMidi);
}

int shownAnswers() { return int(GameHelper::findAllPlayerOptionButtons().size()); }

}  // namespace

void SongGame::setUpWith(Things shown) {
    loadAllMidisAndImagesWithPath(gameManagerScript().currentFolderPath, gameManagerScript().currentFilePath);
    // Null entries are skipped, so a stage may lack some of its things. Showing comes before
    // SetupCharacterScripts(), which looks for the musicians among them.
    for (const auto& thing : shown)
        if (thing) thing->show();
    SetupCharacterScripts();
}

void SongGame::layOutOptions(int cols, int rows) {
    MusicOptionsPanel& optionsPanel = *Ref(world().find<MusicOptionsPanel>());
    optionsPanel.SetSettings(cols, rows);
    optionsPanel.SetupOptions();
}

// Only exactly 3 gives three answers; difficulty 4 gives two again.
int SongGame::optionCount() { return gameManagerScript().currentDifficulty == 3 ? 3 : 2; }

SongGame::Numbers SongGame::randomOptions() {
    return GameHelper::chooseRandomlyFromPool(shownAnswers(), songPool(), gameRound().randomlyChosenOptions);
}

SongGame::Numbers SongGame::optionsFrom(int first) {
    const Numbers pool = songPool();
    // Must stay ahead of the loop, where an empty pool would mean a remainder by zero.
    if (pool.empty()) throw std::runtime_error("the level has no songs");
    Numbers options = GameHelper::chooseNonRandomlyFromPool(shownAnswers(), pool, first);
    // Turns running numbers into pool entries and wraps them: in a pool of 5, number 4 gives the
    // last entry and number 5 the first.
    for (int& option : options) option = pool[option % pool.size()];
    return options;
}

void SongGame::offer(const Numbers& options) {
    SkillGameRound& round = gameRound();
    round.correctlyGuessedAnswers = 0;
    round.randomlyChosenOptions = options;
    // The previous right answer goes in as the one to avoid, so it must not be cleared before this
    // call.
    round.correctOption = GameHelper::chooseRandomlyFromPool(1, options, round.correctOption);
}

std::vector<std::string> SongGame::notationFiles() {
    return GameHelper::getCertainNotationSvgFromArray(gameRound().randomlyChosenOptions,
                                                      gameRound().skillaGameMidiResourcePath);
}

void SongGame::prepareToListen() {
    const Numbers& instruments = gameManagerScript().instrumentNrInList;
    changeMidiInstruments(instruments, &instrumentList());
    GameHelper::changeToInstrumentGraphics(instruments, instrumentList());
    disableAllOptionsButtons();
    resetUserButtonAnimation();
}

Routine SongGame::enableButtonsWithSong() {
    // Waits until the music is due before it starts to wait for the first note.
    co_await seconds(leadIn);
    co_await enableButtonsWithFirstNote();
}

void SongGame::addScore() {
    for (auto* rig : characterScripts()->rigs()) rig->RightAnswer();
    SkillGameManagerBase::addScore();
}

}  // namespace Kelvaro::SkillGame
