#pragma once

#include "engine/text/Label.h"

namespace engine {

/// Texts that fit themselves to their boxes, below this object, are all as small as the longest of them has
/// to be. Only those of one name are compared, such as the titles of a row of cards.
class SameTextSize final : public Component {
public:
    void onBeforeDraw() override;

private:
    struct Text {
        Ref<Label> label;
        float ownLargest;  // as its scene has it
        std::string fitted;
        Vec2 room{0};
        float size = 0;  // that it would have by itself
    };

    Text& recordOf(Label& label);

    std::vector<Text> texts_;  // also those that are elsewhere for a while, such as in a child's hand
};

}  // namespace engine
