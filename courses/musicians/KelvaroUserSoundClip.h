#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/core/Describe.h"

namespace Kelvaro {

/// The beginning or the end of a note that a child has played or set. Files have these short names.
struct KelvaroSoundClipNote {
    int m = 0;      // MIDI note, as heard
    int v = 0;      // velocity
    int on = 0;     // 1: it begins; 0: it ends
    int t = 0;      // hundredths of a second of loop time, from the start of page 1
    std::string n;  // what its box on the note board says; empty where it was played live
    int c = 0;      // its colour there, counted round twelve

    KelvaroSoundClipNote() = default;
    KelvaroSoundClipNote(int midiNumber, int velocity, int isOn, float seconds, std::string noteName = {},
                         int colour = 0)
        : m(midiNumber),
          v(velocity),
          on(isOn == 1),
          t(int(seconds * 100)),
          n(std::move(noteName)),
          c(colour) {}

    double seconds() const { return t / 100.; }
    bool operator==(const KelvaroSoundClipNote&) const = default;

    FIELDS(m, v, on, t, n, c)
};

/// What one musician plays in the band composer's loop.
struct KelvaroUserSoundClip {
    std::vector<KelvaroSoundClipNote> notes;  // by time
    std::string clipInstrument;               // names its track in an exported song

    /// Notes of the same time keep their order, so that a short one never ends before it begins.
    void sortListByTime() { std::ranges::stable_sort(notes, {}, &KelvaroSoundClipNote::t); }
    bool operator==(const KelvaroUserSoundClip&) const = default;

    FIELDS(notes, clipInstrument)
};

}  // namespace Kelvaro
