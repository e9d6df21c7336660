/*
 * Queues requests to open and close scenes and carries them out in step, between frames. A load
 * waits for its file, has its tree built and its sounds and pictures prepared, and is opened once
 * it is ready and allowed in. Open scenes are left alone until then, so a failed load costs
 * nothing but itself. Callers follow progress through the shared SceneLoad. The last entry in the
 * world's list is one that is kept, so the counts and searches here leave it out.
 */
#include "engine/scene/Scenes.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneReader.h"
#include "engine/scene/World.h"
#include "engine/tasks/Tasks.h"

namespace engine {

std::shared_ptr<SceneLoad> Scenes::load(const std::string& name, LoadMode mode) {
    auto load = std::make_shared<SceneLoad>(SceneLoad{name, mode});
    Task<Json> file;
    file.settle([&] { return assets().json(pathOf(name)); });
    loading_.push_back({load, file, nullptr});
    return load;
}

std::shared_ptr<SceneLoad> Scenes::loadAsync(const std::string& name, LoadMode mode) {
    auto load = std::make_shared<SceneLoad>(SceneLoad{name, mode});
    // Only the file is read in the background; the objects are built later, in advance.
    auto file = inBackground([path = pathOf(name)] { return assets().json(path); });
    loading_.push_back({load, file, nullptr, /*isInBackground=*/true});
    return load;
}

void Scenes::unload(const std::string& name) { toUnload_.push_back(name); }

bool Scenes::isLeaving() const {
    // Without a load: it is being opened just now.
    return std::ranges::any_of(loading_,
                               [](auto& next) { return next.load && next.load->mode == LoadMode::Single; });
}

bool Scenes::exists(const std::string& name) const { return assets().find(pathOf(name)).has_value(); }

std::string Scenes::activeName() const {
    return world().activeScene ? world().activeScene->name : std::string();
}

void Scenes::step() {
    // The list is taken out first, so an unload asked for by an event handler waits for the next
    // step.
    for (const std::string& name : std::exchange(toUnload_, {})) {
        const std::string active = activeName();
        auto& open = world().scenes();
        auto found =
            std::find_if(open.begin(), open.end() - 1, [&](auto& scene) { return scene->name == name; });
        // With the kept entry, a size of 2 means one open scene, which must stay. At 3 one of the
        // two may go.
        if (found == open.end() - 1 || open.size() <= 2)
            logWarning("Scene {0} can't be closed", name);
        else
            close(**found);
        if (activeName() != active) onActiveChanged(active, activeName());
    }
    // Opening a scene may ask for another one.
    for (std::size_t i = 0; i < loading_.size(); ++i) {
        // Moved out while it is worked on, because a handler may call load, which can make the
        // vector move its elements.
        Loading loading = std::move(loading_[i]);
        advance(loading);
        loading_[i] = std::move(loading);
        const SceneLoad& load = *loading_[i].load;
        // If the second of three loads is done and replaces everything, the first is dropped and
        // the third goes on.
        if (load.isDone && load.mode == LoadMode::Single) dropBefore(i);
    }
    std::erase_if(loading_, [](auto& loading) { return loading.load->isDone || loading.load->hasFailed; });
}

void Scenes::advance(Loading& loading) {
    if (!loading.file.isFinished()) return;
    try {
        // The tree is kept between steps, so it is built once however long the pictures or the
        // permission take.
        if (!loading.root) {
            auto root = SceneObject::makeSceneRoot(loading.load->scene);
            // The result is asked for inside the try, so an error it throws ends as a failed load,
            // just like one in the scene's contents.
            readScene(loading.file.result(), pathOf(loading.load->scene), *root);
            audio().prepare(*root);
            if (loading.isInBackground) loading.pictures = graphics().prepare(*root);
            loading.root = std::move(root);
        }
    } catch (const std::exception& error) {
        return fail(loading, error.what());
    }
    loading.load->isReady = loading.pictures.isFinished();
    if (loading.load->isReady && loading.load->allowActivation) open(loading);
}

void Scenes::open(Loading& loading) {
    const SceneLoad& load = *loading.load;
    // Read before closeAll, after which the old name can't be asked for.
    const std::string old = activeName();
    if (load.mode == LoadMode::Single) {
        closeAll();
        input().ignoreUntilSeen();
    }
    SceneObject* active = world().activeScene;
    const bool isOnlyOne = world().scenes().size() == 1;  // beside what is kept
    world().openScene(std::move(loading.root));
    // A scene opened beside others must not become the active one, so the former one is put back.
    if (!isOnlyOne) world().activeScene = active;
    // Set before the events, so that handlers find the load finished.
    loading.load->isDone = true;
    if (isOnlyOne) onActiveChanged(old, load.scene);
    onLoaded(load.mode, load.scene, pathOf(load.scene));
}

void Scenes::closeAll() {
    while (world().scenes().size() > 1) close(*world().scenes().front());
}

void Scenes::close(SceneObject& root) {
    // Copied, because the name is still needed after the root has been closed.
    const std::string name = root.name;
    world().closeScene(root);
    onUnloaded(name, pathOf(name));
}

// Dropped loads count as done, not failed, and send no onLoaded.
void Scenes::dropBefore(std::size_t place) {
    for (std::size_t i = 0; i < place; ++i) loading_[i].load->isDone = true;
}

void Scenes::fail(Loading& loading, const std::string& why) {
    loading.load->hasFailed = true;
    loading.load->fault = why;
    logError("Scene {0} can't be opened: {1}", loading.load->scene, why);
}

}  // namespace engine
