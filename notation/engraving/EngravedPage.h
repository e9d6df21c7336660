#pragma once

#include <string>

#include "notation/engraving/TimemapData.h"

namespace Kelvaro::Notation {

/// The engraver's SVG as the builder reads it: notes, rests, staves and measures say when and what they are,
/// and glyphs have a place and a size. It is still a picture that any viewer shows.
///
/// All three come from one load of one score, so that their ids agree. Throws a `NotationError` for a page
/// with neither note nor rest.
std::string finishPage(const std::string& svg, const std::string& mei, const TimemapData& timemap);

}  // namespace Kelvaro::Notation
