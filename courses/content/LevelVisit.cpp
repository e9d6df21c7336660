#include "courses/content/LevelVisit.h"

#include "engine/core/Contains.h"

namespace Kelvaro {

using enum SharedUtil::LevelTypeEnum;
using Instrument = KelvaroCharacterInstruments;

namespace {

bool playsMelodyInstrument(const KelvaroLevelSO& level) {
    return engine::contains(std::array{typePiano, typePianoLS, typeKaraokeLS}, level.levelType);
}

std::vector<int> instrumentNumbers(const KelvaroLevelSO& level) {
    const auto type = level.levelType;
    if (type == typeRhythm || type == typeRhythmFind) return {int(level.rhythmInstrument)};
    if (type == typeMelody || type == typeMelodyFind) return {int(level.melodyInstrument)};
    if (!playsMelodyInstrument(level)) return {0};
    std::vector<int> numbers;
    for (const Instrument instrument : level.usedInstruments) numbers.push_back(int(instrument));
    return numbers;
}

Instrument mainInstrumentOf(const KelvaroLevelSO& level) {
    if (engine::contains(std::array{typeRhythm, typeMelody, typeMelodyFind, typeRhythmFind}, level.levelType))
        return Instrument::Clap;
    return playsMelodyInstrument(level) ? level.melodyInstrument : Instrument::None;
}

}  // namespace

LevelVisit LevelVisit::onMapOf(KelvaroCourseSO& course) {
    return {.kelvaroCourse = &course, .selectedMapName = course.iD(), .mapScene = course.scene};
}

LevelVisit LevelVisit::to(KelvaroLevelSO& level, int levelNr) const {
    return {.kelvaroCourse = kelvaroCourse,
            .selectedMapName = selectedMapName,
            .mapScene = mapScene,
            .isTrial = isTrial,
            .kelvaroLevel = &level,
            .selectedLevelNr = levelNr,
            .selectedSkillGametype = level.levelType,
            .currentFolderPath = level.folderPath,
            .currentFilePath = level.filePath,
            .currentDifficulty = level.difficulty,
            .useUserSettingsDifficulty = !kelvaroCourse || !kelvaroCourse->oldKelvaroMap,
            .mainInstrumentNrInList = playsMelodyInstrument(level) ? int(level.melodyInstrument) : -1,
            .instrumentNrInList = instrumentNumbers(level),
            .mainInstrument = mainInstrumentOf(level),
            .usedInstruments = level.usedInstruments,
            .mainMidiTrackNr = level.mainMidiTrackNr,
            .instrumentsFromTrackNr = level.instrumentsFromTrackNr,
            .jamSceneName = level.levelType == typeJam && !level.scene.empty() ? level.scene : "JamScene1"};
}

}  // namespace Kelvaro
