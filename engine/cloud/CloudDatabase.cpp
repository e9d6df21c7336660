/*
 * Reads, writes and watches nodes of a database that is reached through a `CloudLine`. The watches
 * of its nodes share one repeated question: `step` asks it once the last is finished, `takeNews`
 * sorts the answer to the watches by place, and `tell` calls a listener if its value has changed.
 * Writes are counted per watch as soon as they are asked for, so that `findCopy` gives out no
 * value that lacks one. Jobs run off the main thread and touch only what they have captured, never
 * the watches.
 */
#include "engine/cloud/CloudDatabase.h"

#include "engine/cloud/CloudValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {

namespace {

/// Goes to the service and back until what it wants to write has found the node as it was read.
struct Transaction {
    CloudPath path;
    Json present;
    std::optional<Json> wanted;
    bool isWritten = false;
    int tries = 0;

    // The first visit has nothing wanted yet and only reads. A later one tries to replace, and
    // reads anew if the node is no longer as it was read. After a write `present` is the written
    // value.
    void visit(CloudBackend& backend, const CloudCaller& caller) {
        isWritten = wanted && backend.replace(caller, path, fingerprintOf(present), *wanted);
        present = isWritten ? std::move(*wanted) : backend.read(caller, path);
    }

    /// False where nothing is left to write.
    bool prepare(const DatabaseReference::Change& change) {
        constexpr int mostTries = 25;
        if (isWritten) return false;
        // `change` is called 25 times at most; if the last result isn't written either, the next
        // `prepare` throws and the answer fails.
        if (++tries > mostTries) throw CloudError(CloudError::Code::Failure, "the node keeps changing");
        wanted = change(present);
        return wanted.has_value();
    }
};

}  // namespace

Task<DataSnapshot> CloudDatabase::read(const CloudPath& path) {
    if (const DataSnapshot* copy = line_.isConnected() ? nullptr : findCopy(path))
        return line_.tell([snapshot = *copy] { return snapshot; });
    return line_.ask({.nodes = {path}}, [path](CloudBackend& backend, auto& caller) {
        return DataSnapshot{backend.read(caller, path)};
    });
}

const DataSnapshot* CloudDatabase::findCopy(const CloudPath& path) const {
    // A copy is nobody else's business, and is out of date once something has been written.
    if (knownSession_ != line_.session) return nullptr;
    // An empty `writesKnown` equals no number. With 3 writes counted and 2 known, the copy lacks
    // the latest and is passed over.
    for (auto& [number, watch] : watches_)
        if (watch.path == path && watch.writesKnown == watch.writes && watch.known &&
            watch.known->error.empty())
            return &*watch.known;
    return nullptr;
}

void CloudDatabase::noteWrite(const CloudPath& path) {
    for (auto& [number, watch] : watches_) watch.writes += overlap(watch.path, path);
}

Task<void> CloudDatabase::write(CloudChanges changes) {
    for (auto& [path, value] : changes) noteWrite(path);
    const Task<void> answer;
    line_.post({line_.session, std::move(changes)},
               [answer, guard = detail::orCancelled(answer)](auto error) {
                   error ? answer.state()->fail(error) : answer.state()->complete({});
                   return CloudLine::Then::Ends;
               });
    return answer;
}

Task<DataSnapshot> CloudDatabase::transact(const CloudPath& path, DatabaseReference::Change change) {
    noteWrite(path);
    // Shared by the job, which changes it off the main thread, and the delivery, which comes only
    // after the job has ended; so it needs no lock.
    const auto transaction = std::make_shared<Transaction>(Transaction{path});
    const Task<DataSnapshot> answer;
    line_.send(
        {.nodes = {path}, .mayGoAgain = true},
        [transaction](CloudBackend& backend, auto& caller) { transaction->visit(backend, caller); },
        [transaction, answer, change = std::move(change), guard = detail::orCancelled(answer)](auto error) {
            try {
                if (error) std::rethrow_exception(error);
                if (transaction->prepare(change)) return CloudLine::Then::GoesAgain;
                answer.state()->complete({std::move(transaction->present)});
            } catch (const std::exception&) {
                answer.state()->fail(std::current_exception());
            }
            return CloudLine::Then::Ends;
        });
    return answer;
}

int CloudDatabase::watch(const CloudPath& path, const Object* owner, DatabaseReference::Listener listener) {
    watches_[++lastWatch_] = {path, owner ? std::optional(owner->handle()) : std::nullopt,
                              std::move(listener)};
    // A question that a server is keeping doesn't name the new node, so it is dropped for one that
    // does.
    path == connectedPath ? reportConnection() : askAnew();
    return lastWatch_;
}

void CloudDatabase::keepSynced(const CloudPath& path, bool isKept) {
    // Removing first leaves at most one ownerless watch per path, however often this is called.
    std::erase_if(watches_, [&](auto& entry) { return !entry.second.owner && entry.second.path == path; });
    if (isKept) watch(path, nullptr, nullptr);
}

