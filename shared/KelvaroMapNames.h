#pragma once

namespace Kelvaro {

/// The maps that have no course. A player's progress there is kept under these names.
enum class KelvaroMapNames { IntroMap, RhythmMap, MelodyMap, InstrumentMap, PianoMap };

}  // namespace Kelvaro
