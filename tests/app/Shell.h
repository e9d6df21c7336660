#pragma once

#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "engine/scene/SceneReader.h"
#include "tests/playerdata/Tablet.h"

/// A tablet with the app's managers running, to try what screens ask of them.
class Shell : public Tablet {
public:
    static constexpr const char* startScreen = "StartSelectionScreen_Current";

    Kelvaro::GameManagerScript& game() { return *Kelvaro::GameManagerScript::instance; }
    Kelvaro::KelvaroCourseSO& course(const std::string& id) {
        return *engine::assets().content<Kelvaro::KelvaroCourseSO>("courses/" + id + ".json");
    }

    /// Puts an object, written as a template is, into the open scene, and lets it start.
    engine::SceneObject& add(const std::string& text) {
        auto& added = engine::world().adopt(engine::readTemplate(engine::parseJson(text, "test"), "test"));
        seconds(0.05);
        return added;
    }
    engine::SceneObject& object(const std::string& name) {
        auto* found = engine::world().findByName(name, /*inactiveToo=*/true);
        REQUIRE_MESSAGE(found, name);
        return *found;
    }
    bool shows(const std::string& name) { return object(name).isActiveInTree(); }

    /// The values of each event of that name so far.
    std::vector<engine::Json> reported(const std::string& event) const {
        std::vector<engine::Json> found;
        for (const auto& entry : engine::analytics().entries())
            if (entry.name == event) found.push_back(entry.values);
        return found;
    }
    /// Signs in as a school, with nobody chosen to play.
    void enterSchool() {
        enterFamily("teacher@example.org");
        user().play({.userId = user().lpdata.userId, .isSchool = true});
    }
};
