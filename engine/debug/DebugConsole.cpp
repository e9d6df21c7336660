/*
 * Shows a developer overlay built from lists of options and refreshes it in each frame. The public
 * setters just change plain state and mark it stale; the next onFrame then discards the options
 * canvas and builds it anew, pinned categories first and, with the panel open, the others above
 * them. After that, the options' callbacks are asked for colour and text, which go to the faces
 * and labels kept in fields_. The profiler and the log have canvases of their own, which come and
 * go with their public flags, independently of a rebuild.
 */
#include "engine/debug/DebugConsole.h"

#include <algorithm>
#include <numeric>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Mask.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"

namespace engine {

REGISTER(DebugConsole);

namespace {

constexpr int aboveAllScenes = 1000;
constexpr int columnCount = 7;
constexpr float headingWidth = 260, cellWidth = 190, cellHeight = 66, gap = 6;
constexpr Color backColor{0.09f, 0.1f, 0.16f, 0.92f}, restColor{0.27f, 0.31f, 0.44f, 1},
    litColor{0.13f, 0.53f, 0.33f, 1};

/// `place` counts from `corner`, a corner of the parent.
RoundedBox& addFace(SceneObject& parent, const std::string& name, const Rect& place, Vec2 corner = Vec2(0)) {
    // Both anchors sit on the corner, so the position is the centre counted from there. With min
    // (-430, -170) and size (420, 160) it is (-220, -90).
    SceneObject& object = parent.addChild(name);
    Box& box = object.add<Box>();
    box.anchorMin = box.anchorMax = corner;
    box.position = place.min + place.size / 2.f;
    box.size = place.size;
    RoundedBox& face = object.add<RoundedBox>();
    face.color = backColor;
    face.cornerRadius = 12;
    return face;
}

Label& addText(SceneObject& parent) {
    SceneObject& object = parent.addChild("Text");
    Box& box = object.add<Box>();
    box.anchorMin = Vec2(0);
    box.anchorMax = Vec2(1);
    box.size = {-20, -8};
    Label& label = object.add<Label>();
    label.color = Color::white();
    label.fontSize = 24;
    label.wraps = label.takesHits = false;
    return label;
}

SceneObject& addCanvas(SceneObject& parent, const std::string& name) {
    SceneObject& object = parent.addChild(name);
    object.add<Box>();
    object.add<Canvas>().sortingOrder = aboveAllScenes;
    return object;
}

}  // namespace

void DebugConsole::addCategory(std::string name, std::vector<DebugOption> options) {
    categories_.push_back({std::move(name), std::move(options)});
    isStale_ = true;
}

// Pins keep the order in which they were made, and a name that is already pinned isn't added
// twice. A name without a category may be pinned too: build passes over it until such a category
// exists.
void DebugConsole::pin(const std::string& category, bool isPinned) {
    if (!isPinned)
        std::erase(pinned_, category);
    else if (std::ranges::count(pinned_, category) == 0)
        pinned_.push_back(category);
    isStale_ = true;
}

void DebugConsole::unpinAll() {
    pinned_.clear();
    isStale_ = true;
}

void DebugConsole::showPanel(bool isVisible) {
    isPanelVisible_ = isVisible;
    isStale_ = true;
}

void DebugConsole::setScale(float scale) {
    scale_ = std::clamp(scale, 0.5f, 1.5f);
    isStale_ = true;
}

void DebugConsole::onFrame() {
    // Rebuilding waits until here because a tap on a heading calls showPanel: building right there
    // would destroy the button in the middle of its own click.
    if (std::exchange(isStale_, false)) build();
    for (auto& [option, face, label] : fields_) {
        // Either callback may be missing, and calling an empty std::function throws.
        if (option.isOn) face->color = option.isOn() ? litColor : restColor;
        if (option.text) label->text = option.name + " " + option.text();
    }
    // Docking comes before the updates, which write into the labels it creates. Seen from the
    // upper right corner, the log spans x from -1510 to -440 and the profiler from -430 to -10, so
    // they stand 10 units apart.
    dock(profiler_, isProfilerDocked, "DockedProfiler", {{-430, -170}, {420, 160}});
    dock(log_, isLogDocked, "DockedLog", {{-1510, -370}, {1070, 360}});
    if (profiler_) updateProfiler();
    if (log_) updateLog();
}

void DebugConsole::build() {
    if (options_) world().destroy(*options_);
    options_ = nullptr;
    fields_.clear();
    if (pinned_.empty() && !isPanelVisible_) return;

    options_ = &addCanvas(object(), "DebugConsole");
    // The canvas is new in each build, so the division doesn't add up over several builds. A scale
    // of 0.5 doubles the reference size.
    options_->get<Canvas>()->referenceSize /= scale_;
    int rows = 0;
    for (const std::string& name : pinned_)
        if (auto found = std::ranges::find(categories_, name, &Category::name); found != categories_.end())
            rows += addRows(*found, rows);
    if (!isPanelVisible_) return;
    for (const Category& category : categories_)
        if (std::ranges::count(pinned_, category.name) == 0) rows += addRows(category, rows);
}

int DebugConsole::addRows(const Category& category, int lowestRow) {
    // The places are worked out before anything is added, since the background and the heading
    // need the final number of rows. Options of 3, 3 and 2 columns don't fit into 7: the third
    // starts a second row at column 0, and the width becomes 260 + 7 * 190 = 1590.
    std::vector<Rect> places;
    int row = 0, column = 0;
    for (const DebugOption& option : category.options) {
        if (column + option.columns > columnCount) {
            ++row;
            column = 0;
        }
        places.push_back({{headingWidth + column * cellWidth, (lowestRow + row) * cellHeight + gap},
                          {option.columns * cellWidth - gap, cellHeight - gap}});
        column += option.columns;
    }
    const int rows = row + 1;
    const float bottom = lowestRow * cellHeight, height = rows * cellHeight;
    const float width = headingWidth + (row > 0 ? columnCount : column) * cellWidth;
    addFace(*options_, "Back", {{0, bottom + gap / 2}, {width, height}});
    addField({category.name + ":", [this] { showPanel(!isPanelVisible_); }},
             {{gap, bottom + gap}, {headingWidth - 2 * gap, height - gap}});
    // This relies on addField having just pushed the heading, which got restColor for its action.
    // The heading has no isOn, so onFrame leaves the colour set here alone.
    fields_.back().face->color = backColor;
    for (std::size_t i = 0; i < places.size(); ++i) addField(category.options[i], places[i]);
    return rows;
}

void DebugConsole::addField(const DebugOption& option, const Rect& place) {
    RoundedBox& face = addFace(*options_, option.name, place);
    Label& label = addText(face.object());
    label.text = option.name;
    label.fitsBox = true;
    label.smallestSize = 14;
    label.largestSize = 28;
    // Without an action there is no button, and the face keeps the backColor from addFace.
    if (option.act) {
        face.color = restColor;
        face.object().add<Button>().onClick.connect(*this, option.act);
    }
    fields_.push_back({option, &face, &label});
}

void DebugConsole::dock(Ref<SceneObject>& window, bool isDocked, const std::string& name, const Rect& place) {
    // Called in each frame, so it acts only when the flag and the existing window disagree. The
    // reference is emptied as the window is destroyed, which lets a later docking create a new
    // one.
    if (isDocked == bool(window)) return;
    if (!isDocked) return world().destroy(*std::exchange(window, nullptr));
    window = &addCanvas(object(), name);
    RoundedBox& face = addFace(*window, "Back", place, Vec2(1));
    face.takesHits = false;
    face.object().add<Mask>();
    addText(face.object()).horizontal = HorizontalAlign::Left;
}

void DebugConsole::updateProfiler() {
    constexpr std::size_t framesKept = 120;
    // Adding the new time first means that the mean never divides by zero. Beyond 120 entries the
    // oldest one goes, so both mean and maximum cover a sliding stretch of frames.
    frameTimes_.push_back(Time::realDelta * 1000);
    if (frameTimes_.size() > framesKept) frameTimes_.pop_front();
    const float mean = std::reduce(frameTimes_.begin(), frameTimes_.end()) / float(frameTimes_.size());
    profiler_->getBelow<Label>()->text =
        fmt::format("Frame: {:.1f} ms\nLongest of {}: {:.1f} ms\nDraw calls: {}", mean, frameTimes_.size(),
                    std::ranges::max(frameTimes_), graphics().painter().callsLastFrame());
}

void DebugConsole::updateLog() {
    constexpr std::size_t linesShown = 10;
    for (const LogLine& line : takeLogLines()) {
        // Only the first line of a message is kept, so ten entries are at most ten lines of text
        // before any wrapping. Without a line break, find returns npos and substr takes the whole
        // message.
        logLines_.push_back((line.level == LogLevel::Info ? "" : "! ") +
                            line.text.substr(0, line.text.find('\n')));
        if (logLines_.size() > linesShown) logLines_.pop_front();
    }
    std::string text;
    for (const std::string& line : logLines_) text += (text.empty() ? "" : "\n") + line;
    log_->getBelow<Label>()->text = text;
}

}  // namespace engine
