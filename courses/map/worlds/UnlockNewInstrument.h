#pragma once

#include <vector>

#include "courses/map/MapManagerScript.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// The window that presents a new instrument among those collected before. Show its object once; after 11.25
/// seconds it hides, and the map goes on.
class UnlockNewInstrument : public engine::Component {
public:
    engine::Ref<MapManagerScript> mapManager;
    std::vector<engine::Ref<engine::SceneObject>> instruments;  // their pictures, hidden
    std::vector<engine::Ref<engine::Animator>> unlockWindows;   // around these; as in animations/unlock.json
    engine::Ref<engine::Animator> background;
    engine::Ref<engine::Box> greenFront;  // rests below the screen
    int instrumentNr = 0;

    void setInstrument(int newInstrumentNr) { instrumentNr = newInstrumentNr; }

    void onStart() override { run(present()); }

    FIELDS(mapManager, instruments, unlockWindows, background, greenFront, instrumentNr)
    OPERATIONS(setInstrument)

private:
    engine::Routine present();
    void showInstrument(int nr, const std::string& state);
};

}  // namespace Kelvaro
