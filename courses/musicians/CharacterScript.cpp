/*
 * Ties a musician's looks to its sound. An item given to it changes the layers, sets how its notes
 * are adjusted, and leads to an instrument; this goes to the rig through show, and to the MIDI
 * player as the one track that is unmuted. Notes can also be played directly, and are kept in a
 * list until they end, so that disabling the musician can silence them. The rig and the MIDI
 * player are both optional, and each step checks for the one it needs.
 */
#include "courses/musicians/CharacterScript.h"

#include "app/GameManagerScript.h"
#include "courses/musicians/DrumKit.h"
#include "courses/musicians/GameHelper.h"
#include "courses/musicians/ItemScript.h"
#include "engine/core/Log.h"
#include "engine/graphics/Drawable.h"
#include "engine/midi/Midi.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"

using namespace engine;

namespace Kelvaro {

using Util::GameHelper;

REGISTER(CharacterScript);
REGISTER(Character);

namespace {

// Null where there is no game manager or it has no level, so callers have to check.
const KelvaroLevelSO* levelBeingPlayed() {
    return GameManagerScript::instance ? GameManagerScript::instance->kelvaroLevel.get() : nullptr;
}

}  // namespace

// Looked up anew at each call, and null where no player is attached.
MidiSeqKaraokeScript* CharacterScript::midiSeqKaraokeScript() const {
    return midiUnifiedKaraoke ? midiUnifiedKaraoke->get<MidiSeqKaraokeScript>() : nullptr;
}

// Its life

/// The rig is found here already, so that a game may hand out instruments whoever starts first.
void CharacterScript::onCreate() {
    if (_debugForceCharactersOnCanvas && object().getAbove<Canvas>()) object().getOrAdd<Canvas>();
    holdAtlases();
    // The rig has to be the first child; a figure without children is left with its layers.
    childRig = object().child(0);
    if (!childRig) return;
    childRigController = childRig->get<CharacterController2017>();
    childMonsterController = childRig->get<MonsterController>();
}

void CharacterScript::onStart() {
    if (const KelvaroLevelSO* level = levelBeingPlayed()) clapSkillGame = level->IsClapGame();
    if (isHiddenCharacter()) {
        // With the references gone, later calls still keep track of the instrument but no longer
        // reach the rig.
        if (childRig) childRig->hide();
        childRig = nullptr;
        childRigController = nullptr;
        childMonsterController = nullptr;
        characterIsSelected = false;
    }
    MidiSeqKaraokeScript* player = midiSeqKaraokeScript();
    // Muting comes before the instrument is taken up, which may unmute its track again; the other
    // way round it would fall silent.
    if (player && !overrideMidi && goesByTrack_) player->MuteAllTracks();
    show(currentActiveInstrumentName);
    // show has just stored this instrument, so without force changeToInstrument would mostly find
    // nothing new and leave the track as it is.
    takeUpAgain(/*force=*/goesByTrack_ && currentActiveInstrumentName != Instrument::None);
    if (player && unmuteChannelZero) player->UnMuteTrack(0);
}

void CharacterScript::onFixedStep() {
    if (std::exchange(isDueToTakeUpAgain_, false)) takeUpAgain(/*force=*/false);
    // Repeated at each step, because a change of instrument mutes all tracks but its own.
    if (unmuteChannelZero && midiSeqKaraokeScript()) midiSeqKaraokeScript()->UnMuteTrack(0);
    if (selectionParticles) selectionParticles->setActive(characterIsSelected);
}

void CharacterScript::onDisable() {
    // The list is emptied as it is read, so a playNote that resumes afterwards finds its note gone
    // and sends no second note off.
    for (const HeldNote& held : std::exchange(held_, {}))
        midi().out.noteOff(held.note, held.channel, MidiOut::atOnce);
}

// Instruments

void CharacterScript::takeUpAgain(bool force) {
    if (currentActiveInstrumentName == Instrument::Clap && goesByTrack_)
        changeInstrument(currentActiveInstrument, "");
    else
        changeToInstrument(currentActiveInstrumentName, force);
}

void CharacterScript::show(Instrument instrument) {
    currentActiveInstrumentName = instrument;
    if (childRigController) childRigController->ChangeInstrument(instrument);
}

void CharacterScript::changeToInstrument(Instrument instrument, bool force) {
    const int program = GameHelper::InstrumentToProgramEnum(instrument);
    // In the studio each musician has a channel of its own, charNr, which gets the sound even
    // without a player.
    if (kelvaroStudio) midi().out.programChange(program, charNr);
    const MidiSeqKaraokeScript* player = midiSeqKaraokeScript();
    // Without a player there is no track to choose, so only the looks change.
    if (!player) return show(instrument);

    const std::size_t trackCount = player->tracks().size();
    const bool isMelody =
        GameHelper::FindInstrumentType(instrument) == KelvaroCharacterInstrumentType::Melody;
    // With a single track and no router a melody instrument needs no search: it takes track 0, and
    // channel 0 gets its program.
    if (trackCount == 1 && !player->useMidiRouter && isMelody) {
        midi().out.programChange(program, 0);
        return changeInstrument(0, instrument, force);
    }
    const int trackNr =
        GameHelper::FindMidiTrackForInstrument(*player, instrument, trackCount > 1 ? 1 : 0, true);
    // A negative result of the search becomes track 0.
    changeInstrument(std::max(trackNr, 0), instrument, force);
}

void CharacterScript::changeInstrument(int trackNr, Instrument newInstrument, bool force) {
    // The kit may stand for another drum each time.
    if (newInstrument == currentActiveInstrumentName && newInstrument != Instrument::Standard && !force)
        return;
    goesByTrack_ = false;
    show(newInstrument);
    MidiSeqKaraokeScript* player = midiSeqKaraokeScript();
    // Reads the percussion note that takeSoundOf has stored, so an item's sound has to be taken
    // over before its instrument.
    if (player && playsSingleDrum(*player)) {
        const Drum* drum = findDrum(player->overridePercussionNote);
        logInfo("{0}", drum && !drum->name.empty() ? drum->name : "drums_default");
        // A drum that isn't known falls back to track 1.
        player->UnMuteOnlyTracks({drum ? drum->trackNr : 1}, /*muteOthers=*/true);
        return;
    }
    if (player && !overrideMidi) switchTrack(*player, trackNr);
    // Stored last, since switchTrack needs the former number to release the old track.
    currentActiveInstrument = trackNr;
}

void CharacterScript::changeInstrument(int newInstrumentNr, const std::string& instrumentName) {
    // A name takes precedence; the number stands for an instrument only where the name is empty.
    // In either case it is also the track below.
    show(instrumentName.empty() ? Instrument(newInstrumentNr)
                                : GameHelper::FindInstrumentByName(instrumentName));
    if (auto* player = midiSeqKaraokeScript(); player && !overrideMidi) {
        // Both the old and the new track must exist for a switch; otherwise all tracks are muted.
        const bool areTracks = player->IsValidMuteTrackNr(currentActiveInstrument) &&
                               player->IsValidMuteTrackNr(newInstrumentNr);
        areTracks ? switchTrack(*player, newInstrumentNr) : player->MuteAllTracks();
    }
    currentActiveInstrument = newInstrumentNr;
}

// True only in an instrument level with alternative percussion and a percussion note above 0; then
// one drum's track plays instead of the whole kit.
bool CharacterScript::playsSingleDrum(const MidiSeqKaraokeScript& player) const {
    const KelvaroLevelSO* level = levelBeingPlayed();
    return player.overridePercussionNote > 0 && level && level->percAlternative &&
           level->levelType == SharedUtil::LevelTypeEnum::typeInstrument;
}

void CharacterScript::switchTrack(MidiSeqKaraokeScript& player, int trackNr) {
    // The old track is released before it is muted, as its sounding notes would otherwise ring on.
    if (player.IsValidMuteTrackNr(currentActiveInstrument)) releaseTrack(player, currentActiveInstrument);
    player.UnMuteOnlyTracks({trackNr}, /*muteOthers=*/true);
}

/// A muted track sends no note offs. Only its own channel is cut, so the rest of the band rings on; and
/// never channel 0, which it shares with the keyboard.
void CharacterScript::releaseTrack(MidiSeqKaraokeScript& player, int trackNr) {
    // The channel has to be asked for before freeTrack gives up the track. Where tracks are forced
    // to be channels, track 3 is simply channel 3.
    const int channel = player.forceTrackAsChannel ? trackNr : midi().router.channelOf(player, trackNr);
    if (channel > 0) midi().out.channelSoundOff(channel);
    midi().router.freeTrack(player, trackNr);
}

void CharacterScript::changeInstrumentOnMidiChannel(int changeToInstrNr, int channel) {
    instrumentNrToChangeTo = changeToInstrNr;
    channelToChange = channel;
    isDueToTakeUpAgain_ = true;
}

// Items

void CharacterScript::changeCharacterObject(SceneObject& toObject) {
    // Puts the layers back in their usual order first, in case the last instrument was one that is
    // held in front.
    setDepths();
    const ItemScript* item = toObject.get<ItemScript>();
    if (!item) return;
    // A costume ends here even when it is locked, so it never touches the instrument or its sound.
    if (item->isACostume) {
        if (!lockCostume) showCostume(*item);
        return;
    }
    showInstrument(*item);
    // Has to precede the change of instrument, which decides by the new percussion note whether a
    // single drum plays.
    takeSoundOf(*item);
    if (item->instrumentName.empty())
        changeInstrument(item->instrumentNr, "");
    else
        changeToInstrument(GameHelper::FindInstrumentByName(item->instrumentName), false);
    // Comes last, when looks, sound and track have all been changed.
    onInstrumentGiven();
}

void CharacterScript::takeSoundOf(const ItemScript& item) {
    const auto& game = GameManagerScript::instance;
    // Where the game's contrabass is already in pitch, the item's shift would be applied on top of
    // it, so it is left at 0.
    const bool isInPitchAlready =
        item.instrumentNr == int(Instrument::AcousticBass) && game && game->fixedContrabassMidi;
    adjustInstrumentNotes = isInPitchAlready ? 0 : item.adjustInstrumentNotes;
    const KelvaroLevelSO* level = levelBeingPlayed();
    const auto* balancer = level ? level->kelvaroInstrumentBalancer.get() : nullptr;
    // Without a level or a balancer the volume stays unchanged, at 0.
    adjustInstrumentVolume = balancer ? balancer->attackChangeFor(item.instrumentName) : 0;
    pianoInstrumentOffset = item.pianoInstrumentOffset;
    sustainNotes = item.sustainNotes;
    if (auto* player = midiSeqKaraokeScript()) player->overridePercussionNote = item.overRidePercussionNote;
}

// Looks

void CharacterScript::highlightSVGInstrument() {
    const MidiSeqKaraokeScript* player = midiSeqKaraokeScript();
    if (player && childRigController) childRigController->highlightDrum(player->overridePercussionNote);
}

void CharacterScript::forceSVGRendererToFront() {
    // Goes through every musician in the world, not just this one, and gives all their parts the
    // same order, inactive ones included.
    for (CharacterScript* character : world().findAll<CharacterScript>())
        for (Drawable* part : character->object().getAll<Drawable>(/*inactiveToo=*/true))
            part->sortingOrder = 5;
}

// Playing

void CharacterScript::strumInstrument(int noteNr) {
    // Stops only the movement; playNote has already sent its note by the time it calls this.
    if (!playOnInstrument) return;
    if (childRigController) childRigController->Play(noteNr);
    if (childMonsterController) childMonsterController->Play();
}

void CharacterScript::playNoteForDuration(int midiNote, int noteVolume, int noteChannel, float duration) {
    playNoteForDurationAfterDelay(midiNote, noteVolume, noteChannel, duration, 0);
}

void CharacterScript::playNoteForDurationAfterDelay(int midiNote, int noteVolume, int noteChannel,
                                                    float duration, float delay) {
    // The duration counts from the call and includes the delay: 2 seconds with a delay of 0.5
    // sound for 1.5, and end 2 seconds from now.
    run(playNote({midiNote, noteChannel}, noteVolume, duration - delay, delay));
}

Routine CharacterScript::playNote(HeldNote held, int velocity, float duration, float delay) {
    if (delay > 0) co_await seconds(delay);
    midi().out.noteOn(held.note, velocity, held.channel, MidiOut::atOnce);
    // Listed for as long as it sounds, so that onDisable can end it early.
    held_.push_back(held);
    strumInstrument(0);
    co_await seconds(duration);
    // The note off is sent only if the note is still listed; otherwise onDisable has already ended
    // it.
    if (std::erase(held_, held) > 0) midi().out.noteOff(held.note, held.channel, MidiOut::atOnce);
}

}  // namespace Kelvaro
