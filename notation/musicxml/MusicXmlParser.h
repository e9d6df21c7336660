#pragma once

#include <filesystem>

#include "notation/Xml.h"
#include "notation/musicxml/Score.h"

namespace Kelvaro::MusicXml {

/// Reads what a `Score` holds, and passes over all else. Throws a `NotationError` for a number or a date that
/// is none, an empty step, and a part without id.
struct MusicXmlParser {
    /// A document that isn't a partwise score gives an empty one.
    static Score GetScore(const pugi::xml_document& document);
    /// None for no file name. Errors name the file.
    static std::optional<Score> GetScore(const std::filesystem::path& file);
};

}  // namespace Kelvaro::MusicXml
