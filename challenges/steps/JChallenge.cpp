#include "challenges/steps/JChallenge.h"

#include <limits>

#include "engine/ui/Box.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JChallengeSO);
REGISTER(JChallenge);

bool covers(const SceneObject* object, Vec2 point) {
    const Box* box = object ? object->get<Box>() : nullptr;
    return box && box->area().contains(Vec2(object->transform.toLocal(Vec3(point, 0))));
}

SceneObject* JChallenge::target(int step) const {
    return step < std::ssize(correctSteps) ? correctSteps[step].get() : nullptr;
}

SceneObject* JChallenge::result(int step) const {
    return step < std::ssize(results) ? results[step].get() : nullptr;
}

std::optional<int> JChallenge::expectedStep() const {
    for (int step = 0; step < stepCount(); ++step)
        if (!isDone(step)) return step;
    return std::nullopt;
}

void JChallenge::markDone(int step) {
    anyOrderUsed.resize(actions.size());
    anyOrderUsed[step] = true;
}

bool JChallenge::fits(int step, const Drop& drop) const {
    const JActions wanted = actions[step];
    if (drop.action == JActions::DragToolbarItemExtra || (drop.action != wanted && drop.secAction != wanted))
        return false;
    const bool isFromToolbar = drop.action == JActions::DragToolbarItem || drop.action == JActions::Count;
    return !isFromToolbar || step >= std::ssize(toolbarItems) || toolbarItems[step] == drop.sprite;
}

std::optional<int> JChallenge::stepFor(const Drop& drop) const {
    const std::optional<int> expected = expectedStep();
    const bool hasAnyOrder = anyOrderAllowed.size() >= actions.size();
    std::optional<int> found;
    float nearest = std::numeric_limits<float>::max();
    for (int step = 0; step < stepCount(); ++step) {
        const bool isOpen =
            isForFun || step == expected || (hasAnyOrder && anyOrderAllowed[step] && !isDone(step));
        if (!isOpen || !fits(step, drop)) continue;
        if (placementMatchAlwaysTrue || actions[step] == JActions::Count) return step;
        if (!covers(target(step), drop.point)) continue;
        // Where targets overlap, the child means the one whose middle is nearer.
        const float distance = glm::distance(drop.point, Vec2(target(step)->transform.position()));
        if (distance < nearest) std::tie(found, nearest) = std::pair(step, distance);
    }
    return found;
}

}  // namespace Kelvaro
