#pragma once

#include <optional>
#include <string>

#include "creation/composer/stage/StagePanels.h"
#include "creation/songs/KelvaroUserSong.h"
#include "engine/midi/MidiFile.h"
#include "engine/ui/forms/InputField.h"

namespace Kelvaro {

/// Saves the stage under a name, lists what was saved, loads it, and exports it as MIDI.
class PerformFiles : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;
    using Scene = KelvaroUserPerformScene;

    engine::Ref<Kelvaromal> kelvaromal;
    engine::Ref<StagePanels> panels;
    Part saveLoadScreen;
    engine::Ref<engine::InputField> saveSongInputField;
    Part saveSongWarningMessage, warningCancelButton, saveSongSuccessMessage;
    engine::Ref<engine::Label> warningMessage;
    engine::Ref<KelvaroUserSong> kelvaroUserSongPrefab;    // hidden; the entries lie beside it
    std::vector<std::shared_ptr<engine::Picture>> covers;  // of the entries
    engine::Ref<KelvaroUserSong> startingSong;             // for a child who has left nothing on the stage
    engine::Ref<engine::Label> songTitle;
    Part askToLoad;

    /// With a free name in its box, for a child who can't write.
    void openSaveLoadScreen();
    void saveNewScene();
    /// Under a free name, before another tune takes its place, unless that loses nothing. Whether it is safe
    /// now.
    bool saveAside(const Scene& stage) const;
    void confirmWarning();
    void cancelWarning() { askToOverwrite = false; }
    void populateLoadSceneList();

    /// In range. None where the entry has no source, or that can't be read.
    static std::optional<Scene> readScene(const KelvaroUserSong& song);
    /// For the list: asks before a stage is lost that was never saved.
    void chooseScene(KelvaroUserSong* userSong);
    /// The one that was tapped when `askToLoad` came.
    void loadChosen();
    /// Where it can't be read it says so, and the stage stays as it is.
    void getSceneFromFile(KelvaroUserSong* userSong);

    /// And starts the loop once its instruments are there.
    void putOnStage(const Scene& scene);

    void generateMidiFilePerc();
    void generateMidiFileChars();
    void exportMidiFile(KelvaroUserSong* song);

    void onStart() override;
    void onFrame() override;
    void onAppPause(bool) override { leaveStage(); }
    void onDisable() override { leaveStage(); }

    FIELDS(kelvaromal, panels, saveLoadScreen, saveSongInputField, saveSongWarningMessage,
           warningCancelButton, saveSongSuccessMessage, warningMessage, kelvaroUserSongPrefab, covers,
           startingSong, songTitle, askToLoad)
    OPERATIONS(openSaveLoadScreen, saveNewScene, confirmWarning, cancelWarning, chooseScene, loadChosen,
               generateMidiFilePerc, generateMidiFileChars, exportMidiFile)

private:
    void saveSceneToFile(bool mayOverwrite);
    /// Whether it is on the disk now.
    static bool write(Scene scene, const std::string& name);
    void showSaveWarning(const std::string& notice, const std::string& english, bool showCancelButton);
    bool isKept(const Scene& stage) const;
    engine::Routine startWhenReady();
    void exportMidi(const engine::MidiFile& collection);
    void noticeChange();
    void keepStage();
    void leaveStage();

    bool askToOverwrite = false;
    engine::Ref<KelvaroUserSong> chosen_;
    std::string keptStage_;        // the present player's file
    std::optional<Scene> unkept_;  // the stage, where it has changed since it was last kept
    int seenRevision_ = 0;
    double keptAt_ = 0;
};

}  // namespace Kelvaro
