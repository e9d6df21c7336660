#include "service/store/LocalTree.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <span>

#include "engine/cloud/CloudValues.h"
#include "engine/core/JsonText.h"
#include "engine/core/Log.h"

using namespace engine;

namespace Kelvaro::Backend {

// A node's place is its keys, each with "/" behind it. So the places of everything in a node begin
// with the node's own, and lie before that with a byte added which no text holds.
//
// The first three keys are long ids that thousands of leaves have in common. Such a branch has a number, and
// a leaf is found by that and the rest of its place. Long texts are cut into parts, as SQLite compares whole
// rows in a table that is sorted by its key: one of 2 MB would hold up each leaf that is written beside it.

namespace {

constexpr const char* afterAll = "\xFF";
constexpr const char* afterItself = " ";  // and before its children

/// What a row takes beside its texts, and a branch beside its leaves.
constexpr std::int64_t branchSize = 4096;
constexpr std::int64_t removalSize = 1024;  // of a branch, which takes time too
constexpr std::size_t rowSize = 50, partSize = 800;
constexpr std::int64_t endless = std::numeric_limits<std::int64_t>::max();

void goInto(std::string& place, const std::string& key) {
    constexpr long deepest = 32;
    constexpr std::size_t longest = 1024, longestKey = 100;
    auto isRefused = [](unsigned char c) { return c == '/' || c < ' ' || c == 0xFF; };
    if (key.empty() || key.size() > longestKey || std::any_of(key.begin(), key.end(), isRefused))
        throw CloudError(CloudError::Code::InvalidRequest,
                         "a key is empty, too long or holds what no key may");
    if (std::count(place.begin(), place.end(), '/') >= deepest || place.size() + key.size() > longest)
        throw CloudError(CloudError::Code::InvalidRequest, "a node lies too deep");
    place += key;
    place += '/';
}

std::string placeOf(const CloudPath& path) {
    std::string place;
    for (const std::string& key : path) goInto(place, key);
    return place;
}

std::string branchOf(const std::string& place) {
    std::size_t end = 0;
    for (int key = 0; key < 3 && end < place.size(); ++key) end = place.find('/', end) + 1;
    return place.substr(0, end);
}

std::optional<std::size_t> asIndex(std::string_view key) {
    std::size_t index = 0;
    std::from_chars(key.data(), key.data() + key.size(), index);
    return std::to_string(index) == key ? std::optional(index) : std::nullopt;
}

using Children = std::vector<std::pair<std::string_view, Json>>;

/// A node whose keys are all indices, with more there than missing, was a list.
Json nodeOf(Children children) {
    auto fitsList = [&](auto& child) {
        return asIndex(child.first).value_or(SIZE_MAX) < 2 * children.size();
    };
    if (std::ranges::all_of(children, fitsList)) {
        Json list = Json::array();
        for (auto& [key, child] : children) list[*asIndex(key)] = std::move(child);
        return list;
    }
    // Put in one by one, each key would be looked for, and the children copied whenever it grows.
    return Json::object_t(std::make_move_iterator(children.begin()), std::make_move_iterator(children.end()));
}

/// Most leaves are small numbers or plain texts, for which the parser is a long way round.
Json leafOf(const std::string& text) {
    if (text.front() == '"' && text.find('\\') == text.npos) return text.substr(1, text.size() - 2);
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && *end == '\0' ? Json(number) : Json::parse(text);
}

/// Of some leaves in order, whose places are the same for so many bytes.
Json valueOf(std::span<const Sqlite::Row> leaves, std::size_t shared) {
    if (leaves[0][0].size() == shared) return leafOf(leaves[0][1]);
    Children children;
    for (auto first = leaves.begin(); first != leaves.end();) {
        const std::string_view child =
            std::string_view((*first)[0]).substr(0, (*first)[0].find('/', shared) + 1);
        const auto end =
            std::find_if(first, leaves.end(), [&](auto& leaf) { return !leaf[0].starts_with(child); });
        children.emplace_back(child.substr(shared, child.size() - shared - 1),
                              valueOf({first, end}, child.size()));
        first = end;
    }
    return nodeOf(std::move(children));
}

/// Their texts by their places.
using Leaves = std::map<std::string, std::string>;

void spend(std::size_t& allowance, std::size_t bytes) {
    if (bytes > allowance) throw CloudError(CloudError::Code::InvalidRequest, "the value is too large");
    allowance -= bytes;
}

/// SQLite gives a row that is longer than a quarter of a page another page of its own.
std::size_t sizeOf(const std::string& place, const std::string& text) {
    constexpr std::size_t longestInPage = 980, pageSize = 4096;
    std::size_t size = 0;
    for (std::size_t begin = 0; begin < text.size(); begin += partSize) {
        const std::size_t row = place.size() + std::min(text.size() - begin, partSize);
        size += rowSize + row + (row > longestInPage ? pageSize : 0);
    }
    return size;
}

/// By the rest of their places behind the first `shared` bytes.
void gatherLeaves(std::string& place, std::size_t shared, const Json& value, Leaves& leaves,
                  std::size_t& allowance) {
    if (value.is_structured()) {
        const std::size_t end = place.size();
        for (auto& [key, child] : value.items()) {
            goInto(place, key);
            gatherLeaves(place, shared, child, leaves, allowance);
            place.resize(end);
        }
    } else if (!value.is_null()) {
        const std::string rest = place.substr(shared), &text = leaves[rest] = jsonText(value);
        spend(allowance, sizeOf(rest, text));
    }
}

/// For moving so many bytes from one table to another, by way of the log.
void insistOnDisk(Sqlite& file, std::int64_t bytes) {
    constexpr std::uintmax_t megabyte = 1 << 20, log = 16 * megabyte;
    const std::uintmax_t wanted = log + 4 * std::uintmax_t(bytes), free = file.room().free;
    if (free < wanted)
        throw CloudError(
            CloudError::Code::Failure,
            fmt::format("the new version has to rearrange its data, for which the disk needs {} MB more",
                        (wanted - free) / megabyte + 1));
}

}  // namespace

/// Of one branch; leaves by the rest of their places.
struct LocalTree::Changes {
    std::int64_t growth = 0;
    std::vector<std::string> unwanted;
    std::vector<std::pair<std::string, std::string>> wanted;  // with their texts

