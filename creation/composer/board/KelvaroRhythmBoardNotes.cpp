/*
 * Turns edits on a grid of boxes into clip notes, and clip notes back into the look of the boxes.
 * A row belongs to a stage position, a box to a stretch of boxLength(). Edits read the musician's
 * clip as whole notes, a beginning with its end where it has one, and change it through
 * kelvaromal. drawNotes works the looks out afresh from that clip.
 */
#include <algorithm>

#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "creation/composer/board/NotePalette.h"
#include "creation/composer/stage/Kelvaromal.h"
#include "engine/midi/ShortMessage.h"
#include "instruments/keyboard/NoteColor.h"

namespace Kelvaro {

/// One that was set lies in the box in which it begins; one that was played, in all through which it sounds.
bool KelvaroRhythmBoard::isInBox(const ClipNote& note, int box) const {
    const int start = box * boxLength();
    return box == note.on.t / boxLength() ||
           (note.wasPlayedLive() && note.sounds(start, start + boxLength()));
}

void KelvaroRhythmBoard::remove(int position, const ClipNote& note) {
    // Beginning and end are two entries of the clip; an end left behind would be a release without
    // its note.
    kelvaromal->removeCharacterNote(position, note.on);
    if (note.off) kelvaromal->removeCharacterNote(position, *note.off);
}

void KelvaroRhythmBoard::changeNote(int position, int box) {
    const CharacterScript* character = kelvaromal->characterAt(position);
    if (!character) return;
    auto held = wholeNotesOf(character->kelvaroUserSoundClip);
    std::erase_if(held, [&](const ClipNote& note) { return !isInBox(note, box); });
    // The old notes go first: if the chord were written before, one equal to the old would be
    // removed with it. With the eraser on, writeChord adds nothing and the box ends up empty.
    const auto change = [&] {
        for (const ClipNote& note : held) remove(position, note);
        writeChord(position, box);
    };
    // What was played can't be set again.
    std::ranges::any_of(held, &ClipNote::wasPlayedLive) ? kelvaromal->erase(change) : change();
}

void KelvaroRhythmBoard::writeChord(int position, int box) {
    constexpr int volume = 80;
    CharacterScript& character = *kelvaromal->characterAt(position);
    const auto instrument = character.currentActiveInstrumentName;
    const int channel = isPercussion(instrument) ? engine::percussionChannel : character.charNr;
    const std::vector<int> chord = palette->chord(character.pianoInstrumentOffset);
    character.changeToInstrument(instrument, false);  // songs use its channel too
    for (int key : chord) {
        KelvaroSoundClipNote on(key, volume, 1, 0, palette->label(), chord[0]), off(key, 0, 0, 0, on.n, on.c);
        on.t = box * boxLength();
        // Multiplied before it is divided, in whole numbers: a box of 24 gives 96 / 5 = 19, where
        // 4 / 5 first would give 0. The gap ends a key before the next box strikes it again.
        off.t = on.t + boxLength() * 4 / 5;
        kelvaromal->addCharacterNote(position, on);
        kelvaromal->addCharacterNote(position, off);
        character.playNoteForDuration(heardNote(instrument, key), volume, channel, 0.3f);
    }
}

// Moves them rather than clearing them; one is dropped where an equal beginning already lies at
// its new place.
void KelvaroRhythmBoard::clearNotesThatAreNotOnBeats() {
    kelvaromal->erase([this] {
        for (int position = 0; position < Perform::positions; ++position)
            if (const CharacterScript* character = kelvaromal->characterAt(position))
                for (const ClipNote& note : wholeNotesOf(character->kelvaroUserSoundClip))
                    if (note.on.t % boxLength() != 0) moveToNearestBox(position, note);
    });
}

void KelvaroRhythmBoard::moveToNearestBox(int position, const ClipNote& note) {
    ClipNote moved = note;
    // Half a box is added before rounding down. With boxes of 24, a beginning at 35 goes to 47 /
    // 24 * 24 = 24, and one at 36 to 48.
    moved.moveTo((note.on.t + boxLength() / 2) / boxLength() * boxLength(),
                 kelvaromal->kelvaroPerform->availablePages);
    remove(position, note);
    const auto& notes = kelvaromal->characterAt(position)->kelvaroUserSoundClip.notes;
    if (std::ranges::count(notes, moved.on)) return;  // struck twice
    kelvaromal->addCharacterNote(position, moved.on);
    if (moved.off) kelvaromal->addCharacterNote(position, *moved.off);
}

void KelvaroRhythmBoard::drawNotes(int position) {
    const CharacterScript* character = kelvaromal->characterAt(position);
    const auto notes = character ? wholeNotesOf(character->kelvaroUserSoundClip) : std::vector<ClipNote>();
    for (int column = 0; column < beats; ++column) {
        KelvaroRhythmNote::Look look{.isUsable = character != nullptr};
        for (const ClipNote& note : notes) {
            if (!isInBox(note, boxNumber(column))) continue;
            look.hasLiveNotes |= note.wasPlayedLive();
            if (note.wasPlayedLive() || look.onColour) continue;  // a chord shows its root
            look.onColour = colourOfNote(note.on.c);
            look.text = palette->labelOf(note.on);
            // Taking off the pitch class makes the division exact: key 59 against an offset of 60
            // gives (-1 - 11) / 12 = -1, where -1 / 12 would be 0.
            const int height = note.on.m - character->pianoInstrumentOffset;
            look.octave = (height - pitchClassOf(height)) / 12;
        }
        boxAt(position, column).show(look);
    }
}

}  // namespace Kelvaro
