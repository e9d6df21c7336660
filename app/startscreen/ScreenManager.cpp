/*
 * Switches the parts of the start screen on and off so that one section shows at a time, and keeps
 * the menu, the music and the analytics in step with it. Most sections open through the
 * two-argument showSection, which stores the choice in the UserManagerScript, hands it to
 * SetActiveMenu and logs the screen; onStart reads that choice back. The profile takes a path of
 * its own and is not stored. Parts that a scene leaves unset are skipped, but the music needs an
 * audioSource, which onCreate looks up before anything plays.
 */
#include "app/startscreen/ScreenManager.h"

#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/startup/KelvaroManager.h"
#include "engine/ui/Graphic.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using KAmplitude = KelvaroAnalytics::KAmplitude;
using enum ScreenManager::ScreenSelectionType;

REGISTER(ScreenManager);

namespace {

// An unset part is passed over, so callers need not check which parts their scene has.
void show(const ScreenManager::Part& part, bool isShown = true) {
    if (part) part->setActive(isShown);
}

void hide(std::initializer_list<ScreenManager::Part> parts) {
    for (const auto& part : parts) show(part, false);
}

// Does nothing for a null object or one without a Graphic.
void paint(const engine::SceneObject* object, engine::Color color) {
    if (auto* graphic = object ? object->get<engine::Graphic>() : nullptr) graphic->color = color;
}

// Without a user manager this is false, which leads to the regular profile and its button.
bool isMultiuser() { return UserManagerScript::instance && UserManagerScript::instance->UseMultiuser(); }

}  // namespace

void ScreenManager::onCreate() {
    if (!audioSource) audioSource = get<engine::AudioSource>();
    // SetActiveMenu goes on moving the marker but doesn't switch it on, so one hidden here stays
    // hidden.
    if (!KelvaroManager::InAppFablink) hide({menuSelection});
    if (const auto user = UserManagerScript::instance)
        user->onUserRefreshed.connect(*this, [this] {
            // Another player may have another wish about the music. Without a delay it starts at
            // once, and music that is already playing runs on, since UnMuteMusic then returns
            // early.
            UpdateMusicStatus(false);
            RefreshProfileButton();
        });
}

void ScreenManager::onEnable() {
    // Paired with RemoveSceneType in onDisable, so the scene type is held only while this
    // component is enabled.
    if (const auto user = UserManagerScript::instance) user->AddSceneType(UserManagerScript::MAINSCREEN);
    UpdateMusicStatus(true);
}

void ScreenManager::onStart() {
    object().send("logLastSafeAreaEvent");
    if (const auto game = GameManagerScript::instance) game->visit({.kelvaroCourse = game->kelvaroCourse});
    RefreshProfileButton();
    const auto user = UserManagerScript::instance;
    if (user && user->IsSchoolAccount()) KAmplitude::setUserProperty("SchoolUser", true);
    // The stored number is cast back to the enum. A stored 0 is DEFAULT, which opens the courses
    // and is thereby stored as COURSES, 1.
    showSection(user ? ScreenSelectionType(user->startScreenSelection) : DEFAULT);
    if (!user) return;
    // The |= keeps a question that was already asked for; an unknown player can only add one.
    user->asksWhoIsPlaying |= user->isPlayerUnknown();
    // Comes after showSection, because SetActiveMenu hides the profile whenever another section is
    // chosen.
    if (user->asksWhoIsPlaying) showProfile();
}

// Turns a stored choice into a call of the public methods, so that it gets the same extra steps as
// a press of the button, such as the cameras of the games. Values without a case open the courses.
void ScreenManager::showSection(ScreenSelectionType section) {
    switch (section) {
        case THEORY:
            return showTheory();
        case GAMES:
            return showGames();
        case SHOP:
            return showProfile();
        case PRACTICE:
            return showPractice();
        default:
            return showCourses();
    }
}

void ScreenManager::onDisable() {
    if (const auto user = UserManagerScript::instance) user->RemoveSceneType(UserManagerScript::MAINSCREEN);
}

// Sections

void ScreenManager::showCourses() { showSection(COURSES, "Courses"); }

void ScreenManager::showTheory() { showSection(THEORY, "Theory"); }

void ScreenManager::showPractice() { showSection(PRACTICE, "Practice"); }

void ScreenManager::showGames() {
    showSection(GAMES, "Games");
    if (!KelvaroManager::InAppFablink) GameCamererasSetActive(false);
}

void ScreenManager::GameCamererasSetActive(bool value) {
    for (const Part& camera : gamesCameras) show(camera, value);
}

// As an overlay the profile leaves the open section and its highlight as they are; otherwise
// SetActiveMenu closes the other pages. The stored choice is untouched in both cases, so the next
// start opens the last real section.
void ScreenManager::showProfile() {
    show(profile());
    if (!profileAsOverlay) SetActiveMenu(SHOP);
    TrackShowMainMenuScreen("Profile");
}

// Swaps the pages only: the highlights, the stored choice and the analytics stay as they were.
void ScreenManager::showNotationDev() {
    hide({profile(), games, courses, practice});
    show(theory);
}

void ScreenManager::showSection(ScreenSelectionType section, const std::string& name) {
    if (const auto user = UserManagerScript::instance) user->startScreenSelection = int(section);
    SetActiveMenu(section);
    TrackShowMainMenuScreen(name);
}

