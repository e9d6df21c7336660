#pragma once

#include <optional>
#include <string>

#include "notation/nodes/NoteBase.h"
#include "shared/IPianoKeyScript.h"

namespace Kelvaro::Notation {

/// A written note: its pitch, the MIDI events that sound it, and how the child has played it.
class Note final : public NoteBase {
public:
    enum class NoteHitStatus {
        NONE,
        SKIP,      // isn't judged
        UPCOMING,  // is about to be
        HITTABLE,  // the one to play now
        CORRECT,
        WRONG,
        MISSED,
        PAUSED,  // missed, and the song waits for it
    };

    /// All parts of a note ask for its colour; it is worked out once a frame.
    static inline bool useCachedColor = true;

    std::string noteName, step;  // both such as "C#"
    int oct = -1;
    int pitch = -1, noteNumber = -1;  // both the MIDI note
    int channel = 0;                  // for `Play`
    bool inBeam = false, inChord = false, inTie = false, unPitched = false;
    int chordPos = 0, beamPos = 0;
    std::string tiePos;  // "i" where a tie begins, "m" in its middle, "t" where it ends

    // Places in the MIDI track; -1: it has no event, -2: linking is to find it.
    int midiEventNoteOnNr = -1, midiEventNoteOffNr = -1;
    bool midiEventNoteOnValid = false, midiEventNoteOffValid = false;

    void SetNode(const Node& node) override;

    NoteHitStatus hitStatus() const { return hitStatus_; }
    /// The controller tells of each change.
    void SetNoteHitStatus(NoteHitStatus status);
    bool IsHit() const { return hitStatus_ == NoteHitStatus::CORRECT || hitStatus_ == NoteHitStatus::WRONG; }
    bool IsHittable() const { return hitStatus_ == NoteHitStatus::HITTABLE; }
    bool IsMissed() const { return hitStatus_ == NoteHitStatus::MISSED; }
    bool IsPaused() const { return hitStatus_ == NoteHitStatus::PAUSED; }
    bool IsSkipped() const { return hitStatus_ == NoteHitStatus::SKIP; }
    Color ColorByHitStatus(NoteHitStatus status) const;
    int CompareTicksOnTo(const Note& other) const {
        return (ticksOn > other.ticksOn) - (ticksOn < other.ticksOn);
    }

    /// Sounds it for its length.
    void Play(bool setSelected) { run(PlayNote(setSelected)); }
    /// None without a piano, or where that has no such key.
    SharedInterfaces::IPianoKeyScript* pianoKey();
    std::optional<Vec3> getPianoKeyTopCenter();

    /// Also switches its highlighter on or off, as the controller's state asks.
    Color getNoteColor() override;
    /// Pale at the controller's left fade marker, as it is at the right one.
    Color FindFadeColor(const Color& noteColor) const;
    /// Shows which of its events are linked.
    Color getDebugColor() const override;

    void onDisable() override { endSound(); }

    MORE_FIELDS(NoteBase, noteName, step, oct, pitch, noteNumber, channel)

private:
    engine::Routine PlayNote(bool setSelected);
    void endSound();
    bool wantsHighlight(const INotationView& controller) const;

    NoteHitStatus hitStatus_ = NoteHitStatus::NONE;
    bool isSounding_ = false;
    Ref<SharedInterfaces::IPianoKeyScript> pianoKey_;
    int pianoKeyPitch_ = -1;
    Color cachedNoteColor_;
    long cachedFrameCount_ = -1;
};

}  // namespace Kelvaro::Notation
