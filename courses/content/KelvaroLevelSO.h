#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "courses/content/KelvaroCharacter.h"
#include "courses/content/KelvaroInstrumentsBalancer.h"
#include "courses/content/KelvaroStoreItemSO.h"
#include "courses/content/LearningCardSO.h"
#include "engine/assets/ForgivenContent.h"
#include "engine/audio/AudioClip.h"
#include "engine/midi/MidiSong.h"
#include "shared/LevelTypeEnum.h"

namespace Kelvaro {

/// One node of a course: a game, or a gift, card, key or diploma. Its type says which fields matter.
class KelvaroLevelSO : public engine::ForgivenContent {
public:
    using Cards = std::vector<engine::Ref<LearningCardSO>>;

    std::string scene;            // for the kinds of level that have no scene of their own
    std::string sceneBackground;  // a scene that a music game opens below itself
    bool sceneBackgroundIsWhite = false;
    KelvaroCharacter kelvaroCharacter = KelvaroCharacter::None;  // its musician
    SharedUtil::LevelTypeEnum levelType = SharedUtil::LevelTypeEnum::typeInstrument;
    int difficulty = 0;  // 0 to 7 in quizzes; on the keyboard a `KeyboardCode`
    bool useQuestionsInOrder = false;
    bool skipShowingCourseProgress = false;  // its end screen grants three stars at once

    // Learning cards.

    Cards learningCards;
    std::vector<std::string> eduCardGuessInstructions;
    Cards correctLearningCards, incorrectLearningCards;

    // Keys and gifts.

    std::string keyID;  // what the key is kept under in a player's record
    std::shared_ptr<engine::Picture> keySVGAsset, keySVGLock;
    engine::Color keyColor = engine::Color::clear();
    engine::Ref<KelvaroStoreItemSO> rewardItem;

    // Instruments.

    KelvaroRhythmInstruments rhythmInstrument = KelvaroRhythmInstruments::Clap;
    KelvaroCharacterInstruments melodyInstrument = KelvaroCharacterInstruments::Clap;
    std::vector<KelvaroCharacterInstruments> usedInstruments;
    bool percAlternative = false;
    engine::Ref<KelvaroInstrumentsBalancer> kelvaroInstrumentBalancer;

    // The song.

    std::shared_ptr<engine::MidiSong> fileAsset;
    std::string folderPath, filePath;  // without that, where it is among the packaged files
    std::shared_ptr<engine::MidiSong> pianoBackgroundMidi;
    int tempo = 80;                    // beats a minute
    int tempoMin = -1, tempoMax = -1;  // for the easiest and the hardest setting; -1: none
    bool useAllInstrumentTracks = false;
    int mainMidiTrackNr = 0;  // what the child plays
    int instrumentsFromTrackNr = 0, lyricTrackNr = 0;
    int firstBarNr = 0, lastBarNr = 0, ticksOffset = 0;  // the section that is played
    bool useCountDown = true, useMetronome = false;
    std::shared_ptr<engine::AudioClip> acVocal, acMusic;  // recordings to sing along with

    const std::string& iD() const { return name(); }
    /// The name of its game, under which the map's panel has a picture of it.
    virtual std::string_view game() const;
    /// It is played for stars: no jam, gift, card, key or diploma.
    bool givesStars() const;
    /// Its figures are kept beside its stars, as a `JLevelProgress`. Music keeps only the stars.
    bool keepsResult() const;
    /// Whether the player's difficulty makes its game another one.
    bool usesDifficulty() const;
    /// Whether its notes may be played on an instrument of one's own, as the player chooses.
    bool usesInputMethod() const;
    bool IsClapGame() const;
    bool IsKaraokeGame() const;

    FIELDS(scene, sceneBackground, sceneBackgroundIsWhite, kelvaroCharacter, levelType, difficulty,
           useQuestionsInOrder, skipShowingCourseProgress, learningCards, eduCardGuessInstructions,
           correctLearningCards, incorrectLearningCards, keyID, keySVGAsset, keySVGLock, keyColor, rewardItem,
           rhythmInstrument, melodyInstrument, usedInstruments, percAlternative, kelvaroInstrumentBalancer,
           fileAsset, folderPath, filePath, pianoBackgroundMidi, tempo, tempoMin, tempoMax,
           useAllInstrumentTracks, mainMidiTrackNr, instrumentsFromTrackNr, lyricTrackNr, firstBarNr,
           lastBarNr, ticksOffset, useCountDown, useMetronome, acVocal, acMusic)
};

}  // namespace Kelvaro
