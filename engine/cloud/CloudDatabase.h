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
    /// Seconds by which the service's clock is ahead of the device's.
    double clockOffset() const { return clockOffset_; }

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
        std::string fingerprint;
        int writes = 0;                  // that this device has made to it
        std::optional<int> writesKnown;  // how many of them `known` is sure to hold
    };
    /// The watches that a question is about, in its order, each with the writes that it will hold.
    using Asked = std::vector<std::pair<int, std::optional<int>>>;

    Task<DataSnapshot> read(const CloudPath& path);
    const DataSnapshot* findCopy(const CloudPath& path) const;
    Task<void> write(CloudChanges changes);
    Task<DataSnapshot> transact(const CloudPath& path, DatabaseReference::Change change);
    void noteWrite(const CloudPath& path);
    int watch(const CloudPath& path, const Object* owner, DatabaseReference::Listener listener);
    void unwatch(int number) { watches_.erase(number); }
    void keepSynced(const CloudPath& path, bool isKept);

    void reportConnection();
    void askAnew();
    void askForNews();
    void takeNews(const CloudNews& news, const Asked& asked);
    void tell(int number, const DataSnapshot& snapshot);

    CloudLine& line_;
    std::map<int, Watch> watches_;
    int lastWatch_ = 0;
    bool wasConnected_ = false;
    Task<void> asking_ = Task<void>::of();
    bool isWaitingLong_ = false;
    double nextAsking_ = 0;           // seconds
    std::int64_t knownVersion_ = -1;  // that the watched nodes were read at, and by whom
    std::string knownSession_;
    double clockOffset_ = 0;
};

}  // namespace engine
