/*
 * Checks the path of a score from MusicXML text to the score model and back, and the helpers
 * around it for level data, engraver's options and staff positions. Most of the XML cases start
 * from one small score held as text, of which single pieces are replaced to get a faulty or a
 * changed variant. The remaining cases call the helpers directly with plain values and need no
 * scene.
 */
#include "notation/Pitches.h"
#include "notation/engraving/Engraving.h"
#include "notation/musicxml/MusicXmlParser.h"
#include "notation/musicxml/MusicXmlWriter.h"
#include "notation/musicxml/NotationLevelData.h"
#include "tests/notation/Practice.h"

namespace {

namespace Xml = Kelvaro::MusicXml;

// Text is first made into an XML document, and the parser then takes that document. GetScore also
// accepts a file path, so passing the text straight to it would be taken for a file name.
Xml::Score readScore(const std::string& text) {
    return Xml::MusicXmlParser::GetScore(Kelvaro::Notation::GetXmlDocumentFromString(text));
}

// Small, but full of edge cases: an apostrophe inside the part's id, a poet listed before the
// composer, two software entries, a leap day, a cut symbol beside 3/4, and a second measure that
// is empty and has a negative width.
const std::string smallScore = R"(<score-partwise><movement-title>Tune</movement-title>
  <identification><creator type="poet">P</creator><creator type="composer">C</creator>
    <encoding><software>a</software><software>b</software><encoding-date>2020-02-29</encoding-date></encoding></identification>
  <part-list><score-part id="it's"><part-name>Flute</part-name></score-part></part-list>
  <part id="it's"><measure width="12.5">
    <attributes><divisions>2</divisions><key><fifths>-1</fifths></key>
      <time symbol="cut"><beats>3</beats><beat-type>4</beat-type></time><clef><sign>G</sign><line>2</line></clef></attributes>
    <note><pitch><step>B</step><alter>-1</alter><octave>4</octave></pitch><duration>3</duration><type>quarter</type>
      <lyric><syllabic>begin</syllabic><text>La</text></lyric></note>
    <backup><duration>3</duration></backup><note><rest/><duration>2</duration></note></measure>
    <measure width="-3"/></part></score-partwise>)";

// Works on a copy and replaces only the first occurrence. The old text must occur in the score:
// otherwise find gives npos and replace throws std::out_of_range.
std::string smallScoreWith(const std::string& old, const std::string& replacement) {
    return std::string(smallScore).replace(smallScore.find(old), old.size(), replacement);
}

}  // namespace

TEST_CASE("MusicXML is read in the order of the file, and written again") {
    const Xml::Score score = readScore(smallScore);
    CHECK(score.Identification->Composer == "C");
    // Several software entries are joined into one string, with a line break after each, the last
    // included.
    CHECK(score.Identification->Encoding.Software == "a\nb\n");
    const auto& measures = score.Parts.at(0).Measures;
    // The negative width -3 is read as -1, and a measure without an attributes element has none in
    // the model either.
    CHECK(std::tuple(measures.at(0).Width, measures.at(1).Width, bool(measures[1].Attributes)) ==
          std::tuple(12.5, -1, false));
    CHECK(measures[0].Attributes->Time.Symbol == Xml::TimeSymbol::Cut);
    CHECK(std::get<Xml::Note>(measures[0].MeasureElements.at(0).Element).Lyric.Syllabic ==
          Xml::Syllabic::Begin);

    // With 2 divisions to a quarter, a duration of 3 is one and a half quarters. The source has no
    // dot element, so the writer has to derive it from the duration.
    const std::string written = Xml::writeMusicXml(score);
    CHECK(written.find("<dot") != written.npos);
    const Xml::Measure again = readScore(written).Parts.at(0).Measures.at(0);
    CHECK(std::get<Xml::Note>(again.MeasureElements.at(0).Element).Pitch->Alter == -1);
    // The backup has to keep its place between the notes: it takes the time back from 3 to 0,
    // where the rest begins.
    CHECK(again.MeasureElements.at(1).Type() == Xml::MeasureElementType::Backup);
    CHECK(std::get<Xml::Note>(again.MeasureElements.at(2).Element).IsRest);
    // Well-formed XML with another root is no error; it gives a score without parts.
    CHECK(readScore("<mei/>").Parts.empty());
}

