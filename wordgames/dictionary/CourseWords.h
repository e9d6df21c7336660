#pragma once

#include <string>
#include <vector>

#include "wordgames/content/GameplayObjects.h"

namespace Kelvaro {

/// The courses that have a folder of word sets, by their ids.
std::vector<std::string> coursesWithWords();

// Each word once, in alphabetical order.

/// What a course spells, hears and sorts.
std::vector<GameplayObject> picturedWordsOf(const std::string& courseId);
/// Every word that has a picture somewhere.
std::vector<GameplayObject> allPicturedWords();

}  // namespace Kelvaro
