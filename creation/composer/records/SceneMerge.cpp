/*
 * Merges scenes that several devices have changed, by comparing three states: the present one, and
 * those before and after a change. withChanges applies only the differences to the present scene,
 * and withBack undoes a change by preparing both states and passing them on exchanged. Clips
 * belong to positions, so the musician, instrument, offset, volume and clip of a place have to
 * move together. Notes are compared without their instrument's offset, which is taken off before
 * the merge and put back after it.
 */
#include "creation/composer/records/SceneMerge.h"

#include <algorithm>
#include <array>

namespace Kelvaro {

namespace {

using Shared = KelvaroUserPerformScene;

// Keeps what others made of a value unless this change touched it: with 3 before and 3 after, a
// present 5 stays; with 3 and 4 it becomes 4.
template <class Value>
void takeChange(Value& present, const Value& before, const Value& after) {
    if (before != after) present = after;
}

/// What a list lacks counts as 0.
void takeChange(Shared::Numbers& present, Shared::Numbers before, Shared::Numbers after) {
    const std::size_t size = std::max({present.size(), before.size(), after.size()});
    for (Shared::Numbers* list : {&present, &before, &after}) list->resize(size);
    for (std::size_t i = 0; i < size; ++i) takeChange(present[i], before[i], after[i]);
}

void takeChange(KelvaroUserSoundClip& present, const KelvaroUserSoundClip& before,
                const KelvaroUserSoundClip& after) {
    using std::ranges::count;
    if (before == after) return;
    // A note that was altered counts as one taken away and one added. Only notes of `before` are
    // erased, so those that others added meanwhile stay.
    std::erase_if(present.notes,
                  [&](auto& note) { return count(before.notes, note) && !count(after.notes, note); });
    for (const KelvaroSoundClipNote& note : after.notes)
        if (!count(before.notes, note)) addNote(present, note);
}

/// Notes move with the range of their instrument, which somebody else may have changed. So they are compared
/// as they lie on it (-1), and afterwards heard on the one that is there (1).
void shiftNotes(Shared& scene, int direction) {
    // With an offset of 12, a note at 14 is compared as 2; if the offset has become 24 meanwhile,
    // it is heard at 26.
    for (int position = 0; position < std::ssize(scene.clips); ++position)
        for (KelvaroSoundClipNote& note : scene.clips[position].notes)
            note.m += direction * scene.instrumentOffsets.at(position);
}

constexpr std::array ofMusicians{&Shared::charactersInOrder, &Shared::characterInstruments,
                                 &Shared::instrumentOffsets, &Shared::characterVolume};

/// Who was sent away stays with what others had played there by then.
void keepWhoIsPlayed(const Shared& present, const Shared& before, Shared& after) {
    // Putting the values of `before` into `after` makes the sending away no change, so withChanges
    // leaves the musician standing. Clips aren't touched, so notes taken away there still go.
    for (int position = 0; position < Perform::positions; ++position) {
        const auto isUnheard = [&](const KelvaroSoundClipNote& note) {
            return note.on && !std::ranges::count(before.clips.at(position).notes, note);
        };
        if (after.charactersInOrder.at(position) == Perform::nobody &&
            std::ranges::any_of(present.clips.at(position).notes, isUnheard))
            for (auto list : ofMusicians) (after.*list).at(position) = (before.*list).at(position);
    }
}

/// Two children may have put the same musician on the stage at once. The notes of both stay with one.
void bringTogether(Shared& scene) {
    // The one at the lower position stays: with the same type at 0 and 2, the notes of 2 go to 0,
    // and 2 is emptied.
    for (int position = 1; position < Perform::positions; ++position) {
        int& type = scene.charactersInOrder[position];
        const auto end = scene.charactersInOrder.begin() + position;
        const auto first = std::find(scene.charactersInOrder.begin(), end, type);
        if (type == Perform::nobody || first == end) continue;
        for (const KelvaroSoundClipNote& note : scene.clips[position].notes)
            addNote(scene.clips[first - scene.charactersInOrder.begin()], note);
        scene.clips[position] = {};
        type = Perform::nobody;
    }
}

/// The band with those of the types who aren't in it: on their own place, or a free one. There is one for
/// each.
Shared::Numbers withPlacesFor(const Shared::Numbers& types, Shared::Numbers band) {
    for (int position = 0; position < Perform::positions; ++position) {
        const int type = types.at(position);
        if (type == Perform::nobody || std::ranges::count(band, type)) continue;
        const bool isFree = band.at(position) == Perform::nobody;
        (isFree ? band[position] : *std::ranges::find(band, Perform::nobody)) = type;
    }
    return band;
}

/// Wherever that type of musician stands. Empty for one who isn't there.
KelvaroUserSoundClip clipOf(const Shared& scene, int type) {
    const auto place = std::ranges::find(scene.charactersInOrder, type);
    return place == scene.charactersInOrder.end() ? KelvaroUserSoundClip()
                                                  : scene.clips.at(place - scene.charactersInOrder.begin());
}

bool lacksNewDrums(const Shared& scene, const Shared& before, const Shared& after) {
    // Another grid has no place for a box of this one.
    const auto has = [&](const Shared& other, std::size_t box) {
        return other.rhythmBeats == after.rhythmBeats && box < other.rhythmNotes.size() &&
               other.rhythmNotes[box] == after.rhythmNotes[box];
    };
    for (std::size_t box = 0; box < after.rhythmNotes.size(); ++box)
        if (after.rhythmNotes[box] != 0 && !has(before, box) && !has(scene, box)) return true;
    return false;
}

void swapPlaces(Shared& scene, std::size_t one, std::size_t other) {
    for (auto list : ofMusicians) std::swap((scene.*list).at(one), (scene.*list).at(other));
    std::swap(scene.clips.at(one), scene.clips.at(other));
}

}  // namespace

void addNote(KelvaroUserSoundClip& clip, const KelvaroSoundClipNote& note) {
    if (clip.notes.size() >= Perform::mostNotes || std::ranges::count(clip.notes, note)) return;
    // The list has to be in order of `t` already; a note with the same `t` goes behind those that
    // are there.
    clip.notes.insert(std::ranges::upper_bound(clip.notes, note.t, {}, &KelvaroSoundClipNote::t), note);
}

Shared withChanges(Shared present, Shared before, Shared after) {
    if (after.id != before.id) return after;
    if (present.id != before.id) return present;
    // Each scene is shifted by its own offsets, so this comes before keepWhoIsPlayed, which
    // overwrites offsets in `after`, and before the lists are merged.
    for (Shared* scene : {&present, &before, &after}) shiftNotes(*scene, -1);
    keepWhoIsPlayed(present, before, after);
    // Boxes of different grids don't mix: whoever changes the grid brings its boxes along.
    if (after.rhythmBeats != before.rhythmBeats)
        present.rhythmNotes = after.rhythmNotes;
    else if (present.rhythmBeats == after.rhythmBeats)
        takeChange(present.rhythmNotes, before.rhythmNotes, after.rhythmNotes);

    for (auto list : ofMusicians) takeChange(present.*list, before.*list, after.*list);
    for (auto list : {&Shared::charHats, &Shared::charCostumes, &Shared::charGlasses, &Shared::charAccessory})
        takeChange(present.*list, before.*list, after.*list);
    for (auto number : {&Shared::rhythmBeats, &Shared::seqBeats, &Shared::pages, &Shared::background})
        takeChange(present.*number, before.*number, after.*number);
    takeChange(present.speed, before.speed, after.speed);
    for (int position = 0; position < Perform::positions; ++position) {
        takeChange(present.clips.at(position), before.clips.at(position), after.clips.at(position));
        if (present.charactersInOrder.at(position) == Perform::nobody) present.clips[position] = {};
    }
    // Done before the offsets come back, since notes that move to another place must take on the
    // offset there.
    bringTogether(present);
    shiftNotes(present, 1);
    return present;
}

Shared withBack(const Shared& present, Shared before, Shared after) {
    if (before.id != after.id) return before;
    // The board has drums for each number of boxes and each page. Where that is back, so are they.
    if (present.rhythmBeats == before.rhythmBeats) {
        // With another grid, the boxes of `after` tell nothing about this one. Once emptied, they
        // are filled below as far as the present board reaches, and count as 0 beyond.
        if (std::exchange(after.rhythmBeats, before.rhythmBeats) != before.rhythmBeats)
            after.rhythmNotes.clear();
        // Boxes that the board has again count as unchanged and keep their present drums; those
        // beyond its end come back. With 32 boxes before, 16 after and 32 now, boxes 16 to 31 stay
        // as they are; with 16 now, they are restored from `before`.
        const std::size_t back = std::min(present.rhythmNotes.size(), before.rhythmNotes.size());
        for (std::size_t box = after.rhythmNotes.size(); box < back; ++box)
            after.rhythmNotes.push_back(before.rhythmNotes[box]);
    }
    // Where each musician stands now, or will stand on coming back. Both older states are
    // rearranged to match, because withChanges goes by position.
    const Shared::Numbers band = withPlacesFor(before.charactersInOrder, present.charactersInOrder);
    for (int place = 0; place < Perform::positions; ++place) {
        const auto& types = before.charactersInOrder;
        const auto from = std::ranges::find(types, band[place]);
        if (band[place] == Perform::nobody || from == types.end()) continue;
        const std::size_t placeBefore = from - types.begin();
        // `types` refers to the list in `before`, so the next search sees this exchange. For a
        // musician who stood at 0 and now stands at 2, both states exchange 0 and 2.
        for (Shared* scene : {&before, &after}) swapPlaces(*scene, placeBefore, place);

        const bool hasGone = present.charactersInOrder[place] == Perform::nobody;
        const bool wasSentAway = after.charactersInOrder[place] == Perform::nobody;
        // Only a musician sent away by the change, or gone now although the change altered the
        // notes, needs the whole clip back. For others the single differences do.
        if (!wasSentAway && !(hasGone && before.clips[place] != after.clips[place])) continue;
        // An instrument that has been played since stays; else all is as it was, as no value equals `nobody`.
        const bool playsAnew = !present.clips.at(place).notes.empty();
        for (auto list : ofMusicians)
            (after.*list)[place] = playsAnew ? (before.*list)[place] : Perform::nobody;
        // An empty clip in `after` makes each note of `before` one to be put back.
        after.clips[place] = {};
    }
    return withChanges(present, after, before);
}

Shared withRoomFor(Shared present, const Shared& before, const Shared& after) {
    for (int place = 0; place < Perform::positions; ++place) {
        // Looked up by type and not by place, as the musician may have moved since.
        const int type = present.charactersInOrder.at(place);
        if (!clipOf(before, type).notes.empty() && clipOf(after, type).notes.empty())
            present.clips[place] = {};
    }
    return present;
}

void leaveDifferences(KelvaroUserSoundClip& one, KelvaroUserSoundClip& other) {
    // The copy is needed because `one` has lost the shared notes by the time `other` is compared
    // with it. From a, b and b, c there remain a and c.
    const KelvaroUserSoundClip whole = one;
    std::erase_if(one.notes, [&](auto& note) { return std::ranges::count(other.notes, note) > 0; });
    std::erase_if(other.notes, [&](auto& note) { return std::ranges::count(whole.notes, note) > 0; });
}

bool lacksNewNotes(Shared scene, Shared before, Shared after) {
    // Without offsets, a changed instrument range alone doesn't make notes look new.
    for (Shared* each : {&scene, &before, &after}) shiftNotes(*each, -1);
    for (int position = 0; position < Perform::positions; ++position) {
        leaveDifferences(before.clips.at(position), after.clips.at(position));
        for (const KelvaroSoundClipNote& note : after.clips[position].notes)
            if (!std::ranges::count(scene.clips.at(position).notes, note)) return true;
    }
    return lacksNewDrums(scene, before, after);
}

bool lacksPart(const Shared& scene, const Shared& before) {
    const auto hasDrums = [](const Shared& each) {
        return std::ranges::any_of(each.rhythmNotes, [](int note) { return note != 0; });
    };
    for (int position = 0; position < Perform::positions; ++position)
        if (scene.clips.at(position).notes.empty() && !before.clips.at(position).notes.empty()) return true;
    return scene.pages < before.pages || (hasDrums(before) && !hasDrums(scene));
}

}  // namespace Kelvaro
