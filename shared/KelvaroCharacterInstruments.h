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

enum class KelvaroCharacterInstrumentType { Undefined, Melody, Percussion };

/// What a rhythm level is played on.
enum class KelvaroRhythmInstruments { Clap, SnareDrum, BongoDrumfile, KickDrum, Snare, ClosedHiHat };

}  // namespace Kelvaro
