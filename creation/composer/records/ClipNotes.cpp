#include "creation/composer/records/ClipNotes.h"

#include <algorithm>
#include <map>

namespace Kelvaro {

/// Any of it within that time.
bool ClipNote::sounds(int from, int to) const {
    return (on.t < to && from < end()) || (goesRound() && from < off->t);
}

void ClipNote::moveTo(int time, int pages) {
    // One on a page that was taken away has a loop of its own time.
    const int loop = std::max(pages, on.t / pageLength + 1) * pageLength;
    const int length = off ? (off->t - on.t + loop) % loop : 0;
    on.t = time % loop;
    if (off) off->t = (on.t + length) % loop;
}

std::vector<ClipNote> wholeNotesOf(const KelvaroUserSoundClip& clip) {
    std::vector<ClipNote> notes;
    std::multimap<int, std::size_t> open;  // by key, the oldest first
    const auto end = [&](const KelvaroSoundClipNote& note) {
        // A box's note and a finger's may overlap on one key.
        const auto [first, last] = open.equal_range(note.m);
        const auto begun =
            std::find_if(first, last, [&](auto& key) { return notes[key.second].on.n == note.n; });
        if (begun == last) return false;
        notes[open.extract(begun).mapped()].off = note;
        return true;
    };
    std::vector<KelvaroSoundClipNote> fromRoundBefore;
    for (const KelvaroSoundClipNote& note : clip.notes) {
        if (note.on) {
            open.emplace(note.m, notes.size());
            notes.push_back({note});
        } else if (!end(note)) {
            fromRoundBefore.push_back(note);
        }
    }
    std::ranges::for_each(fromRoundBefore, end);
    return notes;
}

void endEveryNote(KelvaroUserPerformScene& scene) {
    constexpr int shortNote = 50;
    for (KelvaroUserSoundClip& clip : scene.clips) {
        for (ClipNote& note : wholeNotesOf(clip)) {
            if (note.off) continue;
            note.off = {note.on.m, 0, 0, 0, note.on.n, note.on.c};
            note.off->t = note.on.t + shortNote;
            note.moveTo(note.on.t, scene.pages);
            clip.notes.push_back(*note.off);
        }
        clip.sortListByTime();
    }
}

}  // namespace Kelvaro
