/*
 * Fills a card made from a template with a word's picture, text and sound. The word has to be
 * stored before setupObject, which reads it from there. say stays silent when the world has no
 * Narrator.
 */
#include "wordgames/dictionary/DictionaryItem.h"

#include "engine/scene/World.h"
#include "shared/Narrator.h"

namespace Kelvaro {

REGISTER(DictionaryItem);

DictionaryItem& DictionaryItem::make(const engine::Template& card, engine::SceneObject& parent,
                                     GameplayObject word) {
    auto& item = *card.make(&parent).get<DictionaryItem>();
    item.object().name = word.word;
    item.dictionaryGameplayObject = std::move(word);
    item.setupObject();
    return item;
}

void DictionaryItem::setupObject() {
    image->picture = dictionaryGameplayObject.displayImage;
    text->text = dictionaryGameplayObject.word;
    audio = dictionaryGameplayObject.readName;
}

void DictionaryItem::say() {
    if (auto* voice = engine::world().find<Narrator>()) voice->say(audio);
}

}  // namespace Kelvaro
