#include "creation/composer/records/ClipNotes.h"

#include <algorithm>
#include <map>

namespace Kelvaro {

int ClipNote::end() const { return off ? off->t : (on.t / pageLength + 1) * pageLength; }

std::vector<ClipNote> wholeNotesOf(const KelvaroUserSoundClip& clip) {
    std::vector<ClipNote> notes;
    std::multimap<int, std::size_t> open;  // by key, the oldest first
    for (const KelvaroSoundClipNote& note : clip.notes) {
        if (note.on) {
            open.emplace(note.m, notes.size());
            notes.push_back({note});
            continue;
        }
        // A box's note and a finger's may overlap on one key.
        const auto [first, last] = open.equal_range(note.m);
        const auto begun =
            std::find_if(first, last, [&](auto& key) { return notes[key.second].on.n == note.n; });
        if (begun != last) notes[open.extract(begun).mapped()].off = note;
    }
    return notes;
}

int heardNote(KelvaroCharacterInstruments instrument, int note) {
    constexpr int handClap = 39, snare = 38;
    constexpr int allowedDrumSetNotes[]{38, 42, 43, 45, 49, 36};
    if (instrument == KelvaroCharacterInstruments::Clap) return handClap;
    if (instrument != KelvaroCharacterInstruments::Drums) return note;
    return std::ranges::count(allowedDrumSetNotes, note) ? note : snare;
}

}  // namespace Kelvaro
