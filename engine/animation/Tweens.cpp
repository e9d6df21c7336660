/*
 * Owns the running tweens and gives them their turn once a frame. A run stands in two places:
 * runs_ owns it in the order of adding, and runsOf_ finds it by its object's id. Stopping or
 * failing merely marks a run as over; step() takes marked runs out of both at its end, so a call
 * inside a tween may stop others or add new ones.
 */
#include "engine/animation/Tweens.h"

#include "engine/animation/TweenRun.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"

namespace engine {

Tweens::Tweens() = default;
Tweens::~Tweens() = default;

Tween Tweens::add(SceneObject& object) {
    TweenRun& run = *runs_.emplace_back(std::make_unique<TweenRun>(object));
    runsOf_.emplace(object.id(), &run);
    return Tween(run);
}

void Tweens::step() {
    // Whatever a call adds now has its first turn in the next frame.
    const std::size_t count = runs_.size();
    // By index, since a call may add a run and move the vector's storage; the run itself stays
    // where it is on the heap.
    for (std::size_t i = 0; i < count; ++i) {
        TweenRun& run = *runs_[i];
        try {
            if (!run.object)
                run.isOver = true;
            else if (!run.isPaused && !run.isOver)
                run.step();
        } catch (const std::exception& error) {
            run.isOver = true;
            logException("a tween of " + run.object->path(), error);
        }
    }
    // The index goes first: its test looks into the runs, which the next line destroys.
    std::erase_if(runsOf_, [](auto& run) { return run.second->isOver; });
    std::erase_if(runs_, [](auto& run) { return run->isOver; });
}

TweenRun* Tweens::changing(const SceneObject& object, TweenedProperty property,
                           const TweenRun& except) const {
    // None never clashes, so such motions may overlap freely on one object.
    if (property == TweenedProperty::None) return nullptr;
    const auto [first, end] = runsOf_.equal_range(object.id());
    for (auto run = first; run != end; ++run)
        if (run->second != &except && run->second->isChanging(property)) return run->second;
    return nullptr;
}

void Tweens::pause(const SceneObject& object) {
    for (auto& run : runs_)
        if (run->object == &object) run->isPaused = true;
}

void Tweens::resume(const SceneObject& object) {
    for (auto& run : runs_)
        if (run->object == &object) run->isPaused = false;
}

void Tweens::rewind(const SceneObject& object) {
    // The latest first: each gives back what it found.
    for (auto run = runs_.rbegin(); run != runs_.rend(); ++run)
        if ((*run)->object == &object && !(*run)->isOver) (*run)->rewind();
}

void Tweens::stop(const SceneObject& object) {
    for (auto& run : runs_)
        if (run->object == &object) run->isOver = true;
}

}  // namespace engine
