#include "creation/composer/sharing/KelvaroPerformCollaborate.h"

#include <nlohmann/json.hpp>

#include "creation/composer/records/SceneMerge.h"
#include "engine/core/Log.h"
#include "engine/files/Records.h"
#include "engine/tasks/Finished.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KelvaroPerformCollaborate);

namespace {

constexpr const char* roomID = "room-1";

std::optional<KelvaroUserPerformScene> sceneInRoom(const Json& room) {
    auto scene = TryDeserializePerformScene(room.is_null() ? "" : room.dump());
    if (scene) scene->clips.resize(Perform::positions);
    return scene;
}

}  // namespace

void KelvaroPerformCollaborate::enter(const DatabaseReference& tunes, bool creates) {
    LeaveCurrentRoom();
    room_ = tunes.child(roomID).child("dataPerform");
    isToCreate_ = creates;
    hasNews_ = !creates;
    listening_ = room_->listen(*this, [this](const DataSnapshot& snapshot) { HandleRoomUpdate(snapshot); });
    run(keepInStep());
}

void KelvaroPerformCollaborate::LeaveCurrentRoom() {
    if (!room_) return;
    room_->stopListening(listening_);
    room_.reset();
    currentSceneState_.reset();
    stopRoutines();
}

/// The news itself may be older than this device's last write, so the room is read anew.
void KelvaroPerformCollaborate::HandleRoomUpdate(const DataSnapshot& snapshot) {
    if (!snapshot.error.empty())
        return logError("KelvaroPerformCollaborate.HandleRoomUpdate - {0}", snapshot.error);
    hasNews_ = true;
}

Routine KelvaroPerformCollaborate::keepInStep() {
    while (inARoom()) {
        if (!isToCreate_ && !hasOwnChanges() && !hasNews_) {
            co_await nextFrame();
            continue;
        }
        try {
            if (isToCreate_ || hasOwnChanges()) {
                const int revision = kelvaromal->revision();
                const Scene scene = captureSharedScene(*kelvaromal);
                const auto writing = SyncRoomChanges(scene);
                co_await finished(writing);
                writing.await_resume();
                currentSceneState_ = scene;
                sentRevision_ = revision;
                isToCreate_ = false;
            } else {
                hasNews_ = false;
                const auto reading = room_->get();
                co_await finished(reading);
                takeRoom(reading.await_resume());
            }
            continue;
        } catch (const std::exception& error) {
            logWarning("Error calling FIB SyncRoomChanges: {0}", error.what());
            hasNews_ = true;
        }
        co_await seconds(2);
    }
}

Task<DataSnapshot> KelvaroPerformCollaborate::SyncRoomChanges(const Scene& scene) const {
    return room_->transact([before = currentSceneState_, scene](const Json& room) {
        const auto present = before ? sceneInRoom(room) : std::nullopt;
        return Json::parse(
            toJson(present ? withChanges(*present, *before, scene) : scene, JsonForm::Compact));
    });
}

void KelvaroPerformCollaborate::takeRoom(const DataSnapshot& snapshot) {
    if (hasOwnChanges()) {
        hasNews_ = true;
        return;
    }
    const auto scene = sceneInRoom(snapshot.value);
    if (!scene && !currentSceneState_) {
        LeaveCurrentRoom();
        return onNoRoom();
    }
    if (scene && scene != currentSceneState_) applySharedScene(*kelvaromal, *scene);
    currentSceneState_ = captureSharedScene(*kelvaromal);
    sentRevision_ = kelvaromal->revision();
}

}  // namespace Kelvaro
