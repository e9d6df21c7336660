/*
 * Fills the shared pool of songs and hands songs from it to the musicians. Songs, images and paths
 * lie in parallel lists, so one place number finds all three; correctOption holds such places, and
 * the path at a place tells the song and part numbers. The pool must be filled and correctOption
 * chosen before the right songs are set.
 */
#include <fmt/format.h>

#include "app/helpers/AssetCatalogue.h"
#include "courses/musicians/SkillGameHelper.h"
#include "engine/core/Log.h"
#include "skillgames/round/SkillGameManagerBase.h"

using namespace engine;

namespace Kelvaro::SkillGame {

void SkillGameManagerBase::loadSingleMidiResourceWithPath(const std::string& folderPath,
                                                          const std::string& fileName, bool play) {
    // "Songs" and "Songs/" both lead to "Songs/a.mid.bytes" for the file name "a".
    const std::string path = folderPath + (folderPath.ends_with('/') ? "" : "/") + fileName + ".mid.bytes";
    const auto song = AssetCatalogue::Load_Midi(path);
    logInfo("Midi name {0}", path);
    if (!song) logInfo("Midi file does not exists");
    for (MidiSeqKaraokeScript* player : _characterScripts->players()) {
        logInfo("Midi loaded on{0}", player->object().path());
        player->cleanUpMidi();
        player->Initialize(song);
        if (play) player->Play();
    }
}

void SkillGameManagerBase::loadAllMidisAndImagesWithPath(const std::string& folderPath,
                                                         const std::string& fileName) {
    constexpr int highestNumber = 40;
    SkillGameRound& round = gameRound();
    std::size_t slot = 0;
    // Only songs that exist take a slot, so gaps close up: files 1, 2 and 5 land in slots 0, 1 and
    // 2. A place is therefore not the file's number less one. At most 40 slots are filled, within
    // the pool's 50.
    const auto take = [&](const std::string& path) {
        const auto song = AssetCatalogue::Load_Midi(path + ".bytes");
        if (!song) return;
        round.skillGameMidi[slot] = song;
        round.skillGameMidiImages[slot] = nullptr;
        round.skillaGameMidiResourcePath[slot++] = path;
    };
    for (int n = 1; n <= highestNumber; ++n) take(fmt::format("{}/{} {}.mid", folderPath, n, fileName));
    if (slot == 0) take(fmt::format("{}/{}.mid", folderPath, fileName));
}

void SkillGameManagerBase::setCorrectMidiFileOnCharacters(const std::function<void()>& afterLoading) {
    for (std::size_t place = 0; place < gameRound().correctOption.size(); ++place)
        setCorrectSong(place, afterLoading, afterLoading ? nullptr : gameManagerScript().kelvaroLevel.get());
}

void SkillGameManagerBase::setCorrectMidiFileOnCharacter(const std::function<void()>& afterLoading,
                                                         const KelvaroLevelSO* kelvaroLevel) {
    if (!gameRound().correctOption.empty()) setCorrectSong(0, afterLoading, kelvaroLevel);
}

void SkillGameManagerBase::setCorrectSong(std::size_t place, const std::function<void()>& afterLoading,
                                          const KelvaroLevelSO* level) {
    const auto& characters = _characterScripts->items;
    // There may be more right options than musicians; the surplus is passed over. With
    // correctOption {12, 5}, musician 0 gets the song in slot 12 and musician 1 that in slot 5.
    if (place >= characters.size() || !characters[place]) return;
    const int nr = gameRound().correctOption[place];
    manager().setMidiFileOnCharacter(*characters[place], gameRound().skillGameMidi.at(nr), /*play=*/false, nr,
                                     afterLoading, level);
}

std::string SkillGameManagerBase::GetMidiResourePath(int partNr) {
    const auto& paths = gameRound().skillaGameMidiResourcePath;
    // ssize is signed, so -1 is compared as -1 and gives the empty path.
    return partNr >= 0 && partNr < std::ssize(paths) ? paths[partNr] : "";
}

int SkillGameManagerBase::GetCurrentSongNr(int partNr) {
    return SkillGameHelper::GetCurrentSongNrFromPath(GetMidiResourePath(partNr));
}

int SkillGameManagerBase::GetSongRealPartNr(int partNr) {
    // Needs digits right after a slash and a space behind them, so "Song 3/" doesn't match but "/2
    // name" does. Nine digits at most still fit an int.
    return SkillGameHelper::numberIn(GetMidiResourePath(partNr), "/([0-9]{1,9}) ");
}

std::string SkillGameManagerBase::GetSongAndRealPartNr(int partNr) {
    // Song 3, part 2 gives "3.2"; a place without a path gives "-1.-1".
    return fmt::format("{}.{}", GetCurrentSongNr(partNr), GetSongRealPartNr(partNr));
}

}  // namespace Kelvaro::SkillGame
