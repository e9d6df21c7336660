#pragma once

#include <optional>
#include <string>

#include "creation/composer/sharing/SharedScenes.h"

namespace Kelvaro {

/// Keeps the stage and the room of the family or school alike. What the child changes is merged into the
/// room, and what comes of it is taken over; so nothing is lost when several change it at once, or one has
/// been away.
class KelvaroPerformCollaborate : public engine::Component {
public:
    using Scene = KelvaroUserPerformScene;

    engine::Ref<PerformFiles> files;
    engine::Event<> onEntered;
    // It hasn't been entered, or has been left again.
    engine::Event<> onOthersThere;  // who have a stage there already
    engine::Event<> onNoRoom;       // there was none to join
    engine::Event<> onShutOut;      // the service no longer lets this device in

    bool inARoom() const { return room_.has_value(); }
    /// From the stage, unless others play there. `tunes` is where the rooms are.
    void CreateNewRoom(const engine::DatabaseReference& tunes) { enter(tunes, /*creates=*/true); }
    void JoinARoom(const engine::DatabaseReference& tunes) { enter(tunes, /*creates=*/false); }
    void LeaveCurrentRoom();

    void onDestroy() override { LeaveCurrentRoom(); }

    FIELDS(files, onEntered, onOthersThere, onNoRoom, onShutOut)
    OPERATIONS(LeaveCurrentRoom)

private:
    void enter(const engine::DatabaseReference& tunes, bool creates);
    void leaveWith(engine::Event<>& reason);
    engine::Routine play(bool creates);
    void begin();
    engine::Routine stayPresent();
    engine::Task<engine::DataSnapshot> openRoom() const;
    engine::Task<engine::DataSnapshot> SyncRoomChanges() const;
    void takeRoom(const Scene& common);

    std::optional<engine::DatabaseReference> room_;
    std::string id_;  // of this device among those in the room
    int listening_ = 0;
    bool hasNews_ = false;
    /// What it held when it was last taken over; none until then.
    std::optional<Scene> currentSceneState_;
    int seenRevision_ = 0;
};

}  // namespace Kelvaro
