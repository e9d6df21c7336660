#pragma once

#include "creation/composer/sharing/KelvaroPerformCollaborate.h"
#include "creation/composer/sharing/StageMessages.h"

namespace Kelvaro {

/// The buttons for playing together, on the object that has the room and the group activity. One of the two
/// is open at a time.
class TogetherPanel : public engine::Component {
public:
    engine::Ref<StagePanels> panels;
    engine::Ref<engine::SceneObject> panel, stopButton, sharingMark;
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

    FIELDS(panels, panel, stopButton, sharingMark, peerCount)
    OPERATIONS(open, startNewFibCollaborate, joinFibCollaborate, sharePlayStartSharing, stopSharing)

private:
    std::optional<engine::DatabaseReference> findPlace();
    std::optional<engine::DatabaseReference> beginSharing();
    void leave();
};

/// What is said to a child who shares something without one.
void showNotificationNoAccount(StagePanels& panels);

}  // namespace Kelvaro
