#include "creation/composer/sharing/SharedScenes.h"

#include "playerdata/UserManagerScript.h"
#include "shared/CloudNodes.h"

namespace Kelvaro {

KelvaroUserPerformScene captureSharedScene(const Kelvaromal& stage) {
    KelvaroUserPerformScene scene = stage.captureSyncScene();
    for (const auto& character : stage.charArray)
        scene.clips.push_back(character ? character->kelvaroUserSoundClip : KelvaroUserSoundClip());
    return scene;
}

void applySharedScene(Kelvaromal& stage, KelvaroUserPerformScene scene) {
    // The stage takes a scene with clips for a file's, where a single note holds a musician's place.
    for (std::size_t position = 0; position < scene.clips.size(); ++position)
        if (scene.clips[position].notes.empty()) scene.clips[position].notes.emplace_back();
    stage.OnSyncScene(std::move(scene));
}

std::optional<engine::DatabaseReference> fib_zindleTunesReference() {
    const auto& user = UserManagerScript::instance;
    if (!user || !user->session.IsFIBUserSignedIn()) return std::nullopt;
    return user->session.GetOwnerReference(CloudNodes::tunes);
}

}  // namespace Kelvaro
