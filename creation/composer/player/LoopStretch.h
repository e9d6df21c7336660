#pragma once

namespace Kelvaro {

/// The part of the loop that has just fallen due; it never reaches over the end of a page. One begins
/// exactly where the one before has ended, so nothing is played twice or left out.
struct LoopStretch {
    double from = 0, to = 0;  // seconds of loop time; `to` belongs to the next one
    double now = 0;           // where the loop would stand by now if it had no end
    float tempo = 1;

    bool holds(double time) const { return time >= from && time < to; }
    /// For `MidiOut`: how long ago that time of the loop was due.
    double ago(double time) const { return (now - time) / tempo; }
};

}  // namespace Kelvaro
