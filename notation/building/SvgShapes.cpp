/*
 * Turns single SVG elements into scene objects below a given parent. Lengths are read as text,
 * checked and scaled; points go through one conversion that also flips y. Filled shapes are
 * outlined in page units, triangulated, and only then converted, relative to the point where their
 * object stands; lines store their points relative to their start in the same way. Glyphs and
 * texts instead fill the fields of a component.
 */
#include "notation/building/SvgShapes.h"

#include <numbers>

#include "engine/graphics/shapes/LineStrip.h"
#include "engine/graphics/shapes/MeshRenderer.h"
#include "notation/Xml.h"
#include "notation/building/NotationBuilder.h"
#include "notation/building/Outline.h"
#include "notation/nodes/Elements.h"
#include "notation/nodes/TextNode.h"
#include "notation/nodes/Use.h"

namespace Kelvaro::Notation::NotationBuilder {

namespace {

using NotationHelper::GetAttributeValue;

/// In the scene's units.
float lengthOf(const Attributes& element, const std::string& name, const std::string& fallback = "0") {
    std::string text = GetAttributeValue(element, name, fallback);
    // "720px" and "720" both give 720, hence 0.72 in the scene.
    if (text.ends_with("px")) text.resize(text.size() - 2);
    const auto number = wholeNumber(text);
    if (!number) throw NotationError("an element's \"" + name + "\" is no whole number");
    return blenderScale * float(*number);
}

Vec3 inScene(Vec2 onPage) { return blenderScale * Vec3(onPage.x, CalculateRealY(onPage.y), 0); }

Contour pointsOf(const Attributes& element) {
    const std::string points = GetAttributeValue(element, "points", "");
    // The M makes the list a path in which further pairs are lines: "0,0 100,0 100,20" gives three
    // points. An M without numbers would throw, so an empty list is caught first.
    return points.empty() ? Contour() : contoursOf("M" + points).front();
}

SceneObject& addPlaced(SceneObject& parent, const char* name, Vec3 place) {
    SceneObject& object = parent.addChild(name);
    object.transform.setLocalPosition(place);
    return object;
}

/// The object stands at `origin`, a point of the page.
SceneObject& addFilled(SceneObject& parent, const char* name, std::vector<Contour> contours, Vec2 origin) {
    auto mesh = std::make_shared<engine::Mesh>(triangulate(std::move(contours)));
    // What is subtracted here, the object's place adds again: with origin (1000, 200) the vertex
    // (1500, 300) becomes (0.5, -0.1) below an object at (1, -0.2). The flip of y also turns the
    // triangles from against the clock to with it.
    for (Vec3& vertex : mesh->vertices) vertex = inScene(Vec2(vertex) - origin);
    SceneObject& object = addPlaced(parent, name, inScene(origin));
    object.add<engine::MeshRenderer>().setMesh(std::move(mesh));
    return object;
}

SceneObject& addLine(SceneObject& parent, const Contour& points, const Attributes& element) {
    const Vec2 start = points.empty() ? Vec2(0) : points.front();
    SceneObject& object = addPlaced(parent, "Line", inScene(start));
    auto& line = object.add<engine::LineStrip>();
    for (Vec2 point : points) line.points.push_back(inScene(point - start));
    line.setWidth(lengthOf(element, "stroke-width", "1"));
    return object;
}

SceneObject& SVGDoubleBezierPathToObject(std::vector<Contour> contours, const Attributes& element,
                                         SceneObject& parent) {
    // Noted before the outline grows, which would move this point.
    const Vec2 start = contours.front().front();
    // Back in page units, as the contours still are. Half of it goes outwards, since a stroke lies
    // evenly on both sides of its line.
    const float penWidth = lengthOf(element, "stroke-width") / blenderScale;
    for (Contour& contour : contours) contour = grown(std::move(contour), penWidth / 2);
    return addFilled(parent, "DoubleBezier", std::move(contours), start);
}

Vec2 onPage(const Attributes& element, const std::string& x, const std::string& y) {
    return Vec2(lengthOf(element, x), lengthOf(element, y)) / blenderScale;
}

}  // namespace

SceneObject& SVGSimplePathToObject(const Attributes& element, SceneObject& parent) {
    const std::string data = GetAttributeValue(element, "d", "");
    std::vector<Contour> contours = contoursOf(data);
    // A path without data still gets its object, a line of no length.
    if (contours.empty()) return addLine(parent, {Vec2(0), Vec2(0)}, element);
    // Only a capital C makes an outline. Another path becomes one straight line between the ends
    // of its last contour, whatever lies between them.
    if (data.find('C') == data.npos)
        return addLine(parent, {contours.back().front(), contours.back().back()}, element);
    return SVGDoubleBezierPathToObject(std::move(contours), element, parent);
}

SceneObject& SVGPolygonPointsToObject(const Attributes& element, SceneObject& parent) {
    // The object stays at the parent's origin, and the vertices carry the whole position. An empty
    // contour leaves the mesh empty.
    return addFilled(parent, "PolygonMesh", {pointsOf(element)}, Vec2(0));
}

SceneObject& SVGPolylinePointsToObject(const Attributes& element, SceneObject& parent) {
    SceneObject& object = addLine(parent, pointsOf(element), element);
    object.add<Path>();
    return object;
}

SceneObject& SVGRectToObject(const Attributes& element, SceneObject& parent) {
    // A rectangle at (100, 200) of 50 by 20 stands at (0.1, -0.2), its upper left corner, and
    // reaches 0.05 to the right and 0.02 down.
    const Vec2 low = onPage(element, "x", "y"), high = low + onPage(element, "width", "height");
    SceneObject& object = addFilled(parent, "RectMesh", {{low, {high.x, low.y}, high, {low.x, high.y}}}, low);
    object.add<RectNode>();
    return object;
}

SceneObject& SVGEllipseToObject(const Attributes& element, SceneObject& parent) {
    constexpr int corners = 20;
    const Vec2 center = onPage(element, "cx", "cy"), radii = onPage(element, "rx", "ry");
    Contour outline;
    for (int corner = 0; corner < corners; ++corner) {
        // Steps of 18 degrees. The last corner stops one step short of the first, so no point is
        // repeated.
        const float angle = 2 * std::numbers::pi_v<float> * float(corner) / corners;
        outline.push_back(center + radii * Vec2(std::cos(angle), std::sin(angle)));
    }
    SceneObject& object = addFilled(parent, "Ellipse", {outline}, center);
    object.add<Ellipse>();
    return object;
}

SceneObject& SVGUseToObject(const Attributes& element, SceneObject& parent) {
    auto& glyph = parent.addChild("use").add<Use>();
    glyph.href = GetAttributeValue(element, "href", "");
    glyph.x = lengthOf(element, "x", "");
    glyph.y = lengthOf(element, "y", "");
    glyph.width = 4 * lengthOf(element, "width", "");
    glyph.height = 4 * lengthOf(element, "height", "");
    glyph.initUse();
    return glyph.object();
}

SceneObject& SVGTextToObject(const Attributes& element, SceneObject& parent) {
    auto& text = parent.addChild("text").add<TextNode>();
    text.x = lengthOf(element, "x");
    // Scaled but not flipped: this y still grows downwards, unlike the points that pass through
    // inScene.
    text.y = lengthOf(element, "y");
    text.fontSize = lengthOf(element, "font-size");
    text.initTextPosition();
    return text.object();
}

SceneObject& SVGTspanToObject(const Attributes& element, SceneObject& parent) {
    auto& run = parent.addChild("tspan").add<Tspan>();
    run.fontSize = lengthOf(element, "font-size");
    return run.object();
}

}  // namespace Kelvaro::Notation::NotationBuilder
