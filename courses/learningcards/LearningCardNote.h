#pragma once

#include <optional>

#include "engine/core/Describe.h"
#include "engine/core/Geometry.h"
#include "notation/musicxml/Score.h"

namespace Kelvaro {

/// One note, rest or sign of a card.
struct LearningCardNote {
    enum class NoteType { Beam, Note, Rest, Sign_Plus, Sign_Equal };  // a `Beam` stands for nothing
    enum class BeamType { None, Beam_Start, Beam_Continue, Beam_End };
    // clang-format off
    enum class NoteNames { C, CSharp, D, DSharp, E, F, FSharp, G, GSharp, A, ASharp, B,
                           C5, D5, C5Sharp, Bb, E5, F5, Fsharp5, G5, Gb5 };
    // clang-format on
    enum class NoteSize { None = 0, Whole = 1, Half = 2, Quarter = 4, Quaver = 8, SemiQuaver = 16 };
    enum class ColorValue {
        Default,
        Black,
        Blue,
        Clear,
        Cyan,
        Gray,
        Green,
        Grey,
        Magenta,
        Red,
        White,
        Yellow
    };

    NoteType type = NoteType::Note;
    BeamType beamType = BeamType::None;
    NoteNames note = NoteNames::C;
    NoteSize noteSize = NoteSize::Quarter;
    int accidental = 0;    // semitones, from -2 to 2; 0 leaves the note as its name has it
    float shiftLRPos = 0;  // of its symbol, to the right
    ColorValue colorValue = ColorValue::Default;
    bool isClapped = false;  // written as a cross, whatever its name

    bool IsNote() const { return type == NoteType::Note; }
    bool IsRest() const { return type == NoteType::Rest; }
    bool IsSign() const { return type == NoteType::Sign_Plus || type == NoteType::Sign_Equal; }
    MusicXml::Pitch noteAsPitch() const;
    int midiNote() const;
    static std::optional<engine::Color> FindColorFromColorValue(ColorValue value);

    FIELDS(type, beamType, note, noteSize, accidental, shiftLRPos, colorValue, isClapped)
};

}  // namespace Kelvaro
