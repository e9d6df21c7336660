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

void endEveryNote(KelvaroUserSoundClip& clip) {
    constexpr int shortNote = 50;
    for (const ClipNote& note : wholeNotesOf(clip)) {
        // One that was held while the loop began again has its end before its beginning.
        int unended = 0;
        for (const KelvaroSoundClipNote& other : clip.notes)
            if (other.m == note.on.m) unended += other.on ? 1 : -1;
        if (note.off || unended <= 0) continue;
        KelvaroSoundClipNote& end = clip.notes.emplace_back(note.on.m, 0, 0, 0, note.on.n, note.on.c);
        end.t = note.on.t + shortNote;
    }
    clip.sortListByTime();
}

}  // namespace Kelvaro
