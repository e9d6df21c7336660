/*
 * Keeps tempo, time signature and key up to date from a song's meta events; what an event doesn't
 * name stays as it was.
 */
#include "instruments/songs/Conducting.h"

namespace Kelvaro {

bool Conducting::follow(const engine::MidiEvent& event) {
    using enum engine::MidiMeta;
    if (event.is(Tempo)) {
        tempo = float(event.tempo());
    } else if (event.is(TimeSignature)) {
        timeSignatureNumerator = event.numerator();
        // The file holds a power of two: 3 gives 1 << 3 = 8, as in 6/8.
        timeSignatureDenominator = 1 << event.denominatorExponent();
    } else if (event.is(KeySignature)) {
        keySharpsFlats = event.sharpsFlats();
        keyMajorMinor = event.majorMinor();
    } else {
        return false;
    }
    return true;
}

}  // namespace Kelvaro
