#pragma once

#include "engine/cloud/CloudBackend.h"
#include "engine/cloud/local/Sqlite.h"

namespace engine {

/// The database's tree of JSON values, kept as one row for each leaf under its path. Lists are nodes
/// whose keys are their indices. It asks for no rights.
class LocalTree {
public:
    explicit LocalTree(Sqlite& file);

    /// Null where there is no such node.
    Json get(const CloudPath& path);
    void set(const CloudPath& path, const Json& value);
    /// Sets these children; the others stay.
    void update(const CloudPath& path, const Json& children);
    void remove(const CloudPath& path) { set(path, nullptr); }
    /// Counts the changes.
    std::int64_t version();

private:
    void insert(const std::string& place, const Json& value);

    Sqlite& file_;
};

}  // namespace engine
