#pragma once

#include <vector>

#include "courses/content/KelvaroCourseSO.h"
#include "engine/scene/Component.h"
#include "shared/KelvaroMapNames.h"

namespace Kelvaro {

/// Writes stars such as "17/24" on the first label below it: those of a course, else of a world, else of
/// an area of the open map. Only an area's stars also decide about the `MapItemFrame` below it.
class SideBarArea : public engine::Component {
public:
    engine::Ref<KelvaroCourseSO> kelvaroCourse;
    bool useSelectedWorldMap = false;
    KelvaroMapNames worldMap = KelvaroMapNames::IntroMap;
    std::vector<engine::Ref<engine::SceneObject>> levelsInArea;  // the nodes
    bool mapButtonCountAllLevels = false;                        // the area is all that is in "locations"

    void updateStars();

    void onEnable() override { updateStars(); }
    void onStart() override;

    FIELDS(kelvaroCourse, useSelectedWorldMap, worldMap, levelsInArea, mapButtonCountAllLevels)
    OPERATIONS(updateStars)
};

}  // namespace Kelvaro
