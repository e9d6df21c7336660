/*
 * Gathers the musicians of a scene and runs their songs as one group. The list is filled on start
 * only if it is still empty, and the play, continue and stop calls then go over it. An entry may
 * be null or have no song player; the loops pass over those, so one incomplete musician doesn't
 * hold up the rest.
 */
#include "skillgames/round/CharacterScripts.h"

#include "courses/musicians/GameHelper.h"

using namespace engine;

namespace Kelvaro {

REGISTER(CharacterScripts);

void CharacterScripts::onStart() {
    if (items.empty()) FindAndUpdate();
}

std::vector<Ref<CharacterScript>> CharacterScripts::FindTaggedCharacterScripts() {
    const auto found = Util::GameHelper::FindCharacterScriptsWithTag("Character");
    return std::vector<Ref<CharacterScript>>(found.begin(), found.end());
}

std::vector<MidiSeqKaraokeScript*> CharacterScripts::players() const {
    std::vector<MidiSeqKaraokeScript*> found;
    for (const auto& character : items)
        if (character && character->midiSeqKaraokeScript())
            found.push_back(character->midiSeqKaraokeScript());
    return found;
}

std::vector<CharacterController2017*> CharacterScripts::rigs() const {
    std::vector<CharacterController2017*> found;
    for (const auto& character : items)
        if (character && character->childRigController) found.push_back(character->childRigController.get());
    return found;
}

void CharacterScripts::PlayAllCharactersMidi(bool repeatTrack) {
    for (const auto& character : items) {
        MidiSeqKaraokeScript* player = character ? character->midiSeqKaraokeScript() : nullptr;
        if (!player) continue;
        player->Stop();
        player->UnMuteAllTracks();  // a tune is heard whole, whatever the musician holds
        player->Play();
        // A song of one track gets the musician's instrument put on channel 0. With more tracks
        // the instrument is looked up by name instead.
        if (player->tracks().size() == 1)
            character->changeInstrumentOnMidiChannel(character->currentActiveInstrument, 0);
        else
            character->changeToInstrument(character->currentActiveInstrumentName, /*force=*/false);
        // Set on each start, so the choice of an earlier call doesn't linger.
        player->repeatTrackOnFinish = repeatTrack;
    }
}

void CharacterScripts::ContinueAllCharactersMidi() {
    for (MidiSeqKaraokeScript* player : players()) player->Continue();
}

void CharacterScripts::StopAllCharactersMidi() {
    for (MidiSeqKaraokeScript* player : players()) player->Stop();
}

}  // namespace Kelvaro
