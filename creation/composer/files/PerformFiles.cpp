/*
 * Keeps the stage on disk in two ways: by itself, as it was last left, and as tunes under names.
 * onFrame watches kelvaromal's revision, holds a changed stage in unkept_ and writes it at
 * intervals; leaving the stage writes it without that wait. A tune from the list is read by
 * readScene and goes through putOnStage, which also starts the loop. Before that, isKept decides
 * whether the present stage must first be set aside under a free name. The MIDI exports each build
 * a collection from a scene and write it to the same path.
 */
#include "creation/composer/files/PerformFiles.h"

#include <algorithm>
#include <set>

#include "app/localization/Worded.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/Ask.h"
#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "creation/composer/records/ClipNotes.h"
#include "creation/composer/records/PerformMidi.h"
#include "creation/songs/KeptFile.h"
#include "creation/songs/SongName.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Saves.h"
#include "engine/midi/Midi.h"
#include "engine/outside/ShareSheet.h"
#include "engine/scene/World.h"
#include "engine/text/Characters.h"

using namespace engine;

namespace Kelvaro {

REGISTER(PerformFiles);

namespace {

const std::string beatsFolder = "Beats", sceneEnding = ".json";
const KeptFile lastStage("LastStage", ".json");
const KeptFile lastErasures("LastErasures", ".json");  // of earlier versions: it goes with its maker
const std::string exported = "MusicMachine/ZindleTunes.mid";

constexpr const char* notSaved = "Your Zindle Tune can't be saved just now. Is the device full?";

std::string pathOf(const std::string& name) { return beatsFolder + "/" + name + sceneEnding; }

void tellUnreadable(StagePanels& panels) {
    panels.tell("unreadable", "Oops! This Zindle Tune can't be opened.");
}

/// Also those of which a save that was cut short has left only the file before.
std::set<std::string, BySongName> savedNames() {
    // A set, so that a tune that has both files is listed once.
    std::set<std::string, BySongName> names;
    for (const std::string& ending : {sceneEnding, sceneEnding + ".previous"})
        for (const std::string& file : files().list(beatsFolder, ending))
            names.insert(file.substr(0, file.size() - ending.size()));
    return names;
}

/// In range, and with no note that would ring for ever.
std::optional<KelvaroUserPerformScene> mended(std::optional<KelvaroUserPerformScene> scene) {
    if (!scene) return scene;
    scene->bringIntoRange();
    endEveryNote(*scene);
    return scene;
}

std::optional<KelvaroUserPerformScene> load(const std::string& path) {
    return mended(saves().load<KelvaroUserPerformScene>(path));
}

/// Without what a file may say of positions where nobody stands, and without its name.
KelvaroUserPerformScene whatCountsOf(KelvaroUserPerformScene scene) {
    scene.sceneName.clear();
    // Brought to the stage's length, so that the loop can index it. Where a clip is empty its four
    // numbers become 0, so leftovers there can't make two stages differ that sound the same.
    scene.clips.resize(Perform::positions);
    for (int position = 0; position < Perform::positions; ++position)
        if (scene.clips[position].notes.empty())
            for (auto* numbers : {&scene.charactersInOrder, &scene.characterInstruments,
                                  &scene.instrumentOffsets, &scene.characterVolume})
                numbers->at(position) = 0;
    return scene;
}

std::string freeName() {
    // Counts up from 1 to the first name without a file: with Tune 1 and Tune 3 there, it gives
    // Tune 2. The wording must contain {0}, or a taken name would come round for ever.
    for (int number = 1;; ++number)
        if (const std::string name = worded("composer_tune", "Tune {0}", std::to_string(number));
            !saves().exists(pathOf(name)))
            return name;
}

}  // namespace

// The stage as it was left

void PerformFiles::onStart() {
    keptStage_ = lastStage.path();
    if (const auto left = load(keptStage_))
        putOnStage(*left);
    else if (startingSong)
        getSceneFromFile(startingSong.get());
    // Read after loading, so that putting the tune on the stage doesn't itself count as a change.
    seenRevision_ = kelvaromal->revision();
    kelvaromal->onGivingWay.connect(*this, [this] {
        if (!saveAside(kelvaromal->captureScene())) panels->tell("not_saved", notSaved);
    });
}

void PerformFiles::onFrame() {
    constexpr double secondsBetweenSaves = 2;
    noticeChange();
    // Changes made in between replace one another in unkept_, and the latest is written.
    if (Time::realNow - keptAt_ > secondsBetweenSaves) keepStage();
    if (kelvaromal->selectedPosition() < 0) songTitle->text.clear();
    songTitle->object().parent()->setActive(!songTitle->text.empty() && panels->bandMenu->isActive());
}

void PerformFiles::noticeChange() {
    const int revision = kelvaromal->revision();
    // Compares the revision with the last one seen and stores it in one step. While there is an
    // ownStage, that is what will be kept, not the scene now on the stage.
    if (std::exchange(seenRevision_, revision) != revision)
        unkept_ = kelvaromal->ownStage ? kelvaromal->ownStage->asFile() : kelvaromal->captureScene();
}

void PerformFiles::keepStage() {
    if (!unkept_) return;
    // Emptied as it is handed over, so nothing is written again until the next change.
    saves().save(keptStage_, *std::exchange(unkept_, std::nullopt));
    keptAt_ = Time::realNow;
}

/// Whatever a finger still holds ends now.
void PerformFiles::leaveStage() {
    // Comes first, so that the ends of held notes can be part of the scene that is captured and
    // written next.
    kelvaromal->kelvaroPerform->endHeldNotes();
    noticeChange();
    keepStage();
}

// Saving

void PerformFiles::openSaveLoadScreen() {
    saveSongInputField->text = freeName();
    populateLoadSceneList();
    panels->open(saveLoadScreen.get());
}

void PerformFiles::saveNewScene() {
    saveSceneToFile(/*mayOverwrite=*/false);
    KelvaroAnalytics::KAmplitude::logEvent("ZT_SavingNewSong");
}

void PerformFiles::confirmWarning() {
    // The flag stands for a question still open. Clearing it as it is read makes one answer good
    // for one overwrite.
    if (!std::exchange(askToOverwrite, false)) return;
    saveSceneToFile(/*mayOverwrite=*/true);
    panels->closePanels();
}

void PerformFiles::saveSceneToFile(bool mayOverwrite) {
    const std::string name = withoutOuterBlanks(saveSongInputField->text), path = pathOf(name);
    if (name.empty()) return showSaveWarning("nameless", "Please give your new Zindle Tune a name.", true);
    // The name becomes part of a path, so it is checked before a file is looked for or written
    // there.
    if (!isSongName(name))
        return showSaveWarning("other_name", "Please choose a name without / or \\, and no dot at its start.",
                               false);
    // Set when a file is in the way and leave to replace it hasn't been given; confirmWarning then
    // comes back here with that leave.
    askToOverwrite = !mayOverwrite && saves().exists(path);
    if (askToOverwrite)
        return showSaveWarning("overwrite",
                               "Zindle Tune with that name already exists, do you want to overwrite?", true);

    if (!write(kelvaromal->captureScene(), name)) return showSaveWarning("not_saved", notSaved, false);
    songTitle->text = name;
    saveSongSuccessMessage->show();
    populateLoadSceneList();
}

bool PerformFiles::write(Scene scene, const std::string& name) {
    scene.sceneName = name;
    const std::string text = toJson(scene, JsonForm::Compact);
    logInfo("Saving : {0}", beatsFolder);  // a child may well name a tune after itself
    saves().saveText(pathOf(name), [text] { return text; });
    // Reading the file back is the test: after a save that failed, the text there differs, and the
    // caller learns of it.
    return files().read(pathOf(name)) == text;
}

bool PerformFiles::saveAside(const Scene& stage) const { return isKept(stage) || write(stage, freeName()); }

void PerformFiles::showSaveWarning(const std::string& notice, const std::string& english,
                                   bool showCancelButton) {
    warningMessage->text = worded("composer_" + notice, english);
    panels->say(notice);
    warningCancelButton->setActive(showCancelButton);
    saveSongWarningMessage->show();
}

// Loading

void PerformFiles::populateLoadSceneList() {
    SceneObject& prefab = kelvaroUserSongPrefab->object();
    // The copies made below are given a path. The prefab must have none, or it would be destroyed
    // here along with the old entries.
    for (KelvaroUserSong* entry : prefab.parent()->getAll<KelvaroUserSong>(/*inactiveToo=*/true))
        if (!entry->assetPath.empty()) world().destroy(entry->object());
    for (const std::string& name : savedNames()) {
        KelvaroUserSong& entry = *world().copy(prefab).get<KelvaroUserSong>();
        entry.assetPath = pathOf(name);
        entry.assetName = name + sceneEnding;
        entry.songName->text = name;
        entry.object().child("load")->child("icon")->get<Image>()->picture = coverOf(name, covers);
        entry.object().show();
    }
}

std::optional<PerformFiles::Scene> PerformFiles::readScene(const KelvaroUserSong& song) {
    // A path comes before a resource, and a resource before the scene that the entry itself holds.
    std::optional<Scene> scene = song.kelvaroUserPerformScene;
    if (!song.assetPath.empty()) return load(song.assetPath);
    // The text is read into a new scene; if that fails, the reset gives none rather than one half
    // filled.
    if (!song.resourceAsset.empty() &&
        !fromJson(assets().text(song.resourceAsset).value_or(""), scene.emplace()))
        scene.reset();
    return mended(std::move(scene));
}

void PerformFiles::chooseScene(KelvaroUserSong* userSong) {
    // Remembered, since the answer to the question comes later, in loadChosen.
    chosen_ = userSong;
    isKept(kelvaromal->captureScene()) ? loadChosen() : askToLoad->show();
}

void PerformFiles::loadChosen() {
    if (!chosen_) return;
    if (saveAside(kelvaromal->captureScene())) return getSceneFromFile(chosen_.get());
    showSaveWarning("not_saved", notSaved, false);
}

/// Whether nobody stands there and nothing sounds, or it is just as a file or the ready tune has it.
bool PerformFiles::isKept(const Scene& wholeStage) const {
    // Stripped here as holdsIt strips what it compares with, so a name or leftover numbers can't
    // make a kept tune look unsaved.
    const Scene stage = whatCountsOf(wholeStage);
    const bool isSilent = std::ranges::count(stage.rhythmNotes, 0) == std::ssize(stage.rhythmNotes);
    const bool isEmpty = std::ranges::all_of(stage.clips, [](auto& clip) { return clip.notes.empty(); });
    if (isSilent && isEmpty) return true;
    const auto holdsIt = [&](const std::optional<Scene>& scene) {
        return scene && whatCountsOf(*scene) == stage;
    };
    // Files are read one by one until one matches, so the time this takes grows with the number of
    // saved tunes. A silent, empty stage has returned before.
    return holdsIt(readScene(*startingSong)) ||
           std::ranges::any_of(savedNames(), [&](auto& name) { return holdsIt(load(pathOf(name))); });
}

void PerformFiles::getSceneFromFile(KelvaroUserSong* userSong) {
    const auto scene = readScene(*userSong);
    if (!scene) return tellUnreadable(*panels);
    putOnStage(*scene);
    songTitle->text = userSong->resourceAsset.empty() ? scene->sceneName : "";
}

void PerformFiles::putOnStage(const Scene& scene) {
    panels->closePanels();
    kelvaromal->replaceScene(scene);
    // Stops a start that still waits from the tune before, or the loop would be started twice.
    stopRoutines();
    run(startWhenReady());
}

/// Or the first notes would wait for their instruments, and come late.
Routine PerformFiles::startWhenReady() {
    co_await seconds(0.15);
    co_await until([] { return !midi().out.isLoading(); }, 5);
    kelvaromal->kelvaroPerform->StartRecording();
}

// Exporting

void PerformFiles::generateMidiFilePerc() {
    Scene scene = kelvaromal->captureScene();
    // Replaced in this captured scene alone: the export takes the board's rhythm, asked for
    // Perform::mostPages, not the one captured.
    scene.rhythmNotes = kelvaromal->kelvaroRhythmBoard->rhythmNotes(Perform::mostPages);
    MidiFile collection = PerformMidi::createMidiCollection();
    PerformMidi::AddNotesToEventCollectionPercussion(collection, scene);
    exportMidi(collection);
}

void PerformFiles::generateMidiFileChars() {
    MidiFile collection = PerformMidi::createMidiCollection();
    PerformMidi::AddNotesToEventCollectionCharacters(collection, kelvaromal->captureScene());
    exportMidi(collection);
}

void PerformFiles::exportMidiFile(KelvaroUserSong* song) {
    const auto scene = readScene(*song);
    if (!scene) return tellUnreadable(*panels);
    MidiFile collection = PerformMidi::createMidiCollection();
    PerformMidi::AddNotesToEventCollectionFromSong(collection, *scene);
    exportMidi(collection);
}

void PerformFiles::exportMidi(const MidiFile& collection) {
    logInfo("Saving : {0}", exported);
    if (const Outcome written = files().write(exported, collection.write()); !written) {
        logError("The song can't be exported: {0}", written.error);
        return panels->showNotification(
            worded("composer_midi_failed", "Oops! The MIDI file can't be written."));
    }
    // The file is already written by now; what waits for the parent is the message and the
    // sharing.
    askParent([] {  // it leads out of the app
        // Not every desktop has something that shows the folder.
        tell(worded("composer_midi_ready", "The MIDI file is ready: {0}",
                    (files().folder() / exported).string()));
        shareFile(exported);
    });
}

}  // namespace Kelvaro
