#pragma once

#include <string>
#include <vector>

#include "wordgames/content/GameplayObjects.h"

namespace Kelvaro {

/// The courses that have a folder of word sets, by their ids.
std::vector<std::string> coursesWithWords();

/// Each word of a course's sets that has a picture, once, in alphabetical order.
std::vector<GameplayObject> picturedWordsOf(const std::string& courseId);

}  // namespace Kelvaro
