#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Service.h"
#include "engine/tasks/Task.h"

namespace engine {

class SceneObject;

enum class LoadMode {
    Single,    // takes the place of every open scene
    Additive,  // opens beside them
};

/// A scene on its way in.
struct SceneLoad {
    std::string scene;
    LoadMode mode = LoadMode::Single;
    /// Held back while false: the scene waits, ready, until this is set.
    bool allowActivation = true;
    bool isReady = false;  // only waits to be let in
    bool isDone = false;   // in place, or replaced before it came
    bool hasFailed = false;
    std::string fault;  // why
};

/// Opens and closes scenes, the files "scenes/<name>.json". The present scene goes on moving while
/// the next one is read, and stays if that can't be opened. A scene that takes the place of all
/// others also takes that of those asked for before it and still on their way.
class Scenes : public Service<Scenes> {
public:
    /// In place at the end of this frame.
    std::shared_ptr<SceneLoad> load(const std::string& name, LoadMode mode = LoadMode::Single);
    std::shared_ptr<SceneLoad> loadAsync(const std::string& name, LoadMode mode = LoadMode::Single);
    /// At the end of this frame. The last open scene can't be closed.
    void unload(const std::string& name);

    /// A scene is on its way that takes the place of all others.
    bool isLeaving() const;
    bool exists(const std::string& name) const;
    std::string activeName() const;
    std::string pathOf(const std::string& name) const { return "scenes/" + name + ".json"; }

    /// With the mode, the name and the path.
    Event<LoadMode, std::string, std::string> onLoaded;
    Event<std::string, std::string> onUnloaded;
    /// With the names of the old scene, empty where there is none, and the new one.
    Event<std::string, std::string> onActiveChanged;

    /// Takes the loads a step further, between two frames.
    void step();

private:
    struct Loading {
        std::shared_ptr<SceneLoad> load;
        Task<Json> file;
        std::unique_ptr<SceneObject> root;
        /// Pictures that it will show are drawn before it is ready.
        bool isInBackground = false;
        Task<void> pictures = Task<void>::of();
    };

    void advance(Loading& loading);
    void open(Loading& loading);
    void closeAll();
    void close(SceneObject& root);
    void fail(Loading& loading, const std::string& why);
    void dropBefore(std::size_t place);

    std::vector<Loading> loading_;
    std::vector<std::string> toUnload_;
};

inline Scenes& scenes() { return Scenes::current(); }

}  // namespace engine
