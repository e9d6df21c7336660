/*
 * Makes notation objects from a template or from nothing, looks up the controller that sits on an
 * object, and trims SVG text.
 */
#include "notation/NotationHelper.h"

#include "app/startup/KelvaroManager.h"
#include "engine/core/Pattern.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation::NotationHelper {

SceneObject& loadNotationLayoutPrefab(SceneObject* parent) {
    const char* path = KelvaroManager::InGameTovikKaraoke ? "templates/notation/NotationVX.json"
                                                          : "templates/notation/Notation.json";
    return engine::Template::load(path)->make(parent);
}

SceneObject& createNotation() {
    return engine::world().add("Notation").add(*engine::ClassInfo::find("NotationController")).object();
}

INotationView* findNotationControllerInGameObject(const SceneObject* object) {
    return object ? object->get<INotationView>() : nullptr;
}

std::string SimplifyVerovioSVGContent(std::string svg) {
    using engine::Pattern;
    // Static, so the patterns are built once. With (?s) the dot matches line breaks too, which
    // lets style and definition blocks span lines; the lazy .+? ends each match at the first
    // closing tag.
    static const std::array unwanted{Pattern("<desc>.*</desc>"), Pattern("(?s)<style[^>]+?>.+?</style>"),
                                     Pattern("(?s)<defs>.+?</defs>")};
    for (const Pattern& pattern : unwanted)
        svg = pattern.replaceAll(svg, [](const Pattern::Match&) { return ""; });
    constexpr std::string_view link = "xlink:href", prefix = "xlink:";
    // Erasing the prefix turns xlink:href="#a" into href="#a". The search resumes at the same
    // place, where the long form no longer stands, so the loop ends.
    for (std::size_t at = 0; (at = svg.find(link, at)) != svg.npos;) svg.erase(at, prefix.size());
    return svg;
}

}  // namespace Kelvaro::Notation::NotationHelper
