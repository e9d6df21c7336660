/*
 * Keeps students' records in the request's tree by user id, and beside them an index that leads
 * from a name, its plain spelling, or an owner and player to that id. Lookups by anything but the
 * id first see to it that the index is made, then take the id from it and read the record. Storing
 * writes the record and its index entries together, and removing takes away both, along with the
 * account.
 */
#include "service/functions/Student.h"

#include <glib.h>

#include <algorithm>

#include "engine/core/Secure.h"
#include "engine/text/Characters.h"
#include "shared/CloudNodes.h"

namespace Kelvaro::Backend {

namespace {

constexpr const char* students = "students";  // by user id

Student read(const Json& node) {
    Student student;
    engine::Reader reader(students, engine::Reader::Unknown::Skipped);
    engine::readField(node, student, reader);
    return student;
}

// So that nobody is looked for among all the students of all schools: user ids, by name, and by owner and
// player.
constexpr const char* index = "studentIndex";

engine::CloudPath placeOfName(const std::string& userName) {
    return {index, "names", engine::sha256(nameKey(userName))};
}

/// As a keyboard anywhere writes it: without accents, blanks and signs.
std::string plainKey(const std::string& userName) {
    // Normalizing doesn't split these letters into a base and a mark, so they need a table; æ
    // becomes two letters, ae.
    constexpr std::pair<char32_t, const char*> withoutAccent[]{{U'ø', "o"},  {U'ı', "i"}, {U'đ', "d"},
                                                               {U'ð', "d"},  {U'ł', "l"}, {U'þ', "th"},
                                                               {U'æ', "ae"}, {U'œ', "oe"}};
    // Splits composed letters: é becomes e and U+0301, and the loop below drops that mark. GLib
    // allocates the text, so g_free has to release it.
    const std::unique_ptr<char, decltype(&g_free)> apart(
        g_utf8_normalize(nameKey(userName).c_str(), -1, G_NORMALIZE_DEFAULT), g_free);
    std::string key;
    for (const char32_t character : engine::charactersOf(apart.get())) {
        const auto* plain =
            std::ranges::find(withoutAccent, character, &std::pair<char32_t, const char*>::first);
        // Only marks from U+0300 to U+036F count as accents. Others, such as the vowel signs of
        // Indian scripts, stay in the key, since different names would fall together without them.
        const bool isAccent = character >= 0x300 && character < 0x370;
        if (plain != std::end(withoutAccent))
            key += plain->second;
        else if (g_unichar_isalnum(character) || (g_unichar_ismark(character) && !isAccent))
            key += engine::toText(character);
    }
    return key;
}
engine::CloudPath placeOfPlainName(const std::string& userName) {
    return {index, "plainNames", engine::sha256(plainKey(userName))};
}
engine::CloudPath placeOfPlayer(const std::string& ownerId, const std::string& playerId) {
    return {index, "players", ownerId, playerId};
}

// The name and the player lead to whoever was entered last, but a plain name stays with the
// student who had it first.
void enter(Request& request, const Student& student) {
    request.tree.set(placeOfName(student.userName), student.userId);
    const engine::CloudPath plain = placeOfPlainName(student.userName);
    if (request.tree.get(plain).is_null()) request.tree.set(plain, student.userId);
    request.tree.set(placeOfPlayer(student.ownerId, student.playerId), student.userId);
}

/// Older files have none, or no plain names. That is made once, however much there is to read.
void makeIndex(Request& request) {
    constexpr int version = 2;
    const engine::CloudPath isMade{index, "isMade"};
    // A missing mark or another version has all students entered again, so a change to the form of
    // the index needs a higher number.
    if (request.tree.get(isMade) == version) return;
    const LocalTree::Boundless boundless(request.tree);
    for (const Json& node : request.tree.get({students})) enter(request, read(node));
    // Set last: if reading breaks off with an exception, the index doesn't count as made.
    request.tree.set(isMade, version);
}

// An entry whose student is gone gives nothing, just as a missing entry does.
std::optional<Student> findAt(Request& request, const engine::CloudPath& place) {
    makeIndex(request);
    const Json userId = request.tree.get(place);
    return userId.is_string() ? Student::find(request, userId) : std::nullopt;
}

}  // namespace

std::optional<Student> Student::find(Request& request, const std::string& userId) {
    const Json node = request.tree.get({students, userId});
    return node.is_null() ? std::nullopt : std::optional(read(node));
}

std::vector<Student> Student::ofOwner(Request& request, const std::string& ownerId) {
    makeIndex(request);
    std::vector<Student> found;
    for (const Json& userId : request.tree.get({index, "players", ownerId}))
        if (auto student = userId.is_string() ? find(request, userId) : std::nullopt)
            found.push_back(std::move(*student));
    return found;
}

// Looks at the index without reading the records.
bool Student::anyOfOwner(Request& request, const std::string& ownerId) {
    makeIndex(request);
    try {
        return !request.tree.get({index, "players", ownerId}).is_null();
    } catch (const engine::CloudError&) {
        return true;  // more than a request may read
    }
}

std::optional<Student> Student::named(Request& request, const std::string& userName) {
    // Turns away names that are too long before they are normalized or hashed.
    if (userName.empty() || userName.size() > longestName) return std::nullopt;
    auto student = findAt(request, placeOfName(userName));
    // The exact name goes first, because the plain one may lead to another student.
    return student ? student : findAt(request, placeOfPlainName(userName));
}

std::string Student::sharedKey(const std::string& userName) {
    // Names that nameKey makes equal get equal plain keys too, as plainKey starts from it. A name
    // beyond the limit finds nobody, so it is hashed as it stands.
    return engine::sha256(userName.size() > longestName ? userName : plainKey(userName));
}

// The owner is the caller, so the players of other owners aren't found.
std::optional<Student> Student::playing(Request& request, const std::string& playerId) {
    return playerId.empty() || request.userId.empty()
               ? std::nullopt
               : findAt(request, placeOfPlayer(request.userId, playerId));
}

std::vector<Student> Student::ofPlayers(Request& request, const std::set<std::string>& playerIds) {
    makeIndex(request);
    std::vector<Student> found;
    // One read fetches the caller's whole list; after that, only the players asked for cost a read
    // each.
    const Json players = request.tree.get({index, "players", request.userId});
    for (auto& player : players.items())
        if (playerIds.contains(player.key()))
            if (auto student = find(request, player.value())) found.push_back(std::move(*student));
    return found;
}

void Student::store(Request& request) const {
    Json node;
    engine::writeField(*this, node);
    request.tree.set({students, userId}, node);
    enter(request, *this);
}

void Student::remove(Request& request) const {
    request.tree.remove({students, userId});
    for (const auto& place : {placeOfName(userName), placeOfPlayer(ownerId, playerId)})
        request.tree.remove(place);
    // The plain name may belong to another student who had it first, and that entry has to stay.
    if (const auto plain = placeOfPlainName(userName); request.tree.get(plain) == userId)
        request.tree.remove(plain);
    request.tree.remove({CloudNodes::users, userId});
    request.accounts.remove(userId);
    noteAccountDeletion(request, userId);
}

}  // namespace Kelvaro::Backend
