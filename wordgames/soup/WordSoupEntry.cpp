/*
 * Fills a list entry with a word's text, picture and sound, and later fades the text and shows a
 * mark once it is found; show must come before say, which needs its narrator.
 */
#include "wordgames/soup/WordSoupEntry.h"

#include "engine/text/Characters.h"
#include "wordgames/host/Furniture.h"

namespace Kelvaro {

REGISTER(WordSoupEntry);

void WordSoupEntry::show(const GameplayObject& word, Narrator& narrator) {
    object().name = "entry_" + word.word;
    text->text = engine::upperCase(word.word);  // as in the soup
    image->picture = word.displayImage;
    image->object().setActive(word.displayImage != nullptr);
    spoken_ = word.readName;
    narrator_ = &narrator;
}

void WordSoupEntry::showAsFound() {
    text->color = {1, 1, 1, 100 / 255.f};
    doneMark->show();
    popUp(*doneMark);
}

}  // namespace Kelvaro
