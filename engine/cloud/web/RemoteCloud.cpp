/*
 * Passes each request of the app on to a server as a JSON POST, and turns the answer into a result
 * or a `CloudError`. The operations go through `ask`, which builds the request; `send` lends it a
 * client, and `resultOf` reads the answer. An answer without a result or a well-formed error
 * counts as being offline, or as untrusted if the certificate was the trouble. Requests may run at
 * once, and share the idle clients and the last trouble under `mutex_`.
 */
#include "engine/cloud/web/RemoteCloud.h"

#include "engine/cloud/web/WebText.h"
#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "engine/files/Records.h"

namespace engine {

using enum CloudError::Code;

namespace {

/// `CloudLine` sends the database's requests again in any case, until they are answered.
bool mayGoAgain(const std::string& operation) {
    // An operation that isn't named here, such as "call" or "createUser", is marked `mustGoOnce`,
    // since doing it twice could have effects twice.
    return operation == "news" || operation == "read" || operation == "write" || operation == "replace";
}

CloudError notUnderstood() { return {Failure, "the server's answer can't be understood"}; }

// A session without a token or a user's id is refused here, so callers never get half of one.
CloudSession readSession(const Json& answer) {
    CloudSession session;
    if (!fromJson(jsonText(answer), session).error.empty() || session.token.empty() ||
        session.user.id.empty())
        throw notUnderstood();
    return session;
}

/// What doesn't come from the service, such as a proxy's page, counts as no answer: a write then waits
/// and isn't lost.
Json resultOf(const WebResponse& response) {
    constexpr std::size_t deepest = 100, mostValues = 2'000'000;  // far more than a service gives out at once
    // Text that can't be parsed or goes beyond these limits becomes null, which contains neither a
    // result nor an error and so falls through to the last lines.
    Json answer = parseUntrustedJson(response.text, deepest, SIZE_MAX, mostValues).value_or(nullptr);
    if (response.result == WebResponse::Result::Success && answer.contains("result"))
        return std::move(answer["result"]);
    const Json error = answer.contains("error") ? answer["error"] : Json();
    // Tested before the code, so this mark wins whatever else the error holds.
    if (error.contains("isOtherService")) throw CloudError(OtherService, "the session is another service's");
    // The types are tested first, as `get` would throw a JSON exception for a wrong one, and
    // callers expect a `CloudError`.
    if (error.contains("code") && error.contains("text") && error["code"].is_number_integer() &&
        error["text"].is_string())
        throw CloudError(CloudError::Code(error["code"].get<int>()), error["text"]);
    // Comes after the service's own errors, so a readable one is preferred to this general one.
    if (response.isUntrusted) throw CloudError(Untrusted, "the server's certificate isn't trusted");
    throw CloudError(Offline, "the server doesn't answer");
}

}  // namespace

// Final slashes are cut because `ask` adds "/v1/" itself.
RemoteCloud::RemoteCloud(std::string address, std::string trustedCertificate)
    : address_(std::move(address)), trustedCertificate_(std::move(trustedCertificate)) {
    while (address_.ends_with('/')) address_.pop_back();
    if (!isSafeAddress(address_))
        throw CloudError(InvalidRequest,
                         "the service's address has to begin with https://, except on loopback");
}

// Each request has a client to itself while it runs, and the lock is free meanwhile, so a long
// wait for news doesn't hold up a write. The pool grows to as many clients as were in use at once.
// If sending throws, the client is destroyed and not put back.
WebResponse RemoteCloud::send(const WebRequest& request, const std::stop_token& givenUp) {
    std::unique_lock lock(mutex_);
    if (idleClients_.empty()) idleClients_.push_back(std::make_unique<WebClient>(trustedCertificate_));
    auto client = std::move(idleClients_.back());
    idleClients_.pop_back();
    lock.unlock();
    WebResponse response = client->send(request, givenUp);
    lock.lock();
    idleClients_.push_back(std::move(client));
    // A trouble is logged when it differs from that of the request before: for x, x, none, x, the
    // first and the last x are logged. The exchange also happens on success, which clears the old
    // trouble. Requests that were given up are left out and change nothing.
    if (!givenUp.stop_requested() && std::exchange(lastTrouble_, response.error) != response.error &&
        !response.error.empty())
        logInfo("The server can't be reached: {0}", response.error);
    return response;
}

// `wait` is the time for which the server may hold its answer back; it is added to the usual time
// limit, so that such a wait isn't taken for a lost connection.
Json RemoteCloud::ask(const CloudCaller& caller, const std::string& operation, const Json& arguments,
                      double wait) {
    const WebRequest request{.url = address_ + "/v1/" + operation,
                             .method = "POST",
                             .headers = {{"Content-Type", "application/json"},
                                         {"Authorization", "Bearer " + caller.session},
                                         {"Kelvaro-Copy", caller.copy}},
                             .body = jsonText(arguments),
                             .timeOut = timeOut + wait,
                             .mustGoOnce = !mayGoAgain(operation)};
    // Refused before anything is sent, with an error that tells the caller that the request itself
    // is at fault, not the connection.
    if (request.body.size() > largestRequest) throw CloudError(InvalidRequest, "the request is too large");
    return resultOf(send(request, caller.givenUp));
}

CloudSession RemoteCloud::signIn(const CloudCaller& caller, const CloudCredential& credential) {
    return readSession(ask(
        caller, "signIn",
        {{"providerId", credential.providerId}, {"secret", credential.secret}, {"email", credential.email}}));
}

CloudSession RemoteCloud::createUser(const CloudCaller& caller, const std::string& email,
                                     const std::string& password) {
    return readSession(ask(caller, "createUser", {{"email", email}, {"password", password}}));
}

void RemoteCloud::signOut(const CloudCaller& caller) { ask(caller, "signOut", Json::object()); }

// An empty object is sent because null would be the text "null" and not an object without
// arguments.
void RemoteCloud::deleteUser(const CloudCaller& caller) { ask(caller, "deleteUser", Json::object()); }

bool RemoteCloud::sendPasswordReset(const CloudCaller& caller, const std::string& email) {
    // Only a plain false counts as no; null or any other value counts as yes.
    return ask(caller, "sendPasswordReset", {{"email", email}}) != false;  // an older server doesn't say
}

Json RemoteCloud::read(const CloudCaller& caller, const CloudPath& path) {
    return ask(caller, "read", {{"path", path}});
}

void RemoteCloud::write(const CloudCaller& caller, const CloudChanges& changes) {
    ask(caller, "write", {{"changes", changes}});
}

// Here it is the other way round than in `sendPasswordReset`: anything but a plain true means that
// nothing was confirmed as replaced.
bool RemoteCloud::replace(const CloudCaller& caller, const CloudPath& path, const std::string& fingerprint,
                          const Json& value) {
    return ask(caller, "replace", {{"path", path}, {"fingerprint", fingerprint}, {"value", value}}) == true;
}

// Sends the fingerprint of each node along with the version the caller knows, and gathers the
// answer by place. Should a place come twice, the later entry stays.
CloudNews RemoteCloud::news(const CloudCaller& caller, const CloudQuestion& question) {
    Json nodes = Json::array();
    for (auto& node : question.nodes)
        nodes.push_back({{"path", node.path}, {"fingerprint", node.fingerprint}});
    Json answer =
        ask(caller, "news", {{"nodes", nodes}, {"version", question.version}, {"mayWait", question.mayWait}},
            question.mayWait ? longestWait : 0);
    // `at` throws for a missing member and the conversions for a wrong type, so one handler covers
    // every badly formed answer. A date that is text but can't be read is milder: the caller's own
    // date stands in for it.
    try {
        CloudNews news{.version = answer.at("version"),
                       .date = DateTime::parse(answer.at("date").get<std::string>()).value_or(caller.date)};
        for (Json& node : answer.at("nodes"))
            news.nodes[node.at("place")] = {std::move(node.at("value")), node.at("error"),
                                            node.at("fingerprint")};
        return news;
    } catch (const Json::exception&) {
        throw notUnderstood();
    }
}

Json RemoteCloud::call(const CloudCaller& caller, const std::string& function, const Json& data) {
    return ask(caller, "call", {{"function", function}, {"data", data}});
}

}  // namespace engine
