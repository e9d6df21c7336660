/*
 * Decides which step of a challenge a drop completes. `stepFor` gathers the open steps that the
 * drop `fits` by kind and picture, then chooses among them by place: first a result whose pixels
 * lie under the point, then `placeUnder` on the targets. Finding a step changes nothing; the
 * caller has to pass it to `markDone`, and `expectedStep` moves on from there.
 */
#include "challenges/steps/JChallenge.h"

#include "engine/ui/Image.h"
#include "engine/ui/PlaceUnder.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JChallengeSO);
REGISTER(JChallenge);

bool isDrawnAt(const SceneObject& thing, Vec2 point) {
    const Image* image = thing.get<Image>();
    const Vec2 size = thing.get<Box>()->size, place = point + size / 2.f;
    if (!image || !image->picture || !Rect{Vec2(0), size}.contains(place)) return false;
    const Bitmap pixels = image->picture->pixels(int(size.x), int(size.y));
    // The size itself, such as 80 in a picture 80 wide, is one past the last pixel, so it becomes
    // 79.
    const int x = std::min(int(place.x), pixels.width - 1), y = std::min(int(place.y), pixels.height - 1);
    return pixels.colorAt(x, pixels.height - 1 - y).a > 0.5f;
}

SceneObject* JChallenge::target(int step) const {
    return step < std::ssize(correctSteps) ? correctSteps[step].get() : nullptr;
}

SceneObject* JChallenge::result(int step) const {
    return step < std::ssize(results) ? results[step].get() : nullptr;
}

std::optional<int> JChallenge::expectedStep() const {
    // While `isForFun` is set no step counts as done, so this gives 0 for any challenge that has
    // steps.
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
    // Either kind will do: a pencil with `ColorRed` and `ColorFree` fits a step that wants one or
    // the other.
    if (drop.action == JActions::DragToolbarItemExtra || (drop.action != wanted && drop.secAction != wanted))
        return false;
    const bool isFromToolbar = drop.action == JActions::DragToolbarItem || drop.action == JActions::Count;
    return !isFromToolbar || step >= std::ssize(toolbarItems) || toolbarItems[step] == drop.sprite;
}

std::optional<int> JChallenge::stepFor(const Drop& drop) const {
    const std::optional<int> expected = expectedStep();
    // A list shorter than `actions` is ignored as a whole, and the steps then go in order.
    const bool hasAnyOrder = anyOrderAllowed.size() >= actions.size();
    std::vector<int> fitting;
    for (int step = 0; step < stepCount(); ++step) {
        const bool isOpen =
            isForFun || step == expected || (hasAnyOrder && anyOrderAllowed[step] && !isDone(step));
        if (!isOpen || !fits(step, drop)) continue;
        if (placementMatchAlwaysTrue || actions[step] == JActions::Count) return step;
        fitting.push_back(step);
    }
    const Vec3 point(drop.point, 0);
    if (const auto touched = frontmostAt(point, fitting)) return touched;
    return placeUnder(point, fitting, [this](int step) { return target(step); });
}

/// A pencil's tip may lie within the boxes of several things.
std::optional<int> JChallenge::frontmostAt(Vec3 point, const std::vector<int>& steps) const {
    std::optional<int> found;
    // Where drawn results overlap, the highest sibling index wins.
    for (const int step : steps)
        if (IsColorAction(actions[step]) && result(step) &&
            isDrawnAt(*result(step), Vec2(target(step)->transform.toLocal(point))) &&
            (!found || result(step)->siblingIndex() > result(*found)->siblingIndex()))
            found = step;
    return found;
}

}  // namespace Kelvaro
