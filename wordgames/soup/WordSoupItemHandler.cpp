#include "wordgames/soup/WordSoupItemHandler.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "wordgames/soup/WordSoupManager.h"

namespace Kelvaro {

using namespace engine;

REGISTER(WordSoupItemHandler);

void WordSoupItemHandler::showAsHint() {
    background->color = {0, 1, 0, 1};
    punch();
}

void WordSoupItemHandler::punch() { tween(*background).punchScale({0.15f, 0.15f, 0}, 0.75f); }

// The line

void WordSoupItemHandler::onPointerDown(PointerEvent& event) {
    if (drawnBy_ != nobody || wordSoupManager->isWon()) return;
    drawnBy_ = event.pointer;
    line_ = &wordSoupManager->beginLine(*this);
    follow(event);
}

void WordSoupItemHandler::onDrag(PointerEvent& event) {
    if (event.pointer == drawnBy_) follow(event);
}

/// What is lit is what the child has chosen, also when the finger has gone beyond the grid.
void WordSoupItemHandler::onPointerUp(PointerEvent& event) {
    if (event.pointer != drawnBy_ || object().isDoomed()) return;
    follow(event);
    const Selection chosen = checkLetters;
    dropLine();
    if (!event.isCancelled) wordSoupManager->check(chosen);
}

void WordSoupItemHandler::dropLine() {
    drawnBy_ = nobody;
    if (line_) world().destroy(line_->object());
    select({});
}

/// On the grid the line ends in the middle of a cell, so that an unsteady finger still draws it straight. It
/// begins once the finger has gone half a cell: before that it may be a tap that slips.
void WordSoupItemHandler::follow(const PointerEvent& event) {
    const Vec3 finger = event.pointOn(transform());
    const Vec3 start = pointOnPlane(*event.camera, event.pressPosition, transform());
    const bool isDrawing = glm::distance(finger, start) > get<Box>()->worldBounds().extents.x;
    const WordSoupItemHandler* lastLetter = isDrawing ? cellUnder(finger) : this;
    line_->to = nullptr;
    line_->end = lastLetter ? lastLetter->transform().position() : finger;

    Selection selection = getLetters(Vec2(line_->end));
    if (!checkLetters.empty() && selection.back() == checkLetters.back()) return;
    select(std::move(selection));
    for (const auto& cell : checkLetters) cell->punch();
    tick();
}

/// Another finger's line may lie over the same cells.
void WordSoupItemHandler::select(Selection selection) {
    for (const auto& cell : std::exchange(checkLetters, std::move(selection))) cell->showAsIdle();
    wordSoupManager->showSelections();
}

WordSoupItemHandler* WordSoupItemHandler::cellUnder(Vec3 point) const {
    for (const auto& cell : wordSoupManager->cells)
        if (cell->get<Box>()->area().contains(Vec2(cell->transform().toLocal(point)))) return cell.get();
    return nullptr;
}

WordSoupItemHandler::Selection WordSoupItemHandler::getLetters(Vec2 end) const {
    // Half a cell, a little less: a diagonal passes its neighbours at 0.7 cells.
    const float reach = 0.45f * transform().vectorToWorld({get<Box>()->area().size.x, 0, 0}).x;
    const Vec2 start(transform().position()), way = end - start;
    const auto offsetOf = [&](const auto& cell) { return Vec2(cell->transform().position()) - start; };

    Selection crossed;
    for (const auto& cell : wordSoupManager->cells) {
        const float share = way == Vec2(0) ? 0 : glm::dot(offsetOf(cell), way) / glm::dot(way, way);
        if (glm::distance(offsetOf(cell), way * std::clamp(share, 0.f, 1.f)) <= reach)
            crossed.push_back(cell);
    }
    std::ranges::sort(crossed, {}, [&](const auto& cell) { return glm::length(offsetOf(cell)); });
    return crossed;
}

/// A finger that scribbles is given a rest from the noise.
void WordSoupItemHandler::tick() {
    constexpr int mostTicks = 6;
    if (Time::now < quietUntil_) return;
    if (++audioFrequency > mostTicks) {
        audioFrequency = 0;
        quietUntil_ = Time::now + 0.5;
        return;
    }
    wordSoupManager->pop->pitch = Random::real(0.95f, 1);
    wordSoupManager->pop->play();
}

}  // namespace Kelvaro
