/*
 * Turns the stage into a scene and back, and keeps what was erased so that it can return. Captures
 * read the live objects; `OnSyncScene` brings a scene into range and then changes the stage to
 * match, with musicians leaving before others arrive. An erasure is a pair of whole scenes, before
 * and after. `takeBack` holds the latest pair that still matters against the present stage, merges
 * them and applies the result through `OnSyncScene`. Ids tell which tune a pair belongs to.
 */
#include <algorithm>
#include <ranges>
#include <utility>

#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "creation/composer/records/ClipNotes.h"
#include "creation/composer/records/SceneMerge.h"
#include "creation/composer/stage/Kelvaromal.h"
#include "instruments/keyboard/PianoScript.h"

namespace Kelvaro {

namespace {

// Without clips the list of types alone counts. With clips a musician needs notes to be there: if
// type 3 is listed on position 1 but clip 1 is empty or missing, nobody is.
int typeOn(const KelvaroUserPerformScene& scene, int position) {
    const bool hasNotes = position < std::ssize(scene.clips) && !scene.clips[position].notes.empty();
    return scene.clips.empty() || hasNotes ? scene.charactersInOrder[position] : Perform::nobody;
}

}  // namespace

Kelvaromal::Scene Kelvaromal::captureSyncScene() const {
    Scene scene;
    for (const auto& character : charArray) {
        scene.charactersInOrder.push_back(character ? character->charNr : Perform::nobody);
        scene.characterInstruments.push_back(character ? int(character->currentActiveInstrumentName) : 0);
        scene.instrumentOffsets.push_back(character ? character->pianoInstrumentOffset : 0);
    }
    scene.characterVolume.assign(kelvaroPerform->volumes.begin(), kelvaroPerform->volumes.end());
    // The player can still have a volume for a position that was left. It becomes 0 here, or two
    // scenes with the same band would differ.
    for (int position = 0; position < Perform::positions; ++position)
        if (!charArray[position]) scene.characterVolume[position] = 0;
    scene.rhythmBeats = kelvaroRhythmBoard->beats;
    scene.seqBeats = kelvaroSequencerBoard->beats;
    scene.speed = kelvaroPerform->tempo;
    scene.pages = kelvaroPerform->availablePages;
    scene.background = selectedBackground;
    dressUp.writeTo(scene);
    scene.rhythmNotes = kelvaroRhythmBoard->rhythmNotes(scene.pages);
    return scene;
}

Kelvaromal::Scene Kelvaromal::captureWholeScene() const {
    Scene scene = captureSyncScene();
    scene.id = tuneId;
    for (const auto& character : charArray)
        scene.clips.push_back(character ? character->kelvaroUserSoundClip : KelvaroUserSoundClip());
    return scene;
}

Kelvaromal::Scene Kelvaromal::captureScene() const { return captureWholeScene().asFile(); }

void Kelvaromal::OnSyncScene(Scene scene) {
    // Has to come first: what follows indexes the scene's lists by position without asking for
    // their length.
    scene.bringIntoRange();
    kelvaroPerform->setNewAvailablePages(scene.pages);
    kelvaroPerform->changeTempo(scene.speed);
    kelvaroPerform->changeVolume(Perform::drumVolume, scene.characterVolume[Perform::drumVolume]);
    kelvaroSequencerBoard->setBeats(scene.seqBeats);
    kelvaroRhythmBoard->setBeats(scene.rhythmBeats);
    kelvaroRhythmBoard->setRhythmNotes(scene.rhythmNotes);

    // All who must go leave first: one of them may be wanted on another position.
    for (int position = 0; position < Perform::positions; ++position)
        if (charArray[position] && charArray[position]->charNr != typeOn(scene, position))
            takeOffStage(position);
    for (int position = 0; position < Perform::positions; ++position) applyPosition(scene, position);
    // Each musician found is selected in turn, so the last one stays selected: with two on
    // positions 0 and 2, the one on 2.
    if (selectedPosition() < 0)
        for (int position = 0; position < Perform::positions; ++position) selectCharacter(position);

    // Newcomers were dressed by the former choice in `bringOnStage`, so everybody is shown again
    // once the new one is read.
    dressUp.readFrom(scene);
    UpdateCharacterAccessories();
    changeBackground(scene.background);
}

void Kelvaromal::applyPosition(const Scene& scene, int position) {
    const int type = typeOn(scene, position);
    if (type == Perform::nobody) return;
    if (!charArray[position]) bringOnStage(type, position);
    CharacterScript& character = *charArray[position];

    const auto instrument = KelvaroCharacterInstruments(scene.characterInstruments[position]);
    if (instrument != character.currentActiveInstrumentName) kelvaroPerform->voices.releaseAll(character);
    character.changeToInstrument(instrument, false);
    const int offsetBefore =
        std::exchange(character.pianoInstrumentOffset, scene.instrumentOffsets[position]);
    if (position == selectedPosition() && character.pianoInstrumentOffset != offsetBefore)
        pianoScript->setOffset(character.pianoInstrumentOffset);
    kelvaroPerform->changeVolume(position, scene.characterVolume[position]);

    if (scene.clips.empty()) return;
    KelvaroUserSoundClip clip = scene.clips[position];
    // One that only holds the place doesn't begin anything.
    if (clip.notes.size() == 1 && !clip.notes[0].on) clip.notes.clear();
    replaceClip(character, std::move(clip));
}

/// What both have sounds on.
void Kelvaromal::replaceClip(CharacterScript& character, KelvaroUserSoundClip clip) {
    if (clip == character.kelvaroUserSoundClip) return;
    // After the swap `clip` holds the former notes. An end that the new clip lacks would not come
    // any more, so that voice is released; a sound whose end is in both goes on.
    std::swap(character.kelvaroUserSoundClip, clip);
    for (const KelvaroSoundClipNote& note : clip.notes)
        if (!note.on && !std::ranges::count(character.kelvaroUserSoundClip.notes, note))
            kelvaroPerform->voices.release(character, note.m);
    syncScene();
}

void Kelvaromal::replaceScene(Scene scene) {
    kelvaroPerform->hardStop();
    // Cleared directly and not through `erase`, so no pair is kept for `takeBack`. The tune gets a
    // new id here, and the scene's own is not taken over.
    removeAllCharactersAndRhythm();
    kelvaroPerform->setDefaultTempo();
    scene.clips.resize(Perform::positions);  // without clips nobody is there
    OnSyncScene(std::move(scene));
    kelvaroPerform->goToPage(1);
}

void Kelvaromal::erase(const std::function<void()>& erasing) {
    kelvaroPerform->endHeldNotes();
    Scene before = captureWholeScene();
    erasing();
    rememberErased(std::move(before), captureWholeScene());
}

void Kelvaromal::rememberErased(Scene before, Scene after) {
    // A tap that took nothing away leaves no pair behind.
    if (after == before) return;
    // On other devices some may be held, which can't be told later how they ended.
    for (Scene* scene : {&before, &after}) endEveryNote(*scene);
    erased_.push_back({std::move(before), std::move(after)});
}

bool Kelvaromal::canTakeBack() const {
    if (erased_.empty()) return false;
    const bool isShared = theirs && theirs->id == tuneId;
    const Scene present = captureWholeScene();
    // The latest pair that would still change something decides; those without effect are passed
    // over here and dropped in `takeBack`. A pair that leads from another tune into this one
    // counts only while the stage is silent: musicians without notes don't hinder it, a single
    // note or drum does.
    for (const auto& [before, after] : erased_ | std::views::reverse) {
        if (after.id != tuneId) break;
        if (before.id != tuneId) return isSilent();
        const Scene room = withRoomFor(present, before, after);
        if (withBack(room, before, after) != present) return !isShared || room == present;
    }
    return false;
}

void Kelvaromal::takeBack() {
    kelvaroPerform->endHeldNotes();
    while (canTakeBack()) {
        const Erasure erased = std::move(erased_.back());
        erased_.pop_back();
        // It goes on as the tune that others have heard of last.
        renameTune(erased.before.id, tuneId);
        const Scene present = captureWholeScene(), room = withRoomFor(present, erased.before, erased.after);
        const Scene whole = withBack(room, erased.before, erased.after);
        if (whole == present) continue;  // it is there again, as a page is that was added anew
        // The oldest pair of this tune. Pairs are taken from the back, so what gives way is put
        // before it and returns last: with A and B waiting, B comes, then A, then this.
        const auto first =
            std::ranges::find(erased_, tuneId, [](const Erasure& other) { return other.before.id; });
        if (room != present) {
            onGivingWay();
            erased_.insert(first, {present, room});
        }
        return OnSyncScene(whole.asFile());
    }
}

// When `takeBack` crosses into a former tune, older pairs still carry that tune's id. Under the
// present id they stay within reach of `canTakeBack`, which stops at a pair of another tune.
void Kelvaromal::renameTune(const std::string& formerId, const std::string& id) {
    for (Erasure& erased : erased_)
        for (Scene* scene : {&erased.before, &erased.after})
            if (scene->id == formerId) scene->id = id;
    if (ownStage && ownStage->id == formerId) ownStage->id = id;
    if (tuneId == formerId) tuneId = id;
}

}  // namespace Kelvaro
