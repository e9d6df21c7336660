/*
 * Runs the screen where tunes are saved and chosen. Opening it stops the music, suggests a free
 * name and rebuilds the list; saveSong checks name, notes and overwriting before write puts the
 * file down. A tapped song goes through choose, which remembers it in chosen_ and asks first if
 * the present tune isn't kept, then through loadChosen and loadFile to a routine that reads it
 * after a second. An empty assetPath marks an example, a filled one a saved file.
 */
#include "creation/machine/SaveLoadScreen.h"

#include <algorithm>

#include "app/localization/Worded.h"
#include "creation/songs/SongName.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/midi/MidiFile.h"
#include "engine/scene/World.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SaveLoadScreen);

namespace {

std::string pathOfSong(const std::string& name) {
    return MusicMachine::folder + "/" + name + MusicMachine::ending;
}

/// A child who can't write saves under this.
std::string freeSongName() {
    // The first gap is taken: with songs 1 and 3 there, the next is 2.
    for (int number = 1;; ++number) {
        const std::string name = worded("song_mine", "My song {0}", std::to_string(number));
        if (!files().exists(pathOfSong(name))) return name;
    }
}

}  // namespace

void SaveLoadScreen::onStart() {
    // Examples outlive each rebuilding of the list, so they are connected once, here; addEntry
    // connects the saved songs.
    for (KelvaroUserSong* example : userSongs->getAll<KelvaroUserSong>(true))
        example->get<Button>()->onClick.connect(*example, [this, example] { choose(*example); });
}

void SaveLoadScreen::openSaveLoadScreen() {
    musicMachine->stopPlaying();
    grid->object().hide();
    saveLoadScreen->show();
    saveSongInputField->text = freeSongName();
    // Brings the OK button in line with the name just suggested.
    saveInputTextUpdated();
    populateUserSongs();
}

void SaveLoadScreen::closeSaveLoadScreen() {
    saveLoadScreen->hide();
    grid->object().show();
}

// Saving

std::string SaveLoadScreen::typedName() const { return withoutOuterBlanks(saveSongInputField->text); }

bool SaveLoadScreen::isNameUsable() const {
    // The scratch file is left out of the list, so a song saved under its name would not show up
    // there.
    return isSongName(typedName()) && typedName() != MusicMachine::scratchName;
}

void SaveLoadScreen::saveInputTextUpdated() { saveSongOkButton->interactable = isNameUsable(); }

void SaveLoadScreen::saveSong(bool forceOverwrite) {
    if (!isNameUsable()) return;
    if (!musicMachine->tune().hasBeats())
        return showSaveWarning("no_notes_music_machine", "Creation has no music notes", false);
    const std::string path = pathOfSong(typedName());
    logInfo("Saving : {0}", MusicMachine::folder);  // a child may well name a song after itself
    // Remembers that the warning is a question, for confirmWarning to act on.
    askToOverwrite_ = !forceOverwrite && files().exists(path);
    if (askToOverwrite_)
        return showSaveWarning("song_exists", "Song with that name already exists, do you want to overwrite?",
                               true);
    // On failure the screen stays open behind the warning, with the typed name still in it.
    if (!write(typedName())) return;
    files().makeFolder(MusicMachine::folder + "/SongInfo");
    closeSaveLoadScreen();
    onSaved();
}

/// Says so where it can't be done.
bool SaveLoadScreen::write(const std::string& name) {
    const Outcome written = files().write(pathOfSong(name), musicMachine->midiFileBytes());
    if (written) return true;
    logWarning("SaveLoadScreen.saveSong - {0}", written.error);
    showSaveWarning("song_not_saved", "The song could not be saved", false);
    return false;
}

void SaveLoadScreen::showSaveWarning(const std::string& key, const std::string& english,
                                     bool showCancelButton) {
    warningMessage->text = worded(key, english);
    // The key names both the wording and the sound file, so a new warning needs a recording under
    // the same key.
    narrator->say(AudioClip::load("speech/machine/" + key + ".ogg"));
    warningCancelButton->setActive(showCancelButton);
    saveSongWarningMessage->show();
}

void SaveLoadScreen::confirmWarning() {
    // The flag is cleared before saving. saveSong(true) checks name and notes again but skips the
    // question.
    if (std::exchange(askToOverwrite_, false)) saveSong(true);
}

// The list

void SaveLoadScreen::populateUserSongs() {
    for (KelvaroUserSong* song : userSongs->getAll<KelvaroUserSong>(true))
        if (!song->assetPath.empty()) world().destroy(song->object());
    auto fileNames = files().list(MusicMachine::folder, MusicMachine::ending);
    std::ranges::sort(fileNames, BySongName());
    for (const std::string& fileName : fileNames)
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
    // Never empty, which is how populateUserSongs tells this entry from an example.
    song.assetPath = pathOfSong(name);
    entry.child("cover")->get<Image>()->picture = coverOf(name, covers);
    entry.get<Button>()->onClick.connect(song, [this, &song] { choose(song); });
    entry.child("delete")->show();
    entry.child("delete")->get<Button>()->onClick.connect(
        song, [this, &song] { deleteMusicMachineSongWindow->showDeleteFileWindow(song); });
}

// Loading

void SaveLoadScreen::choose(KelvaroUserSong& song) {
    chosen_ = &song;
    musicMachine->isKept() ? loadChosen() : askToLoad->show();
}

void SaveLoadScreen::loadChosen() {
    // If the unsaved tune can't be written, nothing is loaded, so it isn't lost. Where choose
    // found it kept, no extra file is made.
    if (chosen_ && (musicMachine->isKept() || write(freeSongName()))) loadFile(*chosen_);
}

void SaveLoadScreen::loadFile(const KelvaroUserSong& song) {
    closeSaveLoadScreen();
    // The song tapped last wins. A routine stopped in its wait leaves the grid locked, but the
    // next one unlocks it after its own wait.
    stop(loading_);
    loading_ = run(getMidiFileFromPathOrAsset(song.assetPath, song.resourceAsset));
}

// Path and asset are copies, since the list entry they come from may be gone after the wait.
Routine SaveLoadScreen::getMidiFileFromPathOrAsset(std::string path, std::string asset) {
    grid->takesHits = false;
    grid->alpha = 0.6f;
    co_await seconds(1);
    // Unlocked before reading, so that a song that fails to open can't leave the grid locked.
    grid->takesHits = true;
    grid->alpha = 1;
    try {
        logInfo("Reading Midi File: {0}", path.empty() ? asset : MusicMachine::folder);
        // A file that can't be read is passed on as empty bytes.
        if (!path.empty()) co_return musicMachine->loadSong(files().read(path).value_or(""));
        musicMachine->loadSongFromAsset(*MidiSong::load(asset));
        // Reached only if the example loaded; an error skips it.
        musicMachine->noteAsKept();
    } catch (const MidiError& error) {
        logWarning("SaveLoadScreen.loadFile - {0}", error.what());
        showSaveWarning("song_not_opened", "This song could not be opened", false);
    }
}

}  // namespace Kelvaro
