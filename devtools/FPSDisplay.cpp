/*
 * Measures the frame rate over short intervals and shows it in a label on a canvas of its own.
 * Measuring goes on whether or not the label is shown; the label is made the first time it is
 * wanted and from then on only enabled or disabled.
 */
#include "devtools/FPSDisplay.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "engine/core/Time.h"
#include "engine/graphics/Graphics.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"

namespace Kelvaro::Util {

REGISTER(FPSDisplay);

const std::string& FPSDisplay::labelFor(float fps) {
    static const auto stringsFrom00To199 = [] {
        std::array<std::string, 200> labels;
        for (std::size_t i = 0; i < labels.size(); ++i) labels[i] = fmt::format("{:02}", i);
        return labels;
    }();
    // Fractions are cut off and the ends are held: 59.9 gives "59", 7 gives "07" and 250 gives
    // "199".
    return stringsFrom00To199[std::size_t(std::clamp(fps, 0.f, 199.f))];
}

void FPSDisplay::onFrame() {
    measure();
    if (_showFPS && !label_) setUpLabel();
    if (!label_) return;
    label_->setEnabled(_showFPS);
    label_->text = labelFor(_fps);
}

void FPSDisplay::onDestroy() {
    // The label's parent is the holder with the canvas, so both go. If the whole object is going,
    // its children are left to that.
    if (label_ && !object().isDoomed()) engine::world().destroy(*label_->object().parent());
}

void FPSDisplay::measure() {
    const float seconds = engine::Time::realDelta;  // a paused game has frames too
    if (seconds <= 0) return;
    timeleft -= seconds;
    // Sums each frame's own rate, so the result is the mean of the rates: frames of 0.01 and 0.02
    // seconds give (100 + 50) / 2 = 75.
    accum += 1 / seconds;
    ++frames;
    // Starts at 0, so the first frame that takes any time already gives a value.
    if (timeleft > 0) return;
    _fps = accum / float(frames);
    timeleft = updateInterval;
    accum = 0;
    frames = 0;
}

void FPSDisplay::setUpLabel() {
    const engine::Vec2 screen = engine::graphics().screenSize();
    // A twenty-fifth of the screen, in whole pixels: 1080 gives 2160 / 50 = 43.
    const float height = float(2 * int(screen.y) / 50);
    engine::SceneObject& holder = object().addChild("FPSDisplay");
    holder.add<engine::Box>();
    auto& canvas = holder.add<engine::Canvas>();
    canvas.referenceSize = screen;
    canvas.sortingOrder = 1001;  // over the debug console

    engine::SceneObject& counter = holder.addChild("fps");
    auto& box = counter.add<engine::Box>();
    box.anchorMin = box.pivot = {0, 1};
    box.anchorMax = {1, 1};
    box.size = {0, height};
    label_ = &counter.add<engine::Label>();
    label_->fontSize = height;
    label_->horizontal = engine::HorizontalAlign::Left;
    label_->vertical = engine::VerticalAlign::Top;
    label_->color = engine::Color::white().withAlpha(0.5f);
    label_->takesHits = false;
}

}  // namespace Kelvaro::Util
