/*
 * Changes the band step by step: who stands on a position, what they play and wear, and which
 * notes they have. Musicians are found in `charArray`, the selected one is kept by the player, and
 * the piano's offset has to follow both the selection and the instrument. Before a musician, an
 * instrument or a whole clip goes, the voices that sound from it are released. Views draw anew by
 * the count that `syncScene` raises.
 */
#include "creation/composer/stage/Kelvaromal.h"

#include <algorithm>

#include "courses/musicians/ItemScript.h"
#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "engine/core/Secure.h"
#include "engine/midi/MidiIn.h"
#include "engine/scene/World.h"
#include "instruments/keyboard/PianoScript.h"

using namespace engine;

namespace Kelvaro {

REGISTER(Kelvaromal);

void Kelvaromal::onCreate() {
    pianoScript->kelvaroPerform = true;
    pianoScript->kelvaroPerformPlayer = kelvaroPerform.get();
    get<MidiIn>()->onMessage.connect(
        *this, [this](ShortMessage message) { pianoScript->takeFromMidiKeyboard(message); });
    tuneId = createUuid();
}

// Musicians

CharacterScript* Kelvaromal::characterAt(int position) const {
    return position >= 0 && position < Perform::positions ? charArray[position].get() : nullptr;
}

bool Kelvaromal::isEmpty() const {
    return std::ranges::none_of(charArray, &Ref<CharacterScript>::get) && kelvaroRhythmBoard->isSilent();
}

bool Kelvaromal::isSilent() const {
    return kelvaroRhythmBoard->isSilent() && std::ranges::all_of(charArray, [](auto& character) {
               return !character || character->kelvaroUserSoundClip.notes.empty();
           });
}

bool Kelvaromal::isOnStage(int charNr) const {
    return std::ranges::any_of(charArray,
                               [&](auto& character) { return character && character->charNr == charNr; });
}

// Null gives -1. Without that test it would equal the first empty position, and nobody selected
// would look like somebody.
int Kelvaromal::positionOf(const CharacterScript* character) const {
    for (int position = 0; character && position < Perform::positions; ++position)
        if (characterAt(position) == character) return position;
    return -1;
}

int Kelvaromal::selectedPosition() const { return positionOf(kelvaroPerform->selectedCharacter()); }

void Kelvaromal::instanciateCharacter(int charNr, int characterOrder) {
    if (isOnStage(charNr) || charArray.at(characterOrder)) return;
    bringOnStage(charNr, characterOrder);
    selectCharacter(characterOrder);
}

void Kelvaromal::bringOnStage(int charNr, int position) {
    CharacterScript& character =
        *charactersPrefabs.at(charNr)->make(places[position].get()).get<CharacterScript>();
    character.kelvaroStudio = true;
    // From here on the musician can be found by position, which the calls below need: clothes are
    // shown on those in `charArray`, and the instrument is given to whoever stands there.
    charArray[position] = &character;
    kelvaroPerform->changeVolume(position, Perform::defaultVolume);
    UpdateCharacterAccessories();
    giveInstrument(position, *firstInstruments[charNr]);
}

void Kelvaromal::selectCharacter(const CharacterScript& character) {
    selectCharacter(positionOf(&character));
}

void Kelvaromal::selectCharacter(int position) {
    CharacterScript* character = characterAt(position);
    if (!character) return;
    // Set even if this one is selected already, since the flag can be off meanwhile, as it is
    // while a musician performs a song of its own.
    character->characterIsSelected = true;
    CharacterScript* before = kelvaroPerform->selectedCharacter();
    if (before == character) return;
    // Held notes end while `kelvaroCharacter` is still the musician who plays them.
    kelvaroPerform->endHeldNotes();
    if (before) before->characterIsSelected = false;
    kelvaroPerform->kelvaroCharacter = character;
    pianoScript->setOffset(character->pianoInstrumentOffset);
}

void Kelvaromal::takeOffStage(int position) {
    if (CharacterScript* character = characterAt(position)) {
        // Asked before the array is cleared, as the position is looked up there.
        const bool wasSelected = position == selectedPosition();
        // The voices have to be released while the musician still exists.
        clearClip(position);
        world().destroy(character->object());
        charArray[position] = nullptr;
        if (wasSelected) {
            kelvaroPerform->kelvaroCharacter = nullptr;
            const auto first = std::ranges::find_if(charArray, [](auto& other) { return bool(other); });
            // The first who is left takes over. With nobody left the index is
            // `Perform::positions`, where `characterAt` finds nobody, and the selection stays
            // null.
            selectCharacter(int(first - charArray.begin()));
        }
    }
    syncScene();
}

void Kelvaromal::removeAllCharactersAndRhythm() {
    for (int position = 0; position < Perform::positions; ++position) takeOffStage(position);
    kelvaroRhythmBoard->setupRhythmLines();
    dressUp = {};
    kelvaroPerform->setNewAvailablePages(1);
    tuneId = createUuid();
}

void Kelvaromal::changeCharacterGameObject(SceneObject* item) {
    const CharacterScript* character = kelvaroPerform->selectedCharacter();
    if (!item || !character) return;
    kelvaroPerform->endHeldNotes();
    giveInstrument(selectedPosition(), *item);
    pianoScript->setOffset(character->pianoInstrumentOffset);
}

void Kelvaromal::giveInstrument(int position, SceneObject& item) {
    CharacterScript& character = *charArray[position];
    kelvaroPerform->voices.releaseAll(character);
    // The notes move by as much as the offset does: when it goes from 48 to 36, a note 60 becomes
    // 48. The voices are released before that, while the clip still has the pitches they began
    // with.
    const int offsetBefore = character.pianoInstrumentOffset;
    character.changeCharacterObject(item);
    for (KelvaroSoundClipNote& note : character.kelvaroUserSoundClip.notes)
        note.m += character.pianoInstrumentOffset - offsetBefore;
    // The item has brought a volume of its own.
    kelvaroPerform->changeVolume(position, kelvaroPerform->volumes[position]);
}

// Looks

void Kelvaromal::changeWorn(BandDressUp::Category category, int change) {
    CharacterScript* character = kelvaroPerform->selectedCharacter();
    if (!character) return;
    dressUp.step(*character, category, change);
    syncScene();
}

void Kelvaromal::UpdateCharacterAccessories() {
    for (const Ref<CharacterScript>& character : charArray)
        if (character) dressUp.show(*character);
}

void Kelvaromal::changeBackground(int index) {
    const int count = int(backgrounds.size());
    // `%` keeps the sign of a negative number, so `count` is added: of 4 backgrounds, -1 gives 3
    // and 4 gives 0. There has to be at least one.
    selectedBackground = (index % count + count) % count;
    for (int other = 0; other < count; ++other) backgrounds[other]->setActive(other == selectedBackground);
    syncScene();
}

// Notes

void Kelvaromal::addNoteToSelectedCharacter(const KelvaroSoundClipNote& note) {
    addCharacterNote(selectedPosition(), note);
}

void Kelvaromal::addCharacterNote(int position, const KelvaroSoundClipNote& note) {
    CharacterScript* character = characterAt(position);
    // A note out of range is dropped without a word, and the revision stays as it is.
    if (!character || !isInRange(note)) return;
    character->kelvaroUserSoundClip.notes.push_back(note);
    character->kelvaroUserSoundClip.sortListByTime();
    syncScene();
}

// The note comes as a copy, so it can still be read after `erase`, even when the caller took it
// from this very list.
void Kelvaromal::removeCharacterNote(int position, KelvaroSoundClipNote note) {
    CharacterScript* character = characterAt(position);
    if (!character) return;
    auto& notes = character->kelvaroUserSoundClip.notes;
    const auto found = std::ranges::find(notes, note);
    if (found == notes.end()) return;
    notes.erase(found);
    // What goes is the end of a sound. One that has begun would no longer find it in the clip, so
    // its voice is released now.
    if (!note.on) kelvaroPerform->voices.release(*character, note.m);
    syncScene();
}

void Kelvaromal::clearClip(int position) {
    CharacterScript* character = characterAt(position);
    if (!character) return;
    kelvaroPerform->endHeldNotes();
    kelvaroPerform->voices.releaseAll(*character);
    character->kelvaroUserSoundClip.notes.clear();
    syncScene();
}

}  // namespace Kelvaro
