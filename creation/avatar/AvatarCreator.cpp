/*
 * Steps through the categories of a face and through the variants within each, showing one variant
 * at a time. The table `faceParts` ties a category's number to its label and to the lists of the
 * creator that hold its parts. Both cycling methods move an index with `MoveIndicator` and then
 * show the result with `UpdateItemSelection`. `onStart` has to run before `CycleItem`, since it
 * makes room for each category's choice.
 */
#include "creation/avatar/AvatarCreator.h"

#include <array>

namespace Kelvaro {

REGISTER(AvatarCreator);

namespace {

// Pointers to members name a list without naming a creator, so one constant table serves any of
// them. A part with a `rightSide` shows the same index on both sides.
struct FacePart {
    const char* name;
    AvatarCreator::Variants AvatarCreator::*variants;  // their number bounds the choice
    AvatarCreator::Variants AvatarCreator::*rightSide = nullptr;

    void show(const AvatarCreator& face, int variant) const {
        AvatarCreator::UpdateItemSelection(face.*variants, variant);
        if (rightSide) AvatarCreator::UpdateItemSelection(face.*rightSide, variant);
    }
};

/// In the order of `AvatarCreator::Category`.
constexpr std::array faceParts{
    FacePart{"Head", &AvatarCreator::heads},
    FacePart{"Mouth", &AvatarCreator::mouths},
    FacePart{"Nose", &AvatarCreator::nose},
    FacePart{"Eye", &AvatarCreator::eyesL, &AvatarCreator::eyesR},
    FacePart{"Eyeball", &AvatarCreator::eyeballsL, &AvatarCreator::eyeballsR},
    FacePart{"Cheek", &AvatarCreator::cheeksL, &AvatarCreator::cheeksR},
    FacePart{"Hair", &AvatarCreator::hair},
    FacePart{"Eyebrows", &AvatarCreator::eyebrowsL, &AvatarCreator::eyebrowsR},
};

// Null outside the table, because `categoryCount` is a field and may be set higher than the number
// of parts. Such a category keeps the label before it, and `CycleItem` leaves it alone.
const FacePart* facePartOf(int category) {
    return category >= 0 && category < int(faceParts.size()) ? &faceParts[category] : nullptr;
}

}  // namespace

void AvatarCreator::onStart() {
    currentCategory = 0;
    currentItem.assign(categoryCount, 0);
    UpdateCategorySelection();
    for (const FacePart& part : faceParts) part.show(*this, 0);
}

void AvatarCreator::CycleCategory(bool forward) {
    currentCategory = MoveIndicator(currentCategory, forward, categoryCount);
    UpdateCategorySelection();
}

void AvatarCreator::CycleItem(bool forward) {
    const FacePart* part = facePartOf(currentCategory);
    if (!part) return;
    int& variant = currentItem.at(currentCategory);
    variant = MoveIndicator(variant, forward, int((this->*part->variants).size()));
    part->show(*this, variant);
}

void AvatarCreator::UpdateCategorySelection() {
    if (const FacePart* part = facePartOf(currentCategory)) categoryIndicator->text = part->name;
    UpdateItemSelection(categorySigns, currentCategory);
}

// An index that fits no item hides them all; empty places are passed over.
void AvatarCreator::UpdateItemSelection(const Variants& items, int activateItem) {
    for (int i = 0; i < int(items.size()); ++i)
        if (items[i]) items[i]->setActive(i == activateItem);
}

// Of five, a step forward from 4 gives 0, and a step back from 0 gives 4.
int AvatarCreator::MoveIndicator(int currentPos, bool directionForward, int arraySize) {
    if (directionForward) return currentPos >= arraySize - 1 ? 0 : currentPos + 1;
    return currentPos <= 0 ? arraySize - 1 : currentPos - 1;
}

}  // namespace Kelvaro
