#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/ui/painting/PaintSurface.h"

namespace Kelvaro {

/// The toolbar of the painting: colours, four sizes, eraser, undo and a new sheet. What is in use stands out.
class BrushSettings : public engine::Component {
public:
    float brushSizeS = 12, brushSizeM = 32, brushSizeL = 72, brushSizeXL = 160;
    engine::Ref<engine::PaintSurface> surface;
    std::vector<engine::Color> colors;
    engine::Ref<engine::SceneObject> buttonContainer;
    std::shared_ptr<engine::Template> buttonTemplate;
    /// Each of these, like a colour's button, has a child "chosen"; those of the sizes also a "dot".
    std::vector<engine::Ref<engine::SceneObject>> sizeButtons;
    engine::Ref<engine::SceneObject> eraserButton;

    /// From 0 to 3.
    void ChangeBrushSize(int size);
    void ChangeColor(int i);
    void ActivateEraser();
    void OnUndo() { surface->undo(); }
    void TakeNewSheet() { surface->clear(); }

    void onStart() override;

    FIELDS(brushSizeS, brushSizeM, brushSizeL, brushSizeXL, surface, colors, buttonContainer, buttonTemplate,
           sizeButtons, eraserButton)
    OPERATIONS(ChangeBrushSize, ChangeColor, ActivateEraser, OnUndo, TakeNewSheet)

private:
    void PopulateColors();
    void takeColor(engine::Color color, const engine::SceneObject* button);
};

}  // namespace Kelvaro
