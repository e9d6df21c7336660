#pragma once

#include "creation/composer/records/KelvaroUserPerformScene.h"
#include "engine/midi/MidiFile.h"

/// A performance as a song for other programs. Each takes a scene that is in range.
namespace Kelvaro::PerformMidi {

constexpr int PPQN = 480;

/// With the conductor's track alone.
engine::MidiFile createMidiCollection();
/// The drum board; each box is a sixteenth.
void AddNotesToEventCollectionPercussion(engine::MidiFile& collection, const KelvaroUserPerformScene& scene);
/// A track for each position up to the last musician; a second of the loop is a quarter note.
void AddNotesToEventCollectionCharacters(engine::MidiFile& collection, const KelvaroUserPerformScene& scene);
/// Both, in step with one another, and as loud as their sliders say.
void AddNotesToEventCollectionFromSong(engine::MidiFile& collection, const KelvaroUserPerformScene& scene);

}  // namespace Kelvaro::PerformMidi
