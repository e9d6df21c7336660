/*
 * Makes a scene from any source fit for a stage, and turns one from a stage into the form of a
 * file. Lists get their lengths and values their limits first; the lengths of later lists and the
 * check for doubled musicians build on those results.
 */
#include "creation/composer/records/KelvaroUserPerformScene.h"

#include <algorithm>
#include <array>
#include <utility>

#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {

namespace {

using Numbers = KelvaroUserPerformScene::Numbers;

constexpr int highestMidiValue = 127, middleC = 60;
constexpr int anyItem = 999;  // a musician wears nothing for an item that doesn't exist
constexpr int pianoNr = int(KelvaroCharacterInstruments::AcousticGrandPiano);
constexpr int lastInstrumentNr = int(KelvaroCharacterInstruments::NumberOfTypes) - 1;

/// `usual` stands in for what is missing, or isn't from 0 to `most`.
void fit(Numbers& numbers, int count, int most, int usual) {
    numbers.resize(count, usual);
    std::ranges::replace_if(
        numbers, [&](int number) { return number < 0 || number > most; }, usual);
}

// Other counts aren't rounded to a near one: 12 becomes 8, and so does 100.
int offeredBeats(int beats) {
    return std::ranges::count(Perform::beatChoices, beats) ? beats : Perform::defaultBeats;
}

// Bad notes go before the cut, so they don't use up room. The cut comes before sorting and thus
// keeps the first in the list, not the earliest in time.
void fit(KelvaroUserSoundClip& clip) {
    std::erase_if(clip.notes, [](const auto& note) { return !isInRange(note); });
    clip.notes.resize(std::min(clip.notes.size(), Perform::mostNotes));
    clip.sortListByTime();
}

/// In a file an empty position has type 0 too, so only those count whose clip says that somebody is there.
void keepEachTypeOnce(KelvaroUserPerformScene& scene) {
    std::array<bool, Perform::positions> isTaken{};
    for (int position = 0; position < Perform::positions; ++position) {
        int& type = scene.charactersInOrder[position];
        const bool hasNotes = position < std::ssize(scene.clips) && !scene.clips[position].notes.empty();
        if (type == Perform::nobody || (!scene.clips.empty() && !hasNotes)) continue;
        if (std::exchange(isTaken[type], true)) type = Perform::nobody;
    }
}

}  // namespace

bool isInRange(const KelvaroSoundClipNote& note) {
    constexpr int latest = 100 * Perform::pageSeconds * Perform::mostPages;
    constexpr int farthest = 1000;  // a tune may be shifted out of hearing, and back with the next instrument
    constexpr std::size_t longestName = 16;
    return note.m > -farthest && note.m < farthest && note.v >= 0 && note.v <= Perform::loudest &&
           (note.on == 0 || note.on == 1) && note.t >= 0 && note.t <= latest && note.c >= 0 &&
           note.n.size() <= longestName;
}

void KelvaroUserPerformScene::bringIntoRange() {
    using namespace Perform;
    // `nobody` is below 0 and so is replaced, but by itself: empty positions stay empty.
    fit(charactersInOrder, positions, positions - 1, nobody);
    fit(characterInstruments, positions, lastInstrumentNr, pianoNr);
    fit(instrumentOffsets, positions, highestMidiValue, middleC);
    // Too loud is lowered here, or `fit` would take it for invalid: 400 becomes 150, while -5
    // becomes 100.
    for (int& volume : characterVolume) volume = std::min(volume, loudest);
    fit(characterVolume, positions + 1, loudest, defaultVolume);
    rhythmBeats = offeredBeats(rhythmBeats);
    seqBeats = offeredBeats(seqBeats);
    // Zero, a negative speed and NaN all fail the comparison and give 1; 0.1 gives 0.5.
    speed = speed > 0 ? std::clamp(speed, slowest, fastest) : 1;
    pages = std::clamp(pages, 1, mostPages);
    background = std::max(background, 0);
    if (!charHats.empty())
        for (Numbers* worn : {&charHats, &charCostumes, &charGlasses, &charAccessory})
            fit(*worn, positions, anyItem, 0);
    if (clips.size() > positions) clips.resize(positions);
    for (KelvaroUserSoundClip& clip : clips) fit(clip);
    // Needs the final pages and beats: 2 pages of 8 beats have 2 * 6 * 8 = 96 boxes.
    fit(rhythmNotes, pages * drumRows * rhythmBeats, highestMidiValue, 0);
    keepEachTypeOnce(*this);
}

// Types and clips must reach all positions, or `at` throws. Works on a copy, so the scene itself
// stays as it is.
KelvaroUserPerformScene KelvaroUserPerformScene::asFile() const {
    KelvaroUserPerformScene file = *this;
    file.id.clear();
    for (int position = 0; position < Perform::positions; ++position) {
        int& type = file.charactersInOrder.at(position);
        auto& notes = file.clips.at(position).notes;
        if (type == Perform::nobody)
            type = 0;
        else if (notes.empty())
            notes.emplace_back();  // holds the place
    }
    return file;
}

}  // namespace Kelvaro
