/*
 * Rearranges a newly built notation for display. Systems are lifted into the controller's layout,
 * and the paths of staves and ledgers become typed lines. If the controller scrolls, the first
 * measure's system is split into a fixed panel and a moving one; last, the measures between page
 * breaks are coloured. The order counts: the scroller copies lines that must already carry a
 * StaffLine, and takes the system from where it was lifted to.
 */
#include "notation/building/PostProcessing.h"

#include "engine/core/Random.h"
#include "engine/graphics/shapes/LineStrip.h"
#include "engine/graphics/shapes/MeshRenderer.h"
#include "engine/scene/World.h"
#include "notation/Measuring.h"
#include "notation/nodes/Measure.h"
#include "notation/nodes/Staff.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

REGISTER(NodePositionLock);

// Both are read when the component starts, so a clef moved before then is remembered at its new
// place.
void NodePositionLock::onStart() {
    lockedLocalPosition = transform().localPosition();
    lockedWorldPosition = transform().position();
}

}  // namespace Kelvaro::Notation

namespace Kelvaro::Notation::NotationHelper {

using namespace engine;

namespace {

constexpr bool hiddenToo = true;

void moveInDepth(SceneObject& object, float z) {
    object.transform.setLocalPosition(object.transform.localPosition() + Vec3(0, 0, z));
}

/// The systems take the place of the page around them.
void liftSystems(SceneObject& parent, SceneObject& layout) {
    const auto systems = parent.getAll<SystemNode>(hiddenToo);
    if (systems.empty()) return;
    SceneObject& page = *systems.front()->object().parent();
    for (SystemNode* system : systems) system->object().setParent(&layout);
    // A parent without a Node wasn't made for an element and is left alone. The systems have to be
    // out before the page goes.
    if (page.get<Node>()) world().destroy(page);
}

/// Its paths become lines of that kind, behind the notes.
template <class Line>
void markLines(const SceneObject& group) {
    for (const auto& child : group.children()) {
        const Node* node = child->get<Node>();
        if (!node || node->tagName != "path") continue;
        child->getOrAdd<Line>();
        moveInDepth(*child, 0.1f);
    }
}

void shapeStaff(Staff& staff) {
    staff.measure = staff.getMeasure();
    markLines<StaffLine>(staff.object());
    for (StaffLine* line : staff.FindStaffLinesList()) line->lineNr = line->object().siblingIndex();
    if (const StaffLine* center = staff.FindCenterStaffLine())
        SetSimpleObjectPivot(staff.object(), center->transform().position());
}

/// Moves a staff's clef, key and time into the fixed panel, on short copies of its lines. Gives the clef's
/// width.
float fixSignatures(Staff& staff, NotationFixedPanel& fixed) {
    const std::array<NodeBase*, 3> signs{staff.getClef(), staff.getKeySig(), staff.getMeterSig()};
    if (!signs[0] && !signs[1] && !signs[2]) return 0;
    // Fetched before any copy exists, so that the loop below doesn't meet its own copies.
    const auto lines = staff.FindStaffLinesList();
    SceneObject& holder = staff.object().addChild("clefHolder");
    for (NodeBase* sign : signs) {
        // One that stands among the notes is a change, and scrolls with them.
        if (!sign || sign->object().parent() != &staff.object()) continue;
        sign->object().setParent(&holder);
        moveInDepth(sign->object(), -2);
    }
    // Measured before the copied lines join the holder, as they would widen it.
    const Bounds all = estimateGameObjectBounds(holder, true);
    const float clefWidth = (signs[0] ? signs[0]->FindBounds() : all).size().x;
    for (StaffLine* line : lines) {
        const auto* drawn = line->get<LineStrip>();
        if (!drawn || drawn->points.size() < 2) continue;
        auto& copy = *world().copy(line->object(), &holder).get<StaffLine>();
        copy.cachedLocalPos = drawn->points[1];
        // The copies end one clef's width past the last sign: with a clef 0.4 wide and signs up to
        // x 0.9, that is 1.3 in the world, turned into the line's own coordinates.
        copy.cachedLocalPos.x = line->transform().toLocal({all.max().x + clefWidth, 0, 0}).x;
        copy.get<LineStrip>()->points[1] = copy.cachedLocalPos;
        fixed.staffLines.push_back(&copy);
    }
    holder.setParent(&fixed.object());
    return clefWidth;
}

/// The line and the brace that join the staves, and the name before them.
bool opensSystem(const SceneObject& part) {
    const Node& node = *part.get<Node>();
    return node.tagName == "path" || node.className == "grpSym" || node.className == "label";
}

void PostProcessNotationScroller(INotationView& controller) {
    const Measure* first = controller.notationData().FindFirstMeasure();
    if (!first || !first->object().parent()->get<SystemNode>()) return;
    SceneObject& system = *first->object().parent();
    // Counted before the panels are added. Each round takes the first child and the rest move up:
    // of 5 parts and 2 panels, five rounds leave just the panels.
    const int engraved = system.childCount();
    auto& fixed = system.addChild("FixedLeft").add<NotationFixedPanel>();
    fixed.notationController = &controller;
    controller.fixedPanel = &fixed;
    SceneObject& scroller = system.addChild("Scroller");
    scroller.add<NotationScrollPanel>();
    SceneObject& content = scroller.addChild("Content");
    for (int moved = 0; moved < engraved; ++moved) {
        SceneObject& part = *system.child(0);
        part.setParent(opensSystem(part) ? &fixed.object() : &content, Keep::LocalPlace);
    }

    float clefWidth = 0;
    for (Staff* staff : first->object().getAll<Staff>(hiddenToo))
        clefWidth = std::max(clefWidth, fixSignatures(*staff, fixed));
    // Shifted only now that the signatures have left the scroller, so that what scrolls makes room
    // for them. The widest clef decides: 0.3 and 0.4 give 0.4.
    scroller.transform.setPosition(scroller.transform.position() + Vec3(clefWidth, 0, 0));
}

Color randomStrongColor() {
    const float hue = Random::real(0, 6), value = Random::real(0.5f, 1);
    // Each channel is a clamped ramp along the hue: 0 is red, 2 green, 4 blue. Hue 1.5 gives (0.5,
    // 1, 0), which at value 0.8 becomes (0.4, 0.8, 0).
    const Vec3 tone =
        value *
        glm::clamp(Vec3(std::abs(hue - 3) - 1, 2 - std::abs(hue - 2), 2 - std::abs(hue - 4)), 0.f, 1.f);
    return {tone.r, tone.g, tone.b, 1};
}

/// The measures between two page breaks share a colour, for developers' tools to show.
void PostProcessNotationAfterScroller(const SceneObject& parent) {
    int previous = -1;
    for (PageBreak* pageBreak : parent.getAll<PageBreak>(hiddenToo)) {
        const int index = pageBreak->object().siblingIndex();
        // The first break only opens a span. With breaks at 0, 5 and 9, measures 1 to 4 get the
        // colour of break 5, and 6 to 8 that of break 9; those after the last break get none here.
        if (previous >= 0) {
            pageBreak->color = randomStrongColor();
            for (int between = previous + 1; between < index; ++between)
                if (auto* measure = pageBreak->object().parent()->child(between)->get<Measure>())
                    measure->color = pageBreak->color;
        }
        previous = index;
    }
}

}  // namespace

void PostProcessNotation(SceneObject& parent) {
    auto* controller = parent.getAbove<INotationView>();
    SceneObject* layout = controller ? controller->notationData().object().child(1) : nullptr;
    if (controller) controller->notationData().object().name = "NotationController";
    if (layout) liftSystems(parent, *layout);
    for (Clef* clef : parent.getAll<Clef>(hiddenToo))
        clef->object().add<NodePositionLock>().useLockedPosition = true;
    for (Staff* staff : parent.getAll<Staff>(hiddenToo)) shapeStaff(*staff);
    for (LedgerLines* group : parent.getAll<LedgerLines>(hiddenToo)) markLines<LedgerLine>(group->object());
    if (controller && controller->scrolls()) PostProcessNotationScroller(*controller);
    PostProcessNotationAfterScroller(parent);
}

void SetSimpleObjectPivot(SceneObject& object, Vec3 pivot) {
    // Taken while the object is still at its old place. From 2 to a pivot at 5 the shift is 3: a
    // child at local 4, in the world 6, goes to local 1 and so stays at 6.
    const Vec3 shift = object.transform.toLocal(pivot);
    object.transform.setPosition(pivot);
    for (const auto& child : object.children())
        child->transform.setLocalPosition(child->transform.localPosition() - shift);
}

SceneObject& copyDrawn(SceneObject& original, SceneObject& parent) {
    SceneObject& copy = world().copy(original, &parent);
    const auto shapes = original.getAll<MeshRenderer>(hiddenToo),
               copies = copy.getAll<MeshRenderer>(hiddenToo);
    // Pairs the renderers by position, which needs the copy to list them in the original's order.
    for (std::size_t i = 0; i < shapes.size(); ++i) copies[i]->setMesh(shapes[i]->mesh());
    return copy;
}

}  // namespace Kelvaro::Notation::NotationHelper
