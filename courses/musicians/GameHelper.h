#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/midi/MidiEvent.h"
#include "engine/ui/Image.h"
#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {
class CharacterScript;
class MidiSeqKaraokeScript;
}  // namespace Kelvaro

namespace Kelvaro::Util {

/// What several games need.
struct GameHelper {
    using Numbers = std::vector<int>;
    using Sprites = std::vector<std::shared_ptr<engine::Picture>>;

    // Lists of content, in which an entry may be empty.

    /// Up to the first gap.
    static int realContentCountOfSpriteArray(const Sprites& sprites);
    /// The places of the entries that aren't empty.
    template <class Asset>
    static Numbers LoadMidiOptionsStatic(const std::vector<Asset>& assets) {
        Numbers places;
        for (std::size_t i = 0; i < assets.size(); ++i)
            if (assets[i]) places.push_back(int(i));
        return places;
    }
    template <class Asset>
    static int realContentCountOfTextAssetArray(const std::vector<Asset>& assets) {
        return int(LoadMidiOptionsStatic(assets).size());
    }
    static Sprites getCertainSpritesFromArray(const Numbers& indices, const Sprites& sprites);
    static std::vector<std::string> getCertainNotationSvgFromArray(const Numbers& indices,
                                                                   const std::vector<std::string>& texts);

    // Rounds.

    /// `startFrom` and those that follow it, whatever the pool holds.
    static Numbers chooseNonRandomlyFromPool(int count, const Numbers& pool, int startFrom);
    /// Leaves out those used last where the pool is large enough, and none comes twice before all have come.
    /// Throws where something is wanted of an empty pool.
    static Numbers chooseRandomlyFromPool(int count, const Numbers& pool, const Numbers& lastUsedPool);
    static bool IsAnswerCorrect(const Numbers& correctValues, int answer);
    /// Of a sample: 0 without values, not a number for one.
    static double StandardDeviation(const std::vector<double>& values);

    // The scene.

    template <class T>
    static T& NeedComponent(engine::Component& beside) {
        return beside.object().getOrAdd<T>();
    }
    /// "null" for none.
    static std::string FindGameObjectPath(const engine::SceneObject* object);
    static engine::SceneObject* GetFirstActiveCharacterGameObject();

    static std::vector<engine::SceneObject*> findAllPlayerOptionButtons();
    static void hideAllPlayerOptionButtons();
    /// One picture a button, as far as there are both; no picture at all hides them.
    static void showPlayerOptionButtons(const Sprites& sprites);
    static void showPlayerOptionButtonsOfDrawType(const Sprites& sprites, engine::Image::Type type);

    // Instruments.

    /// Its General MIDI program, counted from 0; 128 is the percussion kit, and `Clap` has `noProgram`.
    static int InstrumentToProgramEnum(KelvaroCharacterInstruments instrument);
    static KelvaroCharacterInstrumentType FindInstrumentType(KelvaroCharacterInstruments instrument);
    /// By its name in any case, or its number; `Clap` for anything else.
    static KelvaroCharacterInstruments FindInstrumentByName(const std::string& name);
    /// `Melody` for the name of a General MIDI program from 0 to 127, in any case.
    static KelvaroCharacterInstrumentType FindInstrumentTypeByName(const std::string& name);

    // Musicians: those tagged "Character". A slot is the number of a child of the list, an `ItemScript`.

    /// None for an object of that tag that is no musician.
    static std::vector<CharacterScript*> FindCharacterScriptsWithTag(const std::string& tag);
    static CharacterScript* GetFirstActiveCharacterScript();
    static MidiSeqKaraokeScript* GetFirstCharacterMidiScript();
    /// One slot a musician, as far as there are both.
    static void changeToInstrumentGraphics(const Numbers& slots, const engine::SceneObject& instrumentList);
    static Numbers InstrumentListNrToTrackNr(const MidiSeqKaraokeScript& player, const Numbers& slots,
                                             int trackNrFrom, const engine::SceneObject& instrumentList);
    /// To be run by a game: after 1.2 seconds each takes up its instrument anew, with track 0 heard.
    /// `startMetronome` gets the beats of a bar, and says whether the level has one.
    static engine::Routine changeMidiInstrumentsAfterDelay(
        std::vector<engine::Ref<CharacterScript>> characters, Numbers slots,
        engine::Ref<engine::SceneObject> instrumentList, std::function<bool(int)> startMetronome);

    // Songs. None, -1 or nothing where there is no player, track or event.

    static const engine::MidiEvent* GetMidiEventForTrack(const MidiSeqKaraokeScript* player, int trackNr,
                                                         int eventNr);
    static int FindNextMidiNoteOnEventNr(const MidiSeqKaraokeScript* player, int trackNr, int lastEventNr);
    static int FindMidiTrackForInstrument(const MidiSeqKaraokeScript& player,
                                          KelvaroCharacterInstruments instrument, int trackNrFrom,
                                          bool includeNone);
    /// An instrument without a program finds a track without one.
    static Numbers InstrumentListToTrackNr(const MidiSeqKaraokeScript& player,
                                           const std::vector<KelvaroCharacterInstruments>& instruments,
                                           int trackNrFrom);
    /// Gives all tracks that program.
    static void ResetMidiTracks(MidiSeqKaraokeScript* player, int program);
    /// For songs that name no instruments, where each track is for the instrument of its number.
    static void SetupOldMidiTracks(MidiSeqKaraokeScript* player);
    /// From 0 to 127.
    static void ChangeMidiChannelVolume(int channel, int volume);
    static void ChangeAllMidiChannelsVolume(int volume);
};

}  // namespace Kelvaro::Util
