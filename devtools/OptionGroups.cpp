/*
 * Makes the lists of buttons, switches and values that fill the debug console's categories. Nearly
 * all of the work is in small functions kept by the options: one reads the present state from the
 * app, another changes it, so a switch also shows what was changed elsewhere. They run long after
 * the group was made, and so hold references to the console or its owner, or look up what they
 * need when called. Where a manager or a scene's object may be absent, they test for it and do
 * nothing.
 */
#include "devtools/OptionGroups.h"

#include <algorithm>
#include <memory>

#include "app/GameManagerScript.h"
#include "courses/list/KelvaroCourses.h"
#include "courses/map/MapManagerScript.h"
#include "courses/musicians/CharacterScript.h"
#include "engine/audio/Audio.h"
#include "engine/debug/VerticalSync.h"
#include "engine/scene/World.h"
#include "instruments/detection/SoundDetection.h"
#include "playalong/NotationController.h"
#include "playalong/karaoke/FreqSpans.h"
#include "skillgames/round/SkillGameManagerScript.h"
#include "skillgames/tutorial/tutorialButton.h"

namespace Kelvaro::DebugUtils {

using engine::DebugOption;

namespace {

// The three named rates have their own number as value, so they convert to and from a frame rate
// by a cast. `Custom` is only a mark and is never set as a rate.
enum class FPSEnum { Unlimited = -1, Custom = 1, FPS_30 = 30, FPS_60 = 60, FPS_120 = 120 };
constexpr int unlimitedFrameRate = 1000;

// Any rate falls to exactly one choice, so one of the five buttons is marked at a time: 60 is
// `FPS_60`, 1000 and -1 are `Unlimited`, 45 is `Custom`.
FPSEnum FPS() {
    const int rate = engine::device().targetFrameRate;
    if (rate == 30 || rate == 60 || rate == 120) return FPSEnum(rate);
    return rate == unlimitedFrameRate || rate == -1 ? FPSEnum::Unlimited : FPSEnum::Custom;
}

// `Custom` keeps the present rate and pins the category with the steps of five; any other choice
// sets its rate and unpins that category.
void SetFPS(FPSEnum choice, engine::DebugConsole& console) {
    if (choice != FPSEnum::Custom)
        engine::device().targetFrameRate = choice == FPSEnum::Unlimited ? unlimitedFrameRate : int(choice);
    console.pin("GraphicsAdvanced", choice == FPSEnum::Custom);
}

void stepFrameRate(int step) {
    int& rate = engine::device().targetFrameRate;
    // Stays from 1 to 120: 3 less 5 gives 1, and a step either way from the unlimited 1000 gives
    // 120.
    rate = std::clamp(rate + step, 1, 120);
}

// The flag is set first, so both calls below run under the new mode. Turning it off has the
// courses checked again, but does nothing to the levels of an open map.
void setOpenMode(bool isOpen) {
    GameManagerScript::_openMode = isOpen;
    if (auto* map = engine::world().find<MapManagerScript>(); map && isOpen) map->OpenAllLevels();
    if (auto* courses = engine::world().find<KelvaroCourses>()) courses->checkAllCoursesAndLocks();
}

/// A switch of the notations that are open.
template <class Value>
DebugOption notationSwitch(std::string name, Value Notation::NotationOptions::*field, Value on, Value off) {
    using Notation::NotationController;
    // Reads the first notation found but writes to all of them. With none open it shows as off,
    // and switching has no effect. The values for on and off are passed in, so that it serves an
    // enum as well as a bool.
    return DebugOption::toggle(
        std::move(name),
        [=] {
            const auto* notation = engine::world().find<NotationController>();
            return notation && notation->*field == on;
        },
        [=](bool isOn) {
            for (auto* notation : engine::world().findAll<NotationController>())
                notation->*field = isOn ? on : off;
        });
}

}  // namespace

OptionGroup HiddenOptions(DebugOptions& options) {
    return {{"Show", [&options] { options.ShowCategories(true); }}};
}

OptionGroup DefaultOptions(DebugOptions& options) {
    const auto category = [&options] {
        return options.selectedCategory.empty() ? "Main" : options.selectedCategory;
    };
    // The buttons get the step by value, as it is gone once this returns, and the console by
    // reference, which must therefore outlive them.
    const auto scaleBy = [&console = options.console()](float step) {
        return [&console, step] { console.setScale(console.scale() + step); };
    };
    // Leaves the bar itself, unlike "X", which hides that too. The selected category isn't
    // cleared, so the label still names it.
    const auto minimize = [&options] {
        options.HideDebugOptions();
        options.ShowCategory("Default", true);
    };
    return {DebugOption::value("_", category),
            {"<", [&options] { options.ShowCategories(true); }},
            {"+", scaleBy(0.1f)},
            {"-", scaleBy(-0.1f)},
            {"X", [&options] { options.HideDebugOptions(); }},
            {"Min", minimize}};
}

OptionGroup DebuggerCategoriesOptions(DebugOptions& options) {
    OptionGroup group;
    // These are passed on to the console as they are, so they must match the names given to
    // `addCategory`.
    for (const char* name : {"Graphic", "Notation", "Advanced", "SkillGame", "Level", "User"})
        group.push_back({name, [&options, name] { options.SelectCategory(name); }});
    return group;
}

OptionGroup AudioOptions() {
    // Shared by both functions below, which each hold a copy of the pointer and so keep the number
    // alive after this returns.
    const auto volumeBefore = std::make_shared<float>(0);  // 0: it isn't muted
    return {DebugOption::toggle(
        "Mute", [=] { return *volumeBefore > 0; },
        [=](bool mutes) {
            const float volume = engine::audio().volume();
            engine::audio().setVolume(mutes ? 0 : *volumeBefore);
            *volumeBefore = !mutes ? 0 : volume > 0 ? volume : 1;
        })};
}

OptionGroup LevelOptions() {
    return {DebugOption::toggle(
        "Open", [] { return GameManagerScript::_openMode; }, setOpenMode)};
}

OptionGroup AdvancedOptions(engine::DebugConsole& console) {
    return {DebugOption::toggle("Profiler", console.isProfilerDocked),
            DebugOption::toggle("Log", console.isLogDocked),
            DebugOption::toggle("CharOnCanvas", CharacterScript::_debugForceCharactersOnCanvas),
            DebugOption::toggle("Tutorial", tutorialButton::enableTutorial)};
}

OptionGroup GraphicOptions(engine::DebugConsole& console) {
    // Static, because the switch is used after this function has returned.
    static bool SRP = false;  // there is only one way to draw
    const auto choice = [&console](const char* name, FPSEnum rate) {
        return DebugOption{name, [&console, rate] { SetFPS(rate, console); },
                           [rate] { return FPS() == rate; }};
    };
    return {
        choice("FPS_30", FPSEnum::FPS_30),
        choice("FPS_60", FPSEnum::FPS_60),
        choice("FPS_120", FPSEnum::FPS_120),
        choice("Unlimited", FPSEnum::Unlimited),
        choice("Custom", FPSEnum::Custom),
        DebugOption::toggle(
            "ShowFPS", [] { return GameManagerScript::instance && GameManagerScript::instance->_debugMode; },
            [](bool shows) {
                // Only the flag is set; `DebugOptions::onFrame` sees the change and adds or
                // removes the display.
                if (const auto& game = GameManagerScript::instance) game->_debugMode = shows;
            }),
        DebugOption::toggle("vSync", engine::hasVerticalSync, engine::setVerticalSync),
        DebugOption::toggle("SRP", SRP)};
}

OptionGroup AdvancedGraphicOptions() {
    return {DebugOption::value("customFPS", [] { return std::to_string(engine::device().targetFrameRate); }),
            {"-5", [] { stepFrameRate(-5); }},
            {"+5", [] { stepFrameRate(5); }}};
}

OptionGroup SkillGameOptions() {
    // A reference to the static instance and not a copy, so the functions below need no capture
    // and find a game manager that is made later.
    const auto& game = GameManagerScript::instance;
    return {DebugOption::toggle("ForceClap", SoundDetection::SoundDetection::forceClap),
            DebugOption::toggle("KeysHeard", SoundDetection::SoundDetection::extraDebug),
            DebugOption::toggle("LogInput", SoundDetection::SoundDetection::inputDebug),
            DebugOption::toggle(
                "NoBackgr", [] { return game && game->_debugSkillGameSkipAdditiveScene; },
                [](bool skips) {
                    if (game) game->_debugSkillGameSkipAdditiveScene = skips;
                }),
            {"Win", [] {
                 if (const auto& round = SkillGameManagerScript::instance) round->EndGameWithFullStars();
             }}};
}

OptionGroup NotationOptions() {
    using Options = Notation::NotationOptions;
    using enum Notation::NotationOptions::ScrollCalculation;
    // Off isn't merely "not on" for "DS": it sets the other way of scrolling by name.
    return {notationSwitch("TS", &Options::useTimelineScroll, true, false),
            notationSwitch("DS", &Options::scrollCalculation, TweenSequence, Tween_MoveTo_Between_Nodes),
            DebugOption::toggle("FreqSpan", Notation::FreqSpans::allowFreqSpan)};
}

}  // namespace Kelvaro::DebugUtils
