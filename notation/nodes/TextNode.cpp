/*
 * Sets the text of runs and lays them out side by side. setContent gives a run its label, with
 * size and weight taken from the objects above it, so the run must already hang in its tree.
 * layOutRuns comes after that, since it needs the labels' widths: it gathers labelled runs into a
 * TextLine and places that line whenever a run begins a new one.
 */
#include "notation/nodes/TextNode.h"

#include "engine/core/Pattern.h"
#include "notation/building/NotationBuilder.h"

namespace Kelvaro::Notation {

REGISTER(TextNode);
REGISTER(Tspan);

namespace {

/// Runs that follow each other from one place on.
struct TextLine {
    Vec2 start{0};
    float anchor = 0;  // the share of its width that lies before that place
    std::vector<Tspan*> runs;

    // The whole width must be known before the first run can be placed. With start 10, anchor 0.5
    // and runs 2 and 4 wide, left is 10 - 3 = 7, and the runs are centred at 8 and 11.
    void place() const {
        float width = 0;
        for (const Tspan* run : runs) width += run->label()->preferredSize().x;
        float left = start.x - anchor * width;
        for (const Tspan* run : runs) {
            constexpr float middleAboveBaseline = 0.4f;  // of an em
            const engine::WorldLabel& label = *run->label();
            const float runWidth = label.preferredSize().x;
            run->transform().setLocalPosition(
                {left + runWidth / 2, start.y + middleAboveBaseline * label.fontSize, 0});
            left += runWidth;
        }
    }
};

float anchorOf(const Node& node, float inherited) {
    const std::string anchor = node.GetAttributeValueAsString("text-anchor", "");
    // An absent or empty attribute inherits; other words, such as "start", give 0.
    return anchor.empty() ? inherited : anchor == "middle" ? 0.5f : anchor == "end" ? 1 : 0;
}

/// As the engraver has it: the numbers of repeats, and what the score wants so.
bool isWrittenBold(const Tspan& run) {
    for (const SceneObject* above = &run.object(); above; above = above->parent()) {
        const Node* node = above->get<Node>();
        if (!node) continue;
        // The nearest weight decides, even one that isn't bold, and it goes before the class of
        // the same node.
        if (node->attributes.contains("font-weight")) return node->attributes.at("font-weight") == "bold";
        if (node->className == "ending" || node->className == "reh") return true;
    }
    return false;
}

}  // namespace

void TextNode::layOutRuns() {
    TextLine line{.anchor = anchorOf(*node(), 0)};
    for (Tspan* run : object().getAll<Tspan>(/*inactiveToo=*/true)) {
        const Node& element = *run->node();
        // A run with just one of the two stays on the current line.
        if (element.attributes.contains("x") && element.attributes.contains("y")) {
            const Vec2 place =
                NotationBuilder::blenderScale * Vec2(element.GetAttributeValueAsDouble("x", "0"),
                                                     element.GetAttributeValueAsDouble("y", "0"));
            line.place();
            // The place becomes relative to this text, and y is turned to grow upwards: a text at
            // y 3 and a run at 5 give -2.
            line = {.start = {place.x - x, y - place.y}, .anchor = anchorOf(element, line.anchor)};
        }
        if (run->label()) line.runs.push_back(run);
    }
    // No later run follows to place the last line.
    line.place();
}

const std::string& Tspan::content() const {
    // Outlives the call, so that a group can return a reference too.
    static const std::string nothing;
    return label() ? label()->text : nothing;
}

void Tspan::setContent(const std::string& text) {
    // The app's letters are larger than those that the engraver leaves room for.
    constexpr float shareOfSize = 0.8f;
    auto& shown = object().getOrAdd<engine::WorldLabel>();
    static const engine::Pattern blanks(R"(\s+)");
    // Blanks at the ends shrink to one space but aren't dropped, which keeps words of neighbouring
    // runs apart.
    shown.text = blanks.replaceAll(text, [](const engine::Pattern::Match&) { return " "; });
    shown.color = Color::black();
    shown.wraps = false;
    shown.isBold = isWrittenBold(*this);
    float size = fontSize;
    // A size of 0 above doesn't end the climb; the first positive one does. If none is found, the
    // label keeps its own size.
    for (const SceneObject* above = object().parent(); above && size <= 0; above = above->parent()) {
        if (const auto* run = above->get<Tspan>()) size = run->fontSize;
        if (const auto* whole = above->get<TextNode>()) size = whole->fontSize;
    }
    if (size > 0) shown.fontSize = shareOfSize * size;
}

}  // namespace Kelvaro::Notation
