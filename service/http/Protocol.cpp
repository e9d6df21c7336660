/*
 * Turns whole HTTP requests into calls of the cloud service, and their results or errors into
 * responses. Answering goes by the path to the reset page, a function or a named operation, whose
 * arguments are read from the JSON body. Whatever is thrown on the way ends in one place as a
 * refusal with a status and a code. The small functions at the end judge a request by its path and
 * body alone, or give ready refusals.
 */
#include "service/http/Protocol.h"

#include <chrono>
#include <map>
#include <mutex>

#include "engine/cloud/CloudValues.h"
#include "engine/cloud/web/WebText.h"
#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "service/ResetPage.h"

namespace Kelvaro::Backend {

using namespace engine;
using enum CloudError::Code;

namespace {

constexpr std::string_view operations = "/v1/", functions = "/functions/", newsPath = "/v1/news";

/// A fault such as a full disk meets every request, so the log gets it once a minute at most.
void logFault(const std::string& text) {
    using Clock = std::chrono::steady_clock;
    // Shared by all threads that answer requests, hence the lock.
    static std::mutex mutex;
    static std::map<std::string, Clock::time_point> lastTold;
    const std::lock_guard lock(mutex);
    // What is older than a minute goes, so a text still found here was logged recently. The same
    // fault at 0, 30 and 61 seconds is logged at 0 and 61; the one in between doesn't move the
    // time.
    std::erase_if(lastTold, [](auto& told) { return Clock::now() - told.second > std::chrono::minutes(1); });
    if (lastTold.emplace(text, Clock::now()).second) logError("A request has failed: {0}", text);
}

HttpResponse jsonResponse(int status, const Json& body) {
    return {status, {{"Content-Type", "application/json"}, {"Cache-Control", "no-store"}}, jsonText(body)};
}

// The code goes out as its number, so renumbering the enum would change what apps receive.
HttpResponse refusal(int status, CloudError::Code code, const std::string& text) {
    return jsonResponse(status, {{"error", {{"code", int(code)}, {"text", text}}}});
}

// Chooses the status by the code. Those not singled out become 400, with their own code and text.
HttpResponse refusal(const CloudError& error) {
    // The caller gets the same reply as when the server is busy, and the cause goes to the log
    // alone.
    if (error.code == Failure) {
        // What the app wanted to write waits until that is mended.
        logFault(error.what());
        return notNow();
    }
    // Only logged here; the caller still gets this code and text below.
    if (error.code == NoRoom) logFault(error.what());
    if (error.code == OtherService)  // for apps that don't know of that, it is no answer
        return jsonResponse(
            503, {{"error", {{"code", int(Offline)}, {"text", error.what()}, {"isOtherService", true}}}});
    const std::map<CloudError::Code, int> statuses{
        {SessionEnded, 401}, {PermissionDenied, 403}, {TooManyAttempts, 429}};
    return refusal(statuses.contains(error.code) ? statuses.at(error.code) : 400, error.code, error.what());
}

// Without the exact prefix "Bearer " the session is empty. The date comes from this machine's
// clock, not from the caller.
CloudCaller callerOf(const HttpRequest& request) {
    constexpr std::string_view bearer = "Bearer ";
    return {.session =
                request.authorization.starts_with(bearer) ? request.authorization.substr(bearer.size()) : "",
            .date = DateTime(std::chrono::system_clock::now()),
            .copy = request.copy,
            .origin = request.origin};
}

Json argumentsOf(const HttpRequest& request) {
    constexpr std::size_t mostValues = 50'000;  // each becomes a row of its own
    auto arguments = parseCloudJson(request.body, mostValues);
    if (!arguments) throw CloudError(InvalidRequest, "the request is no JSON that can be used");
    return std::move(*arguments);
}

Json sessionAsJson(const CloudSession& session) {
    Json json;
    writeField(session, json);
    return json;
}

// A missing member throws a Json::exception, which answer turns into a 400. The version has to be
// there too, but any value that is no whole number, such as null, leaves the default.
CloudQuestion readQuestion(const Json& arguments) {
    CloudQuestion question{.mayWait = arguments.at("mayWait")};
    if (const Json& version = arguments.at("version"); version.is_number_integer())
        question.version = version;
    for (const Json& node : arguments.at("nodes"))
        question.nodes.push_back({node.at("path"), node.at("fingerprint")});
    return question;
}

// Takes the news by value, so that the nodes' values can be moved into the JSON instead of copied.
Json newsAsJson(CloudNews news) {
    Json nodes = Json::array();
    for (auto& [place, node] : news.nodes)
        nodes.push_back({{"place", place},
                         {"value", std::move(node.value)},
                         {"error", node.error},
                         {"fingerprint", node.fingerprint}});
    return {{"nodes", std::move(nodes)}, {"version", news.version}, {"date", news.date.text()}};
}

// Operations without a result run on to the end and give null. An unknown name is refused there as
// well.
Json perform(LocalCloud& service, const CloudCaller& caller, const std::string& operation, const Json& with) {
    if (operation == "read") return service.read(caller, with.at("path"));
    if (operation == "replace")
        return service.replace(caller, with.at("path"), with.at("fingerprint"), with.at("value"));
    if (operation == "news") return newsAsJson(service.news(caller, readQuestion(with)));
    if (operation == "call") return service.call(caller, with.at("function"), with.at("data"));
    if (operation == "signIn")
        return sessionAsJson(
            service.signIn(caller, {with.at("providerId"), with.at("secret"), with.at("email")}));
    if (operation == "createUser")
        return sessionAsJson(service.createUser(caller, with.at("email"), with.at("password")));
    if (operation == "sendPasswordReset") return service.sendPasswordReset(caller, with.at("email"));

    if (operation == "write")
        service.write(caller, with.at("changes").get<CloudChanges>());
    else if (operation == "signOut")
        service.signOut(caller);
    else if (operation == "deleteUser")
        service.deleteUser(caller);
    else
        throw CloudError(InvalidRequest, "there is no such operation");
    return nullptr;
}

HttpResponse route(LocalCloud& service, const HttpRequest& request, bool* isWorthWaiting) {
    CloudCaller caller = callerOf(request);
    // Comes before the test of the method, so the page can be both opened and sent back with a
    // body.
    if (request.path == resetPagePath)
        return {200, webPageHeaders(), resetPage(service, caller, request.token, request.body)};
    if (request.method == "POST" && request.path.starts_with(functions)) {
        // Functions called by this path run without a session, whatever the header says. Their
        // result goes out bare, not inside "result".
        caller.session.clear();
        return jsonResponse(200, service.call(caller, request.path.substr(functions.size()),
                                              argumentsOf(request).at("data")));
    }
    if (request.method != "POST" || !request.path.starts_with(operations))
        return refusal(404, InvalidRequest, "there is nothing at this address");
    const Json arguments = argumentsOf(request);
    Json result = perform(service, caller, request.path.substr(operations.size()), arguments);
    // Has to be read before the result is moved away below. The path is tested first, as the
    // results of other operations may have no "nodes". On other ways out of here the flag isn't
    // touched, so the caller has to set it to false beforehand.
    if (isWorthWaiting)
        *isWorthWaiting =
            request.path == newsPath && arguments.at("mayWait") == true && result.at("nodes").empty();
    return jsonResponse(200, {{"result", std::move(result)}});
}

}  // namespace

HttpResponse answer(LocalCloud& service, const HttpRequest& request, bool* isWorthWaiting) {
    // The order of the handlers matters: Json::exception is itself a std::exception, and under the
    // general one it would become a 500.
    try {
        return route(service, request, isWorthWaiting);
    } catch (const CloudError& error) {
        return refusal(error);
    } catch (const Json::exception&) {
        return refusal(400, InvalidRequest, "a value is missing or of another kind");
    } catch (const std::exception& error) {
        // Its text may quote what was sent.
        logFault(std::string("an error of the kind ") + typeid(error).name());
        return refusal(500, Failure, "the service has failed");
    }
}

// Gives the session's node first, then those of the question. The list is empty for anything but
// news, and for a body that is too large or can't be read.
std::vector<CloudPath> nodesAskedAbout(const HttpRequest& request) {
    if (request.path != newsPath || request.body.size() > smallRequest) return {};
    try {
        std::vector<CloudPath> nodes{LocalAccounts::sessionNode(callerOf(request).session)};
        // They take room for as long as the question waits, and apps ask about a few nodes.
        std::size_t keysLeft = 500;
        // What holds many accounts nobody may read, and each save changes it.
        for (auto& node : readQuestion(argumentsOf(request)).nodes) {
            if (node.path.size() <= 1) continue;
            // The 500 keys are for all paths together: 100 paths of 5 keys fit, and one more
            // empties the list instead of shortening it.
            if (node.path.size() > keysLeft) return {};
            keysLeft -= node.path.size();
            nodes.push_back(std::move(node.path));
        }
        return nodes;
    } catch (const std::exception&) {
        return {};  // its answer will say why
    }
}

bool isQuick(const HttpRequest& request) {
    return request.path == "/v1/read" || request.path == "/v1/write" || request.path == "/v1/replace" ||
           request.path == newsPath;
}

bool sendsMail(const HttpRequest& request) { return request.path == "/v1/sendPasswordReset"; }

// Used both when the head announces too much and when the body turns out longer than allowed.
HttpResponse tooLarge() { return refusal(413, InvalidRequest, "the request is too large"); }

HttpResponse notClear() { return refusal(400, InvalidRequest, "the request has more than one length"); }

// Stands for a lack of room for large requests and for a Failure in the service alike.
HttpResponse notNow() { return refusal(503, Offline, "the server can't do that just now"); }

}  // namespace Kelvaro::Backend
