#pragma once

#include "challenges/steps/JChallenge.h"
#include "engine/text/Label.h"
#include "engine/ui/Carried.h"

namespace Kelvaro {

class JScene;

/// What a child takes from the shelf or the pencils: an item, a form, a pencil, a word. A number
/// card is tapped instead. One is carried at a time, whatever the other fingers do.
class JDragObject : public engine::Carried {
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

    JDragObject() { secondsHome = 0; }
    bool isNumberCard() const { return jSecActionKind == JActions::Count; }
    /// As if it were let go where it is.
    Drop asDrop() const;
    void returnToInitialPosition();
    void SetObjectPosition(engine::Vec2 point);
    /// Says its name, unless listening is off.
    void playAudioClip();

    void onStart() override;
    void onClick(engine::PointerEvent& event) override;

    FIELDS(jActionKind, jSecActionKind, fixX, fixY, draggable, hideAfterCorrectDrag, color, originalSprite,
           spokenName)

protected:
    Carried* taken() override { return !isNumberCard() && mayAct() ? this : nullptr; }
    void lifted() override;
    void follow(engine::Vec3 point) override { SetObjectPosition(engine::Vec2(point)); }
    void letGo(engine::Vec3 point) override;
    void putDown() override;

private:
    bool mayAct() const;
    /// Whether it was right.
    bool handIn();

    engine::Ref<JScene> jScene;
};

}  // namespace Kelvaro
