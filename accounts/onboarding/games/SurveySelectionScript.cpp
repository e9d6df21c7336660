#include <span>

#include "app/ui/ButtonLayoutScript.h"
#include "engine/text/Label.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// Rows of answers, one to choose in each. A row opens when the one before has been answered.
class SurveySelectionScript : public engine::Component {
public:
    std::vector<int> rowIndex;  // the first button of each row, and at last the number of buttons
    /// Each with an `Image`, a `ButtonLayoutScript`, and its label as first child.
    std::vector<engine::Ref<engine::Button>> buttons;

    void activateButton(int buttonNr) {
        const int chosenRow = int(std::ranges::upper_bound(rowIndex, buttonNr) - rowIndex.begin()) - 1;
        UnselectRow(chosenRow);
        ActivateRow(chosenRow + 1);
        showChosen(*buttons.at(buttonNr), true);
    }
    void UnselectRow(int nr) {
        for (const auto& button : row(nr)) showChosen(*button, false);
    }
    void ActivateRow(int nr) { setRowOpen(nr, true); }

    void onStart() override {
        for (int nr = 1; nr < std::ssize(rowIndex); ++nr) setRowOpen(nr, false);
    }

    FIELDS(rowIndex, buttons)
    OPERATIONS(activateButton)

private:
    /// Empty where there is no such row.
    std::span<const engine::Ref<engine::Button>> row(int nr) const {
        if (nr < 0 || nr + 1 >= std::ssize(rowIndex)) return {};
        return std::span(buttons).subspan(rowIndex[nr], rowIndex[nr + 1] - rowIndex[nr]);
    }

    void setRowOpen(int nr, bool isOpen) const {
        for (const auto& button : row(nr)) {
            const auto& looks = *button->get<ButtonLayoutScript>();
            button->interactable = isOpen;
            button->object().child(0)->get<engine::Label>()->color =
                isOpen ? looks.textColorSelected : looks.textColorUnselected;
        }
    }

    static void showChosen(const engine::Button& button, bool isChosen) {
        const auto& looks = *button.get<ButtonLayoutScript>();
        button.get<engine::Image>()->picture = isChosen ? looks.buttonSelected : looks.buttonUnselected;
    }
};
REGISTER(SurveySelectionScript);

}  // namespace Kelvaro
