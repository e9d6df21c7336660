#pragma once

#include <string>

namespace engine {

/// What was copied last, here or in another program. Out of sight it is this program's alone.
std::string clipboardText();
void setClipboardText(const std::string& text);

}  // namespace engine
