#pragma once

#include "courses/musicians/CharacterScript.h"
#include "engine/audio/AudioSource.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Gives a musician that one of its slider's items which is nearest to the middle of the screen.
class MonitorItemInMiddle : public engine::Component {
public:
    /// A slider of accessories: its first item is none, the next is `firstItemNr` of this category. -1 for
    /// instruments.
    int catagoryNr = -1, firstItemNr = 1;
    engine::Ref<engine::AudioSource> sliderNewSelectionSound;
    engine::Ref<Narrator> narrator;
    Narrator::Clip lockedSpeech;  // how to come by what is still locked

    /// The slider goes to what that one has already, so that looking changes nothing.
    void setMiddleCharacter(CharacterScript& musician);
    void changeObject(engine::SceneObject& newObjectClosestToMiddle);

    void onFrame() override;
    void onDisable() override { keep(); }
    /// A tapped item slides to the middle, unless it is locked.
    void onClick(engine::PointerEvent& event) override;

    FIELDS(catagoryNr, firstItemNr, sliderNewSelectionSound, narrator, lockedSpeech)

private:
    int itemNrOf(const engine::SceneObject& item) const;
    bool isInUse(const engine::SceneObject& item) const;
    void mark(engine::SceneObject& item);
    void slideTo(const engine::SceneObject& item, float duration);
    void refuse(const engine::SceneObject& item);
    void keep();

    engine::Ref<CharacterScript> middleCharacter;
    engine::Ref<engine::SceneObject> objectClosestToMiddle;
    bool isTriedOn_ = false;  // and not saved yet
    float place_ = 0;         // in the frame before
};

}  // namespace Kelvaro
