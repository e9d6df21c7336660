#include "engine/cloud/CloudDatabase.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {

using Offline = CloudLine::Offline;

namespace {

DataSnapshot readOrTellWhyNot(CloudBackend& backend, const CloudCaller& caller, const CloudPath& path) {
    try {
        return {backend.read(caller, path)};
    } catch (const CloudError& error) {
        return {nullptr, error.what()};
    }
}

}  // namespace

Task<DataSnapshot> CloudDatabase::read(const CloudPath& path) {
    if (const DataSnapshot* copy = line_.isConnected() ? nullptr : findCopy(path))
        return line_.tell([snapshot = *copy] { return snapshot; });
    return line_.ask(Offline::Waits, [path](CloudBackend& backend, auto& caller) {
        return DataSnapshot{backend.read(caller, path)};
    });
}

const DataSnapshot* CloudDatabase::findCopy(const CloudPath& path) const {
    // A copy is nobody else's business, and is out of date once something has been written.
    if (knownSession_ != line_.session || !knownVersion_ || writesOnTheirWay_ > 0) return nullptr;
    for (auto& [number, watch] : watches_)
        if (watch.path == path && watch.known && watch.known->error.empty()) return &*watch.known;
    return nullptr;
}

Task<void> CloudDatabase::write(std::function<CloudChanges()> makeChanges) {
    ++writesOnTheirWay_;
    return line_.ask(
        Offline::Waits,
        [makeChanges = std::move(makeChanges)](CloudBackend& backend, auto& caller) {
            backend.write(caller, makeChanges());
        },
        [this](auto& done) {
            --writesOnTheirWay_;
            knownVersion_.reset();
            done.result();
        });
}

int CloudDatabase::watch(const CloudPath& path, const Object* owner, DatabaseReference::Listener listener) {
    watches_[++lastWatch_] = {path, owner ? std::optional(owner->handle()) : std::nullopt,
                              std::move(listener)};
    if (path == connectedPath) reportConnection();
    return lastWatch_;
}

void CloudDatabase::keepSynced(const CloudPath& path, bool isKept) {
    std::erase_if(watches_, [&](auto& entry) { return !entry.second.owner && entry.second.path == path; });
    if (isKept) watch(path, nullptr, nullptr);
}

void CloudDatabase::step() {
    std::erase_if(watches_, [](auto& entry) { return entry.second.owner && !entry.second.owner->isAlive(); });
    if (wasConnected_ != line_.isConnected()) reportConnection();
    if (line_.isConnected() && asking_.isFinished() && Time::realNow >= nextAsking_) askForNews();
}

void CloudDatabase::reportConnection() {
    const bool isConnected = wasConnected_ = line_.isConnected();
    for (auto& [number, watch] : watches_)
        if (watch.path == connectedPath)
            line_.tell([this, told = number, isConnected] { tell(told, {isConnected}); });
}

void CloudDatabase::askForNews() {
    constexpr double secondsBetween = 0.2;
    nextAsking_ = Time::realNow + secondsBetween;
    std::map<int, CloudPath> paths;
    auto known = knownSession_ == line_.session ? knownVersion_ : std::nullopt;
    for (auto& [number, watch] : watches_) {
        if (watch.path == connectedPath) continue;
        paths[number] = watch.path;
        if (!watch.known) known.reset();
    }
    if (paths.empty()) return;

    auto fetch = [paths, known](CloudBackend& backend, const CloudCaller& caller) {
        News news{backend.version()};
        if (news.version != known)
            for (auto& [number, path] : paths)
                news.snapshots[number] = readOrTellWhyNot(backend, caller, path);
        return news;
    };
    asking_ = line_.ask(Offline::Fails, fetch, [this, session = line_.session](auto& done) {
        try {
            const News& news = done.result();
            knownVersion_ = news.version;
            knownSession_ = session;
            for (auto& [number, snapshot] : news.snapshots) tell(number, snapshot);
        } catch (const CloudError&) {
            // The next time, then.
        }
    });
}

void CloudDatabase::tell(int number, const DataSnapshot& snapshot) {
    const auto found = watches_.find(number);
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