// Goes through the whole table, so that whatever isn't chosen is switched off in the same pass;
// this also closes a profile lying over a section. DEFAULT has no row and would hide every page,
// which is why showSection turns it into COURSES first.
void ScreenManager::SetActiveMenu(ScreenSelectionType chosen) {
    const struct {
        ScreenSelectionType type;
        Part page, button, highlight;
    } sections[]{{COURSES, courses, coursesButton, learnHighlight},
                 {GAMES, games, gamesButton, createHighlight},
                 {SHOP, profile(), shopButton, profileHighlight},
                 {THEORY, theory, theoryButton, playHighlight},
                 {PRACTICE, practice, practiceButton, practiceHighlight}};
    for (const auto& [type, page, button, highlight] : sections) {
        show(page, type == chosen);
        show(highlight, type == chosen);
        const engine::SceneObject* holder = button ? button->parent() : nullptr;
        paint(holder, type == chosen ? menuSelectedColor : menuNotSelectedColor);
        if (!holder || type != chosen || !menuSelection) continue;
        // Only the height is taken from the button's backing; the marker keeps its own x and z.
        engine::Vec3 place = menuSelection->transform.position();
        place.y = holder->transform.position().y;
        menuSelection->transform.setPosition(place);
    }
}

void ScreenManager::TrackShowMainMenuScreen(const std::string& name) {
    KAmplitude::logEvent("App Screen Open", {{"Screen Type", "MainMenu"}, {"Screen Name", name}});
}

// Worked out at each call, since the kind of user can change while the screen is open.
ScreenManager::Part ScreenManager::profile() const {
    return isMultiuser() ? profileMultUser : regularProfile;
}

void ScreenManager::RefreshProfileButton() {
    // Hidden first, so that the one that is shown draws its player anew.
    hide({regularProfileButton, teacherProfileButton});
    show(isMultiuser() ? teacherProfileButton : regularProfileButton);
}

// Tabs

void ScreenManager::selectTab(int tabNr) {
    // Pages and buttons are counted separately, so the lists may differ in length. Tabs count from
    // 0: with three pages, tabNr 1 shows the second and hides the others, while 3 or -1 hides them
    // all.
    auto select = [&](const Parts& pages, const Parts& buttons) {
        for (int i = 0; i < std::ssize(pages); ++i) show(pages[i], i == tabNr);
        for (int i = 0; i < std::ssize(buttons); ++i)
            paint(buttons[i].get(), i == tabNr ? tabSelectedColor : tabNotSelectedColor);
    };
    // The open section decides which lists are used, with the courses asked first. In other
    // sections nothing happens.
    if (courses && courses->isActive())
        select(learnTabGO, learnTabButtonsGO);
    else if (theory && theory->isActive())
        select(playTabGOs, playTabButtonsGOs);
}

void ScreenManager::hideAllPracticeTabsAndMenu() { hide({practiceMenu, practiceCourses, songCoursesLearn}); }

// Hides before it shows, as the page is usually one of those just hidden. A null page leaves them
// all hidden, which showPianoPracticeCourses uses.
void ScreenManager::showPracticePage(const Part& page, bool withSideBar) {
    hideAllPracticeTabsAndMenu();
    show(sideBar, withSideBar);
    show(page);
}

void ScreenManager::showSideBar() { show(sideBar); }

void ScreenManager::hideSideBar() { hide({sideBar}); }

// The extra games

void ScreenManager::StartKelvaroGame(const std::string& gameName, const std::string& sceneName,
                                     engine::ScreenOrientation setScreenOrientation) {
    const auto game = GameManagerScript::instance;
    // Without a game manager there is nothing to load the scene, so the start isn't logged or
    // saved either.
    if (!game) return;
    UserManagerScript& user = *game->userManagerScript;
    // Saving and updating the user properties is done only for a game this player hasn't started
    // before.
    if (!user.pdata().HasPlayedKelvaroGame(gameName)) {
        user.SavePlayerProgress([&](PData& player) { player.AddPlayedKelvaroGame(gameName); },
                                {"kelvaroGamesPlayed"}, false);
        // Both properties are read after the save, whose callback adds this game to the list.
        KAmplitude::setUserProperty("Games Played", user.pdata().kelvaroGamesPlayed);
        KAmplitude::setUserProperty("Games Total Played", user.pdata().GetKelvaroGamesPlayedCount());
    }
    // Logged at each start, repeated ones included, and before the scene is left.
    for (const char* event : {"App Screen Open", "Game Start"})
        KAmplitude::logEvent(event, {{"Screen Type", "Game"}, {"Screen Name", gameName}});
    game->loadSpecificLevelThroughLoadingScene(sceneName, setScreenOrientation);
}

// Music

void ScreenManager::ToggleMuteUnmute() {
    if (const auto user = UserManagerScript::instance)
        user->SaveMuteBackgroundSound(!user->pdata().muteBackgroundSound);
    // Reads the stored wish back instead of assuming that it changed: without a user nothing was
    // toggled, and the music plays.
    UpdateMusicStatus(false);
}

void ScreenManager::UpdateMusicStatus(bool withDelay) {
    const auto user = UserManagerScript::instance;
    if (user && user->pdata().muteBackgroundSound)
        MuteMusic();
    else
        UnMuteMusic(withDelay);
}

void ScreenManager::MuteMusic() {
    audioSource->pause();
    showMuted(true);
}

void ScreenManager::UnMuteMusic(bool withDelay) {
    constexpr double delay = 1;  // seconds
    // The icons change at once, even if the sound follows a second later.
    showMuted(false);
    if (audioSource->isPlaying()) return;
    if (withDelay)
        audioSource->playDelayed(delay);
    else
        audioSource->play();
}

void ScreenManager::showMuted(bool isMuted) {
    show(muteMusicGO, isMuted);
    show(musicGO, !isMuted);
}

}  // namespace Kelvaro
