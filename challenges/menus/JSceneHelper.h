/*
 * Lets a menu open a scene as a trial visit, either the one named in `scene` or the spelling
 * scene, and keeps the parental window's start screen flag off while this component is enabled.
 */
#pragma once

#include "app/gate/ParentalWindow.h"
#include "courses/content/KelvaroCourseSO.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Opens a level from a menu, without its map.
class JSceneHelper : public engine::Component {
public:
    std::string scene;
    // Must be set if kelvaroLevelSO is, as the level is looked up in it.
    engine::Ref<KelvaroCourseSO> kelvaroCourse;
    engine::Ref<KelvaroLevelSO> kelvaroLevelSO;
    engine::Ref<ParentalWindow> parentalWindow;  // or none

    void loadScene() { open(scene); }
    void startKelvaroLevelInSpellScene() { open("DEV_SpellingGame"); }

    void onEnable() override {
        if (parentalWindow) parentalWindow->isStartScreen = false;
    }
    void onDisable() override {
        if (parentalWindow) parentalWindow->isStartScreen = true;
    }

    FIELDS(scene, kelvaroCourse, kelvaroLevelSO, parentalWindow)
    OPERATIONS(loadScene, startKelvaroLevelInSpellScene)

private:
    void open(const std::string& sceneName);
};

}  // namespace Kelvaro
