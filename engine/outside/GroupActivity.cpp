/*
 * Keeps the members of a group in touch through two nodes of a shared database, one for messages
 * and one for signs of presence. `start` listens to both and runs two routines, one that renews
 * the own sign and one that sends. The first look at the messages only marks where to begin and
 * enters the member; later looks hand on what is new. Nothing is sent before that first look, and
 * `end` takes the own sign away and forgets the rest.
 */
#include "engine/outside/GroupActivity.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/cloud/Cloud.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/outside/MessageLog.h"
#include "engine/outside/Presence.h"
#include "engine/tasks/Finished.h"

namespace engine {

REGISTER(GroupActivity);

namespace {

/// The same would fail again.
bool isRefusal(const std::exception& error) {
    const auto* answer = dynamic_cast<const CloudError*>(&error);
    // An error that isn't the cloud's own counts as a refusal too; only being offline or a failure
    // is worth another try.
    return !answer ||
           (answer->code != CloudError::Code::Offline && answer->code != CloudError::Code::Failure);
}

}  // namespace

void GroupActivity::start(const DatabaseReference& place) {
    end();
    // Set before listening, because `enter` writes through it as soon as the messages are heard.
    place_ = place;
    messagesListening_ =
        place.child("messages").listen(*this, [this](const DataSnapshot& log) { takeMessages(log.value); });
    membersListening_ = place.child("members").listen(*this, [this](const DataSnapshot& members) {
        // Kept because `stayPresent` goes through it again between changes.
        lastSeen_ = members.value;
        takeMembers();
    });
    run(stayPresent());
    run(send());
}

void GroupActivity::end() {
    if (!place_) return;
    stopRoutines();
    // A last try that nobody waits for or repeats. It has its own copy of the texts, so they can
    // be cleared below.
    if (!unsent_.empty() && heard_)
        place_->child("messages")
            .transact([last = MessageLog::Batch{createUuid(), {unsent_.begin(), unsent_.end()}}](
                          const Json& log) { return MessageLog(log).with(last); });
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
    // The old sign goes in the same update that brings the new one, so the others don't see both
    // or neither.
    if (!id_.empty()) members[id_] = nullptr;
    id_ = createUuid();
    since_ = cloud().now();
    members[id_] = sign();
    place_->child("members").update(members);
    onStatus("GetLocalSenderId: " + id_);
}

Json GroupActivity::sign() const { return Presence{since_, cloud().now()}.json(); }

Routine GroupActivity::stayPresent() {
    while (true) {
        co_await seconds(Presence::secondsBetween);
        if (!id_.empty() && cloud().isConnected()) place_->child("members").child(id_).set(sign());
        takeMembers();
    }
}

void GroupActivity::takeMembers() {
    Members present;
    bool hasNewcomer = false;
    if (lastSeen_.is_object())
        for (const auto& [id, sign] : lastSeen_.items()) {
            const auto member = Presence::read(sign);
            if (!member) continue;
            // Of two who come at once, one has to be the first, or neither would tell the other anything.
            const auto& [place, isNew] = present.emplace(member->since, id);
            // If "a" and "b" both came at 100, "a" finds "b" later but "b" doesn't find "a" later,
            // so just one of them greets the other.
            const bool cameLater = *place > std::pair(since_, id_);
            const bool isKnown = !everSeen_.insert(id).second;  // has been silent, and missed nothing
            hasNewcomer |= !id_.empty() && cameLater && !isKnown;
        }
    // Renewed signs alone change nothing here, so the list is told only when someone comes, goes
    // or enters anew.
    if (present == members_) return;
    members_ = present;
    std::string list;
    for (const auto& [since, member] : members_) list += (list.empty() ? "" : ",") + member;
    onStatus("GetPlayersListString: " + list);
    if (hasNewcomer) onNewcomer();
}

// What they say

void GroupActivity::submit(std::string text) {
    // Without a place the text is dropped.
    if (place_) unsent_.push_back(std::move(text));
}

Routine GroupActivity::send() {
    while (true) {
        co_await until([this] { return !unsent_.empty() && heard_; });
        // All that waits goes as one batch, whose id stays the same through every retry. Texts
        // submitted meanwhile gather for the next, which keeps their order.
        const MessageLog::Batch batch{createUuid(), {unsent_.begin(), unsent_.end()}};
        unsent_.clear();
        for (bool isRefused = false; !isRefused;) {
            try {
                const auto sending = place_->child("messages").transact([batch](const Json& log) {
                    return MessageLog(log).with(batch);
                });
                co_await finished(sending);
                // Brings out the error of a failed transaction, for the handler below.
                sending.await_resume();
                break;
            } catch (const std::exception& error) {
                logWarning("GroupActivity.send - {0}", error.what());
                isRefused = isRefusal(error);
                if (isRefused) onRefused();
            }
            // Stands outside the handler, where the language allows no `co_await`. Success skips
            // it; after a refusal the batch is given up and the next one waits this long.
            co_await seconds(2);
        }
    }
}

void GroupActivity::takeMessages(const Json& node) {
    const MessageLog log(node);
    // `before` is a copy, so it lasts even if `onMessage` ends the activity, which is also why
    // `place_` is asked for again below.
    const std::optional<std::string> before = std::exchange(heard_, log.latest());
    if (!before) return enter();
    for (const std::string& text : log.textsSince(*before)) onMessage(text);
    // What fell out of the log can't be caught up on, so the member comes back as a newcomer.
    if (place_ && log.hasLostSome(*before)) enter();
}

}  // namespace engine
