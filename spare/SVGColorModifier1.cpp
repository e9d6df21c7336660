/*
 * Loads the drawing behind an image again at the start, recolours it as an XML tree and gives the
 * image a new picture made from the changed text. The tree is saved to a string, so the file on
 * disk stays as it was.
 */
#include <pugixml.hpp>
#include <sstream>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// Gives each shape of an image's drawing a colour of its own, to show what it is made of.
class SVGColorModifier1 : public engine::Component {
public:
    void onStart() override {
        engine::logInfo("PrepareForRendering A");
        auto* image = get<engine::Image>();
        pugi::xml_document drawing;
        if (!image || !image->picture ||
            !drawing.load_file((engine::assets().folder() / image->picture->path()).c_str()))
            return engine::logWarning("SVGColorModifier1: {0} shows no whole drawing", object().path());

        const auto layers = drawing.select_nodes("/svg/*[not(self::defs)]");
        engine::logInfo("TotalLayers: {0}", layers.size());
        for (const auto& layer : layers) recolor(layer.node());
        std::ostringstream text;
        drawing.save(text);
        image->picture = engine::Picture::fromDrawing(text.str(), image->picture->name());
    }

private:
    static void recolor(pugi::xml_node layer) {
        // A layer may itself be a shape, such as a `path` right below `svg`, so the search takes
        // in the layer as well as what is nested in it.
        const auto shapes = layer.select_nodes(
            "descendant-or-self::*[self::path or self::rect or self::circle or self::ellipse or "
            "self::polygon]");
        engine::logInfo("LayerID 1: {0}", layer.attribute("id").value());
        engine::logInfo("Shapes: {0}", shapes.size());
        for (const auto& found : shapes) {
            pugi::xml_node shape = found.node();
            auto style = shape.attribute("style");
            if (!style) style = shape.append_attribute("style");
            // The fill goes last because the later of two equal declarations in a style wins:
            // `fill:red` becomes `fill:red;fill:#0000ff` for the number 255. The padding to six
            // digits keeps small numbers valid colours.
            style = fmt::format("{};fill:#{:06x}", style.value(), engine::Random::whole(0, 0xFFFFFF)).c_str();
        }
    }
};
REGISTER(SVGColorModifier1);

}  // namespace Kelvaro
