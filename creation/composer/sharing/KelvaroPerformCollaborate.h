#pragma once

#include <optional>

#include "creation/composer/sharing/SharedScenes.h"

namespace Kelvaro {

/// Keeps the stage and the room of the family or school alike. What the child changes is merged into the
/// room first, and only then the room is taken over; so nothing is lost when several change it at once, or
/// one has been away.
class KelvaroPerformCollaborate : public engine::Component {
public:
    using Scene = KelvaroUserPerformScene;

    engine::Ref<Kelvaromal> kelvaromal;
    /// There was no room to join; it has been left again.
    engine::Event<> onNoRoom;

    bool inARoom() const { return room_.has_value(); }
    /// From the stage. `tunes` is where the rooms are.
    void CreateNewRoom(const engine::DatabaseReference& tunes) { enter(tunes, /*creates=*/true); }
    void JoinARoom(const engine::DatabaseReference& tunes) { enter(tunes, /*creates=*/false); }
    void LeaveCurrentRoom();

    FIELDS(kelvaromal, onNoRoom)
    OPERATIONS(LeaveCurrentRoom)

private:
    void enter(const engine::DatabaseReference& tunes, bool creates);
    void HandleRoomUpdate(const engine::DataSnapshot& snapshot);
    bool hasOwnChanges() const { return currentSceneState_ && kelvaromal->revision() != sentRevision_; }
    engine::Routine keepInStep();
    engine::Task<engine::DataSnapshot> SyncRoomChanges(const Scene& scene) const;
    void takeRoom(const engine::DataSnapshot& snapshot);

    std::optional<engine::DatabaseReference> room_;
    int listening_ = 0;
    /// The stage as it was last sent or taken over. None until a joiner has the room's.
    std::optional<Scene> currentSceneState_;
    int sentRevision_ = 0;
    bool isToCreate_ = false, hasNews_ = false;
};

}  // namespace Kelvaro
