/*
 * Draws a note's duration as a bar on its staff line, with a second bar on a child object that
 * grows as the song plays. UpdatePosition places and sizes the first bar; onLateFrame derives the
 * second one's size from it, so it has to run afterwards. Playback is followed only while
 * usePlaybackLength is set, which onCreate takes from the controller.
 */
#include "notation/addons/NoteLength.h"

#include "notation/Pitches.h"
#include "notation/nodes/Note.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

REGISTER(NoteLength);

void NoteLength::onCreate() { usePlaybackLength = controller() && controller()->usePlaybackLength; }

void NoteLength::onStart() {
    spriteRenderer = &addBar(object());
    SceneObject& fill = object().addChild("NoteLength - child");
    fill.add<Unmeasured>();
    subSpriteRenderer = &addBar(fill);
    subSpriteRenderer->setEnabled(usePlaybackLength);
    UpdatePosition();
    onLateFrame();
}

// Does nothing before onStart has made the bar, nor on a rest, which has no pitch to place it by.
void NoteLength::UpdatePosition() {
    const Note* shown = note();
    INotationView* view = controller();
    if (!shown || !view || !spriteRenderer) return;
    const int line = view->useKaraokeMode
                         ? view->GetAdjustedKaraokeBaseLineFromMidiNote(shown->noteNumber, view->pitchCenter)
                         : view->GetAdjustedBaseLineFromMidiNote(shown->noteNumber);
    const Bounds span = view->useKaraokeMode && view->useExactPosition
                            ? view->CalculateKaroakeBoundsFromTicks(shown->ticksOn, shown->ticksOff)
                            : view->CalculateBoundsFromTicks(shown->ticksOn, shown->ticksOff, false);
    transform().setPosition({span.min().x, view->NotePositionHeightFromLineBase(line), 0});
    // Keeps the x and y just set in the world and fixes only the depth, at -4 relative to the
    // parent.
    transform().setLocalPosition(Vec3(Vec2(transform().localPosition()), -4));
    fullSize = {span.size().x, view->StaffLineHeight(), 1};
    spriteRenderer->size =
        NotationHelper::CalculateSpriteRendererSizeFillingBounds(*spriteRenderer, fullSize);
    spriteRenderer->color = NotationHelper::ToneColor(shown->noteNumber).withAlpha(0.5f);
}

void NoteLength::onLateFrame() {
    Note* shown = note();
    if (!usePlaybackLength || !shown || !controller()) return;
    const double played = controller()->positionTicks - double(shown->ticksOn);
    const double length = double(shown->ticksOff - shown->ticksOn);
    // For a note from tick 480 to 960, position 720 gives 240 / 480 = 0.5. Before the note the
    // share stays as it was, at first 0. Past its end the flag goes off, so later frames return
    // early. The check for a length above 0 prevents a division by zero.
    if (played > length)
        usePlaybackLength = false;
    else if (played >= 0 && length > 0)
        endPerc = float(played / length);
    subSpriteRenderer->color = shown->getNoteColor().withAlpha(0.5f);
    // Only the width shrinks; the left pivot keeps both bars starting at the same place.
    subSpriteRenderer->size = spriteRenderer->size * Vec2(endPerc, 1);
}

}  // namespace Kelvaro::Notation
