#pragma once

#include <string>
#include <vector>

#include "creation/composer/stage/Kelvaromal.h"
#include "engine/text/Label.h"
#include "engine/ui/Button.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// The menus and panels around the stage. One panel is open at a time; the buttons on the stage follow
/// whoever stands there.
class StagePanels : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    engine::Ref<Kelvaromal> kelvaromal;
    Part bandMenu;             // seen while no panel is open
    std::vector<Part> panels;  // the next three among them
    Part pianoGameObject, bandInstrumentAccessories, backgroundSelectionUI;
    Part drumSetGO, pianoButton, drumsButton;
    Part activeCircleMenu;
    std::vector<Part> newCharacterButtons, removeCharactersButtons;  // by position
    engine::Ref<engine::Button> takeBackButton;
    Part notificationCanvas;
    engine::Ref<engine::Label> notificationText;
    engine::Ref<Narrator> narrator;

    /// In place of the one that is open; none: only that.
    void open(engine::SceneObject* panel);
    void closePanels() { open(nullptr); }
    /// The keyboard, or for a drummer the drum set.
    void openLiveInstrument();
    void openNoteBoard();
    void showBandCustomize();
    /// For the pads of the drum set.
    void hitDrum(int note);
    void releaseDrum(int note);

    /// An empty stage, for which the child first chooses a background. What stood there isn't kept.
    void beginNewTune();
    void selectBackground();

    /// Around the selected musician.
    void showCircleMenuSelection();
    void hideCircleMenuSelection() { activeCircleMenu->hide(); }
    /// Has the selected musician take that item, and play a note on it.
    void chooseInstrument(engine::SceneObject* item);

    /// Whether there was a reason to.
    bool showNotificationNoBandMember();
    void showNotificationNoInternet();
    void showNotification(const std::string& text);
    void hideNotification();
    /// And says it. What is said has the notice's name, its key in the dictionaries "composer_" before that.
    void tell(const std::string& notice, const std::string& english);
    void say(const std::string& notice);
    /// Says what can be done on the stage or in the open panel, but not over music.
    void remind();

    void onStart() override;
    void onFrame() override;

    FIELDS(kelvaromal, bandMenu, panels, pianoGameObject, bandInstrumentAccessories, backgroundSelectionUI,
           drumSetGO, pianoButton, drumsButton, activeCircleMenu, newCharacterButtons,
           removeCharactersButtons, takeBackButton, notificationCanvas, notificationText, narrator)
    OPERATIONS(open, closePanels, openLiveInstrument, openNoteBoard, showBandCustomize, hitDrum, releaseDrum,
               beginNewTune, selectBackground, showCircleMenuSelection, hideCircleMenuSelection,
               chooseInstrument, remind)

private:
    void checkForDrums();
    void clearCoveredStage();
    engine::Routine notify();

    engine::RoutineHandle notifying_;
    int shownRevision_ = -1;  // of the stage, by the button that takes back
};

}  // namespace Kelvaro
