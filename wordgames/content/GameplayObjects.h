#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/ForgivenContent.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Describe.h"
#include "engine/graphics/Picture.h"

namespace Kelvaro {

/// Its name, or none.
std::shared_ptr<engine::AudioClip> spokenLetter(char32_t letter);

/// A word with its picture and its sound: one line of a word set.
struct GameplayObject {
    std::string word;  // as it is shown and spelled
    std::shared_ptr<engine::Picture> displayImage;
    std::shared_ptr<engine::AudioClip> readName;  // where a set names none: `spokenWord`

    FIELDS(word, displayImage, readName)
};

/// A set of words, a file in "words/".
class GameplayObjects : public engine::ForgivenContent {
public:
    using Texts = std::vector<std::string>;

    std::string text;  // its title
    std::shared_ptr<engine::Picture> image;
    std::vector<GameplayObject> objects;

    /// To sort: the words of the two categories, three each for a round, and a heading for every three.
    /// To connect: the left and the right words of the pairs, and at the first of every three what the
    /// round is about.
    Texts catagoryObjects, catagory2Objects, catagoryNames, catagory2Names;

    /// Picture and sound of a word or heading in those lists, or none. The sound of what a round of pairs
    /// is about tells the child what to do in it.
    const GameplayObject* find(const std::string& word) const;

    void onLoaded() override;

    FIELDS(text, image, objects, catagoryObjects, catagory2Objects, catagoryNames, catagory2Names)
};

}  // namespace Kelvaro
