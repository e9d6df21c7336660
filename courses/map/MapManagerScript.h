#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "courses/content/KelvaroCourseSO.h"
#include "courses/map/MapPath.h"
#include "courses/musicians/MapBand.h"
#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "shared/KelvaroMapNames.h"

namespace Kelvaro {

class LevelLocationScript;
class PlayerIconMovementScript;
class RewardAnimationScript;
class SkillGameMenu;

/// The map of a course. It builds a node for each level along the landscape's path, plays the course's
/// tune through the audio source beside it, and welcomes the child back from a level.
class MapManagerScript : public engine::Component {
public:
    using NodeTemplate = std::shared_ptr<engine::Template>;

    engine::Ref<KelvaroCourseSO> kelvaroCourse;
    /// Without a course the scene has its own nodes, and progress is kept under this name.
    KelvaroMapNames kelvaroMapName = KelvaroMapNames::IntroMap;
    /// There are four holders of nodes, for instrument, rhythm, melody and keyboard levels. Each stands
    /// beside a landscape of its own, in an object that is shown for that category alone.
    bool useCatagories = false;
    engine::Ref<SkillGameMenu> skillGameGUI;  // with it, such a map opens on its menu

    /// `levelTemplate` serves for each kind that has none of its own.
    NodeTemplate levelTemplate, rewardTemplate, jamTemplate, learningCardTemplate, keyLevelTemplate,
        levelInstrumentTemplate, levelRhythmMelodyTemplate, levelPickOneTemplate, levelMemoryTemplate,
        pianoPlayAlongTemplate, pianoIplayUPlayTemplate, DrumIPlayUPlayTemplate, DrumPlayAlongTemplate,
        pianoFinalPlayAlongTemplate, diplomaCourseFinishedTemplate;

    engine::Ref<PlayerIconMovementScript> playerIcon;
    engine::Ref<RewardAnimationScript> rewardAnimationGO;
    engine::Ref<engine::Label> courseNameIndicator;
    engine::Ref<engine::SceneObject> kelvaroReview;
    engine::Ref<engine::SceneObject> muteMusicGO, musicGO;  // seen while the music rests, and while it plays
    /// Is shown between the reward and the walk to the next level, and then calls for that walk; or none.
    engine::Ref<engine::SceneObject> prize;

    /// What the player's progress is kept under.
    std::string mapName() const;
    /// Holder after holder; the place in this list is the node's `levelNr`.
    const std::vector<engine::Ref<LevelLocationScript>>& nodes() const { return nodes_; }
    const MapPath& path() const { return *path_; }
    void OpenAllLevels();

    // Categories. They go by the number of their holder.

    /// Shows its landscape and nodes, and the avatar walks to what is next there.
    void NavigateToCategory(int type);
    void NavigateToJam(LevelLocationScript& jam);
    void NavigateBack();

    // Arriving.

    /// What the child plays next, among the nodes that are shown; none where all is done.
    std::optional<int> nextToPlay() const;
    /// Back from a level that is where it was played, to be rewarded there; else what is next. Where all is
    /// done the avatar stays where it was.
    int placeToArriveAt() const;
    /// As far as the levels that were played have opened the way, also on another device.
    void raiseTopLevel() const;

    // After a level.

    /// Shows the popup with the stars just won, which pays for them. From then on none is waiting.
    void showReward();
    /// A level of this map has been played, and not been celebrated yet.
    bool isRewardWaiting() const;
    bool isRewarding() const;
    void lateUpdateTotalStars();
    void checkIfWeShouldShowKelvaroReview();
    void moveToNextLocationAfterAJamAndUnlockWindowPresentation();
    /// There is nothing to walk to: a category that is done leads to the menu, any other map says where to
    /// go.
    void leadOn();
    /// The child has chosen a way: what was still to come is dropped.
    void clearMapManagerInvokes();

    // Music.

    void ToggleMuteUnmute();
    /// As the player in use wants it.
    void UpdateMusicStatus();
    void MuteMusic();
    void UnMuteMusic();
    void pauseMidiOnCharacters() { band_.pause(); }
    void resumeMidiOnCharacters() { band_.resume(); }

    void onCreate() override;
    void onEnable() override;
    void onStart() override { run(start()); }
    void onDisable() override;

    FIELDS(kelvaroCourse, kelvaroMapName, useCatagories, skillGameGUI, levelTemplate, rewardTemplate,
           jamTemplate, learningCardTemplate, keyLevelTemplate, levelInstrumentTemplate,
           levelRhythmMelodyTemplate, levelPickOneTemplate, levelMemoryTemplate, pianoPlayAlongTemplate,
           pianoIplayUPlayTemplate, DrumIPlayUPlayTemplate, DrumPlayAlongTemplate,
           pianoFinalPlayAlongTemplate, diplomaCourseFinishedTemplate, playerIcon, rewardAnimationGO,
           courseNameIndicator, kelvaroReview, muteMusicGO, musicGO)
    OPERATIONS(ToggleMuteUnmute, OpenAllLevels)

private:
    /// The child is on the map, and has chosen nothing yet.
    void leaveLevel();
    void noteCourseStart();
    engine::Routine start();
    void prepareArrival();
    void showTitle();
    /// And for the answer to the review prompt that may follow it.
    engine::Routine waitForReward();
    engine::Routine waitAndMoveOn();
    void reportStep() const;

    void SetupKelvaroCourse();
    void buildNodes(engine::SceneObject& holder, const KelvaroCourseSO::Levels& levels);
    const NodeTemplate& templateOfKind(const KelvaroLevelSO& level) const;
    const NodeTemplate& keyboardTemplate(const KelvaroLevelSO& level) const;
    void numberAndPlaceNodes();

    void openCategoryMenu();
    void fillCategoryMenu();
    std::optional<int> categoryInPlay() const;
    bool isInCategory() const;
    void showCategory(int type);
    std::vector<LevelLocationScript*> nodesOfCategory(int type) const;

    std::vector<engine::Ref<engine::SceneObject>> holders_;
    std::vector<engine::Ref<LevelLocationScript>> nodes_;
    engine::Ref<MapPath> path_;
    MapBand band_;
    engine::RoutineHandle walkingOn_;
    bool isBackFromNewLevel_ = false;
};

}  // namespace Kelvaro
