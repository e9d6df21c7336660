/*
 * Builds the record of a visit in two steps: `onMapOf` fills in where the player is, and `to`
 * copies that and adds what the chosen level plays. The kind of the level, looked up with
 * `kindOf`, decides which of its instruments go in. The visit that `to` is called on stays as it
 * was.
 */
#include "courses/content/LevelVisit.h"

#include "courses/content/LevelKinds.h"

namespace Kelvaro {

using enum SharedUtil::LevelTypeEnum;
using Instrument = KelvaroCharacterInstruments;
using Sound = KindOfLevel::Sound;

namespace {

// One number for rhythm and melody kinds, and a single 0 for `AsWritten`. Only `Band` leaves the
// switch to list all used instruments, so its list is empty if the level has none.
std::vector<int> instrumentNumbers(const KelvaroLevelSO& level) {
    switch (kindOf(level.levelType).sound) {
        case Sound::RhythmInstrument:
            return {int(level.rhythmInstrument)};
        case Sound::MelodyInstrument:
            return {int(level.melodyInstrument)};
        case Sound::Band:
            break;
        default:
            return {0};
    }
    std::vector<int> numbers;
    for (const Instrument instrument : level.usedInstruments) numbers.push_back(int(instrument));
    return numbers;
}

// Rhythm and melody kinds both end in the default and get `Clap`, whatever instrument the level
// names.
Instrument mainInstrumentOf(const KelvaroLevelSO& level) {
    switch (kindOf(level.levelType).sound) {
        case Sound::Band:
            return level.melodyInstrument;
        case Sound::AsWritten:
            return Instrument::None;
        default:
            return Instrument::Clap;
    }
}

}  // namespace

LevelVisit LevelVisit::onMapOf(KelvaroCourseSO& course) {
    return {.kelvaroCourse = &course, .selectedMapName = course.iD(), .mapScene = course.scene};
}

// Fields not listed here, such as `fixedContrabassMidi`, go back to their defaults instead of
// being carried over. The player's own difficulty is left out only on an old map.
LevelVisit LevelVisit::to(KelvaroLevelSO& level, int levelNr) const {
    return {.kelvaroCourse = kelvaroCourse,
            .selectedMapName = selectedMapName,
            .mapScene = mapScene,
            .isTrial = isTrial,
            .isPaidAtOnce = isPaidAtOnce,
            .kelvaroLevel = &level,
            .selectedLevelNr = levelNr,
            .selectedSkillGametype = level.levelType,
            .currentFolderPath = level.folderPath,
            .currentFilePath = level.filePath,
            .currentDifficulty = level.difficulty,
            .useUserSettingsDifficulty = !kelvaroCourse || !kelvaroCourse->oldKelvaroMap,
            .mainInstrumentNrInList =
                kindOf(level.levelType).sound == Sound::Band ? int(level.melodyInstrument) : -1,
            .instrumentNrInList = instrumentNumbers(level),
            .mainInstrument = mainInstrumentOf(level),
            .usedInstruments = level.usedInstruments,
            .mainMidiTrackNr = level.mainMidiTrackNr,
            .instrumentsFromTrackNr = level.instrumentsFromTrackNr,
            .jamSceneName = level.levelType == typeJam && !level.scene.empty() ? level.scene : "JamScene1"};
}

}  // namespace Kelvaro
