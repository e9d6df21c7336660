/*
 * Gives each kind of level a fixed number, written out so that the order of the lines doesn't
 * matter.
 */
#pragma once

namespace Kelvaro::SharedUtil {

/// The kind of a level. Content and saved data hold the numbers.
enum class LevelTypeEnum {
    // A new kind needs a number that is still free, such as 27; changing one would turn stored
    // levels into another kind.
    typeInstrument = 0,
    typeRhythm = 1,
    typeMelody = 2,
    typePiano = 3,
    typeJam = 4,
    typeRhythmTap = 5,
    typeInstrumentFind = 6,
    typeMelodyFind = 7,
    typeRhythmFind = 8,
    typePianoLS = 9,
    typeInstrumentQuick = 10,
    typeMatchTwo = 11,
    typeInstrumentQuickFind = 12,
    typeReward = 13,
    typeLearningCard = 14,
    typeMatchTwoRhythm = 15,
    typeMatchTwoMelody = 16,
    typeKeyReward = 17,
    typeEduCardGuessSkillGame = 18,
    typeDiplomaCourseFinished = 19,
    typeClapLS = 20,
    typeMatchTwoSound = 21,
    typeKaraokeLS = 22,
    wendrel_Instructions = 23,
    wendrel_Wordbook = 24,
    wendrel_Questions = 25,
    wendrel_SpellingGame = 26,
};

}  // namespace Kelvaro::SharedUtil
