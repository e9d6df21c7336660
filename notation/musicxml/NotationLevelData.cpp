/*
 * Holds the notation values of a level against a MusicXML tree, to write or to check them, and
 * reads level numbers from file names. `values` is the one table of element paths and their texts;
 * converting and comparing both go through it, so an entry added there takes effect in both. The
 * fields it reads have to be set beforehand, by `SetNotationData` or directly.
 */
#include "notation/musicxml/NotationLevelData.h"

#include <algorithm>

namespace Kelvaro::Notation {

namespace {
constexpr const char* attributesOfScore = "score-partwise/part/measure/attributes";
}

void NotationLevelData::SetNotationData(std::string shape, int line, int beats, int unit, int keyFifths,
                                        int quarterDivisions) {
    clefShape = std::move(shape);
    clefLine = line;
    beatCount = beats;
    meterUnit = unit;
    fifths = keyFifths;
    divisions = quarterDivisions;
}

std::string NotationLevelData::LevelPathByLevelType(LevelTypeEnum type) {
    switch (type) {
        case LevelTypeEnum::typeRhythm:
            return "Rhythm";
        case LevelTypeEnum::typeMelody:
            return "Pitch";
        case LevelTypeEnum::typePiano:
            return "Play Along";
        default:
            return "Undefined";
    }
}

std::optional<std::string> NotationLevelData::NumberStrFromFileName(const std::string& name) {
    const std::size_t digits = name.find_first_not_of("0123456789");
    // "12 Rhythm" has its first other character at 2, a space, and gives "12". An empty name, one
    // of digits alone, "Rhythm" and "12a" give none.
    if (digits == 0 || digits == name.npos || name[digits] != ' ') return std::nullopt;
    return name.substr(0, digits);
}

// The result has an entry for each name, in the same order, with -1 for a name without a number.
std::vector<int> NotationLevelData::NumberFromFileNames(const std::vector<std::string>& names) {
    std::vector<int> numbers;
    for (const std::string& name : names) numbers.push_back(NumberFromFileName(name));
    return numbers;
}

std::map<std::string, std::string> NotationLevelData::values() const {
    using std::to_string;
    return {{"divisions", to_string(divisions)},
            {"key/fifths", to_string(fifths)},
            {"time/beats", to_string(beatCount)},
            {"time/beat-type", to_string(meterUnit)},
            {"clef/sign", clefShape},
            {"clef/line", to_string(clefLine)}};
}

void NotationLevelData::ConvertMusicXmlDocument(pugi::xml_document& score) const {
    // A path that isn't there yields a null node, and pugixml ignores what is assigned to its
    // text.
    for (const auto& found : score.select_nodes(attributesOfScore))
        for (const auto& [place, value] : values())
            found.node().first_element_by_path(place.c_str()).text() = value.c_str();
}

bool NotationLevelData::CompareMusicXmlDocumentAttributesNode(pugi::xml_node attributes) const {
    return std::ranges::all_of(values(), [&](const auto& wanted) {
        const pugi::xml_node element = attributes.first_element_by_path(wanted.first.c_str());
        // The existence test matters: a missing element also has an empty value, which would equal
        // a `clefShape` that was left empty. The comparison is of text, so "04" isn't "4".
        return element && element.child_value() == wanted.second;
    });
}

bool NotationLevelData::CompareMusicXmlDocumentAttributesNodes(const pugi::xml_document& score) const {
    const pugi::xpath_node_set all = score.select_nodes(attributesOfScore);
    // `all_of` holds for an empty set, hence the separate test.
    return !all.empty() && std::ranges::all_of(all, [&](const auto& found) {
        return CompareMusicXmlDocumentAttributesNode(found.node());
    });
}

}  // namespace Kelvaro::Notation
