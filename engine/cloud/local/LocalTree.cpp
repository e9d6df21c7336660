#include "engine/cloud/local/LocalTree.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "engine/core/JsonText.h"

namespace engine {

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

std::optional<std::size_t> asIndex(const std::string& key) {
    std::size_t index = 0;
    std::from_chars(key.data(), key.data() + key.size(), index);
    return std::to_string(index) == key ? std::optional(index) : std::nullopt;
}

/// A node whose keys are all indices, with more there than missing, was a list.
void restoreLists(Json& node) {
    if (!node.is_object()) return;
    bool isList = true;
    for (auto& [key, child] : node.items()) {
        restoreLists(child);
        const auto index = asIndex(key);
        isList &= index && *index < 2 * node.size();
    }
    if (!isList) return;
    Json list = Json::array();
    for (auto& [key, child] : node.items()) list[*asIndex(key)] = std::move(child);
    node = std::move(list);
}

/// Their texts by their places.
using Leaves = std::map<std::string, std::string>;

void gatherLeaves(const std::string& place, const Json& value, Leaves& leaves, std::size_t& bytes) {
    constexpr std::size_t mostBytes = 8 << 20;  // each leaf repeats the keys above it
    if (value.is_structured()) {
        for (auto& [key, child] : value.items()) gatherLeaves(below(place, key), child, leaves, bytes);
    } else if (!value.is_null()) {
        bytes += place.size() + (leaves[place] = jsonText(value)).size();
        if (bytes > mostBytes) throw CloudError(CloudError::Code::InvalidRequest, "the value is too large");
    }
}

/// Leaves come in order, so a child that is there already is the last one. That spares the search.
Json& lastChild(Json& node, std::string key) {
    if (!node.is_object()) node = Json::object();
    auto& children = static_cast<Json::object_t::Container&>(node.get_ref<Json::object_t&>());
    if (children.empty() || children.back().first != key) children.emplace_back(std::move(key), nullptr);
    return children.back().second;
}

}  // namespace

LocalTree::LocalTree(Sqlite& file) : file_(file) {
    file_.run("CREATE TABLE IF NOT EXISTS leaves (place TEXT PRIMARY KEY, json TEXT NOT NULL) WITHOUT ROWID");
    file_.run("CREATE TABLE IF NOT EXISTS version (only INTEGER PRIMARY KEY, number INTEGER NOT NULL)");
}

std::vector<Sqlite::Row> LocalTree::leavesIn(const std::string& place) {
    return file_.run("SELECT place, json FROM leaves WHERE place >= ? AND place < ? ORDER BY place",
                     {place, place + afterAll});
}

Json LocalTree::get(const CloudPath& path) {
    const std::string place = placeOf(path);
    Json whole;
    for (auto& row : leavesIn(place)) {
        Json* node = &whole;
        for (std::size_t at = place.size(), end = 0; (end = row[0].find('/', at)) != row[0].npos;
             at = end + 1)
            node = &lastChild(*node, row[0].substr(at, end - at));
        *node = Json::parse(row[1]);
    }
    restoreLists(whole);
    return whole;
}

/// A save changes few of a record's leaves, and only those are written.
void LocalTree::set(const CloudPath& path, const Json& value) {
    const std::string place = placeOf(path);
    Leaves wanted;
    std::size_t bytes = 0;
    gatherLeaves(place, value, wanted, bytes);
    std::vector<std::string> unwanted;
    for (auto& row : leavesIn(place)) {
        const auto leaf = wanted.find(row[0]);
        if (leaf == wanted.end())
            unwanted.push_back(row[0]);
        else if (leaf->second == row[1])
            wanted.erase(leaf);
    }
    if (wanted.empty() && unwanted.empty()) return;
    // A leaf on the way becomes a node with children.
    for (auto key = path.begin(); key != path.end(); ++key) unwanted.push_back(placeOf({path.begin(), key}));
    for (auto& leaf : unwanted) file_.run("DELETE FROM leaves WHERE place = ?", {leaf});
    for (auto& [leaf, text] : wanted) file_.run("INSERT OR REPLACE INTO leaves VALUES (?, ?)", {leaf, text});
    file_.run("INSERT INTO version VALUES (0, 1) ON CONFLICT DO UPDATE SET number = number + 1");
    changed_.push_back(path);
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

}  // namespace engine
