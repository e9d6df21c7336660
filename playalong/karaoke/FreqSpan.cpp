/*
 * Keeps the points of one sung stretch, works out its bar and adds a pitch line as a child.
 * Whoever feeds it moves ticksOff and adds points, then closes it; from then on it destroys its
 * own object once it has scrolled away or faded out.
 */
#include "playalong/karaoke/FreqSpan.h"

#include "engine/animation/Tween.h"
#include "engine/scene/World.h"

namespace Kelvaro::Notation {

REGISTER(FreqSpan);

// A maxTicks of 0 sets no end. Once the list is full the line stops growing, while the bar can
// still lengthen.
void FreqSpan::AddMidiCents(long ticks, int midiCents) {
    constexpr std::size_t mostPoints = 1024;
    const bool isPastItsNote = maxTicks > 0 && ticks >= maxTicks;
    if (useLine && !isPastItsNote && midiCentList_.size() < mostPoints)
        midiCentList_.emplace_back(ticks, midiCents);
}

// The exchange makes a second call harmless. Fading to 0 is what lets onLateFrame remove the span
// early.
void FreqSpan::Close(bool mayFade) {
    if (std::exchange(isClosed_, true) || correct) return;
    color = {0.5f, 0.5f, 0.5f, 0.8f};
    if (mayFade) engine::tween(*this).value(0.5f, 0.f, 1, [this](float alpha) { color.a = alpha; });
}

engine::Rect FreqSpan::area() const {
    engine::Rect bar = areaOf(ticksOn, ticksOff, lineBaseIn);
    const float third = bar.size.y / 3;
    // A span starts with no length, so it is given a least width to be seen at all.
    bar.size.x = std::max(bar.size.x, third);
    if (correct) return bar;
    // For a height of 30 the thin bar starts at 10, at 0 for strength 1 and at 20 for -1.
    return {bar.min + Vec2(0, third * float(1 - offsetHeightStrength)), {bar.size.x, third}};
}

void FreqSpan::onLateFrame() {
    if (isClosed_ && (hasPassed() || color.a == 0)) return engine::world().destroy(object());
    if (useLine) placeLine();
}

/// Only the points that are new, unless the view has changed. Cents count downwards.
void FreqSpan::placeLine() {
    if (!line_) {
        line_ = &object().addChild("Line").add<engine::LineStrip>();
        line_->setColors({1, 0, 1});
        line_->capVertices = 8;
        line_->cornerVertices = 4;
    }
    const float halfLine = notationController->StaffHalfLineHeight();
    line_->setWidth(0.4f * halfLine);
    // The points are stored in local coordinates of the old scale; the loop below rebuilds them
    // all from the cents.
    if (notationController->didInvalidateScale) line_->points.clear();
    while (line_->points.size() < midiCentList_.size()) {
        const auto [ticks, cents] = midiCentList_[line_->points.size()];
        // The integer division makes steps of 5 cents: 50 gives one half line down, 12 gives 0.2.
        const Vec2 place =
            areaOf(ticks, ticks, lineBaseIn).center() - Vec2(0, halfLine * float(cents / 5) / 10);
        line_->points.push_back(line_->transform().toLocal(Vec3(place, transform().position().z)));
    }
}

}  // namespace Kelvaro::Notation
