/*
 * Draws one slot of the grid and passes taps on to the machine, which holds the contents. The
 * machine calls show() with the slot that governs this place, so a block keeps no musical state.
 */
#include "creation/machine/MusicBlock.h"

#include "creation/machine/MusicMachine.h"
#include "engine/animation/Tween.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MusicBlock);

MusicMachine& MusicBlock::musicMachine() const { return *object().getAbove<MusicMachine>(); }

void MusicBlock::show(const Machine::Slot& slot, bool isTail) {
    const MusicMachine& machine = musicMachine();
    const Color plain = slot.hasBeats() ? defaultCColor : defaultNoColor;
    // A pitch decides the colour even without a rhythm; a tail keeps it, but loses picture, name
    // and sign.
    noteImageColor->color = slot.noteValueSet ? machine.palette->colorOf(slot.noteValue) : plain;
    noteImage->picture = machine.palette->pictureOf(slot.rhythm);
    noteImage->object().setActive(slot.hasBeats() && !isTail);
    noteName->text = slot.noteValueSet && !isTail ? machine.palette->nameOf(slot.noteValue) : "";
    noteSign->object().setActive(slot.noteValueOffset != 0 && !isTail);
    tail->setActive(slot.rhythm.width() > 1);
}

void MusicBlock::highLightMusicBlock(bool isLit) {
    // Only a change from dark to lit bounces, so repeated calls for a lit block don't.
    if (isLit && !highLightImage->object().isActive()) bounce();
    highLightImage->object().setActive(isLit);
}

void MusicBlock::bounce() { tween(*this).punchScale({0.05f, 0.14f, 0}, 0.3f); }

void MusicBlock::OnMusicBlockTap() { musicMachine().tapSlot(object().siblingIndex()); }

}  // namespace Kelvaro
