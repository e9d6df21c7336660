#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/core/Service.h"

namespace engine {

enum class TweenedProperty;

/// All tweens that run. See `Tween` for how to make one.
class Tweens : public Service<Tweens> {
public:
    Tweens();
    ~Tweens();

    Tween add(SceneObject& object);

    // Everything that runs on one object.

    void pause(const SceneObject& object);
    void resume(const SceneObject& object);
    void rewind(const SceneObject& object);
    void stop(const SceneObject& object);

    void step();

private:
    friend class TweenRun;

    /// The one that is changing this of the object right now, if any.
    TweenRun* changing(const SceneObject& object, TweenedProperty property, const TweenRun& except) const;

    std::vector<std::unique_ptr<TweenRun>> runs_;
    std::unordered_multimap<int, TweenRun*> runsOf_;  // by the id of their object
};

inline Tweens& tweens() { return Tweens::current(); }

}  // namespace engine
