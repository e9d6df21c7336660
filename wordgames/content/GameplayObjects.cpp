#include "wordgames/content/GameplayObjects.h"

#include "engine/assets/Assets.h"
#include "engine/audio/SpeakingVoice.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

REGISTER(GameplayObjects);

namespace {

std::shared_ptr<engine::AudioClip> speechIn(const std::string& folder, std::string name) {
    std::ranges::replace(name, ' ', '-');
    std::ranges::replace(name, '/', '-');  // words may have been typed
    const std::string file = "speech/" + folder + "/" + engine::lowerCase(name) + ".ogg";
    return engine::assets().find(file) ? engine::AudioClip::load(file) : nullptr;
}

}  // namespace

std::shared_ptr<engine::AudioClip> spokenWord(const std::string& word) {
    if (const auto recording = speechIn("words", word)) return recording;
    return engine::assets().shared<engine::AudioClip>("typed/" + word,
                                                      [&] { return engine::speak(word, word); });
}

std::shared_ptr<engine::AudioClip> spokenLetter(char32_t letter) {
    return speechIn("letters", engine::toText(letter));
}

const GameplayObject* GameplayObjects::find(const std::string& word) const {
    const auto found = std::ranges::find(objects, word, &GameplayObject::word);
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
