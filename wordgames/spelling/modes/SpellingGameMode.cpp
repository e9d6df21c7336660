/*
 * Gives the games their shared handling of items: making them in places of their own, finding the
 * one under a finger, trading letters between lookalikes and moving them in a wave. Nothing is
 * stored here; the helpers work on the lists that a game passes in.
 */
#include "wordgames/spelling/modes/SpellingGameMode.h"

#include "engine/text/Characters.h"
#include "engine/ui/Box.h"
#include "engine/ui/PlaceUnder.h"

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
    // The fourth item waits 0.18 seconds; from the tenth on, 0.54 and more are cut to 0.5.
    item.popIn(std::min(stagger * float(place.siblingIndex()), longestWait));
    return item;
}

SpellingGameItem* SpellingGameMode::nearest(const Items& targets, Vec3 point) {
    constexpr float reach = 60;  // canvas units
    auto found = placeUnder(point, targets, [](const auto& target) { return &target->object(); });
    const auto open = [](const auto& target) { return target->acceptsDrag ? &target->object() : nullptr; };
    // Only this second search skips targets that accept nothing, so a direct hit on a filled one
    // is still returned and callers must check it.
    if (!found) found = placeUnder(point, targets, open, reach);
    return found ? found->get() : nullptr;
}

bool SpellingGameMode::tradeFor(char32_t letter, SpellingGameItem& item, const Items& items) {
    const auto twin = std::ranges::find_if(items, [&](const auto& other) {
        return !other->isDone() && other->letter == letter &&
               lowerCase(other->text()) == lowerCase(item.text());
    });
    if (twin == items.end()) return false;
    // Both letters stay in play, so each target still has as many matching items as before.
    std::swap(item.letter, (*twin)->letter);
    return true;
}

void SpellingGameMode::hopAll(const Items& items) {
    for (std::size_t i = 0; i < items.size(); ++i) items[i]->hop(0.2f + stagger * float(i));
}

}  // namespace Kelvaro
