#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/cloud/CloudBackend.h"
#include "engine/tasks/Task.h"

namespace engine {

class CloudDatabase;

/// What a node held at one moment.
struct DataSnapshot {
    Json value;         // null where there is no such node
    std::string error;  // for a listener: why the node can't be read

    bool exists() const { return !value.is_null(); }
    /// Empty where there is no such node.
    std::string rawJson() const { return exists() ? value.dump() : std::string(); }
    bool operator==(const DataSnapshot&) const = default;
};

/// A node of the database, whether it holds anything or not. The database is one tree of JSON values
/// that keeps nothing empty: null, `{}` and `[]` are the same as no node. Children come sorted by key.
///
/// Reads and writes wait while there is no connection, and fail with a `CloudError`. What `set`, `update`
/// and `remove` couldn't send before the app ended goes out in its next run.
class DatabaseReference {
public:
    using Listener = std::function<void(const DataSnapshot&)>;
    /// Makes a node's new value of its present one; none leaves it as it is.
    using Change = std::function<std::optional<Json>(const Json& present)>;

    DatabaseReference(CloudDatabase& database, CloudPath path)
        : database_(&database), path_(std::move(path)) {}

    /// One level down, whatever the key is: with an empty one or one that holds "/" every request fails.
    DatabaseReference child(const std::string& key) const;
    /// "users/17/email"
    std::string location() const;

    Task<DataSnapshot> get() const;
    Task<void> set(Json value) const;
    Task<void> setRawJson(std::string json) const;
    /// Sets these children in one go; the others stay.
    Task<void> update(const Json& children) const;
    Task<void> remove() const { return set(nullptr); }
    /// Changes the node without losing what another device writes meanwhile, and gives what it then holds.
    /// `change` runs on the main thread, and again whenever the node has changed under it. Where an answer
    /// was lost it is given its own result, so it should merge, not count. It ends with this run of the app.
    Task<DataSnapshot> transact(Change change) const;

    /// The listener hears the value, and again whenever it is another one, whoever changed it. It
    /// goes with its owner.
    int listen(const Object& owner, Listener listener) const;
    void stopListening(int listening) const;
    /// Keeps a copy up to date, which answers `get` while there is no connection.
    void keepSynced(bool isKept) const;

private:
    CloudDatabase* database_;
    CloudPath path_;
};

}  // namespace engine
