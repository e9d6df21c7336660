/*
 * Draws a card's notes through a notation controller and has a musician's MIDI player sound them.
 * `DrawAndPlay` either takes the page and MIDI the card brings or starts a routine that has them
 * engraved. Both ways meet in `draw`, which loads the player before it hands over the page, and
 * the controller's delegate then leads to `afterDrawing`. `isDrawn_` and `isToPlay_` tie the two
 * halves together: a wish to play that comes too early is kept until the drawing is done.
 */
#include "courses/learningcards/LearningCardNotationManager.h"

#include "courses/learningcards/ScorewrightNotationManager.h"
#include "engine/core/Log.h"
#include "engine/graphics/Drawable.h"
#include "notation/MidiLinking.h"
#include "notation/NotationHelper.h"
#include "notation/nodes/Elements.h"
#include "notation/nodes/NoteBase.h"
#include "notation/nodes/Use.h"

namespace Kelvaro {

using namespace engine;

REGISTER(LearningCardNotationManager);

namespace {

template <class Part>
void hideAll(const SceneObject& drawing) {
    for (Part* part : drawing.getAll<Part>()) part->object().hide();
}

/// The lines of the staff belong to no note, unlike stems.
void hideStaffLines(const SceneObject& drawing) {
    for (auto* drawn : drawing.getAll<Drawable>())
        if (drawn->object().name == "Line" && !drawn->object().getAbove<Notation::NoteBase>())
            drawn->object().hide();
}

}  // namespace

void LearningCardNotationManager::DrawAndPlay() {
    if (!learningCardNotation) return logWarning("LearningCardNotationManager - LearningCard not set");
    // Made once and kept for later cards, so the delegate is connected a single time and
    // `afterDrawing` runs once for a drawing.
    if (!notationController) {
        notationController = Notation::NotationHelper::loadNotationLayoutPrefab(panel.get())
                                 .get<Notation::NotationController>();
        notationController->mainMidiTrackNr = 1;
        notationController->levelType = SharedUtil::LevelTypeEnum::typeLearningCard;
        notationController->useNotationBallPositionTicks = false;
        notationController->afterLoadingNotationDelegate.connect(*this, [this] { afterDrawing(); });
    }
    // From here until `afterDrawing`, `Midi_PlayMidi` only notes the wish to play.
    isDrawn_ = false;
    // An engraving still under way for an earlier call would otherwise put its page over the new
    // one.
    stop(engraving_);
    const LearningCardNotesSO& card = *learningCardNotation;
    if (card.isCached()) return draw(card.svgTextAsset, card.midiTextAsset->text());
    notationController->setSvgFile(nullptr);
    // Without notes no engraving starts.
    if (!card.multipleNotesList.empty()) engraving_ = run(engraveAndDraw());
}

Routine LearningCardNotationManager::engraveAndDraw() {
    const auto work = ScorewrightNotationManager::initVerivo(*learningCardNotation);
    co_await until([work] { return work.isFinished(); });
    const Notation::Engraving& made = work.result();
    // MIDI that the card brings itself goes before the engraved one.
    const auto& own = learningCardNotation->midiTextAsset;
    draw(TextAsset::of("the notes of a learning card", made.svg), own ? own->text() : made.midi);
}

void LearningCardNotationManager::draw(const LearningCardNotesSO::Text& page, const std::string& midi) {
    // Without a musician or a player the page is still drawn, only silently.
    if (MidiSeqKaraokeScript* player = characterScript ? characterScript->midiSeqKaraokeScript() : nullptr) {
        player->playOnStart = player->repeatBarSelection = player->repeatTrackOnFinish = false;
        player->Initialize(midi);
        notationController->midiSeqKaraokeScript = player;
    }
    notationController->setSvgFile(page);
}

void LearningCardNotationManager::afterDrawing() {
    isDrawn_ = true;
    CleanUpNotationController();
    onDrawn();
    // The wish is cleared as it is read, so the next drawing doesn't play by itself. A listener of
    // `onDrawn` that has just called `Midi_PlayMidi` has cleared it too, so the notes don't start
    // twice.
    if (std::exchange(isToPlay_, false)) Midi_PlayMidi();
}

void LearningCardNotationManager::Midi_PlayMidi() {
    // Set anew by each call: true before the drawing is done, false after it. A muted card, or one
    // without a musician, then stops at the next line.
    isToPlay_ = !isDrawn_;
    if (!isDrawn_ || !characterScript || learningCardNotation->muteMIDI) return;
    MidiSeqKaraokeScript& player = *characterScript->midiSeqKaraokeScript();
    notationController->state = Notation::NotationController::State::PLAYING;
    player.Stop();
    player.UnMuteAllTracks();
    player.Play();
}

void LearningCardNotationManager::CleanUpNotationController() {
    const LearningCardNotesSO& card = *learningCardNotation;
    const SceneObject& drawing = *notationController->panel;
    if (card.useNoteSigns || card.useColor) convertNotes();
    if (card.hideStaff) {
        hideStaffLines(drawing);
        hideAll<Notation::MeterSig>(drawing);
    }
    if (card.hideNote) hideAll<Notation::NoteBase>(drawing);
    if (card.hideClef) hideAll<Notation::Clef>(drawing);
    // A whole note by itself would be blown up to fill the card.
    const float scale = card.hideStaff && !drawing.getBelow<Notation::Stem>() ? 0.33f : 1;
    // Set in both cases, because the panel is kept and would otherwise hold the small scale of an
    // earlier card.
    panel->transform.setLocalScale({scale, scale, 1});
    notationController->invalidateScale = true;
}

// Walks the list and the drawn notes side by side. A `Beam` entry was never engraved, so it uses
// up no drawn note, while a rest does: for Beam, Rest, Sign_Plus, the second drawn note becomes
// the plus.
void LearningCardNotationManager::convertNotes() {
    using enum LearningCardNote::NoteType;
    const auto drawn = notationController->panel->getAll<Notation::NoteBase>();
    auto next = drawn.begin();
    for (const LearningCardNote& entry : learningCardNotation->multipleNotesList) {
        if (entry.type == Beam || next == drawn.end()) continue;
        Notation::NoteBase& note = **next++;
        const auto color = LearningCardNote::FindColorFromColorValue(entry.colorValue);
        // A sign goes on in any case and takes its colour even where `useColor` is off. Other
        // entries go on only for a colour that is to be used.
        if (!entry.IsSign() && !(learningCardNotation->useColor && color)) continue;
        if (color) note.color = *color;
        auto* symbol = note.object().getBelow<Notation::Use>();
        if (!symbol) continue;
        if (entry.IsSign()) {
            // A sign was engraved as a quarter note, so its stem has to go before the head is
            // swapped for the symbol.
            hideAll<Notation::Stem>(note.object());
            symbol->href = entry.type == Sign_Plus ? "#sign_plus" : "#sign_equal";
        }
        symbol->x += entry.shiftLRPos;
        // Comes last, when `href` and `x` have their new values.
        symbol->initUse();
    }
}

}  // namespace Kelvaro
