#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace Kelvaro {

/// Fits a scene of characters to the shape of the screen.
class ScalingScript : public engine::Component {
public:
    /// A screen as it was seen.
    struct ScreenData {
        float dpi = 0;
        int width = 0, height = 0;  // pixels

        void SetData(float newDpi, int newWidth, int newHeight) { *this = {newDpi, newWidth, newHeight}; }
        /// What the main camera would see on it.
        engine::Bounds GetScreenDataWorldBounds() const;
        bool operator==(const ScreenData&) const = default;
    };

    bool scaleTowardsMiddleX = false, scaleTowardsMiddleY = false;
    bool oneToOneScale = false;  // by the shape of the screen against the one it was made for
    bool useLandscape = false;   // made for 4:3 instead of 3:4
    bool scaleCharacter = true;
    engine::Ref<engine::SceneObject> background;
    engine::Ref<engine::SceneObject> characterCanvasPanel;  // `visibleArea` has to fit into it
    engine::Ref<engine::SceneObject> visibleArea;
    ScreenData lastScreenData;

    /// Scales anew, one frame later.
    void setWidthAndHeight() { run(scaleNextFrame()); }
    void ScaleAfterStart();
    void ScaleBackground();
    void ScaleLandscape();
    /// Moves the object so that the visible area lies on the middle of the panel, and gives the
    /// scale at which it fits.
    engine::Vec3 ScaleCharacterBackground();
    /// What the main camera sees.
    static engine::Bounds OrthographicBounds();
    void LoadScreenResolution();
    void SaveScreenResolution() { lastScreenData = {}; }

    void onStart() override { setWidthAndHeight(); }

    FIELDS(scaleTowardsMiddleX, scaleTowardsMiddleY, oneToOneScale, useLandscape, scaleCharacter, background,
           characterCanvasPanel, visibleArea)
    OPERATIONS(setWidthAndHeight)

private:
    engine::Routine scaleNextFrame();
};

}  // namespace Kelvaro

template <>
struct std::hash<Kelvaro::ScalingScript::ScreenData> {
    std::size_t operator()(const Kelvaro::ScalingScript::ScreenData& data) const {
        return std::hash<float>()(data.dpi) ^ (std::hash<int>()(data.width) << 2) ^
               (std::hash<int>()(data.height) >> 2);
    }
};
