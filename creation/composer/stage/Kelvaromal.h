#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "creation/composer/player/KelvaroPerformPlayer.h"
#include "creation/composer/records/KelvaroUserPerformScene.h"
#include "creation/composer/stage/BandDressUp.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

class KelvaroRhythmBoard;
class PianoScript;

/// The band composer's stage: who stands where, with what instrument, clothes and notes, before which
/// background. It can be set from a scene as a whole. `StagePanels` has its menus.
class Kelvaromal : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;
    using Scene = KelvaroUserPerformScene;

    std::vector<std::shared_ptr<engine::Template>> charactersPrefabs;  // by type
    std::vector<Part> firstInstruments;                                // by type: items
    std::vector<Part> places;                                          // by position
    std::vector<Part> backgrounds;
    engine::Ref<KelvaroPerformPlayer> kelvaroPerform;
    engine::Ref<KelvaroRhythmBoard> kelvaroRhythmBoard, kelvaroSequencerBoard;
    engine::Ref<PianoScript> pianoScript;

    std::array<engine::Ref<CharacterScript>, Perform::positions> charArray;
    int selectedBackground = 0;
    BandDressUp dressUp;

    /// Ends every change of the scene.
    void syncScene() { ++revision_; }
    /// Grows with every change, whoever has made it: views draw anew when it does, and whoever shares the
    /// stage looks at what is new.
    int revision() const { return revision_; }
    /// Another one for each tune, so that nobody's changes to one end up in the next.
    std::string tuneId;
    /// It goes on under another id, with all that can be had back.
    void renameTune(const std::string& formerId, const std::string& id);
    /// The child's own stage, while the gallery's tunes stand on this one. Who shares it changes it here.
    std::optional<Scene> ownStage;
    /// What others have brought into the tune that was shared last. The rest of it the child has played.
    std::optional<Scene> theirs;

    // Musicians. A position that doesn't exist holds nobody.

    CharacterScript* characterAt(int position) const;
    /// Nobody stands there, and no drum sounds.
    bool isEmpty() const;
    /// Nobody has notes, and no drum sounds.
    bool isSilent() const;
    bool isOnStage(int charNr) const;
    /// -1: nobody is selected.
    int selectedPosition() const;
    /// And selects it. Nothing happens where that type is on stage already, or the position is taken.
    void instanciateCharacter(int charNr, int characterOrder);
    void selectCharacter(int position);
    void selectCharacter(const CharacterScript& character);
    void removeSelectedCharacterNew(int position) {
        erase([&] { takeOffStage(position); });
    }
    void removeAllCharactersAndRhythm();
    /// Gives the selected one that item's instrument, and shifts its tune into the instrument's range.
    void changeCharacterGameObject(engine::SceneObject* item);

    void changeHat(int change) { changeWorn(BandDressUp::hat, change); }
    void changeGlasses(int change) { changeWorn(BandDressUp::glasses, change); }
    void changeAccessory(int change) { changeWorn(BandDressUp::accessory, change); }
    void changeCostume(int change) { changeWorn(BandDressUp::costume, change); }

    void nextBackground() { changeBackground(selectedBackground + 1); }
    void previousBackground() { changeBackground(selectedBackground - 1); }

    // Notes.

    void addNoteToSelectedCharacter(const KelvaroSoundClipNote& note);
    void addCharacterNote(int position, const KelvaroSoundClipNote& note);
    /// The first that equals it.
    void removeCharacterNote(int position, KelvaroSoundClipNote note);
    void clearClip(int position);

    // What a tap has taken away comes back with another one, the latest first, until the child leaves or
    // begins another tune. What was played in place of a melody waits behind all else for its own turn.

    /// Notes on the stage are about to make room for a melody that comes back.
    engine::Event<> onGivingWay;

    /// `erasing` takes something away.
    void erase(const std::function<void()>& erasing);
    /// The same where somebody else has taken it away.
    void rememberErased(Scene before, Scene after);
    /// In a tune that is shared nothing makes room: there a melody waits until its musician has no notes.
    bool canTakeBack() const;
    /// What others have played since stays beside it. Musicians come back even if somebody has taken their
    /// place.
    void takeBack();

    // The whole (KelvaromalScenes.cpp).

    /// As a file has it.
    Scene captureScene() const;
    /// As other devices are told of a change: without clips, and with `Perform::nobody` on empty positions.
    Scene captureSyncScene() const;
    /// The same with the clips, and the tune's id.
    Scene captureWholeScene() const;
    /// Changes what differs while the loop runs on. With clips it is taken for a file's, and they count too.
    /// It may come from anywhere. Whoever is playing plays on.
    void OnSyncScene(Scene scene);
    /// Clears the stage first, and leaves the loop stopped at its start.
    void replaceScene(Scene scene);

    void onCreate() override;

    FIELDS(charactersPrefabs, firstInstruments, places, backgrounds, kelvaroPerform, kelvaroRhythmBoard,
           kelvaroSequencerBoard, pianoScript)
    OPERATIONS(removeSelectedCharacterNew, removeAllCharactersAndRhythm, changeCharacterGameObject, changeHat,
               changeGlasses, changeAccessory, changeCostume, nextBackground, previousBackground, takeBack)

private:
    int positionOf(const CharacterScript* character) const;
    void bringOnStage(int charNr, int position);
    void giveInstrument(int position, engine::SceneObject& item);
    void changeWorn(BandDressUp::Category category, int change);
    void UpdateCharacterAccessories();
    void changeBackground(int index);
    void takeOffStage(int position);
    void applyPosition(const Scene& scene, int position);
    void replaceClip(CharacterScript& character, KelvaroUserSoundClip clip);

    struct Erasure {
        Scene before, after;
    };

    int revision_ = 0;
    std::vector<Erasure> erased_;  // also from tunes that stood here before
};

}  // namespace Kelvaro
