/*
 * Before drawing, finds the font size that each fitting label would have by itself and limits all
 * of one object name to the smallest. Results are kept per label and worked out anew when its text
 * or room changes.
 */
#include "engine/ui/SameTextSize.h"

#include <algorithm>
#include <map>

namespace engine {

REGISTER(SameTextSize);

void SameTextSize::onBeforeDraw() {
    std::erase_if(texts_, [](const Text& text) { return !text.label; });
    std::map<std::string_view, float> smallest;
    const std::vector<Label*> labels = object().getAll<Label>();
    for (Label* label : labels) {
        if (!label->fitsBox || label->text.empty()) continue;
        Text& text = recordOf(*label);
        if (const Rect area = label->area(); text.fitted != label->text || text.room != area.size) {
            TextStyle alone = *label;
            // The label's own field already holds the shared limit; measuring with that would keep
            // the text from growing again.
            alone.largestSize = text.ownLargest;
            text.size = TextLayout(alone, area).fontSize();
            text.fitted = label->text;
            text.room = area.size;
        }
        float& size = smallest.try_emplace(label->object().name, text.size).first->second;
        size = std::min(size, text.size);
    }
    for (Label* label : labels)
        if (const auto size = smallest.find(label->object().name); label->fitsBox && size != smallest.end())
            label->largestSize = size->second;
}

// Must first see a label before its largestSize is overwritten, as that is recorded as its own.
// The reference holds only until another record is added.
SameTextSize::Text& SameTextSize::recordOf(Label& label) {
    const auto known =
        std::ranges::find_if(texts_, [&](const Text& text) { return text.label.get() == &label; });
    return known != texts_.end() ? *known : texts_.emplace_back(Text{&label, label.largestSize});
}

}  // namespace engine
