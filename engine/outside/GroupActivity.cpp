#include "engine/outside/GroupActivity.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/cloud/Cloud.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/outside/MessageLog.h"
#include "engine/tasks/Finished.h"

namespace engine {

REGISTER(GroupActivity);

namespace {

constexpr double secondsBetweenSigns = 10, secondsUntilGone = 35;

std::optional<DateTime> dateIn(const Json& member, const char* key) {
    const Json date = member.is_object() ? member.value(key, Json()) : Json();
    return date.is_string() ? DateTime::parse(date.get<std::string>()) : std::nullopt;
}

}  // namespace

void GroupActivity::start(const DatabaseReference& place) {
    end();
    place_ = place;
    messagesListening_ =
        place.child("messages").listen(*this, [this](const DataSnapshot& log) { takeMessages(log.value); });
    membersListening_ = place.child("members").listen(*this, [this](const DataSnapshot& members) {
        lastSeen_ = members.value;
        takeMembers();
    });
    run(stayPresent());
    run(send());
}

void GroupActivity::end() {
    if (!place_) return;
    stopRoutines();
    place_->child("messages").stopListening(messagesListening_);
    place_->child("members").stopListening(membersListening_);
    if (!id_.empty()) place_->child("members").child(std::exchange(id_, {})).remove();
    place_.reset();
    heard_.reset();
    members_.clear();
    everSeen_.clear();
    unsent_.clear();
}

// Who is there

/// Under a new id, so that the others take it for a newcomer.
void GroupActivity::enter() {
    Json members = Json::object();
    if (!id_.empty()) members[id_] = nullptr;
    id_ = createUuid();
    since_ = cloud().now();
    members[id_] = sign();
    place_->child("members").update(members);
    onStatus("GetLocalSenderId: " + id_);
}

Json GroupActivity::sign() const {
    return {{"since", since_.shortText()}, {"seen", cloud().now().shortText()}};
}

Routine GroupActivity::stayPresent() {
    while (true) {
        co_await seconds(secondsBetweenSigns);
        if (!id_.empty() && cloud().isConnected()) place_->child("members").child(id_).set(sign());
        takeMembers();
    }
}

void GroupActivity::takeMembers() {
    std::set<std::string> present;
    bool hasNewcomer = false;
    if (lastSeen_.is_object())
        for (const auto& [id, member] : lastSeen_.items()) {
            const auto seen = dateIn(member, "seen"), since = dateIn(member, "since");
            if (!seen || !since || cloud().now().secondsSince(*seen) >= secondsUntilGone) continue;
            present.insert(id);
            // Of two who come at once, one has to be the first, or neither would tell the other anything.
            const bool cameLater = std::pair(*since, id) > std::pair(since_, id_);
            const bool isKnown = !everSeen_.insert(id).second;  // has been silent, and missed nothing
            hasNewcomer |= !id_.empty() && cameLater && !isKnown;
        }
    if (present == members_) return;
    members_ = present;
    std::string list;
    for (const std::string& member : members_) list += (list.empty() ? "" : ",") + member;
    onStatus("GetPlayersListString: " + list);
    if (hasNewcomer) onNewcomer();
}

// What they say

void GroupActivity::submit(std::string text) {
    if (place_) unsent_.push_back(std::move(text));
}

Routine GroupActivity::send() {
    while (true) {
        co_await until([this] { return !unsent_.empty() && heard_; });
        const MessageLog::Batch batch{createUuid(), {unsent_.begin(), unsent_.end()}};
        unsent_.clear();
        for (bool isSent = false; !isSent;) {
            try {
                const auto sending = place_->child("messages").transact([batch](const Json& log) {
                    return MessageLog(log).with(batch);
                });
                co_await finished(sending);
                sending.await_resume();
                isSent = true;
            } catch (const std::exception& error) {
                logWarning("GroupActivity.send - {0}", error.what());
            }
            if (!isSent) co_await seconds(2);
        }
    }
}

void GroupActivity::takeMessages(const Json& node) {
    const MessageLog log(node);
    const std::optional<std::string> before = std::exchange(heard_, log.latest());
    if (!before) return enter();
    for (const std::string& text : log.textsSince(*before)) onMessage(text);
    if (place_ && log.hasLostSome(*before)) enter();
}

}  // namespace engine
