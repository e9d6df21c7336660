/*
 * Keeps the stage and a shared room in step through one routine, play. Each round makes a
 * transaction on the room, takes over the scene that comes of it, and waits until the room has
 * news or the stage has another revision. currentSceneState_ holds the scene last taken over; it
 * is the `before` of the next merge, and while it is empty the room hasn't been entered. enter
 * sets room_ and id_ before it starts play, and LeaveCurrentRoom needs both to take this device's
 * sign out again. A second routine renews that sign.
 */
#include "creation/composer/sharing/KelvaroPerformCollaborate.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "creation/composer/records/SceneMerge.h"
#include "engine/cloud/Cloud.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/files/Records.h"
#include "engine/outside/Presence.h"
#include "engine/tasks/Finished.h"
#include "shared/CloudNodes.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KelvaroPerformCollaborate);

namespace {

constexpr const char *sceneNode = "dataPerform", *membersNode = "members";

std::optional<KelvaroUserPerformScene> sceneInRoom(const Json& scene) {
    auto read = TryDeserializePerformScene(scene.is_null() ? "" : scene.dump());
    // withChanges reads a clip for each position with `at`, which throws on a shorter list.
    if (read) read->clips.resize(Perform::positions);
    return read;
}

Json sceneForRoom(const KelvaroUserPerformScene& scene) {
    return Json::parse(toJson(scene, JsonForm::Compact));
}

bool isAnybodyIn(const Json& room) {
    const Json members = room.is_object() ? room.value(membersNode, Json()) : Json();
    return members.is_object() &&
           std::ranges::any_of(members, [](const Json& sign) { return Presence::read(sign).has_value(); });
}

bool isShutOut(const CloudError& error) {
    return error.code == CloudError::Code::PermissionDenied || error.code == CloudError::Code::SessionEnded;
}

}  // namespace

// Coming and going

void KelvaroPerformCollaborate::enter(const DatabaseReference& tunes, bool creates) {
    LeaveCurrentRoom();
    room_ = tunes.child(CloudNodes::room);
    id_ = createUuid();
    run(play(creates));
}

void KelvaroPerformCollaborate::LeaveCurrentRoom() {
    if (!room_) return;
    // Stopped first, so that stayPresent can't set the sign again after its removal below.
    stopRoutines();
    // The end of a note that is held until then, above all.
    if (currentSceneState_ && files->kelvaromal->revision() != seenRevision_) SyncRoomChanges();
    room_->child(sceneNode).stopListening(listening_);
    room_->child(membersNode).child(id_).remove();
    if (currentSceneState_) rememberShared(*files->kelvaromal, *currentSceneState_);
    room_.reset();
    currentSceneState_.reset();
}

void KelvaroPerformCollaborate::leaveWith(Event<>& reason) {
    LeaveCurrentRoom();
    reason();
}

Routine KelvaroPerformCollaborate::stayPresent() {
    // `since` stays the time of entering, while the second time is renewed whenever the sign is
    // written.
    for (const DateTime since = cloud().now();; co_await seconds(Presence::secondsBetween))
        if (cloud().isConnected())
            room_->child(membersNode).child(id_).set(Presence{since, cloud().now()}.json());
}

/// Of several who open it at once, one does. The tune gets another id: whoever has slept through the end of
/// the room before may have played what is missing here.
Task<DataSnapshot> KelvaroPerformCollaborate::openRoom() const {
    const Presence own{cloud().now(), cloud().now()};
    Scene scene = captureSharedScene(*files->kelvaromal);
    scene.id = createUuid();
    return room_->transact(
        [scene = sceneForRoom(scene), id = id_, own = own.json()](const Json& room) -> std::optional<Json> {
            // Nothing is written then; play notices it by its own id missing among the members.
            if (isAnybodyIn(room)) return std::nullopt;
            return Json{{sceneNode, scene}, {membersNode, {{id, own}}}};
        });
}

// In the room

Routine KelvaroPerformCollaborate::play(bool creates) {
    while (true) {
        try {
            if (!creates && !currentSceneState_) {
                // What those have left there who are gone is nobody's.
                const auto present = room_->get();
                co_await finished(present);
                if (!isAnybodyIn(present.await_resume().value)) co_return leaveWith(onNoRoom);
            }
            // Reset before the room is read, so that news coming in during the transaction leads
            // to another round instead of being lost.
            hasNews_ = false;
            seenRevision_ = files->kelvaromal->revision();
            const std::string tune = captureSharedScene(*files->kelvaromal).id;
            const auto answer = creates ? openRoom() : SyncRoomChanges();
            co_await finished(answer);
            const Json room = answer.await_resume().value;
            // Asking for the own id also holds if an earlier try reached the room but its answer
            // failed.
            if (creates && !room.value(membersNode, Json()).contains(id_)) co_return leaveWith(onOthersThere);
            // openRoom answers with the whole room, SyncRoomChanges with the scene alone.
            const auto common = sceneInRoom(creates ? room.at(sceneNode) : room);
            if (!common) co_return leaveWith(onNoRoom);
            const bool isEntering = !currentSceneState_;
            if (std::exchange(creates, false)) {
                files->kelvaromal->renameTune(tune, common->id);
                currentSceneState_ = common;
            }
            takeRoom(*common);
            if (isEntering) begin();
            co_await until([this] { return hasNews_ || files->kelvaromal->revision() != seenRevision_; });
            continue;
        } catch (const CloudError& error) {
            logWarning("Error calling FIB SyncRoomChanges: {0}", error.what());
            if (isShutOut(error)) co_return leaveWith(onShutOut);
        }
        // Only a failed round gets here, and `creates` is still true if the room hasn't been
        // opened yet.
        co_await seconds(2);
    }
}

void KelvaroPerformCollaborate::begin() {
    listening_ = room_->child(sceneNode).listen(*this, [this](const DataSnapshot& news) {
        if (!news.error.empty()) logError("KelvaroPerformCollaborate.HandleRoomUpdate - {0}", news.error);
        // Set on an error too, so that play tries the room itself.
        hasNews_ = true;
    });
    run(stayPresent());
    onEntered();
}

/// Reads it, and writes only where the child has changed something.
Task<DataSnapshot> KelvaroPerformCollaborate::SyncRoomChanges() const {
    return room_->child(sceneNode).transact(
        [before = currentSceneState_,
         own = captureSharedScene(*files->kelvaromal)](const Json& room) -> std::optional<Json> {
            // On first joining there is no `before`, so the room is only read and the own stage
            // isn't written into it.
            if (!before || own == *before) return std::nullopt;
            const auto present = sceneInRoom(room);
            // A scene in the room that can't be read is replaced by the own one.
            return sceneForRoom(present ? withChanges(*present, *before, own) : own);
        });
}

void KelvaroPerformCollaborate::takeRoom(const Scene& common) {
    takeOver(*files, common, std::exchange(currentSceneState_, common));
    // Taking it over is no change of the child's.
    const bool isAlike = captureSharedScene(*files->kelvaromal) == common;
    // Where the two differ, -1 ends the wait in play at once, and the next round sends the
    // difference.
    seenRevision_ = isAlike ? files->kelvaromal->revision() : -1;
}

}  // namespace Kelvaro
