#pragma once

#include <string>

namespace Kelvaro {

/// The file in which a toy keeps what the present player leaves unsaved. Each player has their own, and
/// whoever plays without an account `name` with that ending.
std::string keptFile(const std::string& name, const std::string& ending);

}  // namespace Kelvaro
