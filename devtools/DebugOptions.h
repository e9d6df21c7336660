#pragma once

#include <string>

#include "engine/debug/DebugConsole.h"

namespace Kelvaro::DebugUtils {

/// Beside the game manager: gives the debug console the app's options, and decides which are pinned.
class DebugOptions : public engine::Component {
public:
    std::string selectedCategory;  // empty: none

    bool IsInitialized() const { return bool(console_); }
    engine::DebugConsole& console() const { return *console_; }

    void InitializeIfNeeded();
    /// All but the user's options and the rare ones.
    void ShowDebugOptions(bool show);
    void HideDebugOptions();
    /// The menu of categories.
    void ShowCategories(bool show);
    void ShowCategory(const std::string& name, bool pin) { console().pin(name, pin); }
    void SelectCategory(const std::string& name);

    void onStart() override { InitializeIfNeeded(); }
    void onFrame() override;

    OPERATIONS(ShowDebugOptions)

private:
    void InitGlobalDebugOption();
    void ShowFPS(bool show);

    engine::Ref<engine::DebugConsole> console_;
    bool showsFPS_ = false;
};

}  // namespace Kelvaro::DebugUtils
