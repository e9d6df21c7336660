// The gallery of the band composer's scenes. Nobody but a moderator sees one that hasn't been published.

#include <algorithm>
#include <array>

#include "engine/core/JsonText.h"
#include "engine/core/Secure.h"
#include "service/functions/KelvaroProject.h"
#include "service/functions/Student.h"

namespace Kelvaro::Backend {

namespace {

// Only functions get at these nodes.
constexpr const char* beats = "beats";                  // by id; the scene itself is one text
constexpr const char* beatsByStatus = "beatsByStatus";  // by status and id
constexpr const char* beatsByOwner = "beatsByOwner";    // by owner and id: the status
constexpr const char* waitingBeats = "waitingBeats";    // by what purses share, and id: who has sent it
constexpr const char* cheers = "cheers";                // by user and beat
constexpr const char* moderators = "moderators";        // by user

constexpr const char *pending = "pending", *published = "published", *rejected = "rejected";
constexpr std::size_t largestBeat = 200'000;  // bytes
constexpr int mostPendingBeats = 60;          // of one family or school
constexpr int mostOfStudent = 10;             // of these
constexpr int mostOfPurse = 120;              // of all accounts that were made at one address on one day
constexpr int beatsPerPage = 10;

bool isModerator(Request& request) {
    return !request.userId.empty() && request.tree.get({moderators, request.userId}) == true;
}

/// The caller's account, or for a student the school's.
std::string demandPlayer(Request& request) {
    demand(!request.userId.empty());
    const auto student = Student::find(request, request.userId);
    demand(!student || !student->disabled);
    return student ? student->ownerId : request.userId;
}

bool isBeatStatus(const std::string& text) {
    return text == pending || text == published || text == rejected;
}

/// Empty where there is no such beat.
std::string statusOfBeat(Request& request, const std::string& id) {
    const Json status = request.tree.get({beats, id, "status"});
    return status.is_string() ? status.get<std::string>() : "";
}

/// Its sender may send another.
void stopWaiting(Request& request, const std::string& id) {
    if (const Json purse = request.tree.get({beats, id, "purse"}); purse.is_string())
        request.tree.remove({waitingBeats, purse, id});
}

void setBeatStatus(Request& request, const std::string& id, const std::string& status) {
    const std::string before = statusOfBeat(request, id), owner = request.tree.get({beats, id, "ownerId"});
    if (!before.empty()) request.tree.remove({beatsByStatus, before, id});
    request.tree.set({beatsByStatus, status, id}, true);
    request.tree.set({beatsByOwner, owner, id}, status);
    request.tree.set({beats, id, "status"}, status);
    if (status != pending) stopWaiting(request, id);
}

/// Of those who share a purse nobody has more than is left for the others.
bool maySendBeat(Request& request, const std::string& owner, const std::string& purse) {
    const Json own = request.tree.get({beatsByOwner, owner}),
               waiting = request.tree.get({waitingBeats, purse});
    return std::count(own.begin(), own.end(), pending) <
               std::min(mostPendingBeats, mostOfPurse - int(waiting.size())) &&
           (owner == request.userId ||
            std::count(waiting.begin(), waiting.end(), request.userId) < mostOfStudent);
}

/// Of the caller's; empty where none waits.
std::string lastWaitingBeat(Request& request, const std::string& purse) {
    std::string last;
    const Json waiting = request.tree.get({waitingBeats, purse});
    for (const auto& entry : waiting.items())
        if (entry.value() == request.userId) last = std::max(last, entry.key());
    return last;
}

/// What a stage plays, and so what a moderator hears and sees. Anything else doesn't go along.
constexpr const char* fieldsOfBeat[] = {
    // of the scene
    "sceneName", "charactersInOrder", "characterInstruments", "instrumentOffsets", "characterVolume",
    "rhythmBeats", "seqBeats", "speed", "pages", "background", "charHats", "charCostumes", "charGlasses",
    "charAccessory", "clips", "rhythmNotes",
    // of a clip and of its notes
    "notes", "clipInstrument", "m", "v", "on", "t", "n", "c"};

void keepKnownFields(Json& value) {
    if (value.is_object()) {
        Json known = Json::object();
        for (const char* field : fieldsOfBeat)
            if (const auto found = value.find(field); found != value.end()) known[field] = *found;
        value = std::move(known);
    }
    if (value.is_structured())  // or it would be its own part
        for (Json& part : value) keepKnownFields(part);
}

std::optional<Json> parseBeat(const std::string& text) {
    constexpr int deepest = 6;
    std::optional<Json> scene = engine::parseUntrustedJson(text, deepest);
    if (!scene || !scene->is_object() || !scene->value("clips", Json()).is_array()) return std::nullopt;
    keepKnownFields(*scene);
    return scene;
}

Json createNewBeat(Request& request, const Json& data) {
    const std::string owner = demandPlayer(request), text = data.at("beat");
    if (text.size() > largestBeat) return refusal("the beat is too large");
    const std::optional<Json> beat = parseBeat(text);
    // Who plays is in whatever an app sends, and without it none can show the scene.
    if (const Json players = beat ? beat->value("charactersInOrder", Json()) : Json();
        !players.is_array() || players.empty())
        return refusal("the beat is no scene");
    const std::string purse = request.tree.purse.substr(0, request.tree.purse.find('.')),
                      scene = engine::jsonText(*beat);
    if (const std::string known = lastWaitingBeat(request, purse);
        !known.empty() && request.tree.get({beats, known, "scene"}) == scene)
        return {{"success", true}, {"beatId", known}};  // the answer was lost, so it has been sent again
    if (!maySendBeat(request, owner, purse)) return refusal("too many beats wait for review");

    // Ids sort by age.
    const std::string id = std::to_string(request.date.moment().time_since_epoch().count()) + "-" +
                           engine::createToken().substr(0, 12);
    request.tree.set({beats, id}, {{"scene", scene},
                                   {"ownerId", owner},
                                   {"purse", purse},
                                   {"likes", 0},
                                   {"submitDate", request.date.shortText()}});
    setBeatStatus(request, id, pending);
    request.tree.set({waitingBeats, purse, id}, request.userId);
    return {{"success", true}, {"beatId", id}};
}

/// What the gallery knows of it stands in place of what the upload claimed.
Json listedBeat(Request& request, const std::string& id, bool withName) {
    const Json kept = request.tree.get({beats, id});
    Json scene = parseBeat(kept.at("scene")).value();
    for (const char* field : {"status", "likes", "submitDate"}) scene[field] = kept.at(field);
    scene["id"] = id;
    if (!withName) scene["sceneName"] = "";  // a child may well have named it after itself
    return scene;
}

/// The newest first. Pages count from 1; the first is there even while it is empty.
Json getAllBeatsByStatus(Request& request, const Json& data) {
    const bool moderates = isModerator(request);
    const std::string wanted = data.at("status");
    if (!isBeatStatus(wanted)) return refusal("there is no such status");
    const Json listed = request.tree.get({beatsByStatus, moderates ? wanted : published});
    std::vector<std::string> ids;
    for (const auto& entry : listed.items()) ids.push_back(entry.key());
    std::ranges::sort(ids, std::greater());

    const std::size_t page = std::clamp<std::int64_t>(data.at("page"), 1, 1'000'000),
                      first = (page - 1) * beatsPerPage;
    Json found = Json::array();
    for (std::size_t i = first; i < std::min(first + beatsPerPage, ids.size()); ++i)
        found.push_back(listedBeat(request, ids[i], moderates));
    return {{"success", page == 1 || !found.empty()}, {"isModerator", moderates}, {"beats", found}};
}

Json updateBeatStatus(Request& request, const Json& data) {
    demand(isModerator(request));
    const std::string id = data.at("beatId"), status = data.at("status");
    if (!isBeatStatus(status) || statusOfBeat(request, id).empty())
        return refusal("there is no such beat or status");
    setBeatStatus(request, id, status);
    return success();
}

/// Each account has one cheer for each beat.
Json likeBeat(Request& request, const Json& data) {
    demandPlayer(request);
    const std::string id = data.at("beatId");
    if (statusOfBeat(request, id) != published) return refusal("there is no such beat");
    const engine::CloudPath cheer{cheers, request.userId, id};
    if (!request.tree.get(cheer).is_null()) return success();
    request.tree.set(cheer, true);
    constexpr int mostLikes = 999'999;
    request.tree.set({beats, id, "likes"},
                     std::min(request.tree.get({beats, id, "likes"}).get<int>() + 1, mostLikes));
    return success();
}

}  // namespace

Functions galleryFunctions() {
    return {{"createNewBeat", createNewBeat},
            {"getAllBeatsByStatus", getAllBeatsByStatus},
            {"updateBeatStatus", updateBeatStatus},
            {"likeBeat", likeBeat}};
}

void forgetBeats(Request& request) {
    const Json own = request.tree.get({beatsByOwner, request.userId});
    for (const auto& entry : own.items()) {
        stopWaiting(request, entry.key());
        request.tree.remove({beatsByStatus, entry.value().get<std::string>(), entry.key()});
        request.tree.remove({beats, entry.key()});
    }
    request.tree.remove({beatsByOwner, request.userId});
    for (const char* node : {moderators, cheers}) request.tree.remove({node, request.userId});
}

void setModerator(const std::filesystem::path& file, const std::string& email, bool moderates) {
    Sqlite data(file);
    LocalAccounts accounts(data);
    LocalTree tree(data);
    data.transact([&] {
        const auto login = accounts.findLogin(email);
        if (!login) throw std::invalid_argument("no account has that e-mail address");
        if (moderates && !login->isProven)
            throw std::invalid_argument(
                "nobody knows yet whose address that is; it is proven once its owner has asked for a new "
                "password and followed the link in the mail");
        tree.set({moderators, login->id}, moderates ? Json(true) : Json());
    });
    data.waitForDisk();
}

}  // namespace Kelvaro::Backend