    void add(const std::string& rest, const std::string& text) {
        growth += std::int64_t(sizeOf(rest, text));
        wanted.emplace_back(rest, text);
    }
};

LocalTree::Boundless::Boundless(LocalTree& tree) : tree_(tree), before_(tree.allowance) {
    tree.allowance = {SIZE_MAX, SIZE_MAX, endless, endless};
}

LocalTree::LocalTree(Sqlite& file) : file_(file) {
    file_.transact([this] {
        // An older table had each leaf's whole place. An app of that time fails at the new one, and founds
        // nothing beside it.
        if (!file_.run("SELECT 1 FROM pragma_table_info('leaves') WHERE name = 'place'").empty()) {
            file_.run("ALTER TABLE leaves RENAME TO oldLeaves");
            file_.run("DROP TABLE IF EXISTS sizes");
        }
        makeTables();
    });
    moveOldBranches();
}

void LocalTree::makeTables() {
    file_.run(R"(CREATE TABLE IF NOT EXISTS branches (
        number INTEGER PRIMARY KEY, place TEXT UNIQUE, bytes INTEGER NOT NULL, purse TEXT NOT NULL))");
    file_.run(R"(CREATE TABLE IF NOT EXISTS leaves (
        branch INTEGER, rest TEXT, part INTEGER, json TEXT NOT NULL, PRIMARY KEY (branch, rest, part))
        WITHOUT ROWID)");
    file_.run(
        "CREATE TABLE IF NOT EXISTS purses (name TEXT PRIMARY KEY, bytes INTEGER NOT NULL) WITHOUT ROWID");
    file_.run("CREATE TABLE IF NOT EXISTS version (only INTEGER PRIMARY KEY, number INTEGER NOT NULL)");
}

/// One by one, so that the disk needs no room for all of them twice. It may end at any moment, and go on at
/// the next start.
void LocalTree::moveOldBranches() {
    const Boundless boundless(*this);
    for (bool isThereMore = true; isThereMore;) file_.transact([&] { isThereMore = moveOldBranch(); });
    purse.clear();
}

