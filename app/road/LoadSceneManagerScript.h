#pragma once

#include "app/GameManagerScript.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// The loading scene: tidies up, waits for the player's data and asks the game manager for the
/// scene that is to come.
class LoadSceneManagerScript : public engine::Component {
public:
    /// A login link is at work. The next loading scene stays until the sign-in moves on.
    static inline bool processingBranchLoginLink = false;

    engine::Ref<engine::SceneObject> landscape, portrait;  // the usual pictures, by the shape of the screen
    engine::Ref<engine::SceneObject> keyScreen;            // in their place when a key was just won
    engine::Ref<engine::Image> key;                        // takes the picture and colour of the key
    bool startedLoadingNextLevel = false;

    void onCreate() override;
    void onStart() override;
    void onFrame() override { showPicture(); }
    void onDestroy() override;

    void loadNextLevel();

    FIELDS(landscape, portrait, keyScreen, key)
    OPERATIONS(loadNextLevel)

private:
    bool needsOpeningScreens() const;
    /// The one that suits the screen, which may turn on the way to the next scene.
    void showPicture();
    /// Gives the shortest time, in seconds, that the loading scene is to be seen.
    float showKey();
    engine::Routine waitThenLoad(float shortest);

    engine::Ref<GameManagerScript> gameManagerScript;
};

}  // namespace Kelvaro
