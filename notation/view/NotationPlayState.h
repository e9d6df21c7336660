#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "instruments/songs/Musician.h"
#include "notation/nodes/Note.h"
#include "notation/view/NotationOptions.h"

namespace Kelvaro::Notation {

/// Where in its song a notation stands, which note each MIDI event sounds, and the colours of judged notes.
struct NotationPlayState : NotationOptions, INotePauses {
    using HitStatus = Note::NoteHitStatus;
    using HitStatusColors = std::map<HitStatus, Color>;

    // The song.

    Ref<MidiSeqKaraokeScript> midiSeqKaraokeScript;

    std::optional<MidiSeqStates> MidiState() const;
    bool IsMidiPlaying() const { return MidiState() == MidiSeqStates::Playing; }
    bool IsMidiPaused() const { return MidiState() == MidiSeqStates::Pausing; }
    bool IsMidiFinished() const { return MidiState() == MidiSeqStates::Finished; }
    /// Also where no song plays but the position has left the start.
    bool isPlaying(bool orPaused) const {
        return IsMidiPlaying() || (orPaused && IsMidiPaused()) || positionTime > 0;
    }
    // 0 without a player.
    float MidiQuarterNotesPerBeat() const;
    float MidiQuarterNotesPerMeasure() const;
    int MidiTicksPerMeasure() const;

    // The position. What follows the player follows what is being heard.

    int positionTime = 0;  // milliseconds
    double positionTicks = 0;
    double hitWindowPositionTicks = 0, focusHitWindowPositionTicks = 0, notationBallPositionTicks = 0;

    void ResetPosition(double ticks);
    void UpdatePositionsFromMidi();
    double CurrentMidiTicks() const;
    /// Milliseconds at 120 quarter notes a minute, as the notes' times are.
    int CurrentMidiTime120() const;

    // Notes by the number of their event.

    void ResetTrackEventNoteCache();
    /// The first note for a number stays.
    void AddTrackEventNoteCache(int trackNr, int midiEventNr, Note& note);
    /// None where there is no such track or note.
    Note* GetNoteByMidiEventNr(int trackNr, int midiEventNr) const;
    bool takePauseBefore(int trackNr, int eventNr) override;
    bool takePauseAfter(int trackNr, int eventNr) override;

    // Judged notes.

    /// The note, its old status and its new one.
    engine::Event<Note*, HitStatus, HitStatus> OnNoteHitStatusChange;
    HitStatusColors noteDefaultHitStatusColors = defaultColors(), noteDebugHitStatusColors = debugColors();

    const HitStatusColors& noteHitStatusColors() const {
        return showHitStatusDebugColors ? noteDebugHitStatusColors : noteDefaultHitStatusColors;
    }
    Color NoteColorByHitStatus(HitStatus status) const;
    void CallOnNoteHitStatusChange(Note& note, HitStatus oldStatus, HitStatus status) {
        OnNoteHitStatusChange(&note, oldStatus, status);
    }

private:
    static HitStatusColors defaultColors();
    static HitStatusColors debugColors();
    bool notesFollowPlayer() const {
        return (useMidiPosition || useCurrentMidiPosition) && midiSeqKaraokeScript;
    }

    std::vector<std::unordered_map<int, Ref<Note>>> trackEventNoteCache_;
};

}  // namespace Kelvaro::Notation
