#include "creation/composer/sharing/SharedScenes.h"

#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "creation/composer/records/SceneMerge.h"
#include "creation/songs/KeptFile.h"
#include "engine/files/Saves.h"
#include "playerdata/UserManagerScript.h"
#include "shared/CloudNodes.h"

namespace Kelvaro {

using namespace engine;

namespace {

const KeptFile lastShared("LastShared", ".json");

/// What the child may have on the stage without having played it itself.
KelvaroUserPerformScene knownOf(const KelvaroUserPerformScene& tune,
                                std::optional<KelvaroUserPerformScene> before) {
    if (!before) before = saves().load<KelvaroUserPerformScene>(lastShared.path());
    if (!before || before->id != tune.id) before.emplace();
    before->bringIntoRange();
    before->clips.resize(Perform::positions);
    return *before;
}

}  // namespace

void rememberShared(const KelvaroUserPerformScene& common) { saves().save(lastShared.path(), common); }

KelvaroUserPerformScene captureSharedScene(const Kelvaromal& stage) {
    return stage.ownStage ? *stage.ownStage : stage.captureWholeScene();
}

void takeOver(const PerformFiles& files, const KelvaroUserPerformScene& common,
              const std::optional<KelvaroUserPerformScene>& before) {
    Kelvaromal& stage = *files.kelvaromal;
    // On another instrument the keys that are held are other notes.
    const int played = stage.selectedPosition();
    if (before && played >= 0 && before->instrumentOffsets.at(played) != common.instrumentOffsets.at(played))
        stage.kelvaroPerform->endHeldNotes();
    const KelvaroUserPerformScene own = captureSharedScene(stage);
    if (before && own.id != before->id) return;  // the child has begun another tune, and that is to be told
    const bool isSameTune = before && before->id == common.id;
    const KelvaroUserPerformScene next = isSameTune ? withChanges(common, *before, own) : common;
    if (next == own) return;
    if (lacksNewNotes(next, knownOf(common, before), own)) files.saveAside(own.asFile());
    if (isSameTune && lacksPart(next, own)) stage.rememberErased(own, next);
    if (stage.ownStage) {
        stage.ownStage = next;
        return stage.syncScene();
    }
    if (!isSameTune) stage.kelvaroRhythmBoard->setupRhythmLines();  // or it keeps some for other beats
    stage.OnSyncScene(next.asFile());
    stage.tuneId = next.id;
    if (!isSameTune) files.songTitle->text.clear();
}

std::optional<engine::DatabaseReference> fib_zindleTunesReference() {
    const auto& user = UserManagerScript::instance;
    if (!user || !user->session.IsFIBUserSignedIn()) return std::nullopt;
    return user->session.GetOwnerReference(CloudNodes::tunes);
}

}  // namespace Kelvaro
