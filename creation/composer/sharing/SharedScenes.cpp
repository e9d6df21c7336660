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

/// The same band, and nobody has played yet.
KelvaroUserPerformScene withoutNotes(KelvaroUserPerformScene scene) {
    scene.clips.assign(Perform::positions, {});
    scene.rhythmNotes.assign(scene.rhythmNotes.size(), 0);
    return scene;
}

/// What others have brought into that tune. None where it is new to this player, who has `own`.
std::optional<KelvaroUserPerformScene> theirsIn(const std::string& tune, const Kelvaromal& stage,
                                                const KelvaroUserPerformScene& own) {
    auto theirs = stage.theirs ? stage.theirs : saves().load<KelvaroUserPerformScene>(lastShared.path());
    if (!theirs || theirs->id != tune)
        return own.id == tune ? std::optional(withoutNotes(own)) : std::nullopt;
    theirs->bringIntoRange();
    theirs->clips.resize(Perform::positions);
    return theirs;
}

}  // namespace

void rememberShared(const Kelvaromal& stage, const KelvaroUserPerformScene& common) {
    saves().save(lastShared.path(), *theirsIn(common.id, stage, common));
}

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
    KelvaroUserPerformScene own = captureSharedScene(stage);
    if (before && own.id != before->id) return;  // the child has begun another tune, and that is to be told
    const bool isSameTune = before && before->id == common.id;
    const KelvaroUserPerformScene next = isSameTune ? withChanges(common, *before, own) : common;
    if (next == own) return;
    const auto theirs = theirsIn(common.id, stage, own);
    if (lacksNewNotes(next, isSameTune ? *before : theirs.value_or(withoutNotes(own)), own))
        files.saveAside(own.asFile());
    if (isSameTune && lacksPart(next, own)) {
        // What has come along with that stays when it is taken back.
        KelvaroUserPerformScene whole = withBack(next, own, withoutNotes(own));
        whole.pages = std::max(next.pages, own.pages);
        stage.rememberErased(whole, next);
    }
    // Without what only this child has played. A stage that was left and opened again has another id.
    own.id = next.id;
    stage.theirs = theirs ? withChanges(next, own, *theirs) : next;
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
