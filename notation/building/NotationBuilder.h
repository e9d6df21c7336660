#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/graphics/Material.h"
#include "notation/Types.h"
#include "notation/Xml.h"

/// Turns an engraved page into scene objects, one for each node of the SVG, nested as those are.
namespace Kelvaro::Notation::NotationBuilder {

/// One unit of the page, in the scene.
inline constexpr float blenderScale = 0.001f;
/// The page's y grows downwards.
inline float CalculateRealY(float y) { return -y; }

/// For who wants the element behind a scene object: its node's attribute "pId" leads to it.
struct XmlProcessor {
    std::shared_ptr<pugi::xml_document> xmlDoc;
    std::map<std::string, pugi::xml_node> pidNodes;

    /// Notes the element under its id, or under a new one where it has none.
    std::string ProcessNode(pugi::xml_node element);
    /// An empty node where there is none.
    pugi::xml_node TryGetPidNode(const std::string& pid) const;
};

/// Builds the page below `parent`, or else below a new notation, and shapes it for display.
/// Throws a `NotationError` for a page that can't be built; what was made until then stays.
void ProcessSVGTest(const std::string& svg, SceneObject* parent, bool invisible = false,
                    std::shared_ptr<XmlProcessor> table = nullptr);

std::shared_ptr<engine::Material> getDefaultMaterial();
std::shared_ptr<engine::Material> getDefaultInvisibleMaterial();

}  // namespace Kelvaro::Notation::NotationBuilder
