#pragma once

#include <functional>
#include <limits>
#include <optional>
#include <vector>

#include "engine/graphics/SpriteRenderer.h"
#include "notation/nodes/Note.h"

namespace Kelvaro::Notation {

class NotationController;

/// A stretch of ticks around the play position. Of the notes that begin in it one at a time is `HITTABLE`;
/// one that leaves it unplayed is `MISSED`, or `PAUSED` where the song is to wait for it.
class NotationHitWindow final : public engine::Component {
public:
    enum class TriggerState { Unknown, Enter, Stay, Exit };
    enum class HitWindowPosCalculationType {
        BGPANEL_RELATIVE,  // it stands still, and the music passes
        MOVEABLE,          // it travels over music that stands still
    };
    using HitStatus = Note::NoteHitStatus;

    /// After its controller has taken the position.
    static constexpr int ORDER_EXECUTION = 2;

    Ref<NotationController> notationController;
    HitWindowPosCalculationType hitWindowPosCalculationType = HitWindowPosCalculationType::BGPANEL_RELATIVE;
    std::function<double()> hitWindowPositionTicksDelegate;
    std::function<Vec2()> hitWindowRelPosDelegate;  // its edges, in per cent of the view's width
    bool useSetHittable = true;
    bool _useLog = false;

    int ticksOffsetLeft = 0, ticksOffsetRight = 0;  // how far it reaches back and ahead
    /// Added to the position. That rests during a count-in and at the end, while the child's time goes on.
    double ticksShift = 0;
    double lastTicks = 0;  // its middle in the last frame
    /// Notes that begin before the one or from the other on belong to another turn, and never enter.
    Ticks firstTicks = 0, endTicks = std::numeric_limits<Ticks>::max();

    // Its notes.

    std::vector<Ref<Note>> activeNotes;  // by their start

    /// Whether notes enter and leave.
    bool GetUseTrigger() const { return _useTrigger; }
    void SetUseTrigger(bool useTrigger) { _useTrigger = useTrigger; }
    Note* firstNote() const { return activeNotes.empty() ? nullptr : activeNotes.front().get(); }
    /// The one that a key is judged against.
    Note* firstNotHitNote() const;
    /// Empties it and takes the controller's notes anew. None of them waits to be played afterwards.
    void ResetNotes();
    bool RemoveNote(const Note& note);
    void NoteTriggerExit(Note& note);
    /// Where none is to be played, the next one is.
    void UpdateNotes();
    /// In the whole notation.
    bool HasAnyActiveNoteWithHitStatus(HitStatus hitStatus, std::optional<HitStatus> hitStatus2 = {}) const;

    // Its place in the world.

    double hitWindowPositionTicks() const;
    Vec2 hitWindowRelPos() const { return hitWindowRelPosDelegate ? hitWindowRelPosDelegate() : Vec2(0); }
    Vec3 HitWindowCenterPos() const;
    Vec3 HitWindowLeftPos() const { return HitWindowCenterPos() - Vec3(HitWindowExtentX(), 0, 0); }
    Vec3 HitWindowRightPos() const { return HitWindowCenterPos() + Vec3(HitWindowExtentX(), 0, 0); }
    float HitWindowExtentX() const;
    Bounds HitWindowFlatBounds() const { return Bounds::between(HitWindowLeftPos(), HitWindowRightPos()); }
    Vec3 HitWindowCenterLineBase(int lineBase) const;
    Vec3 HitWindowCenterMidiNotePos(int midiNote) const;

    // Its bar.

    void SetSpriteEnabled(bool enabled) { sprite().setEnabled(enabled); }
    void SetSpriteColor(const Color& color) { sprite().color = color; }
    void SetSpriteBounds(const Bounds& bounds);

    void onFrame() override;

private:
    struct Tracked {
        Ref<Note> note;
        TriggerState state = TriggerState::Unknown;
    };

    engine::SpriteRenderer& sprite();
    void UpdateNotesState(double from, double to);
    void UpdateNoteEnter(Note& note);
    void withdraw(Note& note);
    Vec3 CalculateHitWindowPos(float percent) const;

    bool _useTrigger = false;
    std::vector<Tracked> sortedNoteBaseList;  // the notes that have an event; no rests
};

}  // namespace Kelvaro::Notation
