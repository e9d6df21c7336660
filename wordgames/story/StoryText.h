#pragma once

#include <map>
#include <string>
#include <vector>

namespace Kelvaro {

/// What stands in a story's gaps, by their names without the braces.
using GapFillings = std::map<std::string, std::string>;

/// The text cut at its gaps, with the fillings in their places. A gap without one stays as it is written,
/// and a filling is never taken for a gap.
std::vector<std::string> storyPieces(const std::string& text, const GapFillings& fillings);
std::string filledStory(const std::string& text, const GapFillings& fillings);

}  // namespace Kelvaro
