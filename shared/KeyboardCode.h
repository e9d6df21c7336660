#pragma once

namespace Kelvaro {

/// What the `difficulty` of a `typePiano` level says: 200 is playing along and 201 taking turns with the
/// teacher; on drums they are 300 or 302, and 301.
struct KeyboardCode {
    int number;

    bool isInTurns() const { return number == 201 || number == 301; }
    /// Beyond taking turns the child finds the keys alone.
    bool lightsKeys() const { return number <= 201; }
    bool isDrummed() const { return number >= 300 && number <= 302; }
    /// The music waits for a note that is left out, and a metronome clicks.
    bool waitsAndClicks() const { return number == 200 || number == 300 || isInTurns(); }
};

}  // namespace Kelvaro
