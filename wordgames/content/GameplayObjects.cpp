#include "wordgames/content/GameplayObjects.h"

#include "engine/assets/Assets.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

REGISTER(GameplayObjects);

const GameplayObject* GameplayObjects::find(const std::string& word) const {
    const auto found = std::ranges::find(objects, word, &GameplayObject::word);
    return found == objects.end() ? nullptr : &*found;
}

void GameplayObjects::onLoaded() {
    for (Texts* texts : {&catagoryObjects, &catagory2Objects, &catagoryNames, &catagory2Names})
        for (std::string& word : *texts) word = engine::composed(word);
    for (GameplayObject& object : objects) {
        object.word = engine::composed(object.word);
        std::string file = "speech/words/" + object.word + ".ogg";
        std::ranges::replace(file, ' ', '-');
        if (!object.readName && engine::assets().find(file)) object.readName = engine::AudioClip::load(file);
    }
}

}  // namespace Kelvaro
