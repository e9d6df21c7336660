#pragma once

#include "engine/text/Label.h"
#include "engine/ui/Image.h"
#include "shared/Narrator.h"
#include "wordgames/content/GameplayObjects.h"

namespace Kelvaro {

/// A word on the list beside the soup. It says itself when it is tapped.
class WordSoupEntry : public engine::Component {
public:
    engine::Ref<engine::Label> text;
    engine::Ref<engine::Image> image;
    engine::Ref<engine::SceneObject> doneMark;

    void show(const GameplayObject& word, Narrator& narrator);
    void showAsFound();
    void say() { narrator_->say(spoken_); }

    FIELDS(text, image, doneMark)
    OPERATIONS(say)

private:
    engine::Ref<Narrator> narrator_;
    Narrator::Clip spoken_;
};

}  // namespace Kelvaro
