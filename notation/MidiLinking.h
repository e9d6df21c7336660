#pragma once

#include "notation/Types.h"

namespace Kelvaro {
class MidiSeqKaraokeScript;
}

namespace Kelvaro::Notation::NotationHelper {

/// Logs every event of the track, and those that each note is given.
inline bool useLog = false;

/// Makes the player the controller's, and binds each note to the events that sound it in the controller's
/// main track. Notes and rests get their ticks, times and names. The controller does so after each load.
void linkNotationToMidi(int referenceNr, MidiSeqKaraokeScript* player, INotationView* controller);
void linkNotationToMidiTrack(int referenceNr, MidiSeqKaraokeScript& player, INotationView& controller,
                             int trackNr);

/// The length of a measure in milliseconds, at 120 quarter notes a minute.
int GetMeasureMs(const MidiSeqKaraokeScript& player);
/// In milliseconds, at 120 quarter notes a minute.
int TicksToMs120(const MidiSeqKaraokeScript& player, double ticks);

}  // namespace Kelvaro::Notation::NotationHelper
