/*
 * Keeps up to 20 earlier states of a painting as files numbered by age, with 0 the latest.
 * addPresent copies the present file into slot 0 after makeRoom has moved the others up, and
 * bringBack steps through the copies in a circle. Copies are told apart by their bytes.
 */
#include "wordgames/painting/EarlierPaintings.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "wordgames/painting/PaintingFile.h"

namespace Kelvaro {

using namespace engine;

namespace {
constexpr int most = 20;  // of some hundred kilobytes each
}

EarlierPaintings::EarlierPaintings(std::string courseTitle, std::string maker)
    : courseTitle_(std::move(courseTitle)),
      maker_(std::move(maker)),
      present_(paintingFile(courseTitle_, maker_)) {}

std::string EarlierPaintings::file(int age) const {
    return paintingFile(courseTitle_ + ".previous" + (age ? std::to_string(age + 1) : ""), maker_);
}

void EarlierPaintings::makeRoom() const {
    int free = 0;
    while (free < most - 1 && files().exists(file(free))) ++free;
    // With ages 0 and 1 taken, free is 2: 1 moves to 2, then 0 to 1. Going from the oldest down
    // keeps a rename from landing on a file that hasn't moved yet.
    for (; free > 0; --free) files().rename(file(free - 1), file(free));
}

std::vector<std::string> EarlierPaintings::all() const {
    std::vector<std::string> paintings;
    for (int age = 0; age < most; ++age)
        if (auto painting = files().read(file(age))) paintings.push_back(std::move(*painting));
    return paintings;
}

bool EarlierPaintings::addPresent() const {
    const auto present = files().read(present_);
    if (!present || std::ranges::count(all(), *present)) return true;
    makeRoom();
    return bool(files().write(latest(), *present));
}

void EarlierPaintings::addFound() {
    found_ = files().read(present_);
    addPresent();
}

void EarlierPaintings::putBack(const std::optional<std::string>& painting) const {
    // No value means there was no file then, so the present one is removed.
    const Outcome outcome = painting ? files().write(present_, *painting) : files().remove(present_);
    if (!outcome) logError("The painting can't be put back: {0}", outcome.error);
}

std::shared_ptr<Picture> EarlierPaintings::bringBack() {
    if (!addPresent()) return nullptr;
    const auto present = files().read(present_);
    const std::vector<std::string> earlier = all();
    auto next = present ? std::ranges::find(earlier, *present) : earlier.end();
    // With copies A, B and C, B leads to C and C back to A; without a present painting A is next.
    // A single copy equal to the present one leaves nothing to bring back.
    if (next == earlier.end() || ++next == earlier.end()) next = earlier.begin();
    const bool isAnother = next != earlier.end() && *next != present;
    if (!isAnother || !files().write(present_, *next)) return nullptr;
    auto painting = loadPainting(courseTitle_, maker_);
    if (!painting && present) files().write(present_, *present);  // that one is damaged
    found_ = files().read(present_);
    return painting;
}

}  // namespace Kelvaro
