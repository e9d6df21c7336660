#pragma once

#include <string>

#include "courses/content/KelvaroColorSO.h"

namespace Kelvaro {

/// What a course is about; the course list can be filtered by it.
class KelvaroSongTag : public engine::ContentAsset {
public:
    std::string tagName;  // "All" matches every course, "New" the new ones
    engine::Ref<KelvaroColorSO> tagColor;
    std::string translationKey;

    FIELDS(tagName, tagColor, translationKey)
};

}  // namespace Kelvaro
