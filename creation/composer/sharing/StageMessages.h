#pragma once

#include <optional>
#include <vector>

#include "creation/composer/sharing/KelvaroPerformSharePlay.h"
#include "creation/composer/sharing/SharedScenes.h"

namespace Kelvaro {

/// Tells a group activity what changes on the stage, and takes over what the others tell. All hear the
/// messages in one order, so what those make of the stage is the same on all devices. It tells what differs
/// from that, and the next only when that has come back: however long a device is cut off, little waits.
class StageMessages : public engine::Component {
public:
    engine::Ref<PerformFiles> files;
    engine::Event<> onCheer;

    bool isSharing() const { return isSharing_; }
    /// `tunes` is where the devices meet.
    void sharePlayStartNewGroupActivity(const engine::DatabaseReference& tunes);
    void endSharePlayActivity();
    void SendCheerForScene();

    void onStart() override;
    void onLateFrame() override;
    void onDisable() override { endSharePlayActivity(); }

    FIELDS(files, onCheer)

private:
    using Message = KelvaroPerformSharePlayJsonMessage;
    using Scene = KelvaroUserPerformScene;

    const KelvaroPerformSharePlay& relay() const { return *get<KelvaroPerformSharePlay>(); }
    int placeOf(const std::string& player) const;
    /// How many have been there longer.
    int elders() const { return placeOf(relay().mySenderId); }

    // Coming in
    void enter();
    engine::Routine beginWithoutAnswer();
    void beginOwn();
    void begin(const Scene& common);
    engine::Routine tellNewcomer();
    void tellStage();

    // Out
    void send(Message message);
    void tellDifference(Scene before, Scene after);
    void tellNotes(const char* name, const std::vector<KelvaroUserSoundClip>& clips);

    // In
    void hear(const Message& message);
    void hearWholeStage(const Message& message);

    bool isSharing_ = false;
    bool isNew_ = true;                    // the others haven't told their stage yet
    std::vector<Message> unheard_;         // what they have said meanwhile
    std::optional<Scene> common_, taken_;  // the latter as it was last put on the stage
    int onTheirWay_ = 0;                   // own messages that haven't come back yet
    int seenRevision_ = -1;
    int stagesTold_ = 0;
};

}  // namespace Kelvaro
