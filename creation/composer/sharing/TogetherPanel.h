#pragma once

#include "creation/composer/sharing/KelvaroPerformCollaborate.h"
#include "creation/composer/sharing/StageMessages.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// The buttons for playing together, on the object that has the room and the group activity. One of the two
/// is open at a time.
class TogetherPanel : public engine::Component {
public:
    engine::Ref<StagePanels> panels;
    engine::Ref<engine::SceneObject> panel, stopButton, askToJoin;
    engine::Ref<engine::Graphic> sharingMark;
    engine::Color sharedColor, aloneColor;  // of that mark: without a connection one plays alone
    engine::Ref<engine::Label> peerCount;

    /// Or says that it takes an account.
    void open();
    void startNewFibCollaborate();
    void joinFibCollaborate();
    void sharePlayStartSharing();
    void stopSharing();
    bool isSharing() const;

    void onStart() override;
    void onFrame() override;

    FIELDS(panels, panel, stopButton, askToJoin, sharingMark, sharedColor, aloneColor, peerCount)
    OPERATIONS(open, startNewFibCollaborate, joinFibCollaborate, sharePlayStartSharing, stopSharing)

private:
    std::optional<engine::DatabaseReference> findPlace();
    std::optional<engine::DatabaseReference> beginSharing();
    void leave();
    void watchConnection();
    void tellSharing() { panels->tell("sharing", "Started sharing.."); }
    void tellOffline();

    double connectedAt_ = 0;  // in real time
    bool isCutOff_ = false;   // and the child has been told
};

/// What is said to a child who shares something without one.
void showNotificationNoAccount(StagePanels& panels);

}  // namespace Kelvaro
