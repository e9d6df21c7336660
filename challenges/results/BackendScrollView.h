#pragma once

#include "challenges/recordings/JPlayRecordings.h"
#include "challenges/results/StarPictures.h"
#include "engine/text/Label.h"

namespace Kelvaro {

class BackendScrollViewButton;

/// A level in the list of results.
class jLevelBackend : public engine::Component {
public:
    engine::Ref<engine::Label> levelName;
    int levelNr = 0;
    std::string challengeFolder;  // with what the child was told to do
    engine::Ref<BackendScrollViewButton> backendScrollViewButton;

    /// It can be tapped once it was played.
    void updateLevel();
    void updateName();
    void choose();

    FIELDS(levelName, levelNr, challengeFolder, backendScrollViewButton)
    OPERATIONS(choose)
};

/// The list of results: a `jLevelBackend` on each child.
class BackendScrollViewManager : public engine::Component {
public:
    int levelType = LevelKind::instructions;
    engine::Ref<engine::SceneObject> listenButton;  // only instructions are told of
    engine::Ref<engine::Graphic> backgroundColored;
    std::vector<engine::Color> backgroundLevelTypeColors;
    engine::Ref<BackendScrollViewButton> panel;

    void setLevelType(int newLevelType);
    /// Shows the first level that has a result.
    void updateOpenLevels();
    /// The message of a `JMenuButton`.
    void updateLevelType() { setLevelType(JUserManager::Instance->levelTypeActive); }

    void onStart() override { updateLevelType(); }

    FIELDS(listenButton, backgroundColored, backgroundLevelTypeColors, panel)
    OPERATIONS(setLevelType, updateLevelType)
};

/// The panel with the result of one level.
class BackendScrollViewButton : public engine::Component, public StarPictures {
public:
    std::vector<engine::Ref<engine::SceneObject>> hiddenGOOnStart;  // until a level is chosen
    engine::Ref<engine::SceneObject> nothingPlayedHint;
    engine::Ref<BackendScrollViewManager> backEndGameManager;
    engine::Ref<engine::Label> levelName, time, faults, reReads;
    engine::Ref<engine::Image> image;
    std::shared_ptr<engine::Picture> noImageSprite;
    engine::Ref<JPlayRecordings> playRecordingsButton;
    int selectedLevelNr = 0;

    int checkStarsCountForLevel(int levelNr) const;
    bool wasPlayed(int levelNr) const;
    void updateStatisticForLevel(int levelNr);
    void showDetails(bool areShown);

    MORE_FIELDS(StarPictures, hiddenGOOnStart, nothingPlayedHint, backEndGameManager, levelName, time, faults,
                reReads, image, noImageSprite, playRecordingsButton)

private:
    void showScreenShot();
};

}  // namespace Kelvaro
