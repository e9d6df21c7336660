#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/text/Label.h"

namespace Kelvaro {

/// A place for a finger on the fingerboard.
class GuitarNote : public engine::Component {
public:
    // clang-format off
    /// Semitones above the low E; the digit changes at each E.
    enum class noteHeight : int {
        e2, f2, fs2, g2, gs2, a2, as2, b2, c2, cs2, d2, ds2,
        e3, f3, fs3, g3, gs3, a3, as3, b3, c3, cs3, d3, ds3,
        e4, f4, fs4, g4, gs4, a4
    };
    // clang-format on
    enum class notes { E, F, FS, G, GS, A, AS, B, C, CS, D, DS };

    int guitarString = 1;  // from the lowest, 1, to 6
    noteHeight height = noteHeight::e2;

    notes note() const { return notes(int(height) % 12); }

    FIELDS(guitarString, height)
};

struct GuitarChord {
    enum class chordName { E, F, FS, G, GS, A, B, C, CS, D, DS };

    chordName currentChord;
    std::array<GuitarNote::noteHeight, 6> chordNote;  // string by string
};

/// Lights the places on a guitar's fingerboard where notes and chords are played.
class GuitarNoteHighlighter : public engine::Component {
public:
    engine::Color activeNote;
    engine::Ref<engine::Label> chordLabel;

    /// One that it doesn't know is shown as the first, E.
    void ShowChord(GuitarChord::chordName name);
    void ShowSingleNote(GuitarNote::noteHeight height, int guitarString);
    /// In every octave.
    void ShowNote(GuitarNote::notes note);
    void ShowNoteInRange(GuitarNote::noteHeight height);
    void clearNotes();

    /// Its places are all that are below it.
    void onCreate() override;

    FIELDS(activeNote, chordLabel)
    OPERATIONS(clearNotes)

private:
    void light(const std::function<bool(const GuitarNote&)>& isMeant);

    std::vector<engine::Ref<GuitarNote>> fingerPlacements;
};

}  // namespace Kelvaro
