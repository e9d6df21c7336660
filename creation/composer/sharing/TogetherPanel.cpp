#include "creation/composer/sharing/TogetherPanel.h"

namespace Kelvaro {

using namespace engine;

REGISTER(TogetherPanel);

void showNotificationNoAccount(StagePanels& panels) {
    panels.tell("no_account", "Sharing needs an account. Ask a grown-up to sign in.");
}

void TogetherPanel::onStart() {
    get<KelvaroPerformCollaborate>()->onNoRoom.connect(
        *this, [this] { panels->tell("no_room", "Nobody has shared a stage yet."); });
    get<KelvaroPerformSharePlay>()->onPeerCount.connect(
        *this, [this](int count) { peerCount->text = std::to_string(count); });
}

void TogetherPanel::onFrame() {
    stopButton->setActive(isSharing());
    sharingMark->setActive(isSharing());
    peerCount->object().parent()->setActive(get<StageMessages>()->isSharing());
}

bool TogetherPanel::isSharing() const {
    return get<KelvaroPerformCollaborate>()->inARoom() || get<StageMessages>()->isSharing();
}

std::optional<DatabaseReference> TogetherPanel::findPlace() {
    auto place = fib_zindleTunesReference();
    if (!place) showNotificationNoAccount(*panels);
    return place;
}

void TogetherPanel::open() {
    if (findPlace()) panels->open(panel.get());
}

std::optional<DatabaseReference> TogetherPanel::beginSharing() {
    leave();
    panels->closePanels();
    auto place = findPlace();
    if (place) panels->tell("sharing", "Started sharing..");
    return place;
}

void TogetherPanel::startNewFibCollaborate() {
    if (const auto place = beginSharing()) get<KelvaroPerformCollaborate>()->CreateNewRoom(*place);
}

void TogetherPanel::joinFibCollaborate() {
    const auto place = beginSharing();
    if (!place) return;
    get<StageMessages>()->files->saveAside();
    get<KelvaroPerformCollaborate>()->JoinARoom(*place);
}

void TogetherPanel::sharePlayStartSharing() {
    peerCount->text = "0";
    const auto place = beginSharing();
    if (!place) return;
    get<StageMessages>()->files->saveAside();
    get<StageMessages>()->sharePlayStartNewGroupActivity(*place);
}

void TogetherPanel::stopSharing() {
    if (isSharing()) panels->tell("alone", "Stopped sharing..");
    leave();
}

void TogetherPanel::leave() {
    get<KelvaroPerformCollaborate>()->LeaveCurrentRoom();
    get<StageMessages>()->endSharePlayActivity();
}

}  // namespace Kelvaro
