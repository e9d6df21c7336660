/*
 * Translates between instrument names and program numbers, in both directions. The main table
 * holds one name for each program from 0 to 127, at the index that is its number, so its order
 * must not change. A short second table adds other names and the two values outside that range.
 * Both functions search the main table before the second, which decides what a program with two
 * names is called.
 */
#include "engine/midi/GeneralMidi.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>

namespace engine::GeneralMidi {

namespace {

// clang-format off
constexpr std::array<std::string_view, percussionKit> names{
    "AcousticGrandPiano", "BrightAcousticPiano", "ElectricGrandPiano", "HonkyTonkPiano", "ElectricPiano1",
    "ElectricPiano2", "Harpsichord", "Clavinet", "Celesta", "Glockenspiel", "MusicBox", "Vibraphone",
    "Marimba", "Xylophone", "TubularBells", "Dulcimer", "DrawbarOrgan", "PercussiveOrgan", "RockOrgan",
    "ChurchOrgan", "ReedOrgan", "Accordion", "Harmonica", "TangoAccordion", "AcousticGuitarNylon",
    "AcousticGuitarSteel", "ElectricGuitarJazz", "ElectricGuitarClean", "ElectricGuitarMuted",
    "OverdrivenGuitar", "DistortionGuitar", "GuitarHarmonics", "AcousticBass", "ElectricBassFinger",
    "ElectricBassPick", "FretlessBass", "SlapBass1", "SlapBass2", "SynthBass1", "SynthBass2", "Violin",
    "Viola", "Cello", "Contrabass", "TremoloStrings", "PizzicatoStrings", "OrchestralHarp", "Timpani",
    "StringEnsemble1", "StringEnsemble2", "SynthStrings1", "SynthStrings2", "ChoirAahs", "VoiceOohs",
    "SynthVoice", "OrchestraHit", "Trumpet", "Trombone", "Tuba", "MutedTrumpet", "FrenchHorn",
    "BrassSection", "SynthBrass1", "SynthBrass2", "SopranoSax", "AltoSax", "TenorSax", "BaritoneSax",
    "Oboe", "EnglishHorn", "Bassoon", "Clarinet", "Piccolo", "Flute", "Recorder", "PanFlute", "BlownBottle",
    "Shakuhachi", "Whistle", "Ocarina", "Lead1Square", "Lead2Sawtooth", "Lead3Calliope", "Lead4Chiff",
    "Lead5Charang", "Lead6Voice", "Lead7Fifths", "Lead8BassAndLead", "Pad1NewAge", "Pad2Warm",
    "Pad3Polysynth", "Pad4Choir", "Pad5Bowed", "Pad6Metallic", "Pad7Halo", "Pad8Sweep", "Fx1Rain",
    "Fx2Soundtrack", "Fx3Crystal", "Fx4Atmosphere", "Fx5Brightness", "Fx6Goblins", "Fx7Echoes", "Fx8SciFi",
    "Sitar", "Banjo", "Shamisen", "Koto", "Kalimba", "BagPipe", "Fiddle", "Shanai", "TinkleBell", "Agogo",
    "SteelDrums", "Woodblock", "TaikoDrum", "MelodicTom", "SynthDrum", "ReverseCymbal", "GuitarFretNoise",
    "BreathNoise", "Seashore", "BirdTweet", "TelephoneRing", "Helicopter", "Applause", "Gunshot"};
// clang-format on

constexpr int steelDrums = 114;

// Order matters where a number stands twice: `programName` takes the first, so 128 is "Standard",
// though "Percussion" is found as well.
constexpr std::pair<std::string_view, int> furtherNames[]{{"None", noProgram},
                                                          {"Standard", percussionKit},
                                                          {"Percussion", percussionKit},
                                                          {"Drums", steelDrums},
                                                          {"AcousticPiano", 0}};

}  // namespace

std::optional<int> findProgram(std::string_view name, bool ignoresCase) {
    // Taken as an unsigned char, because `std::tolower` is undefined for negative values, which a
    // plain char may have.
    const auto fold = [=](unsigned char letter) { return ignoresCase ? std::tolower(letter) : int(letter); };
    const auto isNamed = [&](std::string_view known) {
        return std::ranges::equal(known, name, {}, fold, fold);
    };
    for (std::size_t program = 0; program < names.size(); ++program)
        if (isNamed(names[program])) return int(program);
    for (const auto& [known, program] : furtherNames)
        if (isNamed(known)) return program;
    // Only a text that is a number to its last character counts: "12" gives 12, while "12a", an
    // empty text and a number too large for an int give nothing. The number isn't compared with
    // the known programs, so "300" gives 300, for which `programName` is empty.
    int number = 0;
    const auto [end, error] = std::from_chars(name.begin(), name.end(), number);
    return error == std::errc() && end == name.end() ? std::optional(number) : std::nullopt;
}

std::string_view programName(int program) {
    // Program 114 is passed over here so that the loop below finds "Drums" for it; `findProgram`
    // still takes "SteelDrums" too. Program 0 is answered here and never gets as far as
    // "AcousticPiano".
    if (program >= 0 && program < percussionKit && program != steelDrums) return names[std::size_t(program)];
    for (const auto& [name, known] : furtherNames)
        if (known == program) return name;
    return {};
}

}  // namespace engine::GeneralMidi
