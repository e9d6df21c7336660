#include "wordgames/spelling/modes/SpellingGameMode.h"

#include "engine/text/Characters.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

using namespace engine;

namespace {

constexpr float stagger = 0.06f;     // seconds from one item's movement to the next one's
constexpr float longestWait = 0.5f;  // seconds, however many items there are

}  // namespace

SpellingGameItem& SpellingGameMode::addItem(const Template& itemTemplate, SceneObject& parent,
                                            const std::string& name) {
    SceneObject& place = parent.addChild("place");
    SceneObject& made = itemTemplate.make(&place);
    made.name = name;
    place.add<Box>().size = made.get<Box>()->size;
    SpellingGameItem& item = *made.get<SpellingGameItem>();
    item.popIn(std::min(stagger * float(place.siblingIndex()), longestWait));
    return item;
}

SpellingGameItem* SpellingGameMode::nearest(const Items& targets, Vec3 point) {
    float reach = 60;  // canvas units
    SpellingGameItem* found = nullptr;
    for (auto& target : targets) {
        const float distance = target->distanceTo(point);
        if (distance == 0) return target.get();
        if (!target->acceptsDrag || distance > reach) continue;
        reach = distance;
        found = target.get();
    }
    return found;
}

bool SpellingGameMode::tradeFor(char32_t letter, SpellingGameItem& item, const Items& items) {
    const auto twin = std::ranges::find_if(items, [&](const auto& other) {
        return !other->isDone() && other->letter == letter &&
               lowerCase(other->text()) == lowerCase(item.text());
    });
    if (twin == items.end()) return false;
    std::swap(item.letter, (*twin)->letter);
    return true;
}

void SpellingGameMode::hopAll(const Items& items) {
    for (std::size_t i = 0; i < items.size(); ++i) items[i]->hop(0.2f + stagger * float(i));
}

}  // namespace Kelvaro
