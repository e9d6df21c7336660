#pragma once

#include <string>
#include <vector>

#include "app/helpers/AssetCatalogue.h"
#include "courses/musicians/CharacterScript.h"
#include "playalong/NotationController.h"
#include "shared/LevelTypeEnum.h"

namespace Kelvaro {

/// Finds the pages of a game's songs, and shows them on its answer buttons or its notation canvas.
struct SkillGameNotationHelper : AssetCatalogue {
    using Numbers = std::vector<int>;
    using Files = std::vector<std::string>;  // of songs, ending in ".mid"
    using Controller = Notation::NotationController;

    static inline SharedUtil::LevelTypeEnum levelType{};  // of the game that runs

    // In a folder of their kind ("ExercisesSvg/" for "Exercises/"), or else beside the song.
    static Text FindSvgExerciseAssetFromFile(const std::string& file);
    static Text FindMeiExerciseAssetFromFile(const std::string& file);
    static Text FindMusicXmlExerciseAssetFromFile(const std::string& file);

    /// Where there is none, or a damaged one, the level is refused.
    static void showPage(const std::string& file, Controller& nc);

    static CharacterScript* FindFirstCharacterScript();
    /// None for a musician that follows no notation.
    static Controller* notationOf(const CharacterScript& character);
    /// The notation that `optionGO` has; the first time it gets one, which fills `canvasGO`.
    static Controller& linkNotationToGameObject(engine::SceneObject& optionGO, engine::SceneObject& canvasGO);
    static bool GetUseLongNotation(const Files& notationFiles);

    /// Each answer button shows its option; the right one's page follows the first musician.
    static void linkPlayerOptionButtonsToNotationRhythmOrMelody(const Numbers& correctArray,
                                                                const Numbers& answers,
                                                                const Files& notationFiles);
    /// The object tagged "NotationCanvas" shows the right option.
    static void linkPlayerOptionButtonsToNotationRhythmOrMelodyFind(const Numbers& correctArray,
                                                                    const Numbers& answers,
                                                                    const Files& notationFiles);
    /// `player` may be none.
    static void loadNotationRhythmOrMelody(int nr, const std::string& file, MidiSeqKaraokeScript* player,
                                           Controller& nc);
};

}  // namespace Kelvaro
