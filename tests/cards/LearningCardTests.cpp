/*
 * Shows learning cards on a bare canvas, outside of any course, and checks what they play, when
 * they close and how their notes are written. showCard makes a card from its template and hands
 * back a reference that turns null when the card is gone, by which the tests see it close. The
 * content comes packaged, from a level, or is put together in the test, and the notation is also
 * checked by itself, as the score that ScorewrightNotationManager makes.
 */
#include "courses/learningcards/ScorewrightNotationManager.h"
#include "notation/nodes/NoteBase.h"
#include "notation/nodes/Use.h"
#include "tests/cards/CardChild.h"

using namespace engine;
using namespace Kelvaro;

namespace {

Ref<LearningCard> showCard(CardChild& child, Ref<LearningCardSO> asset) {
    // The canvas is opened once and serves the later cards of the same child.
    if (!world().findByName("Canvas")) {
        child.open("NoteNames");
        world().findByName("task")->hide();  // that screen's own
    }
    LearningCard& card = *Template::load("templates/learningcards/LearningCard.json")
                              ->make(world().findByName("Canvas"))
                              .get<LearningCard>();
    // The content and the level are given before InitCard, which is told neither.
    card.learningCard = asset;
    card.kelvaroLevel = &child.level("Listening/InstrumentCards");
    card.InitCard(/*withBackground=*/true, /*muteMidiSound=*/false);
    // Forgets what sounded before, so that a test hears its own card alone.
    child.heard->take();
    return &card;
}

Ref<LearningCardSO> packagedCard(const std::string& name) {
    return assets().content<LearningCardSO>("cards/" + name + ".json");
}

}  // namespace

TEST_CASE("each kind of card plays what it teaches, and closes in its own time") {
    struct Case {
        const char* name;
        double seconds;
        std::vector<int> pitches;
    };
    CardChild child;
    for (const auto& [name, seconds, pitches] :
         {Case{"Beat", 5, {}}, Case{"Staff", 6, {}}, Case{"Up", 5.5, {60, 64, 67, 72}}, Case{"Sum", 6.1, {}},
          Case{"Chord", 5, {60, 64, 67}}}) {
        CAPTURE(name);
        const Ref card = showCard(child, packagedCard(name));
        // The card must still be there 0.3 seconds after its time and gone a second later, so Beat
        // has to close between 5.3 and 6.3 seconds.
        child.wait(seconds + 0.3);
        CHECK(card);
        child.wait(1);
        CHECK_FALSE(card);
        CHECK(child.heard->take() == pitches);
    }
}

TEST_CASE("an instrument's card sounds of that instrument alone, until it is closed") {
    CardChild child;
    for (const auto& asset : child.level("Listening/InstrumentCards").learningCards) {
        CAPTURE(asset->name());
        const Ref card = showCard(child, asset);
        card->CloseLearningCard();  // only opens it
        child.wait(1.9);
        // The cast to a reference throws if a card of another kind lies in this level.
        const auto instrument = dynamic_cast<LearningCardInstrumentSO&>(*asset).instrument;
        CHECK(child.soundingPrograms() == std::set{Util::GameHelper::InstrumentToProgramEnum(instrument)});
        child.tap("learningCard/face/close");
        child.wait(0.2);
        CHECK(child.heard->held.empty());
    }
}

TEST_CASE("content can describe a single note, whose B flat is the lower one") {
    LearningCardNotationSO single;
    CHECK(single.noteAsPitch().Octave == 4);
    single.note = LearningCardNotationSO::NoteNames::Bb;
    // Octave 3 puts it just under middle C, at pitch 58. In a list of notes the same name is 70,
    // as the last test here hears.
    CHECK(std::pair(single.noteAsPitch().Alter, single.noteAsPitch().Octave) == std::pair(-1, 3));
}

TEST_CASE("a note that goes back to plain gets its natural, in its bar alone") {
    using enum LearningCardNote::NoteNames;
    LearningCardNotesSO notes;
    notes.beat = LearningCardNotesSO::Beat::three;
    notes.multipleNotesList = {{.note = FSharp}, {.note = F}, {.note = F},
                               {.note = F},      {.note = G}, {.note = Bb}};
    const auto signs = [&] {
        std::string all;
        // Made anew at each call, as the scale is changed in between.
        const MusicXml::Score score = ScorewrightNotationManager::MultipleNotes(notes);
        for (const auto& bar : score.Parts.at(0).Measures)
            for (const auto& element : bar.MeasureElements)
                all += std::get<MusicXml::Note>(element.Element).Accidental.value_or("-") + " ";
        return all;
    };
    // The bars are F sharp, F, F and F, G, B flat. The sharp is taken back once, the third note
    // needs nothing more, and the bar line ends the sharp, so the fourth is plain without a sign.
    CHECK(signs() == "sharp natural - - - flat ");
    notes.scale = LearningCardNotesSO::Scale::G;
    // G major has F sharp in its key, which holds again after the bar line; so the plain F of the
    // second bar needs a natural of its own.
    CHECK(signs() == "sharp natural - natural - flat ");
}

TEST_CASE("notes without a page are put into bars, engraved and played, with their signs and colours") {
    using enum LearningCardNote::NoteType;
    using enum LearningCardNote::NoteNames;
    CardChild child;
    LearningCardNotesSO notes;
    notes.learningCardType = LearningCardType::Notation;
    notes.useNoteSigns = notes.useColor = true;
    notes.multipleNotesList = {
        {.note = F, .accidental = 1}, {.type = Beam},
        {.type = Sign_Plus},          {.note = Bb, .colorValue = LearningCardNote::ColorValue::Red},
        {.type = Sign_Equal},         {.note = G5}};
    const auto bars = [&] { return ScorewrightNotationManager::MultipleNotes(notes).Parts.at(0).Measures; };
    // The beam takes no beat, but the two signs do. That makes five elements: four and one by
    // default, three and two with three beats.
    CHECK(bars().at(1).MeasureElements.size() == 1);
    notes.beat = LearningCardNotesSO::Beat::three;
    CHECK(bars().at(1).MeasureElements.size() == 2);

    const Ref card = showCard(child, &notes);
    // Long enough to hear all five, while the card is still open for its drawing to be looked at.
    child.wait(5.5);
    // The plus and the equals sign sound as 60 each, and the F raised by its accidental as 66.
    CHECK(child.heard->take() == std::vector{66, 60, 70, 60, 79});
    const auto drawn = card->object().getAll<Notation::NoteBase>();
    REQUIRE(drawn.size() == 5);
    CHECK(drawn[1]->object().getBelow<Notation::Use>()->href == "#sign_plus");
    CHECK(drawn[3]->object().getBelow<Notation::Use>()->href == "#sign_equal");
    CHECK(drawn[2]->color == Color{1, 0, 0, 1});
}