bool LocalTree::moveOldBranch() {
    if (file_.run("SELECT 1 FROM sqlite_master WHERE name = 'oldLeaves'").empty()) return false;
    const auto first = file_.run("SELECT place FROM oldLeaves ORDER BY place LIMIT 1");
    if (first.empty()) {
        file_.run("DROP TABLE oldLeaves");
        return false;
    }
    const std::string branch = branchOf(first[0][0]), end = branch + afterAll;
    Changes changes;
    for (auto& leaf :
         file_.run("SELECT place, json FROM oldLeaves WHERE place >= ? AND place < ?", {branch, end}))
        changes.add(leaf[0].substr(branch.size()), leaf[1]);
    insistOnDisk(file_, changes.growth);
    file_.run("DELETE FROM oldLeaves WHERE place >= ? AND place < ?", {branch, end});
    const std::string_view holder = std::string_view(branch).substr(branch.find('/') + 1);
    const auto purses =
        file_.run("SELECT purse FROM accounts WHERE id = ?", {holder.substr(0, holder.find('/'))});
    purse = purses.empty() ? "" : purses[0][0];
    apply(branch, changes);
    return true;
}

/// In order, by the rest of their places behind this one.
std::vector<Sqlite::Row> LocalTree::leavesIn(const std::string& place) {
    const std::string branch = branchOf(place), rest = place.substr(branch.size());
    const auto spendOn = [this](const Sqlite::Row& row) { spend(allowance.toRead, sizeOf(row[0], row[1])); };
    std::vector<Sqlite::Row> leaves;
    for (auto& found :
         file_.run("SELECT place, number FROM branches WHERE place >= ? AND place < ? ORDER BY place",
                   {branch, branch + afterAll}, spendOn)) {
        const std::string beginning = found[0].substr(branch.size());
        for (auto& part :
             file_.run("SELECT rest, json FROM leaves WHERE branch = ? AND rest >= ? AND rest < ? "
                       "ORDER BY rest, part",
                       {found[1], rest, rest + afterAll}, spendOn)) {
            part[0].replace(0, rest.size(), beginning);
            if (!leaves.empty() && leaves.back()[0] == part[0])
                leaves.back()[1] += part[1];
            else
                leaves.push_back(std::move(part));
        }
    }
    return leaves;
}

Json LocalTree::get(const CloudPath& path) {
    const auto leaves = leavesIn(placeOf(path));
    return leaves.empty() ? Json() : valueOf(leaves, 0);
}

std::string LocalTree::fingerprint(const CloudPath& path, std::optional<Json>* read) {
    constexpr std::size_t mostKept = 10'000;
    const std::string othersChanges = file_.run("PRAGMA data_version").at(0).at(0);
    if (std::exchange(othersChanges_, othersChanges) != othersChanges || fingerprints_.size() > mostKept)
        fingerprints_.clear();
    std::string& kept = fingerprints_[placeOf(path)];
    if (!kept.empty()) return kept;
    Json value = get(path);
    kept = fingerprintOf(value);
    if (read) read->emplace(std::move(value));
    return kept;
}

/// A save changes few of a record's leaves, and only those are written.
void LocalTree::set(const CloudPath& path, const Json& value) {
    if (value.is_null()) return remove(path);
    std::string place = placeOf(path);
    Leaves wanted;
    gatherLeaves(place, place.size(), value, wanted, allowance.toWrite);
    std::map<std::string, Changes> changes;
    const auto changesAt = [&](const std::string& leaf) -> std::pair<Changes&, std::string> {
        const std::string whole = place + leaf, branch = branchOf(whole);
        return {changes[branch], whole.substr(branch.size())};
    };
    for (auto& row : leavesIn(place)) {
        const auto leaf = wanted.find(row[0]);
        if (leaf != wanted.end() && leaf->second == row[1]) {
            wanted.erase(leaf);
            continue;
        }
        const auto [ofBranch, rest] = changesAt(row[0]);
        ofBranch.growth -= std::int64_t(sizeOf(rest, row[1]));
        const bool isOverwritten = leaf != wanted.end() && row[1].size() <= partSize;
        if (!isOverwritten) ofBranch.unwanted.push_back(rest);
    }
    for (auto& [leaf, text] : wanted) {
        const auto [ofBranch, rest] = changesAt(leaf);
        ofBranch.add(rest, text);
    }
    if (changes.empty()) return;
    clearWay(path);
    for (auto& [branch, ofBranch] : changes) apply(branch, ofBranch);
    noteChange(path);
}

