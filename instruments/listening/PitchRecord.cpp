/*
 * Writes a record as one line of text, which ends early when the record has no note.
 */
#include "instruments/listening/PitchRecord.h"

#include <fmt/format.h>

#include "instruments/listening/PitchDsp.h"

namespace Kelvaro::Pitch {

std::string PitchRecord::ToString() const {
    using namespace std::chrono;
    const auto moment = RecordDateTime.moment();
    // Both are rounded down, so what is left is 0 to 999 ms even for a moment before the clock's
    // epoch.
    const auto fraction = floor<milliseconds>(moment) - floor<std::chrono::seconds>(moment);
    const auto when =
        fmt::format("{} {} .{}", RecordIndex, RecordDateTime.text("HH:mm:ss"), fraction.count());
    if (MidiNote == 0) return when + " Note: Invalid";
    const auto name = PitchDsp::GetNoteName(MidiNote, /*sharps=*/true, /*showOctave=*/true);
    return fmt::format("{} Note: {} Midi: {} Pitch: {} Cents: {} EVol: {}", when, name.value_or(""), MidiNote,
                       Pitch, MidiCents, EstimatedRawVolume);
}

}  // namespace Kelvaro::Pitch
