#pragma once

#include <deque>

#include "creation/composer/files/PerformFiles.h"
#include "creation/composer/sharing/KelvaroPerformSharePlay.h"
#include "creation/composer/sharing/SharedScenes.h"

namespace Kelvaro {

/// Tells a group activity of each change of the stage, and applies what the others tell. All hear the
/// messages in one order, so of two scenes the later one holds on all devices.
class StageMessages : public engine::Component {
public:
    engine::Ref<Kelvaromal> kelvaromal;
    engine::Ref<PerformFiles> files;
    engine::Event<> onCheer;

    bool isSharing() const { return isSharing_; }
    /// `tunes` is where the devices meet.
    void sharePlayStartNewGroupActivity(const engine::DatabaseReference& tunes);
    void endSharePlayActivity();
    void SendCheerForScene() { send("Cheer", ""); }

    void onStart() override;
    void onLateFrame() override;

    FIELDS(kelvaromal, files, onCheer)

private:
    using Message = KelvaroPerformSharePlayJsonMessage;
    using Handler = void (StageMessages::*)(const Message&);

    void listenToStage();
    void send(const std::string& name, const std::string& content);
    void receive(const Message& message, Handler handler);
    void OnLoadScene(const Message& message);
    void OnSyncScene(const Message& message);
    void OnCharacterNote(const Message& message);
    void OnCheerForScene(const Message&) { onCheer(); }

    bool isSharing_ = false, isReceiving_ = false;
    bool hasSceneChanged_ = false, haveClipsChanged_ = false;  // in this frame
    bool isClipTold_ = false;                                  // by the note that has just been sent
    std::deque<std::string> onTheirWay_;                       // own messages that haven't come back yet
    bool wasOvertaken_ = false;  // another's was applied meanwhile, so they have to be applied again
};

}  // namespace Kelvaro
