/*
 * Translates between the instruments that musicians hold, their General MIDI programs and their
 * names. One table holds program and type, and both lookups by instrument go through it, so they
 * can't disagree. The search by name goes through the enumeration instead, and so also finds
 * instruments that the table leaves out.
 */
#include <strings.h>

#include "courses/musicians/GameHelper.h"
#include "engine/midi/GeneralMidi.h"

namespace Kelvaro::Util {

namespace {

using enum KelvaroCharacterInstruments;
using enum KelvaroCharacterInstrumentType;

struct Instrument {
    // These defaults also stand for an instrument that the table lacks: no program, yet
    // `Percussion`, whereas `None` and `Clap` are entered as `Undefined`.
    int program = engine::GeneralMidi::noProgram;
    KelvaroCharacterInstrumentType type = Percussion;
};

Instrument describe(KelvaroCharacterInstruments instrument) {
    // Built on the first call and shared by later ones. Several instruments may have one program,
    // as `snare`, `bongo` and `Standard` have 128, so a program doesn't lead back to a single
    // instrument.
    static const std::map<KelvaroCharacterInstruments, Instrument> defaultInstruments{
        {None, {.type = Undefined}},
        {Clap, {.type = Undefined}},
        {AcousticGuitarNylon, {24, Melody}},
        {OrchestralHarp, {46, Melody}},
        {Marimba, {12, Melody}},
        {ElectricBassPick, {34, Melody}},
        {Flute, {73, Melody}},
        {ElectricPiano1, {5, Melody}},
        {Violin, {40, Melody}},
        {AcousticGrandPiano, {0, Melody}},
        {percussion, {118, Percussion}},
        {Cello, {42, Melody}},
        {Trumpet, {56, Melody}},
        {Tuba, {58, Melody}},
        {AcousticBass, {32, Melody}},
        {FrenchHorn, {60, Melody}},
        {Banjo, {105, Melody}},
        {snare, {128, Percussion}},
        {bongo, {128, Percussion}},
        {Clarinet, {71, Melody}},
        {Oboe, {68, Melody}},
        {Drums, {114, Percussion}},
        {Electricguitar, {30, Percussion}},
        {Violinbass, {33, Percussion}},
        {Standard, {128, Percussion}},
    };
    const auto found = defaultInstruments.find(instrument);
    return found == defaultInstruments.end() ? Instrument() : found->second;
}

}  // namespace

int GameHelper::InstrumentToProgramEnum(KelvaroCharacterInstruments instrument) {
    return describe(instrument).program;
}

KelvaroCharacterInstrumentType GameHelper::FindInstrumentType(KelvaroCharacterInstruments instrument) {
    return describe(instrument).type;
}

KelvaroCharacterInstruments GameHelper::FindInstrumentByName(const std::string& name) {
    for (int number = int(None); number < int(NumberOfTypes); ++number) {
        const auto instrument = KelvaroCharacterInstruments(number);
        const std::string known(engine::EnumNames<KelvaroCharacterInstruments>::of(instrument));
        // A number must be written just as `to_string` writes it: "7" matches, "07" doesn't. The
        // lowest number that matches wins.
        if (strcasecmp(known.c_str(), name.c_str()) == 0 || name == std::to_string(number)) return instrument;
    }
    // A caller can't tell an unknown name from that of `Clap` itself.
    return Clap;
}

}  // namespace Kelvaro::Util
