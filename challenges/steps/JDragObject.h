#pragma once

#include "challenges/steps/JChallenge.h"
#include "engine/text/Label.h"

namespace Kelvaro {

class JScene;

/// What a child takes from the shelf or the pencils: an item, a form, a pencil, a word. A number
/// card is tapped instead. One is carried at a time, whatever the other fingers do.
class JDragObject : public engine::Component {
public:
    JActions jActionKind = JActions::DragToolbarItem;
    JActions jSecActionKind = JActions::None;  // `Count` for number cards, `ColorFree` for pencils
    bool fixX = false, fixY = false;           // it keeps that coordinate while it is dragged
    bool draggable = true;
    bool hideAfterCorrectDrag = false;
    engine::Color color;                              // of a pencil
    std::shared_ptr<engine::Picture> originalSprite;  // of an item or a number
    std::shared_ptr<engine::AudioClip> spokenName;    // or none

    // Of a word label.
    std::string word;
    int wordNr = 0;
    bool itemPlaced = false;

    bool isNumberCard() const { return jSecActionKind == JActions::Count; }
    /// As if it were let go where it is.
    Drop asDrop() const;
    void returnToInitialPosition();
    void SetObjectPosition(engine::Vec2 point);
    /// Says its name, unless listening is off.
    void playAudioClip();

    void onStart() override;
    void onPointerUp(engine::PointerEvent& event) override;
    void onBeginDrag(engine::PointerEvent& event) override;
    void onDrag(engine::PointerEvent& event) override;
    void onEndDrag(engine::PointerEvent& event) override;
    void onLateFrame() override;

    FIELDS(jActionKind, jSecActionKind, fixX, fixY, draggable, hideAfterCorrectDrag, color, originalSprite,
           spokenName)

private:
    bool mayAct() const;
    /// Whether it was right.
    bool handIn();

    engine::Ref<JScene> jScene;
    bool dragging = false;
    engine::Vec2 finger_{0};  // in the world
    engine::Ref<engine::SceneObject> home_;
    engine::Vec3 initialPosition{0}, initialScale{1};
    float initialAngle = 0;
};

}  // namespace Kelvaro
