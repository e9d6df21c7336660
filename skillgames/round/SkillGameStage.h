#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/SceneObject.h"

namespace Kelvaro {

/// The things of a scene that the games show, hide and fill. A scene names those of its own games.
struct SkillGameStage {
    using Thing = engine::Ref<engine::SceneObject>;

    // Instrument lists: see `SkillGameHelper`.
    Thing instrumentSlider2, percussionInstrumentSlider2;
    Thing percussionInstrumentSlider;  // of the rhythm games

    // Instrument games. The duo and the trio each add a musician.
    Thing curtains, instrumentSoloPerformer, instrumentDuoPerformers, instrumentTrioPerformers;
    Thing instrumentSkillGame, instrumentFindSkillGame, instrumentGameInstruments;
    Thing instrumentGameText;  // "1/2"; its parent is its panel

    // Melody and rhythm games.
    Thing rhythmAndMelodySkillGame;
    Thing rhythmSkillGame, rhythmOptionButtons, rhythmBackground;
    Thing melodySkillGame, melodyOptionButtons, melodyBackground;
    Thing rhythmFindSkillGame, rhythmFindOptionButtons, rhythmFindBackground;
    Thing melodyFindSkillGame, melodyFindOptionButtons, melodyFindBackground;
    Thing rhythmTap1OptionButton, rhythmTapDrumButton, countDown;

    // Playing along.
    Thing pianoSkillGame, pianoGameProgressionCounter, pianoGameText, pianoGameHitScore, pianoScriptObject;
    Thing pianoPianoOption, pianoClapOption, pianoKaraokeOption, pianoKaraokeLyricsGO;

    /// What the scene leaves out is shared with the nearest kind of game.
    void SetupDefaultSkillGames() {
        const auto fill = [](Thing& thing, const Thing& sibling) {
            if (!thing) thing = sibling;
        };
        fill(rhythmSkillGame, rhythmAndMelodySkillGame);
        fill(melodySkillGame, rhythmAndMelodySkillGame);
        fill(rhythmFindSkillGame, rhythmSkillGame);
        fill(melodyFindSkillGame, melodySkillGame);
        fill(instrumentFindSkillGame, instrumentSkillGame);
        fill(rhythmFindBackground, rhythmBackground);
        fill(melodyFindBackground, melodyBackground);
    }

    FIELDS(instrumentSlider2, percussionInstrumentSlider2, percussionInstrumentSlider, curtains,
           instrumentSoloPerformer, instrumentDuoPerformers, instrumentTrioPerformers, instrumentSkillGame,
           instrumentFindSkillGame, instrumentGameInstruments, instrumentGameText, rhythmAndMelodySkillGame,
           rhythmSkillGame, rhythmOptionButtons, rhythmBackground, melodySkillGame, melodyOptionButtons,
           melodyBackground, rhythmFindSkillGame, rhythmFindOptionButtons, rhythmFindBackground,
           melodyFindSkillGame, melodyFindOptionButtons, melodyFindBackground, rhythmTap1OptionButton,
           rhythmTapDrumButton, countDown, pianoSkillGame, pianoGameProgressionCounter, pianoGameText,
           pianoGameHitScore, pianoScriptObject, pianoPianoOption, pianoClapOption, pianoKaraokeOption,
           pianoKaraokeLyricsGO)
};

}  // namespace Kelvaro