void LocalTree::remove(const CloudPath& path) {
    const std::string place = placeOf(path);
    if (place != branchOf(place)) {
        if (!removeLeaves(place, afterAll)) return;
    } else {
        const auto found =
            file_.run("SELECT count(*), total(bytes) FROM branches WHERE place >= ? AND place < ?",
                      {place, place + afterAll})[0];
        const std::int64_t count = std::stoll(found[0]), bytes = std::stoll(found[1]) + branchSize * count;
        if (count == 0) return;
        spend(allowance.toWrite, std::size_t(removalSize * count));
        growth_ -= bytes;
        removed_ += bytes;
        file_.run("UPDATE branches SET place = NULL WHERE place >= ? AND place < ?",
                  {place, place + afterAll});
        hasToErase_ = true;
    }
    noteChange(path);
}

/// A leaf on the way becomes a node with children.
void LocalTree::clearWay(const CloudPath& path) {
    std::string place;
    for (const std::string& key : path) {
        removeLeaves(place, afterItself);
        goInto(place, key);
    }
}

/// From this place on to where it ends so. False where there are none.
bool LocalTree::removeLeaves(const std::string& place, const char* ending) {
    const std::string branch = branchOf(place), rest = place.substr(branch.size());
    const auto removed = file_.run(
        "DELETE FROM leaves WHERE branch = (SELECT number FROM branches WHERE place = ?) "
        "AND rest >= ? AND rest < ? RETURNING rest, json",
        {branch, rest, rest + ending});
    std::int64_t bytes = 0;
    for (auto& row : removed) bytes += std::int64_t(sizeOf(row[0], row[1]));
    spend(allowance.toWrite, std::size_t(bytes));
    if (bytes > 0) grow(branch, -bytes);
    return bytes > 0;
}

void LocalTree::apply(const std::string& branch, const Changes& changes) {
    const std::string number = grow(branch, changes.growth);
    for (auto& rest : changes.unwanted)
        file_.run("DELETE FROM leaves WHERE branch = ? AND rest = ?", {number, rest});
    for (auto& [rest, text] : changes.wanted)
        for (std::size_t part = 0; part * partSize < text.size(); ++part)
            file_.run("INSERT OR REPLACE INTO leaves VALUES (?, ?, ?, ?)",
                      {number, rest, std::to_string(part),
                       std::string_view(text).substr(part * partSize, partSize)});
}

/// Gives the branch's number. It begins with its first leaf and ends with the last.
std::string LocalTree::grow(const std::string& branch, std::int64_t bytes) {
    const auto row = file_.run(
        "INSERT INTO branches (place, bytes, purse) VALUES (?, CAST(? AS INTEGER), ?) "
        "ON CONFLICT DO UPDATE SET bytes = bytes + excluded.bytes RETURNING number, bytes, purse",
        {branch, std::to_string(bytes), purse})[0];
    const std::int64_t now = std::stoll(row[1]);
    if (bytes > 0 && now > allowance.inBranch)
        throw CloudError(CloudError::Code::NoRoom, "a node keeps too much already");
    const bool isNew = now == bytes, isGone = now == 0;
    if (isNew) spend(allowance.toWrite, branchSize);
    if (isGone) file_.run("DELETE FROM branches WHERE number = ?", {row[0]});
    pay(row[2], bytes + branchSize * (isNew - isGone));
    return row[0];
}

