/*
 * Turns an SVG page into a tree of scene objects that mirrors its elements. ProcessSVGTest parses
 * the text, registers the page's glyphs and then starts a PageWalk, which makes an object with a
 * Node for each element it keeps and descends into it; post-processing runs on the finished tree.
 * An optional XmlProcessor links the objects back to their XML: each gets a pId attribute under
 * which the table finds its element.
 */
#include "notation/building/NotationBuilder.h"

#include "engine/core/Contains.h"
#include "engine/core/Secure.h"
#include "engine/graphics/Surface.h"
#include "notation/NotationHelper.h"
#include "notation/building/MusicSymbols.h"
#include "notation/building/PostProcessing.h"
#include "notation/building/SvgShapes.h"
#include "notation/nodes/TextNode.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation::NotationBuilder {

namespace {

/// One walk through one document.
struct PageWalk {
    std::shared_ptr<engine::Material> material;
    // May be null; then no pId is given out.
    XmlProcessor* table;

    void IterateThroughAllSvgNodes(pugi::xml_node element, SceneObject& parent, int depth = 0) const {
        constexpr int deepest = 64;
        // Bounds the recursion, so a deeply nested page ends in an error rather than a stack
        // overflow.
        if (depth > deepest) throw NotationError("its elements are nested too deeply");
        int index = 0;
        for (const pugi::xml_node child : element) {
            // The index goes up for skipped children too, so it stays the child's place in the
            // XML.
            SceneObject* object = ConvertVerovioXmlNodeToGameObject(child, index++, parent);
            if (!object) continue;
            IterateThroughAllSvgNodes(child, *object, depth + 1);
            // Only now have the children handed over their text, so the runs can't be laid out
            // earlier.
            if (auto* text = object->get<TextNode>()) text->layOutRuns();
            // Done after the descent, so that the nodes made from the element's contents exist
            // when they are marked.
            if (child.attribute("visibility").value() == std::string_view("hidden"))
                for (NodeBase* part : object->getAll<NodeBase>(/*inactiveToo=*/true)) part->invisible = true;
        }
    }

    /// None: nothing is made of it, nor of what is in it.
    SceneObject* ConvertVerovioXmlNodeToGameObject(pugi::xml_node element, int index,
                                                   SceneObject& parent) const {
        const bool isElement = element.type() == pugi::node_element;
        // Text directly in a Tspan becomes that run's content and gets no object of its own.
        // Elsewhere it falls through and becomes a plain "#text" object.
        if (auto* run = isElement ? nullptr : parent.get<Tspan>()) {
            run->setContent(element.value());
            // Compares pointers, so it relies on Material::load returning the same object for the
            // same path.
            if (material == getDefaultInvisibleMaterial()) run->invisible = true;
            return nullptr;
        }
        const std::string tag = isElement ? element.name() : "#text";
        Attributes attributes = NotationHelper::XmlNodeAttributeCollectionToAttributes(element);
        // Comes before the elements below are skipped, so a skipped element is still in the table,
        // though nothing inside it is.
        if (table && isElement) attributes["pId"] = table->ProcessNode(element);
        std::vector<std::string> classes = splitAt(element.attribute("class").value(), " ");
        if (tag == "defs" || engine::contains(classes, "tempo") || engine::contains(classes, "verse"))
            return nullptr;

        SceneObject& object = shapeOf(tag, attributes, parent);
        Node& node = object.add<Node>();
        node.tagName = tag;
        node.id = element.attribute("id").value();
        // splitAt returns at least one part, an empty one where there is no class, so front()
        // exists. It has to be read before the list is moved away on the next step.
        node.className = classes.front();
        node.classes = std::move(classes);
        node.attributes = std::move(attributes);
        node.orgIndex = node.index = index;
        node.AddNeededComponents();
        // Without a class the object keeps the name it was made with.
        if (!node.className.empty()) object.name = node.className;
        if (auto* surface = object.get<engine::Surface>()) {
            surface->material = material;
            surface->color = Color::black();
        }
        return &object;
    }

    static SceneObject& shapeOf(const std::string& tag, const Attributes& attributes, SceneObject& parent) {
        static const std::map<std::string_view, decltype(&SVGUseToObject)> shapes{
            {"path", SVGSimplePathToObject},
            {"polygon", SVGPolygonPointsToObject},
            {"polyline", SVGPolylinePointsToObject},
            {"rect", SVGRectToObject},
            {"ellipse", SVGEllipseToObject},
            {"use", SVGUseToObject},
            {"text", SVGTextToObject},
            {"tspan", SVGTspanToObject}};
        const auto shape = shapes.find(tag);
        // A tag without a shape, such as "g", gets an empty child named after it, which holds the
        // objects made of its contents.
        return shape == shapes.end() ? parent.addChild(tag) : shape->second(attributes, parent);
    }
};

void ProcessSVGXmlDocument(const pugi::xml_document& document, SceneObject& parent, bool invisible,
                           const std::shared_ptr<XmlProcessor>& table) {
    // Set even when there is no table, so a controller doesn't keep the one of an earlier page.
    if (auto* controller = parent.get<INotationView>()) controller->xmlProcessor = table;
    const PageWalk walk{invisible ? getDefaultInvisibleMaterial() : getDefaultMaterial(), table.get()};
    walk.IterateThroughAllSvgNodes(document, parent);
    NotationHelper::PostProcessNotation(parent);
}

}  // namespace

std::string XmlProcessor::ProcessNode(pugi::xml_node element) {
    const std::string pid = element.attribute("id") ? element.attribute("id").value() : engine::createUuid();
    // emplace keeps the first entry: if two elements share an id, the pid leads to the earlier
    // one.
    pidNodes.emplace(pid, element);
    return pid;
}

pugi::xml_node XmlProcessor::TryGetPidNode(const std::string& pid) const {
    const auto found = pidNodes.find(pid);
    // The empty node tests as false, which is how callers tell that the pid is unknown.
    return found == pidNodes.end() ? pugi::xml_node() : found->second;
}

void ProcessSVGTest(const std::string& svg, SceneObject* parent, bool invisible,
                    std::shared_ptr<XmlProcessor> table) {
    const auto document = std::make_shared<pugi::xml_document>(GetXmlDocumentFromString(svg));
    MusicSymbols::learnFrom(svg);
    // The nodes in the table are mere handles into the document, so the table shares its
    // ownership. Without a table the document is released on return.
    if (table) table->xmlDoc = document;
    // A controller is created only after parsing and learning have succeeded, so a page that can't
    // be read leaves no empty notation behind.
    ProcessSVGXmlDocument(*document, parent ? *parent : NotationHelper::createNotation(), invisible, table);
}

std::shared_ptr<engine::Material> getDefaultMaterial() {
    return engine::Material::load("materials/note.json");
}

std::shared_ptr<engine::Material> getDefaultInvisibleMaterial() {
    return engine::Material::load("materials/note-invisible.json");
}

}  // namespace Kelvaro::Notation::NotationBuilder
