/*
 * Makes a button for each colour and sets colour and size on the brush of surface. Palette and
 * eraser both end in takeColor, which moves the "chosen" mark, while sizes are marked on their
 * own.
 */
#include "wordgames/painting/BrushSettings.h"

#include <array>

#include "engine/ui/Button.h"

namespace Kelvaro {

using namespace engine;

REGISTER(BrushSettings);

void BrushSettings::onStart() {
    // The buttons must exist before ChangeColor(0), which takes child 0 of the container. Colour i
    // is looked up as child i, so the container has to be empty until then.
    PopulateColors();
    ChangeColor(0);
    ChangeBrushSize(2);
}

void BrushSettings::PopulateColors() {
    for (int i = 0; i < std::ssize(colors); ++i) {
        SceneObject& button = buttonTemplate->make(buttonContainer.get());
        button.name = "color" + std::to_string(i);
        button.get<Graphic>()->color = colors[i];
        button.get<Button>()->onClick.connect(*this, [this, i] { ChangeColor(i); });
    }
}

void BrushSettings::ChangeBrushSize(int size) {
    const std::array sizes{brushSizeS, brushSizeM, brushSizeL, brushSizeXL};
    if (size < 0 || size >= std::ssize(sizes)) return;
    surface->brush.size = sizes[size];
    for (int i = 0; i < std::ssize(sizeButtons); ++i) sizeButtons[i]->child("chosen")->setActive(i == size);
}

void BrushSettings::ChangeColor(int i) {
    if (i >= 0 && i < std::ssize(colors)) takeColor(colors[i], buttonContainer->child(i));
}

void BrushSettings::ActivateEraser() { takeColor(Color::white(), eraserButton.get()); }

void BrushSettings::takeColor(Color color, const SceneObject* button) {
    surface->brush.color = color;
    // Buttons are compared, not colours, so a white in the palette isn't marked along with the
    // eraser.
    eraserButton->child("chosen")->setActive(eraserButton.get() == button);
    for (const auto& other : buttonContainer->children())
        other->child("chosen")->setActive(other.get() == button);
    for (const auto& size : sizeButtons) size->child("dot")->get<Graphic>()->color = color;
}

}  // namespace Kelvaro
