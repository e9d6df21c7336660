/*
 * Supplies games with the steps of a round: drawing numbers, fetching the content at those places,
 * checking an answer and showing pictures on the option buttons. Numbers drawn from a pool of
 * places can go to the pickers, and the pictures picked can go on to the buttons. Nothing is
 * remembered between calls, so the caller hands in what was used last. Objects of the scene are
 * looked up by their tag anew with each call.
 */
#include "courses/musicians/GameHelper.h"

#include <strings.h>

#include <cmath>
#include <numeric>

#include "engine/core/Contains.h"
#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"

namespace Kelvaro::Util {

using engine::contains;
using engine::SceneObject;

namespace {

template <class T>
std::vector<T> pick(const GameHelper::Numbers& indices, const std::vector<T>& all) {
    // The result keeps the order and the repeats of the indices: 2, 0, 2 gives the third, the
    // first and the third entry. `at` throws for an index outside the list, a negative one
    // included, as that becomes a huge unsigned number.
    std::vector<T> picked;
    for (const int index : indices) picked.push_back(all.at(std::size_t(index)));
    return picked;
}

void showOptions(const GameHelper::Sprites& sprites, std::optional<engine::Image::Type> type) {
    if (sprites.empty()) return GameHelper::hideAllPlayerOptionButtons();
    const auto options = GameHelper::findAllPlayerOptionButtons();
    // Buttons beyond the last picture stay as they are, so after a round with more choices the
    // caller hides them first.
    for (std::size_t i = 0; i < std::min(options.size(), sprites.size()); ++i) {
        if (auto* image = options[i]->get<engine::Image>()) {
            image->picture = sprites[i];
            // Without a given type the image keeps the one it has.
            image->type = type.value_or(image->type);
            image->setEnabled(true);
        }
        if (auto* button = options[i]->get<engine::Button>()) {
            button->interactable = true;
            button->setEnabled(true);
        }
    }
}

}  // namespace

// Lists

int GameHelper::realContentCountOfSpriteArray(const Sprites& sprites) {
    // With no gap `find` stops at the end, which gives the full size; picture, picture, gap,
    // picture gives 2.
    return int(std::find(sprites.begin(), sprites.end(), nullptr) - sprites.begin());
}

GameHelper::Sprites GameHelper::getCertainSpritesFromArray(const Numbers& indices, const Sprites& sprites) {
    return pick(indices, sprites);
}

std::vector<std::string> GameHelper::getCertainNotationSvgFromArray(const Numbers& indices,
                                                                    const std::vector<std::string>& texts) {
    return pick(indices, texts);
}

// Rounds

GameHelper::Numbers GameHelper::chooseNonRandomlyFromPool(int count, const Numbers&, int startFrom) {
    Numbers chosen(std::size_t(std::max(count, 0)));
    std::iota(chosen.begin(), chosen.end(), startFrom);
    return chosen;
}

GameHelper::Numbers GameHelper::chooseRandomlyFromPool(int count, const Numbers& pool,
                                                       const Numbers& lastUsedPool) {
    if (count > 0 && pool.empty()) throw std::invalid_argument("there is nothing to choose from");
    Numbers left = pool;
    for (const int used : lastUsedPool) {
        // An entry goes only while more than `count` plus all those used last remain. With a pool
        // of 1 to 5, a count of 2 and 1, 2 used last, 1 goes as 5 > 4, but 2 stays as 4 is not. So
        // `left` can't run empty while something is wanted.
        const auto found = std::find(left.begin(), left.end(), used);
        if (found != left.end() && std::ssize(left) > count + std::ssize(lastUsedPool)) left.erase(found);
    }
    Numbers chosen, undrawn;
    while (std::ssize(chosen) < count) {
        // Refilled only once all are drawn: 3 out of a pool of 2 gives both, then one of them
        // again.
        if (undrawn.empty()) undrawn = left;
        // Moving the drawn number to the back lets `pop_back` remove it without shifting the
        // others.
        std::swap(engine::Random::pick(undrawn), undrawn.back());
        chosen.push_back(undrawn.back());
        undrawn.pop_back();
    }
    return chosen;
}

bool GameHelper::IsAnswerCorrect(const Numbers& correctValues, int answer) {
    return contains(correctValues, answer);
}

double GameHelper::StandardDeviation(const std::vector<double>& values) {
    if (values.empty()) return 0;
    const double count = double(values.size());
    const double mean = std::reduce(values.begin(), values.end()) / count;
    double squares = 0;
    for (const double value : values) squares += (value - mean) * (value - mean);
    // Dividing by one less than the count makes it the deviation of a sample: 2, 4, 6 has the mean
    // 4 and the squares 8, so the root of 8 / 2, which is 2.
    return std::sqrt(squares / (count - 1));
}

// The scene

std::string GameHelper::FindGameObjectPath(const SceneObject* object) {
    return object ? object->path() : "null";
}

SceneObject* GameHelper::GetFirstActiveCharacterGameObject() {
    return engine::world().findByTag("Character");
}

std::vector<SceneObject*> GameHelper::findAllPlayerOptionButtons() {
    return engine::world().findAllByTag("PlayerOptionButton");
}

void GameHelper::hideAllPlayerOptionButtons() {
    for (SceneObject* option : findAllPlayerOptionButtons()) {
        // Only the two components are switched off; the object itself and `interactable` stay as
        // they were.
        if (auto* image = option->get<engine::Image>()) image->setEnabled(false);
        if (auto* button = option->get<engine::Button>()) button->setEnabled(false);
    }
}

void GameHelper::showPlayerOptionButtons(const Sprites& sprites) { showOptions(sprites, std::nullopt); }

void GameHelper::showPlayerOptionButtonsOfDrawType(const Sprites& sprites, engine::Image::Type type) {
    showOptions(sprites, type);
}

}  // namespace Kelvaro::Util
