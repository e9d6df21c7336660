#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/ContentAsset.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Describe.h"
#include "engine/graphics/Picture.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

/// A picture book, a file in "books/" that `tools/books.py` makes.
class BookSO : public engine::ContentAsset {
public:
    /// What belongs to one picture. It begins a page, and takes more where the letters are too large for one.
    struct Passage {
        std::string text;
        double readFrom = 0;  // seconds into the reading

        FIELDS(text, readFrom)
    };

    std::string title;
    std::shared_ptr<engine::AudioClip> spokenTitle, reading;
    std::shared_ptr<engine::Picture> cover;
    engine::Color color;
    std::shared_ptr<engine::Template> pictures;  // a child for each passage
    std::vector<Passage> passages;

    FIELDS(title, spokenTitle, reading, cover, color, pictures, passages)
};

}  // namespace Kelvaro
