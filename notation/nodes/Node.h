#pragma once

#include <string>
#include <vector>

#include "engine/graphics/shapes/LineStrip.h"
#include "notation/Attributes.h"
#include "notation/Types.h"

namespace Kelvaro::Notation {

class Node;

/// What all components of a built notation know of their surroundings. Each is kept once it is found.
class NodeHelper : public engine::Component {
public:
    INotationView* notationController() const;
    virtual Node* node() const;
    engine::Drawable* nodeRenderer() const;

private:
    mutable Ref<INotationView> notationController_;
    mutable Ref<Node> node_;
    mutable Ref<engine::Drawable> nodeRenderer_;
};

/// For developers' tools: has a frame drawn around its node.
class NodeDebug final : public engine::Component {
public:
    bool showBoundary = false;

    Node* nodeParent() const;
    void onBeforeDraw() override;

    FIELDS(showBoundary)

private:
    void RenderBoundary();

    Ref<engine::LineStrip> frame_;
};

/// The SVG element that its object was built from.
class Node final : public NodeHelper {
public:
    enum class NodeType {
        Unknown,
        Accid,
        BarLineAttr,
        Beam,
        BoundaryEnd,
        BoundaryStart,
        Clef,
        Duration,
        Ellipse,
        KeySig,
        Layer,
        LedgerLine,
        LedgerLines,
        Measure,
        MeterSig,
        Node,
        NodeText,
        Note,
        Page,
        PageBreak,
        Path,
        Pedal,
        Polygon,
        RectNode,
        Rest,
        Section,
        Staff,
        StaffLine,
        Stem,
        Syl,
        SystemNode,
        TextNode,
        Tie,
        Tspan,
        Use,
        Verse
    };

    NodeType nodeType = NodeType::Node;
    std::string tagName;
    std::string id;
    std::string className;  // the first of `classes`
    std::vector<std::string> classes;
    int orgIndex = -1, index = -1;  // among the children of its element's parent
    Attributes attributes;

    /// Gives the object the component of its kind, which goes by its class and by its tag.
    void AddNeededComponents();
    /// The nearest node above that is of some kind, else that of the topmost object.
    static Node* FindMainParentNode(const Node& node);
    NodeDebug& debug() { return object().getOrAdd<NodeDebug>(); }

    std::string GetAttributeValueAsString(const std::string& name, const std::string& fallback) const {
        return NotationHelper::GetAttributeValue(attributes, name, fallback);
    }
    int GetAttributeValueAsInt(const std::string& name, const std::string& fallback) const {
        return NotationHelper::GetAttributeValueAsInt(attributes, name, fallback);
    }
    double GetAttributeValueAsDouble(const std::string& name, const std::string& fallback) const {
        return NotationHelper::GetAttributeValueAsDouble(attributes, name, fallback);
    }
    bool GetAttributeValueAsBool(const std::string& name, const std::string& fallback) const {
        return NotationHelper::GetAttributeValueAsBool(attributes, name, fallback);
    }

    FIELDS(nodeType, tagName, id, className, classes, orgIndex, index, attributes)
};

}  // namespace Kelvaro::Notation
