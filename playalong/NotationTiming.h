#pragma once

#include <optional>
#include <vector>

#include "notation/view/NotationData.h"
#include "playalong/LinearCurve.h"

namespace Kelvaro::Notation {

/// The time line of a notation: what stands at which tick, and where that is.
class NotationTiming {
public:
    enum class TimeNodeAlignX { LEFT, RIGHT, CENTER };
    /// The time nodes around a tick, and how far it is from the one to the other. None without any.
    struct Between {
        ITimeNode *from = nullptr, *to = nullptr;
        float share = 0;
    };

    /// The curves' times are ticks by this.
    static constexpr double ticksDivider = 480;

    std::vector<Ref<NoteBase>> sortedNoteBaseList;
    std::vector<Ref<ITimeNode>> timeNodes;  // rests, notes that are linked, and the last bar line
    std::vector<int> optTimeNodesIndexes;   // those that `optPositionTicksCurve` has
    float totalTicks = 0;
    LinearCurve positionTimeCurve;      // gives the index of a time node
    LinearCurve positionByTicksCurve;   // gives its left edge, in the space of what scrolls
    LinearCurve optPositionTicksCurve;  // as the first, with no more keys than it needs
    bool hasOptTimingCurve = false;

    Between IndexNodeBetweenTicks(double ticks) const;
    float ScrollPositionOnTimeCurve(double position) const { return positionTimeCurve.evaluate(position); }
    ITimeNode* GetPositionTimeCurveKey(int nr) const;
    ITimeNode* GetOptTimeNode(int index) const;
    /// In the world, as it stands now.
    static Vec3 GetTimeNodePos(const ITimeNode& timeNode, TimeNodeAlignX align);
    /// In the space of what scrolls.
    static Vec3 GetTimeNodeLocalPos(const ITimeNode& timeNode, TimeNodeAlignX align);
    /// A share of the way between the left edges of two time nodes: only x, in the world.
    std::optional<Vec3> GetPositionTimeBetween(int from, int to, float share) const;

    // In `sortedNoteBaseList`; -1 where there is none.

    int SortedNoteBaseListCount() const { return hasTiming_ ? int(sortedNoteBaseList.size()) : -1; }
    /// The first that begins before that place.
    int FindFirstTimeNodeIdxFromTicks(double ticks) const;
    /// The first that begins after it.
    int FindFirstTimeNodeIdxToTicks(double ticks) const;
    /// The first that begins from the one place until before the other, and how many in a row do.
    std::pair<int, int> FindTimeNodeIdxBetweenTicks(double ticksFrom, double ticksTo) const;

protected:
    void clearTimeNodes() { *this = {}; }
    void InitTimingCurve(const NotationData& notation);
    /// `content` is what scrolls, at rest.
    void placeTimeNodes(const engine::Transform& content);
    void simplifyTimingCurve(int ticksPerQuarter);

private:
    bool hasTiming_ = false;
};

}  // namespace Kelvaro::Notation
