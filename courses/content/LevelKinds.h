#pragma once

#include <string_view>
#include <vector>

#include "shared/LevelTypeEnum.h"

namespace Kelvaro {

/// What all levels of a kind have in common: a row of the table in LevelKinds.cpp.
struct KindOfLevel {
    using Type = SharedUtil::LevelTypeEnum;

    /// What it practises, as reports of progress sum it up.
    enum class Subject { Other, Instruments, Rhythm, Melody, Piano };
    /// Which of a level's instruments are heard.
    enum class Sound { AsWritten, RhythmInstrument, MelodyInstrument, Band };
    /// How it looks on a map. For `Keyboard` the level's `KeyboardCode` says more.
    enum class Node {
        Plain,
        Listening,
        Notes,
        Memory,
        Question,
        Keyboard,
        PlayAlong,
        Drum,
        Jam,
        Gift,
        Card,
        Key,
        Diploma,
    };

    Type type{};
    std::string_view scene;  // in which it is played; empty: each level names its own
    std::string_view game;   // the class of the music game, or one of the `CardSkillGames`
    Subject subject = Subject::Other;
    Sound sound = Sound::AsWritten;
    Node node = Node::Plain;
    std::string_view ringColor = "#FFFFFF";  // of its node, until it is played

    // `KelvaroLevelSO` says what these mean.

    bool givesStars = true, keepsResult = false, usesDifficulty = false, usesInputMethod = false;
};

const KindOfLevel& kindOf(KindOfLevel::Type type);
std::vector<KindOfLevel::Type> kindsAbout(KindOfLevel::Subject subject);

}  // namespace Kelvaro
