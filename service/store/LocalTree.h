#pragma once

#include <map>
#include <optional>

#include "engine/cloud/CloudBackend.h"
#include "service/store/Sqlite.h"

namespace Kelvaro::Backend {

/// The database's tree of JSON values, kept as one row for each leaf under its path. Lists are nodes
/// whose keys are their indices. It asks for no rights. All that has the same second key, such as an
/// account's id, may take 256 MB together.
class LocalTree {
public:
    /// How many bytes one request may still read and write, the places of leaves counted. Beyond that its
    /// reading and writing throws.
    struct Allowance {
        std::size_t toRead = 16 << 20, toWrite = 16 << 20;
    };

    explicit LocalTree(Sqlite& file);

    Allowance allowance;

    /// Null where there is no such node.
    engine::Json get(const engine::CloudPath& path);
    void set(const engine::CloudPath& path, const engine::Json& value);
    /// Sets these children; the others stay.
    void update(const engine::CloudPath& path, const engine::Json& children);
    void remove(const engine::CloudPath& path);
    /// Of what the node holds. It is remembered until that changes, so it mustn't be asked for behind a
    /// change that may yet be taken back. Where the node had to be read for it, `read` is given its value.
    std::string fingerprint(const engine::CloudPath& path, std::optional<engine::Json>* read = nullptr);
    /// Counts the changes.
    std::int64_t version();
    /// The nodes that have been given another value since the last call.
    std::vector<engine::CloudPath> takeChanged() { return std::exchange(changed_, {}); }

private:
    void makeTables();
    std::vector<Sqlite::Row> leavesIn(const std::string& place);
    void noteChange(const engine::CloudPath& path, std::int64_t growth);
    void grow(const std::string& holder, std::int64_t bytes);

    Sqlite& file_;
    std::vector<engine::CloudPath> changed_;
    std::map<std::string, std::string> fingerprints_;  // by place
    std::string othersChanges_;  // another text once another program has changed the file
};

}  // namespace Kelvaro::Backend