void LocalTree::pay(const std::string& from, std::int64_t bytes) {
    file_.run(
        "INSERT INTO purses VALUES (?, CAST(? AS INTEGER)) "
        "ON CONFLICT DO UPDATE SET bytes = bytes + excluded.bytes",
        {from, std::to_string(bytes)});
    if (bytes > 0 && allowance.inPurses < endless) payers_.insert(from);
    if (bytes < 0) file_.run("DELETE FROM purses WHERE name = ? AND bytes <= 0", {from});
    growth_ += bytes;
    mostGrowth_ = std::max(mostGrowth_, growth_);
}

/// Once the shared allowance is used up, each is refused who keeps more than their part: all of it for the
/// first, half for the second, a third for the next. So whoever makes accounts takes nothing from older ones.
void LocalTree::insistOnRoom() {
    for (const std::string& payer : payers_) {
        const std::string shared = payer.substr(0, payer.find('.')), end = shared + char('.' + 1);
        const auto own = file_.run("SELECT bytes FROM purses WHERE name = ?", {payer});
        if (own.empty()) continue;
        const auto all =
            file_.run("SELECT sum(bytes), count(*), sum(name <= ?) FROM purses WHERE name >= ? AND name < ?",
                      {payer, shared, end})[0];
        const std::int64_t part = allowance.inPurses / std::stoll(all[2]);
        if (std::stoll(all[0]) <= allowance.inPurses || std::stoll(own[0][0]) <= part) continue;
        if (full_.insert(shared).second)
            for (auto& refused :
                 file_.run("SELECT id FROM accounts WHERE purse = ? ORDER BY rowid LIMIT 1", {payer}))
                logWarning(
                    "The accounts of one address and day keep too much: they are {0}, and one that is "
                    "refused more is {1}",
                    all[1], refused[0]);
        throw CloudError(CloudError::Code::NoRoom, "an account keeps too much already");
    }
}

void LocalTree::noteChange(const CloudPath& path) {
    const std::string place = placeOf(path);
    for (auto key = path.begin(); key != path.end(); ++key) fingerprints_.erase(placeOf({path.begin(), key}));
    fingerprints_.erase(fingerprints_.lower_bound(place), fingerprints_.lower_bound(place + afterAll));
    file_.run("INSERT INTO version VALUES (0, 1) ON CONFLICT DO UPDATE SET number = number + 1");
    changed_.push_back(path);
}

std::int64_t LocalTree::leftToErase() {
    const auto left = file_.run("SELECT count(*), total(bytes) FROM branches WHERE place IS NULL")[0];
    return std::stoll(left[1]) + branchSize * std::stoll(left[0]);
}

std::int64_t LocalTree::eraseSome() {
    constexpr std::int64_t most = 2'000;
    std::int64_t erased = 0;
    hasToErase_ = true;
    const std::int64_t before = file_.changeCount();
    while (file_.changeCount() < before + most) {
        const auto removed = file_.run("SELECT number FROM branches WHERE place IS NULL LIMIT 1");
        if (removed.empty()) {
            hasToErase_ = file_.changeCount() != before;  // as this may yet be taken back
            break;
        }
        const std::string& number = removed[0][0];
        const auto last = file_.run("SELECT rest FROM leaves WHERE branch = ? ORDER BY rest LIMIT 1 OFFSET ?",
                                    {number, std::to_string(most)});
        file_.run("DELETE FROM leaves WHERE branch = ? AND rest <= ?",
                  {number, last.empty() ? afterAll : last[0][0]});
        if (!last.empty()) continue;
        const auto branch =
            file_.run("DELETE FROM branches WHERE number = ? RETURNING purse, bytes", {number})[0];
        const std::int64_t bytes = std::stoll(branch[1]) + branchSize;
        pay(branch[0], -bytes);
        erased += bytes;
    }
    return erased;
}

void LocalTree::update(const CloudPath& path, const Json& children) {
    // Each child is looked for on its own, and a list may hold more than any object.
    if (!children.is_object())
        throw CloudError(CloudError::Code::InvalidRequest, "the children have no names");
    for (auto& [key, value] : children.items()) {
        CloudPath child = path;
        child.push_back(key);
        set(child, value);
    }
}

std::int64_t LocalTree::version() {
    const auto rows = file_.run("SELECT number FROM version");
    return rows.empty() ? 0 : std::stoll(rows[0][0]);
}

}  // namespace Kelvaro::Backend
