/*
 * Runs a demonstration as a coroutine: it plays the tune from the first page, waits for its end,
 * then moves a hand from a palette piece to the slot after the notes. The loop has no end of its
 * own; a pointer going down stops it in onFrame(), which then disables the component.
 */
#include "creation/machine/MachineGuide.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/input/Input.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MachineGuide);

Routine MachineGuide::guide() {
    co_await seconds(0.3);
    if (musicMachine->currentPage() > 0) co_return;  // the tune would begin with an empty page
    musicMachine->startPlaying();
    co_await until([this] { return !musicMachine->isPlaying(); });
    const int next = musicMachine->tune().channels[musicMachine->currentChannel()].length();
    // The hand can only point into the first page, so a tune that fills it gets no advice here.
    if (next >= Machine::slotsPerPage || !musicMachine->tune().isShown(next)) co_return;
    narrator->say(advice);
    hand->show();
    const SceneObject& slot = *musicMachine->musicArea->child(next);
    while (true) {
        hand->transform.setPosition(piece->transform.position());
        co_await tween(*hand)
            .scaleTo(0.85f, 0.4f)
            .moveTo(slot.transform.position(), 1.2f)
            .ease(Ease::InOutSine);
        co_await tween(*hand).scaleTo(1, 0.3f).wait(0.7f);
    }
}

void MachineGuide::remind() {
    if (musicMachine->isPlaying())
        reminder->startAnew();
    else
        narrator->say(advice);
}

void MachineGuide::onFrame() {
    if (std::ranges::none_of(input().pointers(), &Pointer::wentDown)) return;
    stopRoutines();
    hand->hide();
    setEnabled(false);
}

}  // namespace Kelvaro
