/*
 * Gives an object built from an SVG element the components that suit its class and tag, and helps
 * components find the controller, node and drawable they work with. Two tables map a name to a
 * `NodeType` and to the function that adds the component. `AddNeededComponents` consults both and
 * lets each component read the attributes, so the names and attributes of the `Node` must be
 * filled in before it is called. `FindMainParentNode` relies on the types set there.
 */
#include "notation/nodes/Node.h"

#include "notation/Measuring.h"
#include "notation/nodes/Elements.h"
#include "notation/nodes/Measure.h"
#include "notation/nodes/Note.h"
#include "notation/nodes/Rest.h"
#include "notation/nodes/Staff.h"
#include "notation/nodes/Use.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

REGISTER(Node);
REGISTER(NodeDebug);

namespace {

struct NodeKind {
    Node::NodeType type;
    NodeBase& (*addTo)(SceneObject& object);
};

// Each instance is a plain function of the same signature, so the tables can hold them. Since it
// gets or adds, an element with both class and tag "use" has a single `Use`.
template <class Typed>
NodeBase& typedOn(SceneObject& object) {
    return object.getOrAdd<Typed>();
}

using Kind = Node::NodeType;
using NodeKinds = std::map<std::string_view, NodeKind>;

const NodeKinds kindsByClass{
    {"accid", {Kind::Accid, typedOn<Accid>}},
    {"barLineAttr", {Kind::BarLineAttr, typedOn<BarLineAttr>}},
    {"beam", {Kind::Beam, typedOn<Beam>}},
    {"boundaryEnd", {Kind::BoundaryEnd, typedOn<BoundaryEnd>}},
    {"boundaryStart", {Kind::BoundaryStart, typedOn<BoundaryStart>}},
    {"clef", {Kind::Clef, typedOn<Clef>}},
    {"ellipse", {Kind::Ellipse, typedOn<Ellipse>}},
    {"keySig", {Kind::KeySig, typedOn<KeySig>}},
    {"layer", {Kind::Layer, typedOn<Layer>}},
    {"ledgerLine", {Kind::LedgerLine, typedOn<LedgerLine>}},
    {"ledgerLines", {Kind::LedgerLines, typedOn<LedgerLines>}},
    {"measure", {Kind::Measure, typedOn<Measure>}},
    {"meterSig", {Kind::MeterSig, typedOn<MeterSig>}},
    {"note", {Kind::Note, typedOn<Note>}},
    {"pb", {Kind::PageBreak, typedOn<PageBreak>}},
    {"pedal", {Kind::Pedal, typedOn<Pedal>}},
    {"rect", {Kind::RectNode, typedOn<RectNode>}},
    {"rest", {Kind::Rest, typedOn<Rest>}},
    {"section", {Kind::Section, typedOn<Section>}},
    {"staff", {Kind::Staff, typedOn<Staff>}},
    {"staffLine", {Kind::StaffLine, typedOn<StaffLine>}},
    {"stem", {Kind::Stem, typedOn<Stem>}},
    {"syl", {Kind::Syl, typedOn<Syl>}},
    {"system", {Kind::SystemNode, typedOn<SystemNode>}},
    {"tie", {Kind::Tie, typedOn<Tie>}},
    {"use", {Kind::Use, typedOn<Use>}},
    {"verse", {Kind::Verse, typedOn<Verse>}},
};

const NodeKinds kindsByTag{
    {"path", {Kind::Path, typedOn<Path>}},
    {"polygon", {Kind::Polygon, typedOn<Polygon>}},
    {"use", {Kind::Use, typedOn<Use>}},
};

}  // namespace

INotationView* NodeHelper::notationController() const {
    // A search that finds nothing leaves the reference empty, so the next call searches again. The
    // two methods below do the same.
    if (!notationController_) notationController_ = object().getAbove<INotationView>();
    return notationController_.get();
}

Node* NodeHelper::node() const {
    if (!node_) node_ = get<Node>();
    return node_.get();
}

engine::Drawable* NodeHelper::nodeRenderer() const {
    if (!nodeRenderer_) nodeRenderer_ = get<engine::Drawable>();
    return nodeRenderer_.get();
}

void Node::AddNeededComponents() {
    const auto become = [this](const NodeKinds& kinds, const std::string& name) {
        const auto kind = kinds.find(name);
        // A name in neither table is no error: the node then keeps its type and gets no component.
        if (kind == kinds.end()) return;
        nodeType = kind->second.type;
        kind->second.addTo(object()).SetNode(*this);
    };
    // The class goes first and the tag second, so the tag decides the type when both match. A
    // "path" element of class "stem" gets a `Stem` and a `Path`, and its `nodeType` is `Path`.
    become(kindsByClass, className);
    become(kindsByTag, tagName);
}

Node* Node::FindMainParentNode(const Node& node) {
    Node* found = nullptr;
    for (const SceneObject* above = node.object().parent(); above; above = above->parent()) {
        // Overwritten at each step, also with null, so without a match the result is what the
        // topmost object has, which may be none. For a note in an unclassed group in a staff, the
        // group is passed over and the staff's node returned.
        found = above->get<Node>();
        if (found && found->nodeType != Kind::Node && found->nodeType != Kind::Unknown) break;
    }
    return found;
}

Node* NodeDebug::nodeParent() const { return get<Node>(); }

void NodeDebug::onBeforeDraw() {
    // Once made, the frame is kept and switched on or off; it isn't built before the first time it
    // is shown.
    if (frame_) frame_->setEnabled(showBoundary);
    if (showBoundary) RenderBoundary();
}

void NodeDebug::RenderBoundary() {
    if (!frame_) {
        SceneObject& holder = object().addChild("boundary");
        holder.add<Unmeasured>();
        frame_ = &holder.add<engine::LineStrip>();
        frame_->isInWorld = frame_->isClosed = true;
        frame_->setWidth(0.03f);
        frame_->setColors(NoteBase::ORANGE_COLOR);
    }
    // Measured again for each picture, so the frame follows an element that moves or changes size.
    const Bounds box = NotationHelper::estimateGameObjectBounds(object(), true);
    const Vec3 low = box.min(), high = box.max();
    // The corners go round the rectangle at the box's lowest z. The strip is closed, so the first
    // one isn't repeated.
    frame_->points = {low, {high.x, low.y, low.z}, {high.x, high.y, low.z}, {low.x, high.y, low.z}};
}

}  // namespace Kelvaro::Notation
