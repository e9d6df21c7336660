#pragma once

#include <string>

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"

namespace Kelvaro {

class SentenceGameManager;

/// A word of the sentence game: a tile in the pool, or a slot in the bar that takes one.
class SentenceGameSlot : public engine::Component {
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
    /// A drag that begins on a slot takes its word along.
    void onBeginDrag(engine::PointerEvent& event) override;
    void onDrag(engine::PointerEvent& event) override;
    void onEndDrag(engine::PointerEvent& event) override;

    FIELDS(body, foregroundImage, textField, emptyColor, inkColor)

private:
    float widthOf(const std::string& itsWord) const;
    bool isLastSlot() const;
    void showEmpty();
    void lift();
    void letGo(const engine::PointerEvent& event);

    float plainWidth_ = 0;                    // without a letter
    engine::Ref<engine::SceneObject> place_;  // of a tile in the pool, which stays while the tile is away
    engine::Ref<SentenceGameSlot> dragged_;   // the tile itself, or the one that was taken out of a slot
};

}  // namespace Kelvaro
