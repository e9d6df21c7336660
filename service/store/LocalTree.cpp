#include "service/store/LocalTree.h"

#include <algorithm>
#include <charconv>
#include <span>

#include "engine/cloud/CloudValues.h"
#include "engine/core/JsonText.h"

using namespace engine;

namespace Kelvaro::Backend {

// A node's place is its keys, each with "/" behind it. So the places of everything in a node begin
// with the node's own, and lie before that with a byte added which no text holds.

namespace {

constexpr const char* afterAll = "\xFF";

std::string below(const std::string& place, const std::string& key) {
    constexpr long deepest = 32;
    constexpr std::size_t longest = 1024;
    auto isRefused = [](unsigned char c) { return c == '/' || c < ' ' || c == 0xFF; };
    if (key.empty() || std::any_of(key.begin(), key.end(), isRefused))
        throw CloudError(CloudError::Code::InvalidRequest, "a key is empty or holds what no key may");
    if (std::count(place.begin(), place.end(), '/') >= deepest || place.size() + key.size() > longest)
        throw CloudError(CloudError::Code::InvalidRequest, "a node lies too deep");
    return place + key + '/';
}

std::string placeOf(const CloudPath& path) {
    std::string place;
    for (const std::string& key : path) place = below(place, key);
    return place;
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

/// Most leaves are small numbers, for which the parser is a long way round.
Json leafOf(const std::string& text) {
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

/// Each leaf repeats the keys above it.
std::size_t sizeOf(const std::string& place, const std::string& text) { return place.size() + text.size(); }

std::int64_t sumOf(const std::vector<Sqlite::Row>& numbers) {
    std::int64_t sum = 0;
    for (auto& row : numbers) sum += std::stoll(row[0]);
    return sum;
}

void gatherLeaves(const std::string& place, const Json& value, Leaves& leaves, std::size_t& allowance) {
    if (value.is_structured()) {
        for (auto& [key, child] : value.items()) gatherLeaves(below(place, key), child, leaves, allowance);
    } else if (!value.is_null()) {
        const std::string& text = leaves[place] = jsonText(value);
        spend(allowance, sizeOf(place, text));
    }
}

}  // namespace

LocalTree::LocalTree(Sqlite& file) : file_(file) {
    file_.transact([this] { makeTables(); });
}

void LocalTree::makeTables() {
    file_.run("CREATE TABLE IF NOT EXISTS leaves (place TEXT PRIMARY KEY, json TEXT NOT NULL) WITHOUT ROWID");
    file_.run("CREATE TABLE IF NOT EXISTS version (only INTEGER PRIMARY KEY, number INTEGER NOT NULL)");
    if (!file_.run("SELECT 1 FROM sqlite_schema WHERE name = 'sizes'").empty()) return;
    file_.run("CREATE TABLE sizes (holder TEXT PRIMARY KEY, bytes INTEGER NOT NULL) WITHOUT ROWID");
    file_.run(R"(INSERT INTO sizes SELECT substr(rest, 1, instr(rest, '/') - 1) AS holder, sum(bytes) FROM
        (SELECT substr(place, instr(place, '/') + 1) AS rest, length(CAST(place || json AS BLOB)) AS bytes FROM leaves)
        GROUP BY holder)");
}

std::vector<Sqlite::Row> LocalTree::leavesIn(const std::string& place) {
    return file_.run("SELECT place, json FROM leaves WHERE place >= ? AND place < ? ORDER BY place",
                     {place, place + afterAll},
                     [this](const Sqlite::Row& row) { spend(allowance.toRead, sizeOf(row[0], row[1])); });
}

Json LocalTree::get(const CloudPath& path) {
    const std::string place = placeOf(path);
    const auto leaves = leavesIn(place);
    return leaves.empty() ? Json() : valueOf(leaves, place.size());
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
    const std::string place = placeOf(path);
    Leaves wanted;
    gatherLeaves(place, value, wanted, allowance.toWrite);
    std::vector<std::string> unwanted;
    std::int64_t growth = 0;
    for (auto& row : leavesIn(place)) {
        const auto leaf = wanted.find(row[0]);
        if (leaf != wanted.end() && leaf->second == row[1]) {
            wanted.erase(leaf);
            continue;
        }
        if (leaf == wanted.end())
            unwanted.push_back(row[0]);
        else
            growth -= std::int64_t(sizeOf(row[0], row[1]));
    }
    if (wanted.empty() && unwanted.empty()) return;
    // A leaf on the way becomes a node with children.
    for (auto key = path.begin(); key != path.end(); ++key) unwanted.push_back(placeOf({path.begin(), key}));
    for (auto& leaf : unwanted)
        growth -=
            sumOf(file_.run("DELETE FROM leaves WHERE place = ? "
                            "RETURNING length(CAST(place || json AS BLOB))",
                            {leaf}));
    for (auto& [leaf, text] : wanted) {
        file_.run("INSERT OR REPLACE INTO leaves VALUES (?, ?)", {leaf, text});
        growth += std::int64_t(sizeOf(leaf, text));
    }
    noteChange(path, growth);
}

void LocalTree::remove(const CloudPath& path) {
    const std::string place = placeOf(path);
    const std::int64_t bytes =
        sumOf(file_.run("DELETE FROM leaves WHERE place >= ? AND place < ? "
                        "RETURNING length(CAST(place || json AS BLOB))",
                        {place, place + afterAll}));
    if (bytes > 0) noteChange(path, -bytes);
}

void LocalTree::noteChange(const CloudPath& path, std::int64_t growth) {
    const std::string place = placeOf(path);
    for (auto key = path.begin(); key != path.end(); ++key) fingerprints_.erase(placeOf({path.begin(), key}));
    fingerprints_.erase(fingerprints_.lower_bound(place), fingerprints_.lower_bound(place + afterAll));
    file_.run("INSERT INTO version VALUES (0, 1) ON CONFLICT DO UPDATE SET number = number + 1");
    changed_.push_back(path);
    if (path.size() > 1) grow(path[1], growth);
}

void LocalTree::grow(const std::string& holder, std::int64_t bytes) {
    constexpr std::int64_t most = 256 << 20;
    const auto kept = file_.run(
        "INSERT INTO sizes VALUES (?, CAST(? AS INTEGER)) "
        "ON CONFLICT DO UPDATE SET bytes = bytes + excluded.bytes RETURNING bytes",
        {holder, std::to_string(bytes)});
    if (bytes > 0 && std::stoll(kept[0][0]) > most)
        throw CloudError(CloudError::Code::InvalidRequest, "the account keeps too much already");
    if (bytes < 0) file_.run("DELETE FROM sizes WHERE holder = ? AND bytes <= 0", {holder});
}

void LocalTree::update(const CloudPath& path, const Json& children) {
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
