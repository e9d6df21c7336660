#pragma once

#include "courses/jam/EndJam.h"
#include "courses/map/ChangeDifficultyIndicator.h"
#include "courses/map/KeyFlight.h"
#include "courses/map/LevelLocationScript.h"
#include "courses/map/MapGuide.h"
#include "courses/map/MapManagerScript.h"
#include "courses/map/ScrollViewKelvaroScript.h"
#include "engine/ui/CanvasGroup.h"

namespace Kelvaro {

/// The child's figure on a map. It decides which nodes are open, hops along the path to the one that is
/// tapped, and opens it: the entry panel of a game, or a gift, card, key or diploma.
///
/// Its object stands beside the landscape; the first child is the figure, with a mascot in it.
class PlayerIconMovementScript : public engine::Component {
public:
    using Node = LevelLocationScript;

    engine::Ref<MapManagerScript> mapManagerScript;
    engine::Ref<ScrollViewKelvaroScript> scrollView;
    engine::Ref<MapGuide> guide;
    engine::Ref<engine::AudioSource> moveSound;
    engine::Ref<engine::SceneObject> levelEntry;
    engine::Ref<engine::SceneObject> learningCardCanvas, diplomaCanvas, confetti;
    engine::Ref<EndJam> endJam;
    engine::Ref<ChangeDifficultyIndicator> changeDifficultyIndicator;
    engine::Ref<KeyFlight> keyFlight;
    engine::Ref<engine::CanvasGroup> mapLayer;  // takes no taps while a gift is handed over

    int currentLevel = 0;  // the node that it stands on, or has passed last
    bool isMoving = false;
    bool didShowReward = false;  // a gift or a card is open; it walks on when that closes

    // The nodes.

    /// There every node stays as the calendar has set it.
    static bool IsCalendarScene();
    /// What is beyond the number of levels becomes the last one.
    static int LevelInRange(int levelNr, int maxLevels);

    bool hasNode(int levelNr) const;
    /// It can be walked to: each category has a path of its own.
    bool isOnItsPath(int levelNr) const;
    Node& currentLocation() const { return node(currentLevel); }
    LevelStars starsOf(int levelNr) const;
    bool isCollectedKey(int levelNr) const;
    int GetLevelGroupTopLevel() const;
    int GetLevelGroupCurrentLevel() const;
    void setLevelPlayed(Node& node) { node.setState(Node::State::Played); }
    /// Unless it is open already.
    void setLevelPlayable(Node& node);

    // Walking, and entering a level.

    /// Also from the middle of another walk. The node opens on arrival.
    void MoveToLocation(Node& level);
    /// Without a walk, and without opening it.
    void standOn(const Node& level);
    /// Where that node is hidden, to the next that isn't. Nowhere beyond the last, nor by itself to a key
    /// that was collected, which would take the child off the map.
    void moveToLevel(int levelNr);
    void moveToNextLevel() { moveToLevel(currentLevel + 1); }
    /// A tap on the figure is one on the node below it.
    void tap();
    /// Tells where to go from here, once a visit.
    void hintNextStep();
    /// Shows and tells it to a child who waits.
    void remind();
    void OpenLevelEntry();
    void updateDifficultyButtons();
    void OpenLevel();
    /// Without a walk or a panel.
    void OpenJam(Node& jamObject);

    // Gift, card, key and diploma.

    void openReward();
    void showReward();
    void openLearningcard();
    void openKey(Node& keyLevel);
    void openDiplomaCourseEnding();
    /// What lay over the map has closed.
    void checkIfWeShouldMoveToNextLevel();
    void goToStartScreen();

    void onStart() override;

    FIELDS(mapManagerScript, scrollView, guide, moveSound, levelEntry, learningCardCanvas, diplomaCanvas,
           confetti, endJam, changeDifficultyIndicator, keyFlight, mapLayer)
    OPERATIONS(tap, hintNextStep, remind, OpenLevel, checkIfWeShouldMoveToNextLevel)

private:
    /// A phrase of the guide; none where a menu lies over the nodes.
    std::string nextStep() const;
    Node& node(int levelNr) const { return *mapManagerScript->nodes().at(levelNr); }
    int levelCount() const { return int(mapManagerScript->nodes().size()); }
    Node::State stateOf(const Node& node) const;
    bool isNextInCategory(const Node& node) const;
    bool isOwnedGift(const Node& node) const;
    void StartPlayerIcon();
    void answerTapsOn(Node& node);
    void showProgress();
    static void updateSideBars();

    engine::Animator& mascot() const;
    void cheer() { mascot().playFromStart("cheer"); }
    void standAt(float way, float jump = 0);
    engine::Routine walkTo(int targetLevel);
    void passNodes(int targetLevel);
    void openCurrentLocation();

    void passFrontier();
    void logCourseFinish() const;

    float way_ = 0;  // along the map's path
    bool isLeaving_ = false;
};

}  // namespace Kelvaro
