#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// A face that a child puts together, one category of parts at a time. Nothing is saved.
class AvatarCreator : public engine::Component {
public:
    enum class Category { Head, Mouth, Nose, Eyes, Eyeballs, Cheeks, Hair, Eyebrows };
    using Variants = std::vector<engine::Ref<engine::SceneObject>>;

    Variants heads, mouths, nose, hair;
    Variants eyesR, eyesL, eyeballsR, eyeballsL, cheeksR, cheeksL, eyebrowsR, eyebrowsL;  // pairs, by index
    engine::Ref<engine::Label> categoryIndicator;
    Variants categorySigns;  // picture and voice of each category, for those who can't read
    int currentCategory = 0;
    std::vector<int> currentItem;  // for each category
    int categoryCount = 8;

    void CycleCategory(bool forward);
    void CycleItem(bool forward);
    /// Parts have their own colours: this changes nothing.
    void CycleColor(int /*color*/) {}
    void UpdateCategorySelection();
    /// Shows that one and hides the others.
    static void UpdateItemSelection(const Variants& items, int activateItem);
    /// One step, round and round.
    static int MoveIndicator(int currentPos, bool directionForward, int arraySize);

    void onStart() override;

    FIELDS(heads, mouths, nose, hair, eyesR, eyesL, eyeballsR, eyeballsL, cheeksR, cheeksL, eyebrowsR,
           eyebrowsL, categoryIndicator, categorySigns, categoryCount)
    OPERATIONS(CycleCategory, CycleItem, CycleColor, UpdateCategorySelection)
};

}  // namespace Kelvaro
