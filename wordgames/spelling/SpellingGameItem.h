#pragma once

#include <string>

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"
#include "engine/ui/Carried.h"
#include "engine/ui/Image.h"
#include "wordgames/content/GameplayObjects.h"

namespace Kelvaro {

class SpellingGameManager;

/// What a child touches in the spelling game: a box or a tile, a heading, a word to connect, the picture.
/// Each squashes and says its name under a finger. A tile follows the finger and, unless the manager
/// finds it a new place, flies back to the object that it stands in.
class SpellingGameItem : public engine::Carried {
public:
    char32_t letter = 0;  // what belongs together has the same one
    bool canDrag = false;
    bool acceptsDrag = true;  // a tile may still be put there
    bool connect = false;     // a drag draws a line from it
    std::shared_ptr<engine::AudioClip> spoken;
    engine::Ref<SpellingGameManager> manager;  // the one above it

    engine::Ref<engine::SceneObject> body;  // all that is seen of it
    engine::Ref<engine::RoundedBox> backgroundImage, foreGroundImage;
    engine::Ref<engine::Label> textChar;
    engine::Color selectColor, doneColor;

    // Not every kind has these.

    engine::Ref<engine::Image> image;
    engine::Ref<engine::Label> hintText;  // hidden with the object above it
    engine::Ref<engine::SceneObject> doneMark;
    engine::Ref<engine::SceneObject> dropArea;  // holds the places for sorted tiles

    /// Without a picture the word takes the whole item.
    void show(const GameplayObject& word);
    const std::string& text() const { return textChar->text; }

    bool isDone() const { return isDone_; }
    void setAsSelected() { foreGroundImage->color = selectColor; }
    void deselect() { foreGroundImage->color = engine::Color::white(); }
    void setAsDone();

    // Movements; delays are in seconds.

    void popIn(float delay);
    void hop(float delay = 0);
    void wobble();
    /// Flies there, and can't be dragged any more.
    void settleIn(engine::SceneObject& place);

    /// Squashes, and says its name.
    void respond();
    void itemButtonTap();

    void onCreate() override;
    void onPointerDown(engine::PointerEvent&) override { respond(); }
    void onClick(engine::PointerEvent&) override { itemButtonTap(); }

    FIELDS(canDrag, connect, body, backgroundImage, foreGroundImage, textChar, selectColor, doneColor, image,
           hintText, doneMark, dropArea)
    OPERATIONS(itemButtonTap)

protected:
    Carried* taken() override { return canDrag || connect ? this : nullptr; }
    engine::SceneObject* layer() const override;
    void follow(engine::Vec3 point) override;
    void letGo(engine::Vec3 point) override;
    void putDown() override;

private:
    bool isDone_ = false;
};

}  // namespace Kelvaro
