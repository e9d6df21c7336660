#pragma once

#include <string>
#include <vector>

#include "courses/content/KelvaroCourseSO.h"

namespace Kelvaro {

/// All that one visit to a map, or to a level, has to know. `GameManagerScript::visit` takes it as a whole,
/// so nothing of the visit before is left in it:
///
///     game.visit(LevelVisit::onMapOf(course));
///     game.visit(game.currentVisit().to(level, levelNr));
struct LevelVisit {
    // Where from.

    engine::Ref<KelvaroCourseSO> kelvaroCourse;  // whose map is open or was open last
    std::string selectedMapName = "IntroMap";  // progress is kept under it: the course's id, if there is one
    std::string mapScene;                      // to go back to; empty: the start screen
    bool isTrial = false;                      // a grown-up has a look: nothing is kept

    // What is played, and what games read of it. On a map that has just been opened it is nothing yet.

    engine::Ref<KelvaroLevelSO> kelvaroLevel;
    int selectedLevelNr = 0;  // within the map
    SharedUtil::LevelTypeEnum selectedSkillGametype{};
    std::string currentFolderPath, currentFilePath;  // of the level's music
    int currentDifficulty = 0;
    bool useUserSettingsDifficulty = true;  // the player's own is added to the level's
    int mainInstrumentNrInList = -1;
    std::vector<int> instrumentNrInList;
    KelvaroCharacterInstruments mainInstrument = KelvaroCharacterInstruments::None;
    std::vector<KelvaroCharacterInstruments> usedInstruments;
    int mainMidiTrackNr = 0, instrumentsFromTrackNr = 0;
    bool fixedContrabassMidi = false;
    std::string jamSceneName = "JamScene1";

    static LevelVisit onMapOf(KelvaroCourseSO& course);
    /// From the same place.
    LevelVisit to(KelvaroLevelSO& level, int levelNr) const;
    /// Stars and tokens of this visit have a place to be kept.
    bool keepsProgress() const { return !isTrial && !mapScene.empty(); }
};

}  // namespace Kelvaro
