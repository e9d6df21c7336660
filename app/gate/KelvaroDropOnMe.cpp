/*
 * Takes an answer as a dropped number or as typed digits and sends both through `judge`, which
 * tells the `ParentalWindow` above it the result.
 */
#include "app/gate/KelvaroDropOnMe.h"

#include "app/gate/ParentalWindow.h"
#include "engine/ui/Focus.h"

namespace Kelvaro {

REGISTER(KelvaroDropOnMe);

void KelvaroDropOnMe::onEnable() { showDigits({}); }

/// An adult may type at once, without looking for the place.
void KelvaroDropOnMe::onFrame() {
    if (!engine::focus().holder()) engine::focus().set(this);
}

void KelvaroDropOnMe::dropped(const engine::SceneObject& number) {
    const engine::SceneObject* first = number.child(0);
    if (const auto* label = first ? first->get<engine::Label>() : nullptr) judge(label->text);
}

void KelvaroDropOnMe::textTyped(const std::string& text) {
    constexpr std::size_t longest = 3;
    // Text is taken whole or not at all: after "12", a "3" fits, but "34" would make four digits
    // and is refused entirely.
    if (digits_.size() + text.size() <= longest && text.find_first_not_of("0123456789") == text.npos)
        showDigits(digits_ + text);
}

void KelvaroDropOnMe::keyPressed(const engine::KeyStroke& stroke) {
    // Return on an empty field must not be judged, or it would count as a mistake.
    if (digits_.empty()) return;
    if (stroke.key == "backspace") showDigits(digits_.substr(0, digits_.size() - 1));
    if (stroke.key == "return") judge(digits_);
}

void KelvaroDropOnMe::judge(const std::string& given) {
    // The window switches this off while the gate rests and after a mistake; answers are then
    // ignored.
    if (!checkIfDroppedObjectMatchesAnswer) return;
    // Compared before the digits are cleared, since `given` may refer to `digits_` itself. The
    // comparison is by text, so "016" doesn't match "16".
    const bool isRight = given == answer;
    showDigits({});
    if (!isRight) onWrong();
    if (auto* window = object().getAbove<ParentalWindow>()) window->answered(isRight);
}

void KelvaroDropOnMe::showDigits(std::string digits) {
    digits_ = std::move(digits);
    if (typed) typed->text = digits_.empty() ? "?" : digits_;
}

}  // namespace Kelvaro
