/*
 * Paints a note's bar in three layers: a pale ground, the tone's colour at half strength, and last
 * the rim, so that nothing covers it.
 */
#include "playalong/karaoke/KaraokeNote.h"

#include "notation/Pitches.h"

namespace Kelvaro::Notation {

REGISTER(KaraokeNote);

void KaraokeNote::draw(engine::Painter& painter) {
    constexpr Color unsung{0.85f, 0.85f, 0.85f}, pastelGreen{0.32f, 0.72f, 0.42f}, green{0, 1, 0};
    const float score = CalculateScore();
    const Color tone = NotationHelper::ToneColor(noteNumber);
    drawBar(painter, {1, 1, 1, 0.75f});  // the dark tones would be lost on the night sky
    drawBar(painter, tone * Color{1, 1, 1, 0.5f});
    // Any right moment scores more than 0.4, so the rim leaps from grey to a clear green.
    drawBar(painter, Color(),
            {.isFilled = false,
             .borderWidth = notationController->StaffLineHeight() / 9,
             .borderColor = score > 0 ? mix(pastelGreen, green, score) : unsung});
}

}  // namespace Kelvaro::Notation
