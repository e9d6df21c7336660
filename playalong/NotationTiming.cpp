/*
 * Builds the time line of a notation and answers questions about it. `InitTimingCurve` collects
 * the nodes and maps ticks to node indexes, without needing any places. Once the page is laid out,
 * `placeTimeNodes` measures the nodes and maps ticks to left edges, and `simplifyTimingCurve` may
 * then thin out the nodes. Lookups go from a tick to a fractional index, and from there to the
 * nodes on either side. Indexes into `sortedNoteBaseList` and `timeNodes` are not interchangeable,
 * since the second leaves out unlinked notes and may end in a bar line.
 */
#include "playalong/NotationTiming.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "notation/Measuring.h"

namespace Kelvaro::Notation {

namespace {

/// A note counts from its head on; a bar line has none.
Bounds layoutBoundsOf(const ITimeNode& timeNode) {
    // Without a scene node there is nothing to measure, so the stored `position` serves as a box
    // without size.
    if (!timeNode.node()) return {timeNode.position, Vec3(0)};
    const SceneObject& object = timeNode.node()->object();
    const auto head = NotationHelper::ColliderGameObjectBounds(object);
    return head && !NotationHelper::IsZeroBounds(*head)
               ? *head
               : NotationHelper::estimateGameObjectBounds(object, true);
}

Vec3 alignedIn(const Bounds& box, NotationTiming::TimeNodeAlignX align) {
    using enum NotationTiming::TimeNodeAlignX;
    return box.center + Vec3(align == LEFT ? -box.extents.x : align == RIGHT ? box.extents.x : 0, 0, 0);
}

double curveTimeOf(const ITimeNode& timeNode) {
    return double(timeNode.absoluteTicks()) / NotationTiming::ticksDivider;
}

/// The index of the first from `start` on whose tick is such; the list's length where there is none.
int firstWhose(const std::vector<Ref<NoteBase>>& events, int start, auto&& isSuch) {
    while (start < std::ssize(events) && !isSuch(double(events[start]->ticksOn))) ++start;
    return start;
}

}  // namespace

void NotationTiming::InitTimingCurve(const NotationData& notation) {
    clearTimeNodes();
    // This must follow `clearTimeNodes`, which resets the whole object. It lets
    // `SortedNoteBaseListCount` tell an empty notation, 0, from one not yet read, -1.
    hasTiming_ = true;
    Ticks end = 0;
    for (NoteBase* event : notation.FindSortedNoteBaseList()) {
        sortedNoteBaseList.push_back(event);
        if (const Note* note = event->IsNote(); note && !note->midiEventNoteOnValid) continue;
        timeNodes.push_back(event);
        // The last event to begin needn't be the last to end: if one ends at 960 and a later one
        // at 720, the end is 960.
        end = std::max(end, event->ticksOff);
    }
    const Measure* last = notation.TryFindLastMeasure();
    if (!last) engine::logWarning("Missing last Measure");
    // The closing bar line gets the tick where the last sound or rest ends, so the way from the
    // last note to the end has a node to run to. Without one, `totalTicks` stays 0.
    if (BarLineAttr* closing = last ? last->getBarLineAttrRight() : nullptr; closing && !timeNodes.empty()) {
        closing->ticksOn = end;
        totalTicks = float(end);
        timeNodes.push_back(closing);
    }
    for (int index = 0; index < std::ssize(timeNodes); ++index) {
        timeNodes[index]->timeNodeNr = index;
        optTimeNodesIndexes.push_back(index);
        // Nodes at ticks 0, 480 and 960 give the keys 0, 1 and 2 with the values 0, 1 and 2.
        positionTimeCurve.add(curveTimeOf(*timeNodes[index]), float(index));
    }
    // Until it is simplified, the curve has the same keys as the full one, in step with
    // `optTimeNodesIndexes`.
    optPositionTicksCurve = positionTimeCurve;
}

void NotationTiming::placeTimeNodes(const engine::Transform& content) {
    // The keys are made anew, so this can run again after another layout. The nodes and their
    // ticks stay as they are.
    positionByTicksCurve.keys.clear();
    for (const auto& timeNode : timeNodes) {
        const Bounds box = layoutBoundsOf(*timeNode);
        timeNode->position = box.max();
        timeNode->localBounds = NotationHelper::BoundsToLocalBounds(content, box);
        positionByTicksCurve.add(curveTimeOf(*timeNode), timeNode->localBounds.min().x);
    }
}

void NotationTiming::simplifyTimingCurve(int ticksPerQuarter) {
    const float length = float(timeNodes.back()->absoluteTicks() - timeNodes.front()->absoluteTicks());
    // Nodes that share a single tick have no length to divide by; the full curve then stays in
    // use.
    if (length <= 0) return;
    hasOptTimingCurve = true;
    std::vector<Vec2> points;
    for (const auto& timeNode : timeNodes)
        points.emplace_back(timeNode->localBounds.min().x / 1000, float(timeNode->absoluteTicks()) / length);
    const float widthOfTick = 1000 * (points.back().x - points.front().x) / length;
    optTimeNodesIndexes = simplifiedLine(points, widthOfTick * float(ticksPerQuarter / 8));
    optPositionTicksCurve.keys.clear();
    // The values now count the kept nodes, not `timeNodes`. If 0, 3 and 7 are kept, the value 2
    // stands for node 7, which `GetOptTimeNode` looks up.
    for (int kept = 0; kept < std::ssize(optTimeNodesIndexes); ++kept)
        optPositionTicksCurve.add(curveTimeOf(*GetOptTimeNode(kept)), float(kept));
}

NotationTiming::Between NotationTiming::IndexNodeBetweenTicks(double ticks) const {
    // With nodes at 0, 480 and 960, tick 720 is time 1.5 and index 1.5: nodes 1 and 2, share 0.5.
    // Right on a node, both ends are that node and the share is 0.
    const float index = positionTimeCurve.evaluate(ticks / ticksDivider);
    return {GetPositionTimeCurveKey(int(std::floor(index))), GetPositionTimeCurveKey(int(std::ceil(index))),
            index - std::floor(index)};
}

ITimeNode* NotationTiming::GetPositionTimeCurveKey(int nr) const {
    return nr >= 0 && nr < std::ssize(timeNodes) ? timeNodes[nr].get() : nullptr;
}

ITimeNode* NotationTiming::GetOptTimeNode(int index) const {
    return index >= 0 && index < std::ssize(optTimeNodesIndexes)
               ? GetPositionTimeCurveKey(optTimeNodesIndexes[index])
               : nullptr;
}

Vec3 NotationTiming::GetTimeNodePos(const ITimeNode& timeNode, TimeNodeAlignX align) {
    return alignedIn(layoutBoundsOf(timeNode), align);
}

Vec3 NotationTiming::GetTimeNodeLocalPos(const ITimeNode& timeNode, TimeNodeAlignX align) {
    // This uses the box from the last `placeTimeNodes`, whereas `GetTimeNodePos` measures the
    // object afresh.
    return alignedIn(timeNode.localBounds, align);
}

std::optional<Vec3> NotationTiming::GetPositionTimeBetween(int from, int to, float share) const {
    const ITimeNode *first = GetPositionTimeCurveKey(from), *second = GetPositionTimeCurveKey(to);
    if (!first || !second) return std::nullopt;
    return Vec3(glm::mix(layoutBoundsOf(*first).min().x, layoutBoundsOf(*second).min().x,
                         std::clamp(share, 0.f, 1.f)),
                0, 0);
}

int NotationTiming::FindFirstTimeNodeIdxFromTicks(double ticks) const {
    const int index = firstWhose(sortedNoteBaseList, 0, [&](double start) { return start < ticks; });
    return index < std::ssize(sortedNoteBaseList) ? index : -1;
}

int NotationTiming::FindFirstTimeNodeIdxToTicks(double ticks) const {
    const int index = firstWhose(sortedNoteBaseList, 0, [&](double start) { return start > ticks; });
    return index < std::ssize(sortedNoteBaseList) ? index : -1;
}

std::pair<int, int> NotationTiming::FindTimeNodeIdxBetweenTicks(double ticksFrom, double ticksTo) const {
    // The start counts and the end doesn't, so adjoining spans share no event. With events at 0,
    // 480, 480 and 960, the span from 480 to 960 gives {1, 2}; an empty one gives {-1, 0}.
    const auto isWithin = [&](double start) { return ticksFrom <= start && start < ticksTo; };
    const int first = firstWhose(sortedNoteBaseList, 0, isWithin);
    const int count = firstWhose(sortedNoteBaseList, first, std::not_fn(isWithin)) - first;
    return {count > 0 ? first : -1, count};
}

}  // namespace Kelvaro::Notation
