#pragma once

#include <memory>
#include <string>
#include <vector>

#include "courses/content/KelvaroLevelSO.h"
#include "courses/content/KelvaroSongTag.h"

namespace Kelvaro {

/// A course: a map of levels. Or, in the list of courses, a gate whose levels are the keys that open it.
class KelvaroCourseSO : public engine::ForgivenContent {
public:
    /// In the order of play; an entry may be none, and still takes up its number.
    using Levels = std::vector<engine::Ref<KelvaroLevelSO>>;

    /// Any number above the last one means: coming soon.
    enum class KelvaroSkillLevel {
        Intro,
        Level1,
        Level2,
        Level3,
        Level4,
        Level5,
        Level6,
        Level7,
        Level8,
        Level9,
        Level10
    };

    std::string title, undertitle;
    std::shared_ptr<engine::AudioClip> spokenTitle;
    std::string scene;  // of its map
    std::shared_ptr<engine::AudioClip> themeSong;
    std::shared_ptr<engine::MidiSong> mapMidiAsset;  // what the musicians play on its map
    KelvaroSkillLevel skillLevel = KelvaroSkillLevel::Intro;
    std::vector<engine::Ref<KelvaroSongTag>> kelvaroSongTags;
    bool sameLevelsAllDays = false;  // each level counts three times over

    Levels levels;
    Levels instrumentLevels, rhythmLevels, melodyLevels, pianoLevels;  // of a map in categories
    engine::Ref<KelvaroLevelSO> jamKey;                                // likewise
    bool playLevelsInAnyOrder = false;
    bool oldKelvaroMap = false;  // stars are counted by area, and the player's difficulty isn't added
    std::string skillGameBackgroundScene;
    engine::Ref<KelvaroCourseSO> nextCourse;

    // Its card.

    std::shared_ptr<engine::Picture> icon, background;
    engine::Color frameColor;
    std::string cameraName;  // of a camera that films the card's picture
    bool newSong = false;
    bool isACourseLock = false;

    /// What a player's progress is kept under.
    const std::string& iD() const { return name(); }

    FIELDS(title, undertitle, spokenTitle, scene, themeSong, mapMidiAsset, skillLevel, kelvaroSongTags,
           sameLevelsAllDays, levels, instrumentLevels, rhythmLevels, melodyLevels, pianoLevels, jamKey,
           playLevelsInAnyOrder, oldKelvaroMap, skillGameBackgroundScene, nextCourse, icon, background,
           frameColor, cameraName, newSong, isACourseLock)
};

}  // namespace Kelvaro
