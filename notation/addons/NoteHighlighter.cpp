/*
 * Keeps a sprite on the note's head, optionally draws a line from there to the piano key, and
 * lights that key when the game's level asks for it. onCreate builds the renderers and runs the
 * first frame at once; after that onFrame refreshes colour, place, rotation, line and key in turn.
 * The key that was last set is remembered together with the note's object id, so that onDestroy
 * can put out its light.
 */
#include "notation/addons/NoteHighlighter.h"

#include "notation/nodes/Measure.h"
#include "notation/nodes/Note.h"
#include "notation/view/INotationView.h"
#include "shared/KeyboardCode.h"

namespace Kelvaro::Notation {

REGISTER(NoteHighlighter);

using SharedUtil::LevelTypeEnum;

void NoteHighlighter::onCreate() {
    const INotationView* view = controller();
    // Without a controller it is set up as for an instrument, and no key is lit.
    const LevelTypeEnum levelType = view ? view->levelType : LevelTypeEnum::typeInstrument;
    highlightPianoKey = view && view->highlightNotePianoKey;
    initSprite(levelType);
    initLineRenderer();
    initLevelTypeSpecific(levelType);
    // Has to come last: onFrame uses the line renderer without checking that it exists.
    onFrame();
}

void NoteHighlighter::initSprite(LevelTypeEnum levelType) {
    spriteRenderer = &object().add<engine::SpriteRenderer>();
    if (levelType != LevelTypeEnum::typePiano)
        spriteRenderer->picture = engine::Picture::load("pictures/notation/note-circle.svg");
}

void NoteHighlighter::initLineRenderer() {
    constexpr Color mint{101 / 255.f, 1, 166 / 255.f, 1};
    lineRenderer = &object().add<engine::LineStrip>();
    lineRenderer->isInWorld = true;
    lineRenderer->capVertices = 16;
    lineRenderer->startColor = mint.withAlpha(0);
    lineRenderer->endColor = mint;
    lineRenderer->setWidth(0.15f);
}

void NoteHighlighter::initLevelTypeSpecific(LevelTypeEnum levelType) {
    transform().setLocalScale(Vec3(levelType == LevelTypeEnum::typeLearningCard ? 0.24f : 0.7f));
    if (levelType == LevelTypeEnum::typePiano) rotationSpeed = 90;
}

void NoteHighlighter::SetSpriteColor(const Color& color) {
    if (spriteRenderer) spriteRenderer->color = color;
}

void NoteHighlighter::onFrame() {
    const NoteBase* event = noteBase();
    if (!event) return;
    SetSpriteColor(event->highlightColor());
    transform().setPosition(event->FindNoteHeadBounds().center);
    // Scaled by the frame's time, so the speed doesn't depend on the frame rate: at 90 it makes a
    // quarter turn a second.
    transform().rotate(rotationSpeed * engine::Time::delta);
    UpdateLineRenderer();
    UpdatePianoKey();
}

void NoteHighlighter::UpdateLineRenderer() {
    lineRenderer->setEnabled(showNoteKeyLine);
    if (!showNoteKeyLine || !note()) return;
    const Vec3 head = transform().position();
    // The key's end takes the head's z, which keeps the line in the plane of the notes. If the key
    // has no place to give, the earlier points stay.
    if (const auto key = note()->getPianoKeyTopCenter())
        lineRenderer->points = {head, Vec3(key->x, key->y, head.z)};
}

// None and false differ for the caller: none leaves the key as it is, false switches its highlight
// off. With difficulty 1 and a level that isn't in turns, the first note of a measure gives true
// and the others false; difficulty 2 gives false even in turns.
std::optional<bool> NoteHighlighter::isKeyShown(const Note& note,
                                                SharedInterfaces::IGameManagerScript& game) {
    constexpr int easy = 0, advanced = 2;
    const KeyboardCode level{game.GetCurrentDifficulty()};
    const int player = game.GetPlayerDifficulty();
    if (!game.IsSelectedSkillGametype(int(LevelTypeEnum::typePiano)) || !level.lightsKeys()) return {};
    const Measure* measure = note.getMeasure();
    const bool isHelped =
        level.isInTurns() || player == easy || (measure && measure->IsFirstNoteInSingleStaff(&note));
    return player != advanced && isHelped;
}

void NoteHighlighter::UpdatePianoKey() {
    Note* shown = note();
    auto* game = controller() ? controller()->gameManagerScript.get() : nullptr;
    if (!shown || !shown->pianoKey() || !game) return;
    const auto isShown = isKeyShown(*shown, *game);
    if (!isShown) return;
    heldKey_ = shown->pianoKey();
    holderId_ = shown->object().id();
    // Also called with false, so a key that was lit goes dark as soon as the flag or the level no
    // longer asks for it.
    heldKey_->SetHighlight(highlightPianoKey && *isShown, holderId_);
}

void NoteHighlighter::onDestroy() {
    if (heldKey_ && heldKey_->IsAlive()) heldKey_->SetHighlight(false, holderId_);
}

}  // namespace Kelvaro::Notation
