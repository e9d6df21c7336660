#include "courses/map/LevelLocationScript.h"

#include <fmt/format.h>

#include <map>

#include "app/GameManagerScript.h"
#include "engine/core/Contains.h"

namespace Kelvaro {

using namespace engine;
using enum SharedUtil::LevelTypeEnum;

REGISTER(LevelLocationScript);

namespace {

constexpr Color playedColor{0.96f, 0.58f, 0.21f, 1};

Color ringColor(SharedUtil::LevelTypeEnum type) {
    static const std::map<SharedUtil::LevelTypeEnum, const char*> levelTypeImageColorHex{
        {typeInstrument, "#85FFA5"},
        {typeRhythm, "#CEC0F9"},
        {typeMelody, "#FCF2A7"},
        {typePiano, "#D35E5E"},
        {typeJam, "#52D1F3"},
        {typeRhythmTap, "#8B76B7"},
        {typeInstrumentFind, "#46BC86"},
        {typeMelodyFind, "#FFD777"},
        {typeRhythmFind, "#7849A5"},
        {typePianoLS, "#F59493"},
        {typeInstrumentQuick, "#036029"},
        {typeMatchTwo, "#258E50"},
        {typeInstrumentQuickFind, "#036029"},
        {typeReward, "#28867E"},
        {typeLearningCard, "#5D568E"},
        {typeMatchTwoRhythm, "#5B2481"},
        {typeMatchTwoMelody, "#E2B354"},
        {typeKeyReward, "#52D1F3"},
        {typeEduCardGuessSkillGame, "#F39F52"},
        {typeDiplomaCourseFinished, "#39698F"},
        {typeClapLS, "#F39F52"},
        {typeKaraokeLS, "#F39F52"},
    };
    Color color = Color::white();
    if (levelTypeImageColorHex.contains(type)) Color::parse(levelTypeImageColorHex.at(type), color);
    return color;
}

}  // namespace

// What a game needs to know of the level

bool LevelLocationScript::IsScrollLevelType(LevelTypeEnum type) {
    return contains(std::array{typePiano, typePianoLS, typeClapLS, typeKaraokeLS}, type);
}

bool LevelLocationScript::playsMelodyInstrument() const {
    return contains(std::array{typePiano, typePianoLS, typeKaraokeLS}, levelType());
}

KelvaroCharacterInstruments LevelLocationScript::mainInstrument() const {
    if (contains(std::array{typeRhythm, typeMelody, typeMelodyFind, typeRhythmFind}, levelType()))
        return Instrument::Clap;
    return Instrument(mainInstrumentNrInList());
}

int LevelLocationScript::mainInstrumentNrInList() const {
    return int(playsMelodyInstrument() ? kelvaroLevel->melodyInstrument : Instrument::None);
}

std::vector<int> LevelLocationScript::instrumentNrInList() const {
    if (!kelvaroLevel) return {int(Instrument::None)};
    const LevelTypeEnum type = levelType();
    if (type == typeRhythm || type == typeRhythmFind) return {int(kelvaroLevel->rhythmInstrument)};
    if (type == typeMelody || type == typeMelodyFind) return {int(kelvaroLevel->melodyInstrument)};
    if (!playsMelodyInstrument()) return {0};
    std::vector<int> numbers;
    for (const Instrument instrument : kelvaroLevel->usedInstruments) numbers.push_back(int(instrument));
    return numbers;
}

void LevelLocationScript::handOverLevel(KelvaroLevelSO& level) {
    GameManagerScript& game = *GameManagerScript::instance;
    game.kelvaroLevel = &level;
    game.currentFilePath = level.filePath;
    game.currentFolderPath = level.folderPath;
    game.currentDifficulty = level.difficulty;
    game.usedInstruments = level.usedInstruments;
    game.selectedSkillGametype = level.levelType;
    game.mainMidiTrackNr = level.mainMidiTrackNr;
    game.instrumentsFromTrackNr = level.instrumentsFromTrackNr;
}

void LevelLocationScript::handOver() const {
    GameManagerScript& game = *GameManagerScript::instance;
    KelvaroLevelSO& level = *kelvaroLevel;
    handOverLevel(level);
    game.mainInstrumentNrInList = mainInstrumentNrInList();
    game.instrumentNrInList = instrumentNrInList();
    game.mainInstrument = mainInstrument();
    game.selectedLevelNr = levelNr;
    game.jamSceneName = level.levelType == typeJam && !level.scene.empty() ? level.scene : jamSceneName;
    game.fixedContrabassMidi = fixedContrabassMidi;
}

// Looks

void LevelLocationScript::UpdateLevelInfo() {
    // Only a node that shows its number can be known by it.
    if (number) {
        object().name = fmt::format("level{}", displayLevelNr);
        number->text = std::to_string(displayLevelNr);
    }
    updateBadge();
    setState(state_);
}

void LevelLocationScript::updateBadge() {
    if (!kelvaroCharacterSVGImage) return;
    const KelvaroCharacter musician = kelvaroLevel ? kelvaroLevel->kelvaroCharacter : KelvaroCharacter::None;
    const bool hasBadge =
        musician != KelvaroCharacter::None && std::size_t(musician) < kelvaroCharactersAssets.size();
    if (hasBadge) kelvaroCharacterSVGImage->picture = kelvaroCharactersAssets[std::size_t(musician)];
    kelvaroCharacterSVGImage->object().setActive(hasBadge);
}

void LevelLocationScript::setState(State state) {
    state_ = state;
    const bool isLocked = state == State::Locked, isPlayed = state == State::Played;
    outerImage->color = isPlayed ? playedColor : ringColor(levelType());
    innerImage->picture = isLocked ? lockedFace : isPlayed ? playedFace : playableFace;
    lock->setActive(isLocked);
    if (number) number->object().setActive(!isLocked);
    if (starsOuterImage)
        starsOuterImage->setActive((isPlayed || levelStarCount > 0) && levelType() != typeJam);
    animator->play(state == State::Playable ? "pulse" : "rest");
}

void LevelLocationScript::showStars(LevelStars earned) {
    levelStarCount = int(earned.count());
    for (std::size_t i = 0; i < std::min(stars.size(), earned.size()); ++i)
        if (earned[i]) stars[i]->picture = filledStar;
    setState(state_);
}

void LevelLocationScript::tap() {
    if (state_ != State::Locked) return onChosen();
    animator->playFromStart("wiggle");
    onRefused();
}

}  // namespace Kelvaro
