#pragma once

#include <optional>
#include <string>

#include "creation/composer/records/KelvaroUserPerformScene.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// One entry in a list of what children have made. The first of its sources that is set counts.
class KelvaroUserSong : public engine::Component {
public:
    std::string assetPath;      // among `files()`
    std::string resourceAsset;  // among `assets()`
    std::optional<KelvaroUserPerformScene> kelvaroUserPerformScene;

    std::string assetName;  // of its file
    std::string fibTuneID;  // in the gallery
    engine::Ref<engine::Label> songName;
    engine::Ref<engine::SceneObject> spinner, songUploaded;  // while and once it is sent to the gallery

    FIELDS(resourceAsset, songName, spinner, songUploaded)
};

}  // namespace Kelvaro
