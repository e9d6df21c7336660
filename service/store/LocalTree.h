#pragma once

#include <map>
#include <optional>
#include <set>

#include "engine/cloud/CloudBackend.h"
#include "service/store/Sqlite.h"

namespace Kelvaro::Backend {

/// The database's tree of JSON values, kept as a row for each leaf. Lists are nodes whose keys are their
/// indices. It asks for no rights.
class LocalTree {
public:
    /// In bytes, with those that a row takes beside its texts. Beyond that reading and writing throws.
    struct Allowance {
        std::size_t toRead = 16 << 20, toWrite = 16 << 20;  // for this request
        std::int64_t inBranch = 4 << 20;                    // such as a player's record
        std::int64_t inPurses = 1 << 30;                    // that share it
    };

    /// While it lives nothing is refused, for what has to be kept in any case.
    class Boundless {
    public:
        explicit Boundless(LocalTree& tree);
        ~Boundless() { tree_.allowance = before_; }
        Boundless(const Boundless&) = delete;

    private:
        LocalTree& tree_;
        const Allowance before_;
    };

    /// After `LocalAccounts`.
    explicit LocalTree(Sqlite& file);

    Allowance allowance;
    /// Pays for the branches that begin now. Those whose names are the same up to a point share one
    /// allowance; the rest puts them in order, and none has less of it for those behind.
    std::string purse;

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

    /// By how many bytes the tree had grown since the last call when it had grown most.
    std::int64_t takeGrowth() { return payers_.clear(), growth_ = 0, std::exchange(mostGrowth_, 0); }
    /// Throws where one of those who have paid for more since then keeps too much.
    void insistOnRoom();

    /// What was removed is out of sight at once, but stays in the file, and is paid for, until this has been
    /// called often enough: each time it erases some two thousand leaves, so that others can be served in
    /// between. Gives how many bytes have gone.
    std::int64_t eraseSome();
    bool hasToErase() const { return hasToErase_; }
    /// In bytes.
    std::int64_t leftToErase();
    /// The bytes that the calls since the last one of this have left to be erased.
    std::int64_t takeRemoved() { return std::exchange(removed_, 0); }

private:
    struct Changes;

    void makeTables();
    void moveOldBranches();
    bool moveOldBranch();
    std::vector<Sqlite::Row> leavesIn(const std::string& place);
    void clearWay(const engine::CloudPath& path);
    bool removeLeaves(const std::string& place, const char* ending);
    void apply(const std::string& branch, const Changes& changes);
    std::string grow(const std::string& branch, std::int64_t bytes);
    void pay(const std::string& from, std::int64_t bytes);
    void noteChange(const engine::CloudPath& path);

    Sqlite& file_;
    std::vector<engine::CloudPath> changed_;
    std::int64_t growth_ = 0, mostGrowth_ = 0, removed_ = 0;
    std::set<std::string> payers_;                     // since `takeGrowth`
    std::set<std::string> full_;                       // shared allowances that the log has told of
    bool hasToErase_ = true;                           // perhaps from before
    std::map<std::string, std::string> fingerprints_;  // by place
    std::string othersChanges_;  // another text once another program has changed the file
};

}  // namespace Kelvaro::Backend
