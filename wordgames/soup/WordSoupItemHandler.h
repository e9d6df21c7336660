#pragma once

#include <vector>

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"

namespace Kelvaro {

class ConnectLine;
class WordSoupManager;

/// A cell of the soup. It follows the line that a finger draws from it, and hands the manager the letters
/// below. Each finger draws its own.
class WordSoupItemHandler : public engine::Component {
public:
    using Selection = std::vector<engine::Ref<WordSoupItemHandler>>;  // nearest first

    engine::Ref<engine::Label> textField;
    engine::Ref<engine::RoundedBox> background;  // its colour tells the cell's state
    engine::Ref<WordSoupManager> wordSoupManager;
    char32_t letter = 0;  // in lower case

    void showAsIdle() { background->color = originalColor; }
    void showAsSelected() { background->color = {1, 1, 1, 100 / 255.f}; }
    void showAsHint();
    void punch();
    /// Those under the line that is being drawn from it.
    const Selection& selection() const { return checkLetters; }
    /// Takes its line away, if there is one.
    void dropLine();

    void onCreate() override { originalColor = background->color; }
    void onPointerDown(engine::PointerEvent& event) override;
    void onDrag(engine::PointerEvent& event) override;
    void onPointerUp(engine::PointerEvent& event) override;

    FIELDS(textField, background)

private:
    static constexpr int nobody = -1;

    /// None beside the grid.
    WordSoupItemHandler* cellUnder(engine::Vec3 point) const;
    Selection getLetters(engine::Vec2 end) const;
    void follow(const engine::PointerEvent& event);
    void select(Selection selection);
    void tick();

    engine::Color originalColor;
    int drawnBy_ = nobody;  // that pointer
    engine::Ref<ConnectLine> line_;
    Selection checkLetters;
    int audioFrequency = 0;  // ticks since the last quiet time
    double quietUntil_ = 0;  // seconds of game time
};

}  // namespace Kelvaro
