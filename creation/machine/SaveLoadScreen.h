#pragma once

#include <functional>
#include <string>

#include "creation/machine/DeleteMusicMachineSongWindow.h"
#include "creation/machine/MusicMachine.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/forms/InputField.h"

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
    std::vector<std::shared_ptr<engine::Picture>> covers;  // so that one who can't read knows a song again
    engine::Ref<DeleteMusicMachineSongWindow> deleteMusicMachineSongWindow;
    engine::Ref<engine::SceneObject> saveSongWarningMessage, warningCancelButton;
    engine::Ref<engine::Label> warningMessage;
    engine::Event<> onSaved;

    void openSaveLoadScreen();
    void closeSaveLoadScreen();
    void saveSong(bool forceOverwrite);
    void saveInputTextUpdated();
    void confirmWarning();
    void cancelWarning() { askToOverwrite_ = false; }

    void onStart() override;

    FIELDS(musicMachine, grid, saveLoadScreen, saveSongInputField, saveSongOkButton, userSongs,
           kelvaroUserSongPrefab, covers, deleteMusicMachineSongWindow, saveSongWarningMessage,
           warningCancelButton, warningMessage, onSaved)
    OPERATIONS(openSaveLoadScreen, closeSaveLoadScreen, saveSong, saveInputTextUpdated, confirmWarning,
               cancelWarning)

private:
    bool isNameUsable() const;
    void showSaveWarning(const std::string& customMessage, bool showCancelButton,
                         const std::string& translationText = {});
    void populateUserSongs();
    void addEntry(const std::string& fileName);
    void loadFile(const KelvaroUserSong& song);
    engine::Routine getMidiFileFromPathOrAsset(std::string path, std::string asset);

    bool askToOverwrite_ = false;
    engine::RoutineHandle loading_;
};

}  // namespace Kelvaro