TEST_CASE("faulty MusicXML is refused") {
    // In turn: an alter that isn't whole, an empty step, a 29 February in a year that has none, a
    // part without its id, and a root element that is never closed.
    const std::pair<const char*, const char*> faults[] = {{"<alter>-1", "<alter>-0.5"},
                                                          {"<step>B", "<step>"},
                                                          {"2020-02-29", "2021-02-29"},
                                                          {"<score-part id", "<score-part name"},
                                                          {"</score-partwise>", ""}};
    for (const auto& [old, replacement] : faults)
        CHECK_THROWS_AS(readScore(smallScoreWith(old, replacement)), Kelvaro::Notation::NotationError);
    CHECK_THROWS_WITH(Xml::MusicXmlParser::GetScore("nowhere.xml"), "nowhere.xml: it can't be read");
}

TEST_CASE("a level knows its folder and its number, and brings a score into line") {
    using Kelvaro::Notation::NotationLevelData;
    NotationLevelData level{
        .levelType = Kelvaro::SharedUtil::LevelTypeEnum::typePiano, .songPath = "Song 1", .songPart = "A"};
    CHECK(level.path() == "Song 1/Play Along/A");
    // The number must lead the name and be followed by a space. No number, or one too large for an
    // int, gives -1.
    CHECK(NotationLevelData::NumberFromFileNames({"012 Go", "12Go", "Go 1", "", "99999999999 Go"}) ==
          std::vector{12, -1, -1, -1, -1});

    // These values differ from the small score's G clef, 3/4 and one flat, so the first comparison
    // fails in both rounds.
    level.SetNotationData("F", 4, 6, 8, -2, 12);
    for (const bool hasKey : {true, false}) {
        auto score = Kelvaro::Notation::GetXmlDocumentFromString(
            hasKey ? smallScore : smallScoreWith("<key><fifths>-1</fifths></key>", ""));
        CHECK_FALSE(level.CompareMusicXmlDocumentAttributesNodes(score));
        level.ConvertMusicXmlDocument(score);
        // Conversion changes the key that is there but doesn't make up for a missing one, so the
        // score without a key still differs.
        CHECK(level.CompareMusicXmlDocumentAttributesNodes(score) == hasKey);
    }
}

TEST_CASE("each kind of level may have the engraver's options of its own") {
    using enum Kelvaro::SharedUtil::LevelTypeEnum;
    Kelvaro::Notation::VerovioStringOptionsSO usual, forRhythms;
    Kelvaro::Notation::VerovioConversionSettingsSO choice;
    choice.defaultSettings = &usual;
    // Settings are looked up by the enumerator's name as text; a kind without an entry, like
    // typeMelody below, gets the default.
    choice.settings["typeRhythm"] = &forRhythms;
    CHECK(choice.settingsFor(typeRhythm) == &forRhythms);
    CHECK(choice.settingsFor(typeMelody) == &usual);
}

TEST_CASE("black keys stand on the step that their accidental asks for") {
    namespace Helper = Kelvaro::Notation::NotationHelper;
    // Pitch 70 is A sharp or B flat. As a sharp it stands on A, one step below the middle line,
    // and as a flat on B, the middle line itself, which counts as 0.
    CHECK(Helper::GetTrebleBaseLinePosFromMidiNote(70, true) == -1);
    CHECK(Helper::GetTrebleBaseLinePosFromMidiNote(70, false) == 0);
    // Pitch 48 is C, one step below the D on the bass staff's middle line.
    CHECK(Helper::GetBassBaseLinePosFromMidiNote(48, true) == -1);
    CHECK(Helper::NoteNameFromNumber(-3) == "");
}
