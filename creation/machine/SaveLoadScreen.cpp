#include "creation/machine/SaveLoadScreen.h"

#include <numeric>

#include "app/localization/KelvaroLocalizedText.h"
#include "creation/songs/SongName.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/midi/MidiFile.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SaveLoadScreen);

namespace {

std::string pathOfSong(const std::string& name) {
    return MusicMachine::folder + "/" + name + MusicMachine::ending;
}

/// A child who can't write saves under this.
std::string freeSongName() {
    for (int number = 1;; ++number) {
        const std::string name = "My song " + std::to_string(number);
        if (number == 999 || !files().exists(pathOfSong(name))) return name;
    }
}

}  // namespace

void SaveLoadScreen::onStart() {
    for (KelvaroUserSong* example : userSongs->getAll<KelvaroUserSong>(true))
        example->get<Button>()->onClick.connect(*example, [this, example] { loadFile(*example); });
}

void SaveLoadScreen::openSaveLoadScreen() {
    musicMachine->stopPlaying();
    grid->object().hide();
    saveLoadScreen->show();
    saveSongInputField->text = freeSongName();
    saveInputTextUpdated();
    populateUserSongs();
}

void SaveLoadScreen::closeSaveLoadScreen() {
    saveLoadScreen->hide();
    grid->object().show();
}

// Saving

bool SaveLoadScreen::isNameUsable() const {
    return isSongName(saveSongInputField->text) && saveSongInputField->text != MusicMachine::scratchName;
}

void SaveLoadScreen::saveInputTextUpdated() { saveSongOkButton->interactable = isNameUsable(); }

void SaveLoadScreen::saveSong(bool forceOverwrite) {
    if (!isNameUsable()) return;
    if (!musicMachine->tune().hasBeats())
        return showSaveWarning("Creation has no music notes", false, "no_notes_music_machine");
    const std::string path = pathOfSong(saveSongInputField->text);
    logInfo("Saving : {0}", path);
    askToOverwrite_ = !forceOverwrite && files().exists(path);
    if (askToOverwrite_)
        return showSaveWarning("Song with that name already exists, do you want to overwrite?", true);
    if (const Outcome written = files().write(path, musicMachine->midiFileBytes()); !written) {
        logWarning("SaveLoadScreen.saveSong - {0}", written.error);
        return showSaveWarning("The song could not be saved", false, "song_not_saved");
    }
    files().makeFolder(MusicMachine::folder + "/SongInfo");
    closeSaveLoadScreen();
    onSaved();
}

void SaveLoadScreen::showSaveWarning(const std::string& customMessage, bool showCancelButton,
                                     const std::string& translationText) {
    warningMessage->get<KelvaroLocalizedText>()->setEnabled(!translationText.empty());
    if (translationText.empty())
        warningMessage->text = customMessage;
    else
        KelvaroLocalizedText::write(*warningMessage, customMessage, translationText);
    warningCancelButton->setActive(showCancelButton);
    saveSongWarningMessage->show();
}

void SaveLoadScreen::confirmWarning() {
    if (std::exchange(askToOverwrite_, false)) saveSong(true);
}

// The list

void SaveLoadScreen::populateUserSongs() {
    for (KelvaroUserSong* song : userSongs->getAll<KelvaroUserSong>(true))
        if (!song->assetPath.empty()) world().destroy(song->object());
    for (const std::string& fileName : files().list(MusicMachine::folder, MusicMachine::ending))
        if (fileName != MusicMachine::scratchName + MusicMachine::ending) addEntry(fileName);
    // The child's own come first.
    for (KelvaroUserSong* song : userSongs->getAll<KelvaroUserSong>(true))
        if (song->assetPath.empty()) song->object().setSiblingIndex(userSongs->childCount() - 1);
}

void SaveLoadScreen::addEntry(const std::string& fileName) {
    SceneObject& entry = kelvaroUserSongPrefab->make(userSongs.get());
    KelvaroUserSong& song = *entry.get<KelvaroUserSong>();
    const std::string name = fileName.substr(0, fileName.size() - MusicMachine::ending.size());
    entry.name = song.songName->text = name;
    song.assetName = fileName;
    song.assetPath = pathOfSong(name);
    const auto sum = std::accumulate(name.begin(), name.end(), std::size_t(0));
    entry.child("cover")->get<Image>()->picture = covers.at(sum % covers.size());
    entry.get<Button>()->onClick.connect(song, [this, &song] { loadFile(song); });
    entry.child("delete")->show();
    entry.child("delete")->get<Button>()->onClick.connect(
        song, [this, &song] { deleteMusicMachineSongWindow->showDeleteFileWindow(song); });
}

// Loading

void SaveLoadScreen::loadFile(const KelvaroUserSong& song) {
    closeSaveLoadScreen();
    stop(loading_);
    loading_ = run(getMidiFileFromPathOrAsset(song.assetPath, song.resourceAsset));
}

Routine SaveLoadScreen::getMidiFileFromPathOrAsset(std::string path, std::string asset) {
    grid->takesHits = false;
    grid->alpha = 0.6f;
    co_await seconds(1);
    grid->takesHits = true;
    grid->alpha = 1;
    try {
        logInfo("Reading Midi File: {0}", path + asset);
        if (path.empty())
            musicMachine->loadSongFromAsset(*MidiSong::load(asset));
        else
            musicMachine->loadSong(files().read(path).value_or(""));
    } catch (const MidiError& error) {
        logWarning("SaveLoadScreen.loadFile - {0}", error.what());
        showSaveWarning("This song could not be opened", false, "song_not_opened");
    }
}

}  // namespace Kelvaro
