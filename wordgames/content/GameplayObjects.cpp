/*
 * Looks up words in a set and prepares the set after loading. The lists and the objects pass
 * through the same `composed`, because `find` compares texts exactly.
 */
#include "wordgames/content/GameplayObjects.h"

#include "engine/text/Characters.h"
#include "shared/Speech.h"

namespace Kelvaro {

REGISTER(GameplayObjects);

std::shared_ptr<engine::AudioClip> spokenLetter(char32_t letter) {
    return recordingOf("letters", engine::toText(letter));
}

const GameplayObject* GameplayObjects::find(const std::string& word) const {
    const auto found = std::ranges::find(objects, word, &GameplayObject::word);
    // Of duplicates the first wins. The pointer leads into `objects`, so changing that list can
    // invalidate it.
    return found == objects.end() ? nullptr : &*found;
}

void GameplayObjects::onLoaded() {
    for (Texts* texts : {&catagoryObjects, &catagory2Objects, &catagoryNames, &catagory2Names})
        for (std::string& word : *texts) word = engine::composed(word);
    for (GameplayObject& object : objects) {
        object.word = engine::composed(object.word);
        if (!object.readName) object.readName = spokenWord(object.word);
    }
}

}  // namespace Kelvaro
