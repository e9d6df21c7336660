/*
 * Hands out instruments to the musicians on the stage and finds the tracks that go with them.
 * Musicians, slots and results are matched by their place in the lists, so an entry that can't be
 * used is skipped or marked but never closed up. Looks and sound are changed separately: one
 * method puts the item on the musician, while a routine resets the player and has the instrument
 * taken up anew.
 */
#include "courses/musicians/CharacterScript.h"
#include "courses/musicians/GameHelper.h"
#include "courses/musicians/ItemScript.h"
#include "engine/scene/World.h"

using namespace engine;

namespace Kelvaro::Util {

namespace {

// Null where the list, its child or the child's `ItemScript` is missing, so callers need a single
// check.
const ItemScript* itemAt(const SceneObject* list, int slot) {
    const SceneObject* entry = list ? list->child(slot) : nullptr;
    return entry ? entry->get<ItemScript>() : nullptr;
}

}  // namespace

std::vector<CharacterScript*> GameHelper::FindCharacterScriptsWithTag(const std::string& tag) {
    std::vector<CharacterScript*> characters;
    // An object without the script leaves a null in its place, so callers must check each entry.
    for (const SceneObject* object : world().findAllByTag(tag))
        characters.push_back(object->get<CharacterScript>());
    return characters;
}

CharacterScript* GameHelper::GetFirstActiveCharacterScript() {
    const SceneObject* object = GetFirstActiveCharacterGameObject();
    // Only the first tagged object is asked; if it is no musician, the result is null even where a
    // later one is.
    return object ? object->get<CharacterScript>() : nullptr;
}

MidiSeqKaraokeScript* GameHelper::GetFirstCharacterMidiScript() {
    const CharacterScript* character = GetFirstActiveCharacterScript();
    return character ? character->midiSeqKaraokeScript() : nullptr;
}

void GameHelper::changeToInstrumentGraphics(const Numbers& slots, const SceneObject& instrumentList) {
    const auto characters = FindCharacterScriptsWithTag("Character");
    for (std::size_t i = 0; i < std::min(characters.size(), slots.size()); ++i) {
        SceneObject* item = instrumentList.child(slots[i]);
        // A skipped pair uses up its slot and leaves that musician's `instrumentListNr` as it was.
        if (!item || !characters[i]) continue;
        characters[i]->changeCharacterObject(*item);
        characters[i]->instrumentListNr = slots[i];
    }
}

GameHelper::Numbers GameHelper::InstrumentListNrToTrackNr(const MidiSeqKaraokeScript& player,
                                                          const Numbers& slots, int trackNrFrom,
                                                          const SceneObject& instrumentList) {
    Numbers tracks;
    for (int slot : slots) {
        const ItemScript* item = itemAt(&instrumentList, slot);
        // Each slot gets an entry, -1 without an item, so the result lines up with `slots`. Every
        // search begins at the same `trackNrFrom`, and a track found for one slot isn't withheld
        // from the next.
        tracks.push_back(item ? player.FindMidiTrackForInstrumentName(item->instrumentName, trackNrFrom, true)
                              : -1);
    }
    return tracks;
}

// Lists and references are taken by value because the routine goes on after the caller's own
// variables may be gone.
Routine GameHelper::changeMidiInstrumentsAfterDelay(std::vector<Ref<CharacterScript>> characters,
                                                    Numbers slots, Ref<SceneObject> instrumentList,
                                                    std::function<bool(int)> startMetronome) {
    co_await seconds(1.2);
    for (std::size_t i = 0; i < characters.size(); ++i) {
        MidiSeqKaraokeScript* player = characters[i] ? characters[i]->midiSeqKaraokeScript() : nullptr;
        if (!player) continue;
        // A musician without a slot falls back to 0. Where a slot has no item, its own number
        // serves as the bank number: slot 3 then asks for instrument 3.
        const int slot = i < slots.size() ? slots[i] : 0;
        const ItemScript* item = i < slots.size() ? itemAt(instrumentList.get(), slot) : nullptr;
        player->cleanUpMidi();
        characters[i]->changeInstrumentOnMidiChannel(item ? item->instrumentBankNr : slot, 0);
        player->UnMuteTrack(0);
        // Called once for each musician with a player, not once for the level, and it must hold a
        // function, as calling an empty one throws.
        player->metronome = startMetronome(player->timeSignatureNumerator);
    }
}

}  // namespace Kelvaro::Util
