#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/graphics/shapes/Mesh.h"

namespace Kelvaro::Notation {

/// The shapes of glyphs. Each page brings along those that it uses, so none can be missing; each shape is
/// made once. An em is a quarter of a unit, y is up.
struct MusicSymbols {
    /// From the page's definitions. Throws a `NotationError` where they can't be read.
    static void learnFrom(std::string_view svg);
    /// "E0A4-anything" and "E0A4" name one glyph; "sign_plus" and "sign_equal" are always there.
    /// None, and a line in the log, for one that no page has brought.
    static std::shared_ptr<const engine::Mesh> find(const std::string& name);
};

}  // namespace Kelvaro::Notation
