/*
 * Turns ticks into places and moves the music, the position line and the ball to them. After a
 * layout, the resting place of the content and the left edges of the time nodes are measured; from
 * then on a tick gives an x through the curves, and the content is shifted until that x lies at
 * the hit window. In exact mode a fixed width for a tick replaces the curves. The last part passes
 * start, pause, resume and stop on to a timeline, if one is in use.
 */
#include "engine/core/Log.h"
#include "notation/Measuring.h"
#include "playalong/NotationController.h"

namespace Kelvaro::Notation {

// From ticks to places

Vec3 NotationController::CalculatePositionFromTicks(double ticks, bool relative) const {
    const auto [from, to, share] = IndexNodeBetweenTicks(ticks);
    if (!from || !to) return Vec3(0);
    // Both nodes come from `timeNodes`, where `timeNodeNr` is the index, so the optional has a
    // value here.
    const Vec3 place = *GetPositionTimeBetween(from->timeNodeNr, to->timeNodeNr, share);
    if (!relative) return place;
    return scrollContent()
               ? scrollContent()->position() - Vec3(scrollStartPos->transform().position().x + place.x, 0, 0)
               : Vec3(0);
}

Bounds NotationController::CalculateBoundsFromTicks(double ticksFrom, double ticksTo, bool relative) const {
    return NotationHelper::Vector3Bounds(std::array{CalculatePositionFromTicks(ticksFrom, relative),
                                                    CalculatePositionFromTicks(ticksTo, relative)});
}

Bounds NotationController::CalculateKaroakeBoundsFromTicks(double ticksOn, double ticksOff) {
    // The scale is even, whatever the spacing on the page: 480 ticks are 480 / 60 = 8 staff line
    // heights wide.
    const double widthOfTick = StaffLineHeight() / 60., start = scrollStartPos->transform().position().x;
    return NotationHelper::Vector3Bounds(
        std::array{Vec3(start + widthOfTick * ticksOn, 0, 0), Vec3(start + widthOfTick * ticksOff, 0, 0)});
}

Vec3 NotationController::CalculateLocalPositionFromTicks(double ticks) const {
    Vec3 place = scrollContent() ? scrollContent()->localPosition() : Vec3(0);
    // The curve's times are ticks divided by `ticksDivider`, so tick 720 is looked up at 1.5. Only
    // x comes from the curve; y and z stay as the content has them.
    place.x = positionByTicksCurve.evaluate(ticks / ticksDivider);
    return place;
}

// Laying out

engine::Transform* NotationController::scrollContent() const {
    return scrollPanel && scrollPanel->scrollerContent ? &scrollPanel->scrollerContent->transform : nullptr;
}

void NotationController::InitScrollPanel() {
    // A page without such a panel leaves `scrollPanel` null. `scrollContent()` is then null too,
    // and `UpdateShowPositionLine` moves the line instead of the music.
    scrollPanel = panel->getBelow<NotationScrollPanel>();
    if (!scrollPanel) return;
    scrollPanel->notationController = this;
    scrollPanel->RegisterScrollerContent();
}

void NotationController::UpdateScrollStartPos() {
    scrollStartPos->transform().setPosition(HitWindowCenterPos());
    if (!scrollPanel) return;
    // The content goes back to its resting place, the one that `placeTimeNodes` expects to measure
    // in. `localPosStartX` is the hit window's centre in the space of the scroll panel.
    scrollContent()->setLocalPosition(Vec3(0));
    localPosStartX = scrollPanel->transform().toLocal(HitWindowCenterPos()).x;
}

void NotationController::UpdateTimeNodePositions(bool first) {
    // `simplifyTimingCurve` reads the first and last node, so an empty list must not get that far.
    if (timeNodes.empty()) return;
    // This fills `localBounds`, which both `NodeData` and the simplified curve read, so it has to
    // run first.
    placeTimeNodes(*scrollContent());
    scrollPanel->NodeData.clear();
    for (const auto& timeNode : timeNodes)
        scrollPanel->NodeData.emplace_back(timeNode->localBounds.min().x, 0, 0);
    // The curve is simplified once, and not on the first layout; `clearTimeNodes` resets
    // `hasOptTimingCurve` and so allows it again for the next page.
    if (!first && !skipOptTimingCurve && !hasOptTimingCurve)
        simplifyTimingCurve(midiSeqKaraokeScript ? midiSeqKaraokeScript->PPQN : int(ticksDivider));
}

/// The music is seen from the signs beside the clef up to the view's right edge.
void NotationController::UpdateLeftBackground() {
    if (!originalCanvasItem) return;
    if (useFixedPanelFullStaffLines) fixedPanel->UpdateFullStaffLines();
    const Bounds& view = backgroundPanelBounds;
    const Vec3 overhang{0, view.extents.y, 0};  // of rings and names around the highest and lowest notes
    fadeStart_ = useKaraokeMode ? view.min().x : std::max(view.min().x, fixedPanel->signsRightEdge());
    // The fade takes up 60 percent of the way to the hit window. With the start at 2 and the
    // window's left edge at 12, it is 6 wide and ends at 8. A window left of the start gives 0,
    // which `LeftFadeOf` takes as no fade.
    fadeWidth_ = std::max(0.f, (HitWindowLeftPos().x - fadeStart_) * 0.6f);
    scrollPanel->showOnly(
        Bounds::between(Vec3(fadeStart_, view.min().y, view.center.z) - overhang, view.max() + overhang));
}

float NotationController::LeftFadeOf(const engine::Drawable& drawn) const {
    if (fadeWidth_ <= 0 || !leftBackground || !leftBackground->isActive()) return 1;
    // The centre decides for the whole drawable: with a start of 2 and a width of 6, one centred
    // at 5 gets (5 - 2) / 6 = 0.5.
    const float x = drawn.transform().toWorld(drawn.localBounds().center).x;
    return std::clamp((x - fadeStart_) / fadeWidth_, 0.f, 1.f);
}

// Each frame

Vec3 NotationController::CalculateTimelineScrollLocalPosition(double ticks) const {
    Vec3 place = CalculateLocalPositionFromTicks(ticks);
    // The shift that brings the tick's place under the hit window: with `localPosStartX` at 3 and
    // the place at 10, the content goes to -7, and -7 + 10 is 3 again.
    place.x = localPosStartX - place.x;
    return place;
}

void NotationController::SetScrollPosition_Timeline(double ticks) {
    if (!scrollContent()) return;
    if (!useExactPosition)
        return scrollContent()->setLocalPosition(CalculateTimelineScrollLocalPosition(ticks));
    const float passed = CalculateKaroakeBoundsFromTicks(0, ticks).size().x;
    // The distance is measured in the world, while the content is placed in its parent's space, so
    // it is converted as a vector, without the panel's own position.
    scrollContent()->setLocalPosition(-scrollPanel->transform().vectorToLocal({passed, 0, 0}));
}

void NotationController::UpdateScrollPosition() {
    // While the song stands still or scrolling is off, `positionTicks` decides. In play the heard
    // position does, and `ScrollCalculation::None` leaves the content where it is.
    if (!IsMidiPlaying() || !canScroll) return SetScrollPosition_Timeline(positionTicks);
    if (scrollCalculation != ScrollCalculation::None)
        SetScrollPosition_Timeline(midiSeqKaraokeScript->heardTicks());
}

void NotationController::UpdateShowPositionLine() {
    if (!positionLine) return;
    positionLine->setActive(showPositionLine && !timeNodes.empty());
    if (!positionLine->isActive()) return;
    Vec3 place = scrollStartPos->transform().position();
    // Where the music stands still, the line moves.
    if (!scrollPanel) place.x = CalculatePositionFromTicks(positionTicks).x;
    positionLine->transform.setPosition(place);
    NotationHelper::SetGlobalScale(positionLine->transform, Vec3(backgroundPanelBounds.size().y));
}

void NotationController::UpdateNotationBall(NotationBall* ball, float shift) {
    if (!ball) return;
    if (!useNotationBall) return ball->SetActive(false);
    const Between notes = IndexNodeBetweenTicks(notationBallPositionTicks);
    // Without time nodes around the tick the ball keeps its last place and visibility.
    if (!notes.from || !notes.to) return;
    ball->transform().setPosition(CalculateNotationBallPosition(notes, shift));
    NotationHelper::SetGlobalScale(ball->transform(), {StaffLineHeight(), StaffLineHeight(), 1});
    ball->SetActive(true);
}

/// It lands on top of the heads, and hides none of them.
Vec3 NotationController::CalculateNotationBallPosition(const Between& notes, float shift) {
    const auto landing = [&](const ITimeNode& timeNode) {
        return GetTimeNodePos(timeNode, TimeNodeAlignX::LEFT) + Vec3(shift, StaffLineHeight(), 0);
    };
    constexpr float hop = 0.25f;
    Vec3 place =
        NotationHelper::Parabola(landing(*notes.from), landing(*notes.to), hop, notes.share) - Vec3(0, 0, 4);
    // The height still follows the hop between the two notes, but x stays at the hit window, where
    // the scrolling music passes beneath.
    if (!useNotationBallRealPosX) place.x = HitWindowCenterPos().x;
    return place;
}

// With the song

void NotationController::SetCanScroll(bool value) {
    engine::logInfo("NC.SetCanScroll - Old: {0} - New: {1} - {2}", canScroll, value,
                    canScroll == value ? "" : " - Changed");
    canScroll = value;
}

ITimelineScroll* NotationController::timeline() const {
    // Null unless one of the two settings is on, which turns the calls to `Play`, `Pause`,
    // `Resume` and `Stop` below into no-ops.
    return useTimelineScroll || useTimelineTime ? get<ITimelineScroll>() : nullptr;
}

void NotationController::SetupMidiTimeLineIfNeeded() {
    if (timeline() && midiSeqKaraokeScript)
        midiSeqKaraokeScript->synchronizationContext = SynchronizationContext::MidiTimeline;
}

void NotationController::ScrollStart() {
    engine::logInfo("NC.ScrollStart");
    if (!timeline() || !midiSeqKaraokeScript) return;
    if (useKaraokeMode) {  // the timeline plays the recordings
        midiSeqKaraokeScript->SetVocals(false);
        midiSeqKaraokeScript->SetMusic(false);
    }
    // The synchronization context is set before `Play`, so the timeline doesn't start while the
    // song still has another one.
    SetupMidiTimeLineIfNeeded();
    timeline()->Play(midiSeqKaraokeScript->speed);
}

void NotationController::ScrollPause() {
    engine::logInfo("NC.ScrollPause");
    if (timeline()) timeline()->Pause();
}

void NotationController::ScrollResume() {
    engine::logInfo("NC.ScrollResume");
    if (timeline()) timeline()->Resume();
    if (scrollCalculation == ScrollCalculation::Tween_MoveTo_Between_Nodes) forceUpdatePos = true;
}

void NotationController::ScrollStop() {
    engine::logInfo("NC.ScrollStop");
    if (timeline()) timeline()->Stop();
}

}  // namespace Kelvaro::Notation
