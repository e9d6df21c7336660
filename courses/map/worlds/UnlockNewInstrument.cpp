/*
 * Runs a timed presentation as a coroutine: the earlier instruments stand idle, a front slides in,
 * the new one plays its animation with a sound, and front and background leave again. The map
 * manager is then told to go on. The waits set the pace, not the ends of the tweens, so a tween's
 * time can't be changed without a look at the wait after it.
 */
#include "courses/map/worlds/UnlockNewInstrument.h"

#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"

namespace Kelvaro {

using namespace engine;

REGISTER(UnlockNewInstrument);

Routine UnlockNewInstrument::present() {
    // Read before the first tween moves the front, as this is also where it returns to.
    const Vec2 offScreen = greenFront->position;
    // With instrumentNr 2, numbers 0 and 1 stand idle from here on, and 2 joins them later.
    for (int nr = 0; nr < instrumentNr; ++nr) showInstrument(nr, "UnlockItemAnimationIdle");
    co_await seconds(1);
    tween(*greenFront).moveToAnchored({offScreen.x, 0}, 1).ease(Ease::OutBack);
    co_await seconds(1.5);
    showInstrument(instrumentNr, "UnlockItemAnimation");
    greenFront->get<AudioSource>()->play();
    co_await seconds(7.5);
    tween(*greenFront).moveToAnchored(offScreen, 1).ease(Ease::InBack);
    co_await seconds(0.25);
    background->play("BackgroundAnimationFadeOut");
    co_await seconds(1);
    mapManager->moveToNextLocationAfterAJamAndUnlockWindowPresentation();
    object().hide();
}

void UnlockNewInstrument::showInstrument(int nr, const std::string& state) {
    // A number outside the list shows nothing, and the presentation runs on. The windows are read
    // at the same number, so there must be at least as many of them as instruments.
    if (nr < 0 || nr >= std::ssize(instruments)) return;
    instruments[nr]->show();
    unlockWindows[nr]->play(state);
}

/// For a window that is one animation: its last event lets the map go on. No scene that ships has it.
class unlockInstrumentScreenAnimation : public Component {
public:
    Ref<MapManagerScript> mapManagerScript;

    void moveToNextLevel() {
        if (mapManagerScript) mapManagerScript->moveToNextLocationAfterAJamAndUnlockWindowPresentation();
    }

    FIELDS(mapManagerScript)
    OPERATIONS(moveToNextLevel)
};
REGISTER(unlockInstrumentScreenAnimation);

}  // namespace Kelvaro
