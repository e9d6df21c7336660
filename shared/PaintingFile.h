#pragma once

#include <memory>
#include <string>

#include "engine/graphics/Picture.h"

namespace Kelvaro {

/// Where somebody's painting of a course is kept (`WhoPlays::maker`): always directly among the app's files,
/// whatever title and id hold.
std::string paintingFile(const std::string& courseTitle, const std::string& maker);

/// That painting; without an account also one from the time when they didn't say whose they are.
std::shared_ptr<engine::Picture> loadPainting(const std::string& courseTitle, const std::string& maker);

/// What is there to be coloured in; none for a course without one, which is painted on blank paper.
std::shared_ptr<engine::Picture> loadLineDrawing(const std::string& courseId);

}  // namespace Kelvaro
