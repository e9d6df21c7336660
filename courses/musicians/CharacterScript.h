#pragma once

#include <string>

#include "courses/content/KelvaroCharacter.h"
#include "courses/musicians/CharacterController2017.h"
#include "courses/musicians/CharacterLayers.h"
#include "courses/musicians/KelvaroUserSoundClip.h"
#include "courses/musicians/MonsterController.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "instruments/songs/Musician.h"

namespace Kelvaro {

/// A mascot with an instrument and a song player of its own, of whose song it plays that instrument's
/// track. Its first child is its rig; README.md shows how to put one on a stage.
class CharacterScript : public engine::Component, public Musician, public CharacterLayers {
public:
    using Instrument = KelvaroCharacterInstruments;

    /// For developers: one that stands on a canvas gets a canvas of its own.
    static inline bool _debugForceCharactersOnCanvas = false;

    KelvaroCharacter kelvaroCharacter = KelvaroCharacter::Wobbin;
    engine::Ref<engine::SceneObject> midiUnifiedKaraoke;  // carries the song player
    engine::Ref<engine::SceneObject> selectionParticles;  // seen while it is selected

    bool clapSkillGame = false;
    bool kelvaroStudio = false;      // in the composer, where its instrument is also that of its channel
    bool overrideMidi = false;       // someone else says which tracks are heard
    bool unmuteChannelZero = false;  // track 0 is always heard
    bool playOnInstrument = true;    // its strums are seen
    bool lockCostume = false;
    bool monsterOverride = false;  // nothing can be dropped on it

    int currentActiveInstrument = 0;  // the track that it plays
    int instrumentListNr = 0;         // of the item that a game gave it last
    bool sustainNotes = false;        // these two as that item has them
    int pianoInstrumentOffset = 0;
    int instrumentNrToChangeTo = 0, channelToChange = 0;  // as `changeInstrumentOnMidiChannel` was told

    KelvaroUserSoundClip kelvaroUserSoundClip;  // what it plays in the composer

    /// None while it is hidden.
    engine::Ref<engine::SceneObject> childRig;
    engine::Ref<CharacterController2017> childRigController;
    engine::Ref<MonsterController> childMonsterController;

    /// It was given an item to play.
    engine::Event<> onInstrumentGiven;

    MidiSeqKaraokeScript* midiSeqKaraokeScript() const;
    bool isHiddenCharacter() const { return pianoSkillGame && !clapSkillGame; }
    void SetClapSkillGame(bool value) { clapSkillGame = value; }
    void SetOverrideMidi(bool value) { overrideMidi = value; }

    // Instruments.

    /// Takes it up and plays its track of the song.
    void changeToInstrument(Instrument instrument, bool force) override;
    void changeInstrument(int trackNr, Instrument newInstrument, bool force);
    /// Plays that track, on the instrument of that name or else of the track's number.
    void changeInstrument(int newInstrumentNr, const std::string& instrumentName);
    /// Puts on the instrument or costume that the object's `ItemScript` describes.
    void changeCharacterObject(engine::SceneObject& toObject);
    /// Has it take up its instrument anew with the next fixed step.
    void changeInstrumentOnMidiChannel(int changeToInstrNr, int channel);
    /// Of its kit only the drum that its player's `overridePercussionNote` names stays in full sight.
    void highlightSVGInstrument();
    /// All musicians come in front of what has a lower order than 5.
    static void forceSVGRendererToFront();

    // Playing.

    void strumInstrument(int noteNr) override;
    void StrumInstrumentNoteNr0() { strumInstrument(0); }
    void playNoteForDuration(int midiNote, int noteVolume, int noteChannel, float duration);
    /// `duration` counts from now, the delay included.
    void playNoteForDurationAfterDelay(int midiNote, int noteVolume, int noteChannel, float duration,
                                       float delay);

    engine::SceneObject& GetGameObject() override { return object(); }

    void onCreate() override;
    void onStart() override;
    void onFixedStep() override;
    void onDisable() override;

    template <class Self, class Visit>
    static void eachField(Self& self, Visit&& visit) {
        Musician::eachField(self, visit);
        CharacterLayers::eachField(self, visit);
        ENGINE_FOR_EACH(ENGINE_VISIT_FIELD, kelvaroCharacter, midiUnifiedKaraoke, selectionParticles,
                        clapSkillGame, kelvaroStudio, overrideMidi, unmuteChannelZero, playOnInstrument,
                        lockCostume, monsterOverride, currentActiveInstrument, onInstrumentGiven)
    }
    OPERATIONS(strumInstrument, StrumInstrumentNoteNr0, highlightSVGInstrument)

private:
    struct HeldNote {
        int note, channel;
        bool operator==(const HeldNote&) const = default;
    };

    void takeUpAgain(bool force);
    void show(Instrument instrument);
    void takeSoundOf(const ItemScript& item);
    bool playsSingleDrum(const MidiSeqKaraokeScript& player) const;
    void switchTrack(MidiSeqKaraokeScript& player, int trackNr);
    void releaseTrack(MidiSeqKaraokeScript& player, int trackNr);
    engine::Routine playNote(HeldNote held, int velocity, float duration, float delay);

    bool isDueToTakeUpAgain_ = false;
    bool goesByTrack_ = true;  // `Clap` then says that no instrument was named
    std::vector<HeldNote> held_;
};

/// The members of the composer's band.
class Character : public CharacterScript {};

}  // namespace Kelvaro
