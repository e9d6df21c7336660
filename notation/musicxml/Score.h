#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <variant>
#include <vector>

/// A partwise score, as far as the app cares. These are not the nodes of a notation, which share some names.
namespace Kelvaro::MusicXml {

enum class TimeSymbol { Normal, Common, Cut, SingleNumber };
enum class Syllabic { None, Begin, Single, End, Middle };
enum class MeasureElementType { Note, Backup, Forward };

struct Pitch {
    char Step = 0;  // 'A' to 'G'
    int Alter = 0;  // semitones
    int Octave = 0;
};

struct Lyric {
    MusicXml::Syllabic Syllabic = Syllabic::None;
    std::optional<std::string> Text;
};

struct Note {
    std::string Type;  // "quarter", "eighth" …
    int Voice = -1;
    int Duration = -1;  // in divisions
    std::optional<std::string> Accidental;
    MusicXml::Lyric Lyric;
    std::optional<MusicXml::Pitch> Pitch;
    int Staff = -1;
    bool IsChordTone = false;  // it sounds with the note before
    bool IsRest = false;
    // Written, but not read.
    std::string Beam;          // "begin", "continue" or "end"; such a note has its stem up
    bool IsUnpitched = false;  // a cross on the middle line
};

struct Backup {
    int Duration = 0;
};

struct Forward {
    int Duration = 0;
};

struct MeasureElement {
    std::variant<Note, Backup, Forward> Element;

    MeasureElementType Type() const { return MeasureElementType(Element.index()); }
};

struct Key {
    int Fifths = 0;
    std::string Mode;
};

struct Time {
    int Beats = 0;
    std::string Mode;  // the beat's unit: "4"
    TimeSymbol Symbol = TimeSymbol::Normal;
};

struct Clef {
    int Line = 0;
    std::string Sign;
};

struct MeasureAttributes {
    int Divisions = 0;  // of a quarter note
    std::optional<MusicXml::Key> Key;
    MusicXml::Time Time;
    MusicXml::Clef Clef;
};

struct Measure {
    double Width = -1;
    std::vector<MeasureElement> MeasureElements;
    std::optional<MeasureAttributes> Attributes;
};

struct Part {
    std::string Id, Name;
    std::vector<Measure> Measures;
};

struct Encoding {
    std::string Software, Description;  // a line for each that the file names
    std::chrono::year_month_day EncodingDate{std::chrono::year(1) / 1 / 1};
};

struct Identification {
    std::string Composer, Rights;
    MusicXml::Encoding Encoding;
};

struct Score {
    std::string MovementTitle;
    std::optional<MusicXml::Identification> Identification;
    std::vector<Part> Parts;
};

}  // namespace Kelvaro::MusicXml
