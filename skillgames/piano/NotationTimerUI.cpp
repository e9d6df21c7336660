#include "skillgames/piano/NotationTimerUI.h"

#include <algorithm>

namespace Kelvaro {

REGISTER(NotationTimerUI);

void NotationTimerUI::setNc(Notation::NotationController& controller) {
    _nc = &controller;
    for (const Notation::Note* note : controller.notationData().FindNoteList())
        listOfNotes.push_back(&note->object());
}

/// By the position, not by the position line: where the music scrolls, that stands still.
void NotationTimerUI::onFrame() {
    auto* image = get<engine::Image>();
    if (!image || !_nc || !midiSeq || midiSeq->totalTicks <= 0) return;
    image->fillAmount = std::clamp(float(_nc->CurrentMidiTicks() / midiSeq->totalTicks), 0.f, 1.f);
}

}  // namespace Kelvaro
