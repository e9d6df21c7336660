/*
 * Follows which notes lie in a span of ticks around the hit window, and makes the next open one
 * hittable. `ResetNotes` fills the list of tracked notes; then `onFrame` sets the span, and
 * `UpdateNotesState` compares the notes with it. Notes that enter go to `activeNotes`, and those
 * that leave are missed, paused on or withdrawn. Each such change ends in `UpdateNotes`, which
 * chooses the next note. The last part works out where the window stands in the view.
 */
#include "playalong/hits/NotationHitWindow.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "notation/Measuring.h"
#include "playalong/NotationController.h"

namespace Kelvaro::Notation {

REGISTER(NotationHitWindow);

/// Made at first need: a page may be built while its view is hidden.
engine::SpriteRenderer& NotationHitWindow::sprite() {
    if (auto* bar = get<engine::SpriteRenderer>()) return *bar;
    auto& bar = object().add<engine::SpriteRenderer>();
    bar.picture = engine::Picture::load("pictures/notation/bar.svg");
    bar.drawMode = engine::SpriteRenderer::DrawMode::Sliced;
    bar.color = {225 / 255.f, 165 / 255.f, 68 / 255.f, 150 / 255.f};
    return bar;
}

// Entering and leaving

void NotationHitWindow::onFrame() {
    if (!notationController || !_useTrigger) return;
    lastTicks = ticksShift + (notationController->useMidiPosition ? notationController->positionTicks
                                                                  : hitWindowPositionTicks());
    UpdateNotesState(lastTicks - ticksOffsetLeft, lastTicks + ticksOffsetRight);
}

/// Walks by index: whoever hears of a note's new status may reset the window.
void NotationHitWindow::UpdateNotesState(double from, double to) {
    using enum TriggerState;
    for (std::size_t i = 0; i < sortedNoteBaseList.size() && _useTrigger; ++i) {
        auto& [tracked, state] = sortedNoteBaseList[i];
        Note* note = tracked.get();
        if (!note || note->ticksOn < firstTicks || note->ticksOn >= endTicks) continue;
        const bool wasInside = state == Enter || state == Stay;
        // The span includes its start but not its end: from 900 to 1000, a note at 900 is inside
        // and one at 1000 is still ahead.
        const bool isAhead = double(note->ticksOn) >= to,
                   isInside = double(note->ticksOn) >= from && !isAhead;
        if (!isInside && !wasInside) continue;
        // The state is stored before the handlers run, as a reset from within them would clear the
        // list that `state` refers into.
        state = !isInside ? Exit : wasInside ? Stay : Enter;
        if (state == Enter)
            UpdateNoteEnter(*note);
        else if (state == Exit)
            isAhead ? withdraw(*note) : NoteTriggerExit(*note);
    }
}

/// One that was hit comes by again when the song goes back to the note after it.
void NotationHitWindow::UpdateNoteEnter(Note& note) {
    if (!note.IsHit() && std::ranges::find(activeNotes, &note, &Ref<Note>::get) == activeNotes.end()) {
        const auto startOf = [](const Ref<Note>& active) { return active ? active->ticksOn : 0; };
        // The list stays ordered by start, which `firstNotHitNote` relies on. Notes on the same
        // tick keep the order in which they entered.
        activeNotes.insert(std::ranges::upper_bound(activeNotes, note.ticksOn, {}, startOf), &note);
        if (_useLog)
            engine::logInfo("NotationHitWindow({0}).{1}.AddNote - {2} {3}", object().name,
                            engine::Time::frame, note.noteName, note.ticksOn);
    }
    UpdateNotes();
}

void NotationHitWindow::NoteTriggerExit(Note& note) {
    const bool waits = notationController->usePauseOnMissedNote;
    const bool isOpen = !note.IsHit() && !note.IsSkipped();
    // Only one note at a time is paused on: while any tracked note is `PAUSED`, the status of this
    // one stays as it is.
    if (isOpen && note.hitStatus() != HitStatus::NONE && !HasAnyActiveNoteWithHitStatus(HitStatus::PAUSED))
        note.SetNoteHitStatus(waits ? HitStatus::PAUSED : HitStatus::MISSED);
    // When the song waits for missed notes, an open one stays in `activeNotes` after it has left
    // the span, so it can still be played.
    if (!waits || !isOpen) RemoveNote(note);
}

/// The song has gone back, so the note is still to come.
void NotationHitWindow::withdraw(Note& note) {
    // The status goes back first, because `RemoveNote` calls `UpdateNotes`, and a note still
    // `HITTABLE` would keep the next from being chosen.
    if (note.IsHittable() && useSetHittable) note.SetNoteHitStatus(HitStatus::NONE);
    RemoveNote(note);
}

bool NotationHitWindow::RemoveNote(const Note& note) {
    const bool wasThere =
        std::erase_if(activeNotes, [&](const Ref<Note>& one) { return one.get() == &note; });
    UpdateNotes();
    return wasThere;
}

void NotationHitWindow::UpdateNotes() {
    Note* next = firstNotHitNote();
    // One `HITTABLE` or `PAUSED` note holds back the choice of another, so the notes become
    // hittable one by one in the order of their starts.
    if (next && useSetHittable && !HasAnyActiveNoteWithHitStatus(HitStatus::HITTABLE, HitStatus::PAUSED))
        next->SetNoteHitStatus(HitStatus::HITTABLE);
}

Note* NotationHitWindow::firstNotHitNote() const {
    for (const Ref<Note>& note : activeNotes)
        if (note && !note->IsHit() && !note->IsSkipped()) return note.get();
    return nullptr;
}

bool NotationHitWindow::HasAnyActiveNoteWithHitStatus(HitStatus hitStatus,
                                                      std::optional<HitStatus> hitStatus2) const {
    // The search covers the tracked notes, not just `activeNotes`. A status never equals an empty
    // optional, so leaving out the second one adds no matches.
    return std::ranges::any_of(sortedNoteBaseList, [&](const Tracked& one) {
        return one.note && (one.note->hitStatus() == hitStatus || one.note->hitStatus() == hitStatus2);
    });
}

void NotationHitWindow::ResetNotes() {
    activeNotes.clear();
    sortedNoteBaseList.clear();
    if (!notationController) return;
    for (Note* note : notationController->notationData().FindSortedNoteList()) {
        if (!note->midiEventNoteOnValid) continue;
        // A note that was waiting to be played must not stay so, or it would block `UpdateNotes`
        // from the start. Hits keep their status.
        if (useSetHittable && (note->IsHittable() || note->IsPaused()))
            note->SetNoteHitStatus(HitStatus::NONE);
        sortedNoteBaseList.push_back({note});
    }
}

// Its place

double NotationHitWindow::hitWindowPositionTicks() const {
    return hitWindowPositionTicksDelegate ? hitWindowPositionTicksDelegate() : 0;
}

Vec3 NotationHitWindow::CalculateHitWindowPos(float percent) const {
    const Bounds& view = notationController->backgroundPanelBounds;
    // The percentage runs from the left edge of the view: in one from -8 to 8, 25 percent is -4.
    // Values outside 0 to 100 end at the edges.
    return {glm::mix(view.min().x, view.max().x, std::clamp(percent / 100, 0.f, 1.f)), view.center.y,
            view.center.z};
}

Vec3 NotationHitWindow::HitWindowCenterPos() const {
    if (hitWindowPosCalculationType == HitWindowPosCalculationType::MOVEABLE)
        return notationController->CalculateHitWindowPositionFromTicks(hitWindowPositionTicks());
    // Edges at 20 and 30 percent put the centre at 25. A `MOVEABLE` window ignores them and goes
    // by its ticks.
    return CalculateHitWindowPos((hitWindowRelPos().x + hitWindowRelPos().y) / 2);
}

float NotationHitWindow::HitWindowExtentX() const {
    const Vec2 edges = hitWindowRelPos();
    // Half the window's width: edges at 20 and 30 percent in a view 16 wide give 0.8.
    return CalculateHitWindowPos((edges.x + edges.y) / 2).x - CalculateHitWindowPos(edges.x).x;
}

Vec3 NotationHitWindow::HitWindowCenterLineBase(int lineBase) const {
    Vec3 place = HitWindowCenterPos();
    place.y = notationController->NotePositionHeightFromLineBase(lineBase);
    return place;
}

Vec3 NotationHitWindow::HitWindowCenterMidiNotePos(int midiNote) const {
    return HitWindowCenterLineBase(notationController->GetAdjustedBaseLineFromMidiNote(midiNote));
}

void NotationHitWindow::SetSpriteBounds(const Bounds& bounds) {
    transform().setPosition(bounds.center);
    // With the global scale at 1, the sprite's size can be given in world units, whatever scale
    // the parents have.
    NotationHelper::SetGlobalScale(transform(), Vec3(1));
    sprite().size = Vec2(bounds.size());
}

}  // namespace Kelvaro::Notation
