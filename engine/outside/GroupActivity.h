#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <set>
#include <string>

#include "engine/cloud/DatabaseReference.h"
#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {

/// Devices that do something together and send each other short texts, through a node of the cloud's
/// database. All get all texts, their own too, in the same order; a newcomer those from then on. Without a
/// connection texts wait.
class GroupActivity : public Component {
public:
    Event<const std::string&> onMessage;
    /// "GetLocalSenderId: …" and "GetPlayersListString: …" with the ids of all, whenever they change. Those
    /// who have been there longest come first.
    Event<const std::string&> onStatus;
    /// Somebody has come, or has missed texts: what they need to know has to be told again.
    Event<> onNewcomer;
    /// The service won't take what was submitted last; it is gone.
    Event<> onRefused;

    /// Begins it, or joins those who are there.
    void start(const DatabaseReference& place);
    /// What was submitted before is still sent.
    void end();
    void submit(std::string text);

    void onDestroy() override { end(); }

private:
    using Members = std::set<std::pair<DateTime, std::string>>;  // since when, and the id

    void enter();
    Json sign() const;
    Routine stayPresent();
    Routine send();
    void takeMembers();
    void takeMessages(const Json& log);

    std::optional<DatabaseReference> place_;
    std::string id_;
    DateTime since_;
    int membersListening_ = 0, messagesListening_ = 0;
    Json lastSeen_;    // by member
    Members members_;  // those who have been seen lately
    std::set<std::string> everSeen_;
    std::optional<std::string> heard_;  // the id of the last batch
    std::deque<std::string> unsent_;
};

}  // namespace engine
