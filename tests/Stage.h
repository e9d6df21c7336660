#pragma once

#include <doctest/doctest.h>

#include <string>

#include "engine/Engine.h"
#include "tests/TemporaryFolder.h"

/// An engine out of sight with one scene in it, to try components in.
///
///     Stage stage(R"([{"name": "Lamp", "Blinker": {"times": 3}}])");
///     stage.seconds(2);
///     CHECK(stage.the<Blinker>().count == 3);
class Stage {
public:
    /// `objects` is the list of a scene file.
    explicit Stage(const std::string& objects = "[]", int width = 1280, int height = 720);

    void frames(int count);
    void seconds(double duration);
    /// What takes the scene's place from now on.
    void open(const std::string& objects);

    template <class T>
    T& the() {
        T* found = engine.world.find<T>(/*inactiveToo=*/true);
        REQUIRE(found);
        return *found;
    }
    engine::SceneObject& object(const std::string& name);
    /// Writes what is to be seen, for a look at it: a file name without a folder goes to the build folder.
    void shot(const std::string& file);

    TemporaryFolder data;
    engine::Engine engine;
};

/// The text of a file in tests/.
std::string testFile(const std::string& path);
