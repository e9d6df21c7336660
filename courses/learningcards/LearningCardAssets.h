#pragma once

#include <string>
#include <vector>

#include "courses/content/KelvaroCharacter.h"
#include "courses/content/LearningCardSO.h"
#include "courses/learningcards/LearningCardNote.h"
#include "engine/graphics/Picture.h"
#include "shared/KelvaroCharacterInstruments.h"
#include "shared/TextAsset.h"

// What the kinds of card hold. A `displayName` is a key of the dictionary, or else the name itself.
namespace Kelvaro {

class LearningCardInstrumentSO final : public LearningCardSO {
public:
    KelvaroCharacterInstruments instrument = KelvaroCharacterInstruments::Clap;
    KelvaroCharacter character = KelvaroCharacter::Wobbin;
    std::string displayName;
    int overridePercNote = 0;  // the one drum of a kit that is played

    MORE_FIELDS(LearningCardSO, instrument, character, displayName, overridePercNote)
};

class LearningCardInformationSO final : public LearningCardSO {
public:
    std::string title, body;
    std::shared_ptr<engine::Picture> titleImage;

    MORE_FIELDS(LearningCardSO, title, body, titleImage)
};

/// A single note or rest, as content can describe one. No face of a card shows it.
class LearningCardNotationSO final : public LearningCardSO {
public:
    enum class NoteNames { C, CSharp, D, DSharp, E, F, FSharp, G, GSharp, A, ASharp, B, C5, D5, Bb };

    LearningCardNote::NoteType type = LearningCardNote::NoteType::Note;
    NoteNames note = NoteNames::C;
    LearningCardNote::NoteSize noteSize = LearningCardNote::NoteSize::Quarter;

    bool IsNote() const { return type == LearningCardNote::NoteType::Note; }
    MusicXml::Pitch noteAsPitch() const;

    MORE_FIELDS(LearningCardSO, type, note, noteSize)
};

/// Of a notation or a piano-key card.
class LearningCardNotesSO final : public LearningCardSO {
public:
    using Text = std::shared_ptr<TextAsset>;

    enum class Beat { one, two, three, four, five, six, seven, eight };  // quarter notes in a bar
    enum class ScaleType { major, minor };
    enum class Scale { C, D, E, F, G, B, A };

    Beat beat = Beat::four;
    ScaleType scaleType = ScaleType::major;
    Scale scale = Scale::C;
    KelvaroCharacter kelvaroCharacter = KelvaroCharacter::Wobbin;  // plays it, unseen
    std::string displayName;
    std::vector<LearningCardNote> multipleNotesList;
    int numbDots = 0;  // behind each note; up to two
    /// Its page and its MIDI file. What is missing is made from its notes as it is drawn.
    Text svgTextAsset, midiTextAsset;
    bool hideStaff = false, hideClef = false, hideNote = false;
    bool useNoteSigns = false, useColor = false;
    bool muteMIDI = false;

    bool isCached() const { return svgTextAsset && midiTextAsset; }

    MORE_FIELDS(LearningCardSO, beat, scaleType, scale, kelvaroCharacter, displayName, multipleNotesList,
                numbDots, svgTextAsset, midiTextAsset, hideStaff, hideClef, hideNote, useNoteSigns, useColor,
                muteMIDI)
};

}  // namespace Kelvaro
