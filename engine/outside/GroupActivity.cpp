#include "engine/outside/GroupActivity.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/cloud/Cloud.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/tasks/Finished.h"

namespace engine {

REGISTER(GroupActivity);

namespace {

constexpr double secondsBetweenSigns = 10, secondsUntilGone = 35;

/// The last few things that devices have sent, each with all the texts that were waiting there. Any device
/// may have written it, so what doesn't fit reads as empty.
struct MessageLog {
    static constexpr std::size_t longest = 12;

    struct Batch {
        std::string id;
        std::vector<std::string> texts;
    };

    explicit MessageLog(const Json& node) {
        try {
            for (const Json& batch : node.at("batches"))
                batches.push_back({batch.at("id"), batch.at("texts").get<std::vector<std::string>>()});
            count = std::clamp<std::int64_t>(node.at("count"), std::ssize(batches), std::int64_t(1) << 50);
        } catch (const Json::exception&) {
            batches.clear();
        }
    }
    Json with(const Batch& added) {
        if (std::ranges::count(batches, added.id, &Batch::id) == 0) {
            batches.push_back(added);
            ++count;
        }
        if (batches.size() > longest) batches.pop_front();
        Json node{{"count", count}};
        for (const Batch& batch : batches)
            node["batches"].push_back({{"id", batch.id}, {"texts", batch.texts}});
        return node;
    }

    std::int64_t count = 0;  // of all that there have been
    std::deque<Batch> batches;
};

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
    unsent_.clear();
}

// Who is there

/// Under a new id, so that the others take it for a newcomer.
void GroupActivity::enter() {
    Json members = Json::object();
    if (!id_.empty()) members[id_] = nullptr;
    id_ = createUuid();
    members[id_] = cloud().now().shortText();
    place_->child("members").update(members);
    onStatus("GetLocalSenderId: " + id_);
}

Routine GroupActivity::stayPresent() {
    while (true) {
        co_await seconds(secondsBetweenSigns);
        if (!id_.empty() && cloud().isConnected())
            place_->child("members").child(id_).set(cloud().now().shortText());
        takeMembers();
    }
}

void GroupActivity::takeMembers() {
    std::set<std::string> present;
    if (lastSeen_.is_object())
        for (const auto& entry : lastSeen_.items()) {
            const auto seen =
                DateTime::parse(entry.value().is_string() ? entry.value().get<std::string>() : "");
            if (seen && cloud().now().secondsSince(*seen) < secondsUntilGone) present.insert(entry.key());
        }
    if (present == members_) return;
    // Whoever has only just come has nothing to tell.
    const bool hasNewcomer = members_.contains(id_) && !std::ranges::includes(members_, present);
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
    const std::optional<std::int64_t> before = std::exchange(heard_, log.count);
    if (!before) return enter();
    const std::int64_t first = log.count - std::ssize(log.batches);
    for (std::int64_t number = std::max(first, *before); number < log.count; ++number)
        for (const std::string& text : log.batches[std::size_t(number - first)].texts) onMessage(text);
    if (place_ && *before < first) enter();
}

}  // namespace engine