void CloudDatabase::step() {
    std::erase_if(watches_, [](auto& entry) { return entry.second.owner && !entry.second.owner->isAlive(); });
    if (knownSession_ != line_.session) {
        knownSession_ = line_.session;
        // What the last session was shown may not hold for this one: `findCopy` gives none of it
        // out until an answer has confirmed or replaced it.
        for (auto& [number, watch] : watches_) watch.writesKnown.reset();
        askAnew();
    }
    if (wasConnected_ != line_.isConnected()) {
        reportConnection();
        // After a loss the long wait may never be answered; short questions find out when the
        // server is back.
        if (!wasConnected_) askAnew();
    }
    const bool canAsk = line_.hasBackend() && !line_.conditions.isOffline;
    if (canAsk && asking_.isFinished() && Time::realNow >= nextAsking_) askForNews();
}

void CloudDatabase::reportConnection() {
    const bool isConnected = wasConnected_ = line_.isConnected();
    for (auto& [number, watch] : watches_)
        if (watch.path == connectedPath)
            line_.tell([this, told = number, isConnected] { tell(told, {isConnected}); });
}

/// The question that a server is keeping is no longer the right one.
void CloudDatabase::askAnew() {
    if (!std::exchange(isWaitingLong_, false)) return;
    line_.endLongWaits();
    // The dropped request brings no more news, so a finished task takes its place and lets `step`
    // ask again.
    asking_ = Task<void>::of();
}

/// The same question finds out whether a server is there, and whether the session still holds.
void CloudDatabase::askForNews() {
    constexpr double secondsBetween = 0.2, secondsWhenObstructed = 5, secondsAfterFailure = 1;
    nextAsking_ = Time::realNow + (line_.isObstructed() ? secondsWhenObstructed : secondsBetween);
    CloudQuestion question;
    Asked asked;
    bool knowsAll = true;
    for (auto& [number, watch] : watches_) {
        if (watch.path == connectedPath) continue;
        question.nodes.push_back({watch.path, watch.fingerprint});
        const bool isBusy = line_.isBusyWith(watch.path);
        // While a write is on its way the answer may or may not hold it, so no count is noted; a
        // question asked after it has been answered notes one.
        asked.emplace_back(number, isBusy ? std::nullopt : std::optional(watch.writes));
        knowsAll &= watch.writesKnown == watch.writes;
    }
    const bool isDistant = !line_.address().empty();
    if (!isDistant && asked.empty() && line_.session.empty()) return;
    if (knowsAll) question.version = knownVersion_;
    // A new watch has no count yet and needs its value at once, so a server may wait only when
    // every watch is up to date.
    question.mayWait = isWaitingLong_ = knowsAll && isDistant && line_.isConnected();

    auto fetch = [question](CloudBackend& backend, auto& caller) { return backend.news(caller, question); };
    asking_ = line_.ask({.isLongWait = question.mayWait}, fetch,
                        [this, asked, session = line_.session](auto& done) {
                            try {
                                const CloudNews& news = done.result();
                                if (session == line_.session) takeNews(news, asked);
                            } catch (const CloudError&) {
                                nextAsking_ = Time::realNow + secondsAfterFailure;
                            }
                        });
}

void CloudDatabase::takeNews(const CloudNews& news, const Asked& asked) {
    knownVersion_ = news.version;
    if (!line_.address().empty()) clockOffset_ = news.date.secondsSince(Time::date);
    for (std::size_t place = 0; place < asked.size(); ++place) {
        // Looked up anew for each place, since a listener called by `tell` may have removed any of
        // the watches.
        const auto watch = watches_.find(asked[place].first);
        if (watch == watches_.end()) continue;
        // Noted even for a node that isn't in the news: being left out means that the known value
        // still holds.
        watch->second.writesKnown = asked[place].second;
        const auto changed = news.nodes.find(place);
        if (changed == news.nodes.end()) continue;
        watch->second.fingerprint = changed->second.fingerprint;
        tell(watch->first, {changed->second.value, changed->second.error});
    }
}

void CloudDatabase::tell(int number, const DataSnapshot& snapshot) {
    const auto found = watches_.find(number);
    // The value is stored first, so a watch without an owner gets its copy too. The first value
    // differs from an empty `known` and is told; an equal one after it isn't.
    if (found == watches_.end() || std::exchange(found->second.known, snapshot) == snapshot) return;
    const Watch& watch = found->second;
    if (!watch.owner || !watch.owner->isAlive()) return;
    try {
        const auto listener = watch.listener;  // it may stop listening
        listener(snapshot);
    } catch (const std::exception& error) {
        logException("a listener to the database", error);
    }
}

}  // namespace engine
