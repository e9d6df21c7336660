#pragma once

#include <string_view>

namespace Kelvaro {

/// One of the drums and cymbals of the kit.
struct Drum {
    int part;                  // from 1
    int note;                  // General MIDI
    std::string_view trigger;  // of the hands' animator
    std::string_view name;     // of its picture; empty where levels don't know it
    int trackNr;               // in the songs of levels about single drums; -1: it has none
};

constexpr Drum drumKit[]{
    {1, 36, "bassdrum", "drums_bassdrum", 1},
    {2, 38, "snare", "drums_snare", 2},
    {3, 44, "hihat", "", 1},
    {4, 45, "tomtomr", "drums_tom", -1},
    {5, 43, "tomtoml", "drums_tom", -1},
    {6, 49, "crash", "drums_crash", -1},
    {7, 46, "hihatopen", "", 1},
    {8, 42, "hihatclosed", "drums_hihat", 3},
};

/// By its note or its part; none for any other number.
constexpr const Drum* findDrum(int number) {
    for (const Drum& drum : drumKit)
        if (drum.note == number || drum.part == number) return &drum;
    return nullptr;
}

}  // namespace Kelvaro
