#pragma once

#include <map>
#include <optional>

#include "engine/cloud/CloudLine.h"
#include "engine/cloud/DatabaseReference.h"

namespace engine {

/// The realtime database. All is done through references to its nodes.
class CloudDatabase {
public:
    explicit CloudDatabase(CloudLine& line) : line_(line) {}

    DatabaseReference root() { return {*this, {}}; }
    /// ".info/connected": tells listeners whether there is a connection, as true or false.
    DatabaseReference connected() { return {*this, connectedPath}; }

    /// Once a frame: looks for what listeners have to hear of.
    void step();

private:
    friend class DatabaseReference;

    static inline const CloudPath connectedPath{".info", "connected"};

    struct Watch {
        CloudPath path;
        std::optional<ObjectHandle> owner;  // none: the node is only kept in step
        DatabaseReference::Listener listener;
        std::optional<DataSnapshot> known;
    };
    /// What the watched nodes hold, by the number of the watch; nothing while the version is the known one.
    struct News {
        std::int64_t version = 0;
        std::map<int, DataSnapshot> snapshots;
    };

    Task<DataSnapshot> read(const CloudPath& path);
    const DataSnapshot* findCopy(const CloudPath& path) const;
    /// `makeChanges` runs off the main thread.
    Task<void> write(std::function<CloudChanges()> makeChanges);
    int watch(const CloudPath& path, const Object* owner, DatabaseReference::Listener listener);
    void unwatch(int number) { watches_.erase(number); }
    void keepSynced(const CloudPath& path, bool isKept);

    void reportConnection();
    void askForNews();
    void tell(int number, const DataSnapshot& snapshot);

    CloudLine& line_;
    std::map<int, Watch> watches_;
    int lastWatch_ = 0;
    int writesOnTheirWay_ = 0;
    bool wasConnected_ = false;
    Task<void> asking_ = Task<void>::of();
    double nextAsking_ = 0;                     // seconds
    std::optional<std::int64_t> knownVersion_;  // that the watched nodes were read at, and by whom
    std::string knownSession_;
};

}  // namespace engine
