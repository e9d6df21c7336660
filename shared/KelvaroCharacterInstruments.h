#pragma once

namespace Kelvaro {

/// What a mascot can play. The names are compared with those of the instruments that it wears.
enum class KelvaroCharacterInstruments {
    None = -1,
    Clap = 0,
    AcousticGuitarNylon = 1,
    OrchestralHarp = 2,
    Marimba = 3,
    ElectricBassPick = 4,
    Flute = 5,
    ElectricPiano1 = 6,
    Violin = 7,
    AcousticGrandPiano = 8,
    percussion = 9,
    Cello = 10,
    Trumpet = 11,
    Tuba = 12,
    AcousticBass = 13,
    FrenchHorn = 14,
    Banjo = 15,
    snare = 16,
    bongo = 17,
    Clarinet = 18,
    Oboe = 19,
    Drums = 20,
    Electricguitar = 21,
    Violinbass = 22,
    Standard = 23,
    NumberOfTypes = 24,
};

constexpr bool isPercussion(KelvaroCharacterInstruments instrument) {
    return instrument == KelvaroCharacterInstruments::Drums ||
           instrument == KelvaroCharacterInstruments::Clap;
}

/// What is heard of a musician's note: a clapper only claps, and a drummer has six drums.
constexpr int heardNote(KelvaroCharacterInstruments instrument, int note) {
    constexpr int handClap = 39, snare = 38;
    if (instrument == KelvaroCharacterInstruments::Clap) return handClap;
    if (instrument != KelvaroCharacterInstruments::Drums) return note;
    for (int drum : {38, 42, 43, 45, 49, 36})
        if (note == drum) return note;
    return snare;
}

enum class KelvaroCharacterInstrumentType { Undefined, Melody, Percussion };

/// What a rhythm level is played on.
enum class KelvaroRhythmInstruments { Clap, SnareDrum, BongoDrumfile, KickDrum, Snare, ClosedHiHat };

}  // namespace Kelvaro
