#pragma once

#include <optional>
#include <string>

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"
#include "engine/ui/Carried.h"

namespace Kelvaro {

class SentenceGameManager;

/// A word of the sentence game: a tile in the pool, or a slot in the bar that takes one.
class SentenceGameSlot : public engine::Carried {
public:
    bool canDrag = false;                   // a tile; else a slot
    engine::Ref<engine::SceneObject> body;  // all that is seen of it
    engine::Ref<engine::RoundedBox> foregroundImage;
    engine::Ref<engine::Label> textField;
    engine::Color emptyColor, inkColor;

    engine::Ref<SentenceGameManager> manager;
    std::string word;                        // that it shows, and says when it is touched; or none
    engine::Ref<SentenceGameSlot> lastWord;  // the tile that a slot holds
    int slotIndex = 0;

    void makeTile(const std::string& itsWord);
    void makeSlot(int index);

    /// Takes the tile out of the pool; the one that it held goes back there.
    void hold(SentenceGameSlot& tile);
    void resetSlot();
    void showHint(const std::string& rightWord, engine::Color color);

    void onCreate() override;
    void onPointerDown(engine::PointerEvent&) override;
    void onClick(engine::PointerEvent&) override;

    FIELDS(body, foregroundImage, textField, emptyColor, inkColor)

protected:
    /// A drag that begins on a slot takes its word along.
    Carried* taken() override;
    engine::SceneObject* layer() const override;
    void follow(engine::Vec3 point) override;
    void letGo(engine::Vec3 point) override;

private:
    float widthOf(const std::string& itsWord) const;
    /// With the sentence's mark, in the last slot.
    std::string ended(const std::string& text) const;
    void showEmpty();

    float plainWidth_ = 0;  // without a letter
    /// Around the slot out of which a finger takes this tile, as it was then; none once the finger has left.
    std::optional<engine::Bounds> tapArea_;
};

}  // namespace Kelvaro
