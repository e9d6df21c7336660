#pragma once

#include <memory>
#include <string>
#include <vector>

#include "courses/content/KelvaroLevelSO.h"
#include "courses/map/MapPath.h"
#include "engine/animation/Animator.h"
#include "engine/core/Event.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"
#include "playerdata/records/JLevelProgress.h"

namespace Kelvaro {

/// One node of a map: the button of a level, with its number and its stars. The map gives it its level,
/// the avatar its state.
class LevelLocationScript : public engine::Component {
public:
    using LevelTypeEnum = SharedUtil::LevelTypeEnum;

    enum class State { Locked, Playable, Played };

    engine::Ref<KelvaroLevelSO> kelvaroLevel;
    int levelNr = 0;         // among all nodes of the map, from 0; progress is kept under it
    int displayLevelNr = 1;  // gifts, cards and keys aren't counted
    engine::Ref<MapPath> path;
    float way = 0;  // how far along that it lies
    std::string jamSceneName;
    bool fixedContrabassMidi = false;

    engine::Ref<engine::Image> outerImage, innerImage;  // the ring, in the colour of its kind, and the face
    std::shared_ptr<engine::Picture> lockedFace, playableFace, playedFace;
    engine::Ref<engine::Label> number;
    engine::Ref<engine::Image> icon;  // shown in the entry panel in place of the picture of its kind
    engine::Ref<engine::SceneObject> lock;
    engine::Ref<engine::Animator> animator;  // as in animations/map-node.json
    std::vector<engine::Ref<engine::Image>> stars;
    engine::Ref<engine::SceneObject> starsOuterImage;  // holds them
    std::shared_ptr<engine::Picture> filledStar;
    int levelStarCount = 0;
    engine::Ref<engine::Image> kelvaroCharacterSVGImage;                    // a badge of its musician
    std::vector<std::shared_ptr<engine::Picture>> kelvaroCharactersAssets;  // by `KelvaroCharacter`

    /// It was tapped while open, or while locked.
    engine::Event<> onChosen, onRefused;

    static bool IsScrollLevelType(LevelTypeEnum type);

    LevelTypeEnum levelType() const { return kelvaroLevel ? kelvaroLevel->levelType : LevelTypeEnum{}; }
    /// Makes its level the chosen one: only by way of the game manager does that reach its scene.
    void handOver() const;

    /// Name, number, colour and badge, from its level.
    void UpdateLevelInfo();
    State state() const { return state_; }
    void setState(State state);
    void showStars(LevelStars earned);
    void tap();

    FIELDS(kelvaroLevel, jamSceneName, fixedContrabassMidi, outerImage, innerImage, lockedFace, playableFace,
           playedFace, number, icon, lock, animator, stars, starsOuterImage, filledStar,
           kelvaroCharacterSVGImage, kelvaroCharactersAssets, onRefused)
    OPERATIONS(tap)

private:
    void updateBadge();

    State state_ = State::Locked;
};

}  // namespace Kelvaro
