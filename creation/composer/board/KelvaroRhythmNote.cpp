/*
 * Draws one box and passes taps to the board by row and column. The box holds no notes itself:
 * place() must come first, as it sets the board to which a tap is sent, and show() then replaces
 * colour, text and marks together.
 */
#include "creation/composer/board/KelvaroRhythmNote.h"

#include <fmt/format.h>

#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "engine/animation/Tween.h"

using namespace engine;

namespace Kelvaro {

REGISTER(KelvaroRhythmNote);

void KelvaroRhythmNote::place(KelvaroRhythmBoard& board, int row, int column) {
    kelvaroRhythmBoard = &board;
    row_ = row;
    column_ = column;
    object().name = fmt::format("box{}-{}", row + 1, column + 1);
    boxNr->text = std::to_string(column + 1);
    boxNr->object().setActive(row == 0);
}

void KelvaroRhythmNote::show(const Look& look) {
    constexpr int bar = 4;
    // Groups of four columns alternate: 0 to 3 have the default colour, 4 to 7 the other, 8 to 11
    // the default again.
    const Color off = column_ / bar % 2 == 0 ? defaultColour : offBeatColour;
    get<Graphic>()->color = look.onColour.value_or(off.withAlpha(look.isUsable ? 1 : 0.25f));
    noteText->text = look.text;
    noteText->object().setActive(!look.text.empty());
    octUp->setActive(look.octave > 0);
    octDown->setActive(look.octave < 0);
    liveNotes->setActive(look.hasLiveNotes);
}

void KelvaroRhythmNote::bounce() { tween(*this).punchScale({0.15f, 0.15f, 0}, 0.5f, 3); }

void KelvaroRhythmNote::onClick(PointerEvent&) {
    bounce();
    kelvaroRhythmBoard->tap(row_, column_);
}

/// A finger drawn across the drums switches all that it passes.
void KelvaroRhythmNote::onPointerEnter(PointerEvent& event) {
    if (!kelvaroRhythmBoard->isSequencer) onClick(event);
}

}  // namespace Kelvaro
