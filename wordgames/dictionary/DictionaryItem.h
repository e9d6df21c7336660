#pragma once

#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"
#include "wordgames/content/GameplayObjects.h"

namespace Kelvaro {

/// A card with a picture and a word that it can say: an entry of the dictionary, a category, or a book.
class DictionaryItem : public engine::Component {
public:
    GameplayObject dictionaryGameplayObject;
    std::shared_ptr<engine::AudioClip> audio;
    engine::Ref<engine::Image> image;
    engine::Ref<engine::Label> text;

    /// Makes a card of that template, named after the word.
    static DictionaryItem& make(const engine::Template& card, engine::SceneObject& parent,
                                GameplayObject word);

    void setupObject();
    void say();

    FIELDS(image, text)
    OPERATIONS(say)
};

}  // namespace Kelvaro
