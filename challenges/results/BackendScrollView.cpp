/*
 * Shows the selected user's results for one way to play and one level at a time.
 * `BackendScrollViewManager` holds the way to play, which the panel reads from it. When that
 * changes, each level's button is updated and the first level that was played is chosen; if there
 * is none, the panel hides its details. A chosen level hands its name, folder and number to the
 * panel, which then fills in recordings, figures, stars and screenshot.
 */
#include "challenges/results/BackendScrollView.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/graphics/pictures/BitmapFiles.h"

namespace Kelvaro {

using namespace engine;

REGISTER(jLevelBackend);
REGISTER(BackendScrollViewManager);
REGISTER(BackendScrollViewButton);

void jLevelBackend::updateLevel() {
    get<Button>()->interactable = backendScrollViewButton->wasPlayed(levelNr);
}

void jLevelBackend::updateName() { backendScrollViewButton->levelName->text = levelName->text; }

void jLevelBackend::choose() {
    updateName();
    // Set before the statistics are updated, because that call asks the same object for the
    // level's recordings.
    backendScrollViewButton->playRecordingsButton->challengeFolder = challengeFolder;
    backendScrollViewButton->updateStatisticForLevel(levelNr);
}

void BackendScrollViewManager::setLevelType(int newLevelType) {
    // Has to come first: `updateOpenLevels` leads to `wasPlayed`, which reads it.
    levelType = newLevelType;
    listenButton->setActive(levelType == LevelKind::instructions);
    // `at` throws for a kind that has no colour, so the list needs one for each, in the order of
    // `LevelKind`.
    backgroundColored->color = backgroundLevelTypeColors.at(levelType);
    updateOpenLevels();
}

void BackendScrollViewManager::updateOpenLevels() {
    const auto levels = object().getAll<jLevelBackend>();
    // All buttons are brought up to date before the search, which goes by `interactable`.
    for (auto* level : levels) level->updateLevel();
    const auto first =
        std::ranges::find_if(levels, [](jLevelBackend* level) { return level->get<Button>()->interactable; });
    if (first == levels.end()) return panel->showDetails(false);
    (*first)->choose();
}

int BackendScrollViewButton::checkStarsCountForLevel(int levelNr) const {
    return int(std::ranges::count(starsOfSelectedUser(backEndGameManager->levelType, levelNr), 1));
}

/// With a star or without, or left as soon as the child had told something.
bool BackendScrollViewButton::wasPlayed(int levelNr) const {
    // Any one of three signs is enough: a star, a recording (for instructions alone), or time
    // spent in the level. Without a selected user the last one counts as no.
    const int kind = backEndGameManager->levelType;
    if (checkStarsCountForLevel(levelNr) > 0) return true;
    if (kind == LevelKind::instructions && playRecordingsButton->hasRecordings(levelNr)) return true;
    const auto& manager = JUserManager::Instance;
    return manager && manager->selectedUser &&
           manager->selectedUser->statisticsOf(kind, levelNr).timeInLevel > 0;
}

void BackendScrollViewButton::showDetails(bool areShown) {
    for (const auto& part : hiddenGOOnStart) part->setActive(areShown);
    nothingPlayedHint->setActive(!areShown);
}

void BackendScrollViewButton::updateStatisticForLevel(int levelNr) {
    showDetails(true);
    selectedLevelNr = levelNr;
    playRecordingsButton->loadAndPlayAllRecordsForLevel(levelNr);
    const auto& manager = JUserManager::Instance;
    if (!manager || !manager->selectedUser) return;

    const int kind = backEndGameManager->levelType;
    const JUserVariable statistics = manager->selectedUser->statisticsOf(kind, levelNr);
    // Seven significant digits without trailing zeros: 12.5 shows as "12.5 sek".
    time->text = fmt::format("{:.7g} sek", statistics.timeInLevel);
    faults->text = std::to_string(statistics.faultsInLevel);
    reReads->text = std::to_string(statistics.reReadsInLevel);
    checkStarsForLevel(kind, levelNr);
    for (auto* slot : object().getAll<JPlayRecordingsBackendButton>()) slot->updateRecording();
    playRecordingsButton->get<Button>()->interactable = playRecordingsButton->audioClipFound();
    showScreenShot();
}

/// At once, so that it can't arrive after another level was chosen.
void BackendScrollViewButton::showScreenShot() {
    // Set first, so that no early return or failed decoding leaves the picture of another level.
    // The caller has already made sure that `JUserManager::Instance` exists.
    image->picture = noImageSprite;
    const auto folder = JUserManager::Instance->folder();
    if (!folder) return;
    // Once there was one for all three ways to play.
    auto file = files().read(folder->screenshot(selectedLevelNr + 1, backEndGameManager->levelType));
    // Levels count from 0 but screenshots from 1, so level 0 looks for number 1.
    if (!file) file = files().read(folder->screenshot(selectedLevelNr + 1, LevelKind::instructions));
    if (!file) return;
    // A damaged picture costs a warning in the log, and the rest of the panel stays usable.
    try {
        image->picture = Picture::fromBitmap(
            decodeBitmap({reinterpret_cast<const std::uint8_t*>(file->data()), file->size()}));
    } catch (const std::runtime_error& error) {
        logWarning("BackendScrollViewButton.showScreenShot - {0}", error.what());
    }
}

}  // namespace Kelvaro
