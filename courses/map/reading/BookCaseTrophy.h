#pragma once

#include "courses/content/KelvaroStoreItemSO.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// A course's place in the bookcase. Its trophy stays as dim as the scene has it until all stars are won.
class BookCaseTrophy : public engine::Component {
public:
    engine::Ref<KelvaroStoreItemSO> trophy;
    engine::Ref<engine::Image> image;
    engine::Ref<engine::Label> courseName, courseStars;
    engine::Ref<engine::SceneObject> highlight;  // seen on the course's own map

    void onEnable() override;

    FIELDS(trophy, image, courseName, courseStars, highlight)
};

}  // namespace Kelvaro
