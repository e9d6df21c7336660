#include "engine/cloud/local/LocalTree.h"

#include <algorithm>
#include <charconv>

#include "engine/core/JsonText.h"

namespace engine {

// A node's place is its keys, each with "/" behind it. So the places of everything in a node begin
// with the node's own, and lie before that with a byte added which no text holds.

namespace {

constexpr const char* afterAll = "\xFF";

std::string below(const std::string& place, const std::string& key) {
    constexpr long deepest = 32;
    auto isRefused = [](unsigned char c) { return c == '/' || c < ' ' || c == 0xFF; };
    if (key.empty() || std::any_of(key.begin(), key.end(), isRefused))
        throw CloudError(CloudError::Code::InvalidRequest, "a key is empty or holds what no key may");
    if (std::count(place.begin(), place.end(), '/') >= deepest)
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

}  // namespace

LocalTree::LocalTree(Sqlite& file) : file_(file) {
    file_.run("CREATE TABLE IF NOT EXISTS leaves (place TEXT PRIMARY KEY, json TEXT NOT NULL) WITHOUT ROWID");
    file_.run("CREATE TABLE IF NOT EXISTS version (only INTEGER PRIMARY KEY, number INTEGER NOT NULL)");
}

Json LocalTree::get(const CloudPath& path) {
    const std::string place = placeOf(path);
    Json whole;
    for (auto& row : file_.run("SELECT place, json FROM leaves WHERE place >= ? AND place < ? ORDER BY place",
                               {place, place + afterAll})) {
        Json* node = &whole;
        for (std::size_t at = place.size(), end = 0; (end = row[0].find('/', at)) != row[0].npos;
             at = end + 1)
            node = &(*node)[row[0].substr(at, end - at)];
        *node = Json::parse(row[1]);
    }
    restoreLists(whole);
    return whole;
}

void LocalTree::set(const CloudPath& path, const Json& value) {
    std::string place;
    for (const std::string& key : path) {
        // A leaf on the way becomes a node with children.
        if (!value.is_null()) file_.run("DELETE FROM leaves WHERE place = ?", {place});
        place = below(place, key);
    }
    file_.run("DELETE FROM leaves WHERE place >= ? AND place < ?", {place, place + afterAll});
    insert(place, value);
    file_.run("INSERT INTO version VALUES (0, 1) ON CONFLICT DO UPDATE SET number = number + 1");
}

void LocalTree::update(const CloudPath& path, const Json& children) {
    for (auto& [key, value] : children.items()) {
        CloudPath child = path;
        child.push_back(key);
        set(child, value);
    }
}

void LocalTree::insert(const std::string& place, const Json& value) {
    if (value.is_structured())
        for (auto& [key, child] : value.items()) insert(below(place, key), child);
    else if (!value.is_null())
        file_.run("INSERT INTO leaves VALUES (?, ?)", {place, jsonText(value)});
}

std::int64_t LocalTree::version() {
    const auto rows = file_.run("SELECT number FROM version");
    return rows.empty() ? 0 : std::stoll(rows[0][0]);
}

}  // namespace engine
