#pragma once

#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/device/Device.h"

namespace Kelvaro {

/// The start screen: shows one of its sections and opens on it the next time, starts the extra games, and
/// plays the music, which each player may have rest. A scene names only those parts that it has.
class ScreenManager : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;
    using Parts = std::vector<Part>;

    /// The shop's button leads to the profile.
    enum class ScreenSelectionType { DEFAULT, COURSES, THEORY, GAMES, SHOP, PRACTICE };

    // The sections, their buttons in the menu, and what lights up there. A button's parent is its backing.

    Part courses, games, theory, practice, regularProfile, profileMultUser;
    Part coursesButton, gamesButton, theoryButton, practiceButton, shopButton;
    Part learnHighlight, createHighlight, playHighlight, practiceHighlight, profileHighlight;
    Part menuSelection;  // a marker beside the chosen button
    engine::Color menuSelectedColor{1, 1, 1, 40 / 255.f}, menuNotSelectedColor{1, 1, 1, 0};
    bool profileAsOverlay = true;  // it lies over the open section
    Part regularProfileButton, teacherProfileButton;
    Parts gamesCameras;

    void showCourses();
    void showGames();
    void showTheory();
    void showPractice();
    void showProfile();
    void showShop() { showProfile(); }
    void showNotationDev();
    void GameCamererasSetActive(bool value);
    void RefreshProfileButton();

    // The tabs of the courses ("learn") and of the theory ("play"), and the pages of the practice.

    Parts learnTabGO, learnTabButtonsGO, playTabGOs, playTabButtonsGOs;
    engine::Color tabSelectedColor, tabNotSelectedColor;
    Part sideBar, practiceMenu, practiceCourses, songCoursesLearn;

    /// Of the section that is open.
    void selectTab(int tabNr);
    void showPracticeMenu() { showPracticePage(practiceMenu, /*withSideBar=*/true); }
    void showPracticeCourses() { showPracticePage(practiceCourses); }
    void showSongCoursesLearn() { showPracticePage(songCoursesLearn); }
    void showPianoPracticeCourses() { showPracticePage(nullptr); }
    void hideAllPracticeTabsAndMenu();
    void showSideBar();
    void hideSideBar();

    // The extra games.

    void StartKelvaroGame(
        const std::string& gameName, const std::string& sceneName,
        engine::ScreenOrientation setScreenOrientation = engine::ScreenOrientation::LandscapeLeft);
    void startKelvaroDj() { StartKelvaroGame("KelvaroDJ", "DJ Main Landscape Combo"); }
    void startKelvaroDjNew() { StartKelvaroGame("KElvaroDJNew", "KVX_DJ_Kelvaro"); }
    void startKelvaroDjXmas() { StartKelvaroGame("KelvaroDJXmas", "DJ Main Landscape Xmas"); }
    void startPlanets() { StartKelvaroGame("Planets", "StartMenuV2", engine::ScreenOrientation::Portrait); }
    void startKelvaroPlayground() { StartKelvaroGame("KelvaroPlayground", "KelvaroPerform"); }
    void startMusicMachine() { StartKelvaroGame("MusicMachine", "KelvaroMusicMachine"); }
    void startTovik() { StartKelvaroGame("TovikKaraoke", "KVX_StartupScene"); }
    void startCalendar() { StartKelvaroGame("Calendar", "Calendar_Fablink"); }

    // The music.

    engine::Ref<engine::AudioSource> audioSource;  // none: the one on this object
    Part muteMusicGO, musicGO;                     // seen while it rests, and while it plays

    void ToggleMuteUnmute();
    /// As the player in use wants it.
    void UpdateMusicStatus(bool withDelay);
    void MuteMusic();
    void UnMuteMusic(bool withDelay);

    void onCreate() override;
    void onEnable() override;
    void onStart() override;
    void onDisable() override;

    FIELDS(courses, games, theory, practice, regularProfile, profileMultUser, coursesButton, gamesButton,
           theoryButton, practiceButton, shopButton, learnHighlight, createHighlight, playHighlight,
           practiceHighlight, profileHighlight, menuSelection, menuSelectedColor, menuNotSelectedColor,
           profileAsOverlay, regularProfileButton, teacherProfileButton, gamesCameras, learnTabGO,
           learnTabButtonsGO, playTabGOs, playTabButtonsGOs, tabSelectedColor, tabNotSelectedColor, sideBar,
           practiceMenu, practiceCourses, songCoursesLearn, audioSource, muteMusicGO, musicGO)
    OPERATIONS(showCourses, showGames, showTheory, showPractice, showProfile, showShop, showNotationDev,
               GameCamererasSetActive, selectTab, showPracticeMenu, showPracticeCourses, showSongCoursesLearn,
               showPianoPracticeCourses, hideAllPracticeTabsAndMenu, showSideBar, hideSideBar, startKelvaroDj,
               startKelvaroDjNew, startKelvaroDjXmas, startPlanets, startKelvaroPlayground, startMusicMachine,
               startTovik, startCalendar, ToggleMuteUnmute)

private:
    void showSection(ScreenSelectionType section);
    /// And keeps it for the next visit.
    void showSection(ScreenSelectionType section, const std::string& name);
    void SetActiveMenu(ScreenSelectionType chosen);
    static void TrackShowMainMenuScreen(const std::string& name);
    Part profile() const;
    void showPracticePage(const Part& page, bool withSideBar = false);
    void showMuted(bool isMuted);
};

}  // namespace Kelvaro
