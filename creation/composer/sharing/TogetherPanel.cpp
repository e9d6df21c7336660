/*
 * Connects the sharing buttons to the room and the group activity on the same object, and tells
 * the child how sharing goes. Starting or joining passes through beginSharing, which leaves both
 * first, so the two don't run side by side. Each frame the marks are set from the current state
 * and the connection is watched.
 */
#include "creation/composer/sharing/TogetherPanel.h"

#include "engine/cloud/Cloud.h"
#include "engine/core/Time.h"

namespace Kelvaro {

using namespace engine;

REGISTER(TogetherPanel);

void showNotificationNoAccount(StagePanels& panels) {
    panels.tell("no_account", "Sharing needs an account. Ask a grown-up to sign in.");
}

void TogetherPanel::onStart() {
    KelvaroPerformCollaborate& room = *get<KelvaroPerformCollaborate>();
    room.onEntered.connect(*this, [this] { tellSharing(); });
    room.onOthersThere.connect(*this, [this] {
        askToJoin->show();
        panels->say("others_there");
    });
    room.onNoRoom.connect(*this, [this] { panels->tell("no_room", "Nobody has shared a stage yet."); });
    room.onShutOut.connect(*this, [this] { showNotificationNoAccount(*panels); });
    KelvaroPerformSharePlay& relay = *get<KelvaroPerformSharePlay>();
    relay.onEntered.connect(*this, [this] { tellSharing(); });
    relay.onPlayers.connect(*this, [this, &relay] {
        // One is taken off for this player: three players show 2, and an empty list shows 0
        // instead of -1.
        peerCount->text = std::to_string(std::max(int(relay.players.size()) - 1, 0));
    });
}

void TogetherPanel::onFrame() {
    stopButton->setActive(isSharing());
    sharingMark->object().setActive(isSharing());
    peerCount->object().parent()->setActive(get<StageMessages>()->isSharing());
    watchConnection();
}

void TogetherPanel::watchConnection() {
    constexpr double longestGap = 5;  // seconds that nobody needs to hear of
    // Moves along while connected or not sharing, so the gap counts from the last connected
    // moment. Lost at 100, the connection counts as cut off just after 105, and no longer once it
    // is back.
    if (cloud().isConnected() || !isSharing()) connectedAt_ = Time::realNow;
    const bool isCutOff = Time::realNow - connectedAt_ > longestGap;
    // The exchange lets each change be told once. Sharing that ends while cut off resets the flag
    // without a message.
    if (std::exchange(isCutOff_, isCutOff) != isCutOff && isSharing())
        isCutOff ? tellOffline() : tellSharing();
    sharingMark->color = isCutOff_ ? aloneColor : sharedColor;
}

void TogetherPanel::tellOffline() {
    panels->tell("offline", "There is no connection to the others. What you play stays here.");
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

// Gives a place only with an account and a connection; otherwise the child has been told why.
// Whatever was shared before has ended even then.
std::optional<DatabaseReference> TogetherPanel::beginSharing() {
    leave();
    panels->closePanels();
    auto place = findPlace();
    if (!place || cloud().isConnected()) return place;
    tellOffline();
    return std::nullopt;
}

void TogetherPanel::startNewFibCollaborate() {
    if (const auto place = beginSharing()) get<KelvaroPerformCollaborate>()->CreateNewRoom(*place);
}

void TogetherPanel::joinFibCollaborate() {
    if (const auto place = beginSharing()) get<KelvaroPerformCollaborate>()->JoinARoom(*place);
}

void TogetherPanel::sharePlayStartSharing() {
    peerCount->text = "0";
    if (const auto place = beginSharing()) get<StageMessages>()->sharePlayStartNewGroupActivity(*place);
}

void TogetherPanel::stopSharing() {
    // Asked before leave, which ends the sharing that this message depends on.
    if (isSharing()) panels->tell("alone", "Stopped sharing..");
    leave();
}

void TogetherPanel::leave() {
    get<KelvaroPerformCollaborate>()->LeaveCurrentRoom();
    get<StageMessages>()->endSharePlayActivity();
}

}  // namespace Kelvaro
