#pragma once

#include <string>

namespace Kelvaro {

/// Where a refusal leads when it is answered.
enum class AfterRefusal { BackToMap, StaysHere, Nowhere };

/// Says on the screen why something can't be opened or played, as after a slip in a file that people edit.
void refuse(const std::string& why, AfterRefusal after);

}  // namespace Kelvaro
