#pragma once

#include <vector>

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"

namespace Kelvaro {

class WordSoupManager;

/// A cell of the soup. It follows the line that is drawn from it, and hands the manager the letters below.
class WordSoupItemHandler : public engine::Component {
public:
    using Selection = std::vector<engine::Ref<WordSoupItemHandler>>;  // nearest first

    engine::Ref<engine::Label> textField;
    engine::Ref<engine::RoundedBox> background;  // its colour tells the cell's state
    engine::Ref<WordSoupManager> wordSoupManager;
    char32_t letter = 0;  // in lower case

    void showAsIdle() { background->color = originalColor; }
    void showAsHint();
    void punch();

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
    void tick();

    engine::Color originalColor;
    int drawnBy_ = nobody;  // that pointer
    Selection checkLetters;
    int audioFrequency = 0;  // ticks since the last quiet time
    double quietUntil_ = 0;  // seconds of game time
};

}  // namespace Kelvaro
