/*
 * Turns the held and the wanted time of the pressed key into fill amounts of two bars, both
 * against maxDuration, so that they can be compared by length. Without a key both are empty.
 */
#include "playalong/hits/NoteDurationDisplay.h"

namespace Kelvaro::Notation {

REGISTER(NoteDurationDisplay);

void NoteDurationDisplay::onStart() {
    if (const SceneObject* bar = object().child(0)) notationDurationTimeImage = bar->get<engine::Image>();
    if (const SceneObject* bar = object().child(1)) notationDurationImage = bar->get<engine::Image>();
    if (!midiSeqKaraokeScript) midiSeqKaraokeScript = MidiSeqKaraokeScript::singleton;
}

void NoteDurationDisplay::onFrame() {
    SharedInterfaces::IPianoKeyScript* key = pressedPianoKeyScript.get();
    // At tempo 120 and denominator 4 this gives 60000 / 120 * 4 = 2000 ms. Without a key, a song
    // or a positive tempo the last value stays in use.
    if (const auto& song = midiSeqKaraokeScript; key && song && song->tempo > 0)
        maxDuration = 60'000 / song->tempo * float(song->timeSignatureDenominator);
    const float held = key ? key->pressDurationMs() : 0, wanted = key ? key->correctNoteDuration() : 0;
    if (notationDurationTimeImage) notationDurationTimeImage->fillAmount = wanted / maxDuration;
    if (!notationDurationImage) return;
    notationDurationImage->fillAmount = held / maxDuration;
    notationDurationImage->color = key ? key->ColorByPressDuration(held, wanted) : Color{1, 1, 1, 1};
}

}  // namespace Kelvaro::Notation
