/*
 * Builds the debug console's categories and switches which of them are pinned. Each way of showing
 * something first hides everything, then pins what it wants, so nothing is left over from the view
 * before. The console is made on start, or earlier by `ShowDebugOptions`; the other methods that
 * show or hide need it to exist already. Apart from that, each frame compares the game manager's
 * debug mode with the frame rate display and adds or removes the display to match.
 */
#include "devtools/DebugOptions.h"

#include "app/GameManagerScript.h"
#include "devtools/FPSDisplay.h"
#include "devtools/OptionGroups.h"
#include "engine/scene/World.h"

namespace Kelvaro::DebugUtils {

REGISTER(DebugOptions);

void DebugOptions::InitializeIfNeeded() {
    if (!IsInitialized()) InitGlobalDebugOption();
}

void DebugOptions::InitGlobalDebugOption() {
    // Must come before the categories: several groups take a reference to the console while they
    // are being made.
    console_ = &object().add<engine::DebugConsole>();
    console_->addCategory("Hidden", HiddenOptions(*this));
    console_->addCategory("Default", DefaultOptions(*this));
    console_->addCategory("Audio", AudioOptions());
    console_->addCategory("Level", LevelOptions());
    console_->addCategory("Advanced", AdvancedOptions(*console_));
    console_->addCategory("Graphic", GraphicOptions(*console_));
    console_->addCategory("GraphicsAdvanced", AdvancedGraphicOptions());
    console_->addCategory("SkillGame", SkillGameOptions());
    console_->addCategory("Notation", NotationOptions());
    console_->addCategory("DebuggerCategories", DebuggerCategoriesOptions(*this));
    console_->addCategory("User", UserOptions());
}

void DebugOptions::ShowDebugOptions(bool show) {
    InitializeIfNeeded();
    // With `show` false this is all that happens.
    HideDebugOptions();
    if (!show) return;
    for (const char* name :
         {"Default", "DebuggerCategories", "Audio", "Level", "Advanced", "Graphic", "SkillGame", "Notation"})
        ShowCategory(name, true);
}

void DebugOptions::HideDebugOptions() {
    console_->unpinAll();
    console_->showPanel(false);
    console_->isProfilerDocked = console_->isLogDocked = false;
}

void DebugOptions::ShowCategories(bool show) {
    // Empty again, so the bar's label goes back to "Main".
    selectedCategory.clear();
    HideDebugOptions();
    ShowCategory("Default", show);
    ShowCategory("DebuggerCategories", show);
}

void DebugOptions::SelectCategory(const std::string& name) {
    selectedCategory = name;
    HideDebugOptions();
    ShowCategory("Default", true);
    ShowCategory(name, true);
}

void DebugOptions::onFrame() {
    const bool isDebugMode = GameManagerScript::instance && GameManagerScript::instance->_debugMode;
    // Acts only on a change, so the display isn't looked up or destroyed in every frame.
    if (isDebugMode != showsFPS_) ShowFPS(isDebugMode);
}

void DebugOptions::ShowFPS(bool show) {
    showsFPS_ = show;
    if (show)
        object().getOrAdd<Util::FPSDisplay>()._showFPS = true;
    else if (auto* display = get<Util::FPSDisplay>())
        engine::world().destroy(*display);
}

}  // namespace Kelvaro::DebugUtils
