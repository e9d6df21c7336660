#pragma once

#include <memory>
#include <string>
#include <vector>

#include "challenges/steps/JActions.h"
#include "engine/assets/ContentAsset.h"
#include "engine/audio/AudioClip.h"
#include "engine/graphics/Picture.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

using Wendrel::JActions;

/// What a challenge asks, apart from any scene. The lists go by step, and may be shorter than `actions`.
struct JChallengeFields {
    using Sprites = std::vector<std::shared_ptr<engine::Picture>>;

    std::string instructionText;
    std::shared_ptr<engine::AudioClip> instructionAudio;  // or none
    Sprites toolbarItems;                                 // what each step wants from the shelf
    Sprites toolbarItemsExtra;                            // lie beside them
    std::vector<JActions> actions;
    std::vector<bool> anyOrderAllowed;
    bool placementMatchAlwaysTrue = false;  // the right thing counts wherever it lands
    bool highLightSteps = false;            // a small pencil marks each target
    bool sameColorNotAllowed = false;

    FIELDS(instructionText, instructionAudio, toolbarItems, toolbarItemsExtra, actions, anyOrderAllowed,
           placementMatchAlwaysTrue, highLightSteps, sameColorNotAllowed)
};

class JChallengeSO : public engine::ContentAsset, public JChallengeFields {
public:
    bool skipThisChallenge = false;

    MORE_FIELDS(JChallengeFields, skipThisChallenge)
};

/// A thing that was let go, or a number that was tapped.
struct Drop {
    JActions action = JActions::None, secAction = JActions::None;
    std::shared_ptr<engine::Picture> sprite;
    engine::Vec2 point{0};  // in the world
};

/// One instruction in a scene, and how far it has been carried out.
class JChallenge : public engine::Component, public JChallengeFields {
public:
    using Objects = std::vector<engine::Ref<engine::SceneObject>>;

    Objects correctSteps;   // the box of each is where its step's drop belongs
    Objects results;        // shown when the step is done
    bool isForFun = false;  // each step is open again and again, in any order

    int stepCount() const { return int(actions.size()); }
    /// The first that isn't done; none when all are.
    std::optional<int> expectedStep() const;
    /// The step that the drop would complete: the expected one, or one that may come out of order.
    std::optional<int> stepFor(const Drop& drop) const;
    /// Whether it is the right thing for that step, wherever it lands.
    bool fits(int step, const Drop& drop) const;
    void markDone(int step);

    /// None where the step has none.
    engine::SceneObject* target(int step) const;
    engine::SceneObject* result(int step) const;

    MORE_FIELDS(JChallengeFields, correctSteps, results)

private:
    std::optional<int> frontmostAt(engine::Vec3 point, const std::vector<int>& steps) const;
    bool isDone(int step) const { return !isForFun && step < std::ssize(anyOrderUsed) && anyOrderUsed[step]; }

    std::vector<bool> anyOrderUsed;
};

/// Whether one of its picture's pixels lies there, told from its middle. It may be hidden.
bool isDrawnAt(const engine::SceneObject& thing, engine::Vec2 point);

}  // namespace Kelvaro
