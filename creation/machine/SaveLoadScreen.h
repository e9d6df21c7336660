#pragma once

#include <functional>
#include <string>

#include "creation/machine/DeleteMusicMachineSongWindow.h"
#include "creation/machine/MusicMachine.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/forms/InputField.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Saves the machine's tune under a name, and lists the saved songs and the examples. Its object stays
/// shown; `saveLoadScreen` comes and goes.
class SaveLoadScreen : public engine::Component {
public:
    engine::Ref<MusicMachine> musicMachine;
    engine::Ref<engine::CanvasGroup>
        grid;  // hidden behind this screen, and locked while a song is on its way
    engine::Ref<engine::SceneObject> saveLoadScreen;
    engine::Ref<engine::InputField> saveSongInputField;
    engine::Ref<engine::Button> saveSongOkButton;
    engine::Ref<engine::SceneObject> userSongs;  // the examples stand in it from the start
    std::shared_ptr<engine::Template> kelvaroUserSongPrefab;
    std::vector<std::shared_ptr<engine::Picture>> covers;
    engine::Ref<DeleteMusicMachineSongWindow> deleteMusicMachineSongWindow;
    engine::Ref<engine::SceneObject> saveSongWarningMessage, warningCancelButton;
    engine::Ref<engine::Label> warningMessage;
    engine::Ref<Narrator> narrator;
    engine::Ref<engine::SceneObject> askToLoad;
    engine::Event<> onSaved;

    void openSaveLoadScreen();
    void closeSaveLoadScreen();
    void saveSong(bool forceOverwrite);
    void saveInputTextUpdated();
    void confirmWarning();
    void cancelWarning() { askToOverwrite_ = false; }

    /// The one that was tapped when `askToLoad` came. The tune that is there is first saved under a free
    /// name.
    void loadChosen();

    void onStart() override;

    FIELDS(musicMachine, grid, saveLoadScreen, saveSongInputField, saveSongOkButton, userSongs,
           kelvaroUserSongPrefab, covers, deleteMusicMachineSongWindow, saveSongWarningMessage,
           warningCancelButton, warningMessage, narrator, askToLoad, onSaved)
    OPERATIONS(openSaveLoadScreen, closeSaveLoadScreen, saveSong, saveInputTextUpdated, confirmWarning,
               cancelWarning, loadChosen)

private:
    std::string typedName() const;
    bool isNameUsable() const;
    /// What is said has the key's name.
    void showSaveWarning(const std::string& key, const std::string& english, bool showCancelButton);
    void populateUserSongs();
    void addEntry(const std::string& fileName);
    /// Asks before a tune is lost that was never saved.
    void choose(KelvaroUserSong& song);
    bool write(const std::string& name);
    void loadFile(const KelvaroUserSong& song);
    engine::Routine getMidiFileFromPathOrAsset(std::string path, std::string asset);

    bool askToOverwrite_ = false;
    engine::Ref<KelvaroUserSong> chosen_;
    engine::RoutineHandle loading_;
};

}  // namespace Kelvaro
