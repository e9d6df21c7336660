#pragma once

#include <string>

#include "notation/musicxml/Score.h"

namespace Kelvaro::MusicXml {

/// Title, parts, attributes and notes of a score, for the engraver. A note that lasts half as long again as
/// its `Type` gets a dot.
std::string writeMusicXml(const Score& score);

}  // namespace Kelvaro::MusicXml
