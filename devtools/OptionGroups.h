#pragma once

#include <vector>

#include "devtools/DebugOptions.h"

namespace Kelvaro::DebugUtils {

using OptionGroup = std::vector<engine::DebugOption>;

// Those that arrange the console itself.

OptionGroup HiddenOptions(DebugOptions& options);
OptionGroup DefaultOptions(DebugOptions& options);
OptionGroup DebuggerCategoriesOptions(DebugOptions& options);

// Those that change the app.

OptionGroup AudioOptions();
OptionGroup LevelOptions();
OptionGroup AdvancedOptions(engine::DebugConsole& console);
OptionGroup GraphicOptions(engine::DebugConsole& console);
OptionGroup AdvancedGraphicOptions();
OptionGroup SkillGameOptions();
OptionGroup NotationOptions();
OptionGroup UserOptions();

}  // namespace Kelvaro::DebugUtils
