/*
 * Turns glyph outlines into meshes and keeps them for the whole run in two tables: one from path
 * data to mesh, one from glyph code to mesh. learnFrom fills both from a page's definitions, and
 * find reads the second, so a page has to be learnt before its glyphs are looked up.
 */
#include "notation/building/MusicSymbols.h"

#include <unordered_map>

#include "engine/core/Log.h"
#include "notation/Xml.h"
#include "notation/building/Outline.h"

namespace Kelvaro::Notation {

namespace {

using SharedMesh = std::shared_ptr<const engine::Mesh>;

// Keyed by the path data itself, so glyphs with the same outline share one mesh, and a page that
// brings a known glyph again costs no new triangulation.
SharedMesh meshOfGlyph(const std::string& pathData) {
    static std::unordered_map<std::string, SharedMesh> made;
    if (const auto found = made.find(pathData); found != made.end()) return found->second;
    // A thousand path units make 0.25: the plus sign, 400 wide, becomes 0.1 wide.
    constexpr float unitsOfMesh = 0.25f / 1000;
    engine::Mesh mesh = triangulate(contoursOf(pathData));
    for (Vec3& vertex : mesh.vertices) vertex *= unitsOfMesh;
    return made[pathData] = std::make_shared<engine::Mesh>(std::move(mesh));
}

std::unordered_map<std::string, SharedMesh>& knownGlyphs() {
    static std::unordered_map<std::string, SharedMesh> glyphs{
        {"sign_plus", meshOfGlyph("M-40 -35h165v-165h70v165h165v70h-165v165h-70v-165h-165z")},
        {"sign_equal", meshOfGlyph("M-40 45h400v70h-400z M-40 -115h400v70h-400z")}};
    return glyphs;
}

std::string codeOfGlyph(const std::string& name) {
    // In "E0A4-xyz" the first character that isn't a hex digit is the hyphen at index 4, so "E0A4"
    // is returned. "sign_plus" fails at index 0 and "E0A4" has no such character; both are
    // returned whole.
    const bool isOfPage = name.find_first_not_of("0123456789ABCDEF") == 4 && name[4] == '-';
    return isOfPage ? name.substr(0, 4) : name;
}

}  // namespace

void MusicSymbols::learnFrom(std::string_view svg) {
    constexpr std::string_view closing = "</defs>";
    const std::size_t start = svg.find("<defs>"), end = svg.find(closing, start);
    // Also covers a missing opening tag, as a search from npos finds nothing. Text that
    // SimplifyVerovioSVGContent has stripped of its definitions therefore teaches nothing.
    if (end == svg.npos) return;
    const pugi::xml_document definitions =
        GetXmlDocumentFromString(svg.substr(start, end + closing.size() - start));
    for (const pugi::xml_node glyph : definitions.first_child()) {
        std::string pathData;
        // A glyph drawn with several paths becomes one outline and so one mesh.
        for (const pugi::xml_node path : glyph.children("path")) pathData += path.attribute("d").value();
        knownGlyphs()[codeOfGlyph(glyph.attribute("id").value())] = meshOfGlyph(pathData);
    }
}

SharedMesh MusicSymbols::find(const std::string& name) {
    const auto found = knownGlyphs().find(codeOfGlyph(name));
    if (found != knownGlyphs().end()) return found->second;
    engine::logWarning("There is no shape for the glyph {0}", name);
    return nullptr;
}

}  // namespace Kelvaro::Notation
