#pragma once

#include <memory>
#include <string>

#include "engine/graphics/Picture.h"

namespace Kelvaro {

/// Where a player's painting of a course is kept: always directly among the app's files, whatever title
/// and id hold.
std::string paintingFile(const std::string& courseTitle, const std::string& playerId);

/// That painting, or else one from the time when they had no player's id. None where there is neither.
std::shared_ptr<engine::Picture> loadPainting(const std::string& courseTitle, const std::string& playerId);

/// What is there to be coloured in; none for a course without one, which is painted on blank paper.
std::shared_ptr<engine::Picture> loadLineDrawing(const std::string& courseId);

}  // namespace Kelvaro
