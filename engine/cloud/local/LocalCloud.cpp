/*
 * Answers cloud requests inside the app, from one database file. Requests go through serve(),
 * which finds the user by the session token and runs the work in a transaction, with a
 * LocalRequest that carries the accounts, the tree, the user and the time. read() and write() ask
 * demand() before they touch the tree. signOut() and sendPasswordReset() skip serve(), as they
 * need no user and change a single table.
 */
#include "engine/cloud/local/LocalCloud.h"

namespace engine {

using enum CloudError::Code;

namespace {

CloudSession beginSession(LocalRequest& request, const std::string& userId) {
    // Braces are evaluated from left to right, so enter() throws for a missing account before a
    // token is issued. The token has no expiry: it lasts until signOut() or the removal of the
    // account.
    return {request.accounts.enter(userId, request.date),
            request.accounts.issueToken(LocalAccounts::sessionToken, {userId}, std::nullopt)};
}

}  // namespace

LocalCloud::Store& LocalCloud::store() {
    // If opening throws, store_ stays empty and the next request tries again.
    if (!store_) store_ = std::make_unique<Store>(path_);
    return *store_;
}

void LocalCloud::check() {
    std::error_code error;
    // With the error code, a folder that can't be examined counts as missing and ends in a
    // CloudError, not in a filesystem exception.
    if (!std::filesystem::is_directory(path_.parent_path(), error))
        throw CloudError(Failure, "there is no folder " + path_.parent_path().string());
    // A file that exists is opened now, so that trouble with it shows early. A missing one is left
    // to the first request.
    if (std::filesystem::exists(path_, error)) store();
}

void LocalCloud::serve(const CloudCaller& caller, const std::function<void(LocalRequest&)>& work) {
    Store& opened = store();
    try {
        opened.file.transact([&] {
            // An unknown session is no error here, since signIn() and createUser() come without
            // one. The userId is then empty, and work that needs a user has to check for that.
            const auto user =
                opened.accounts.findToken(LocalAccounts::sessionToken, caller.session, caller.date);
            LocalRequest request{opened.accounts, opened.tree, user ? user->id : "", caller.date,
                                 provenUserId_};
            work(request);
        });
    } catch (const Json::exception&) {
        // Its own text may quote what was sent.
        throw CloudError(InvalidRequest, "a value is missing or of another kind");
    }
}

CloudSession LocalCloud::signIn(const CloudCaller& caller, const CloudCredential& credential) {
    CloudSession session;
    serve(caller, [&](LocalRequest& request) {
        session = beginSession(request, request.accounts.authenticate(credential, request.date));
    });
    return session;
}

CloudSession LocalCloud::createUser(const CloudCaller& caller, const std::string& email,
                                    const std::string& password) {
    CloudSession session;
    serve(caller, [&](LocalRequest& request) {
        session = beginSession(request, request.accounts.createWithPassword(email, password, request.date));
    });
    return session;
}

void LocalCloud::signOut(const CloudCaller& caller) { store().accounts.revokeToken(caller.session); }

void LocalCloud::deleteUser(const CloudCaller& caller) {
    serve(caller, [](LocalRequest& request) {
        // An empty id matches no account, so without this check the call would delete nothing and
        // still seem to succeed.
        if (request.userId.empty()) throw CloudError(PermissionDenied, "nobody is signed in");
        request.accounts.remove(request.userId);
    });
}

void LocalCloud::sendPasswordReset(const CloudCaller& caller, const std::string& email) {
    store().accounts.notePasswordReset(email, caller.date);
}

void LocalCloud::demand(LocalRequest& request, LocalProject::Access access, const CloudPath& path) const {
    if (!project_.allows(request, access, path)) throw CloudError(PermissionDenied, "permission denied");
}

Json LocalCloud::read(const CloudCaller& caller, const CloudPath& path) {
    Json value;
    serve(caller, [&](LocalRequest& request) {
        demand(request, LocalProject::Access::Read, path);
        value = request.tree.get(path);
    });
    return value;
}

void LocalCloud::write(const CloudCaller& caller, const CloudChanges& changes) {
    serve(caller, [&](LocalRequest& request) {
        for (auto& [path, value] : changes) {
            // Each change is judged just before it is made, with the earlier ones of the list
            // already in the tree. A refusal throws out of the transaction that holds them all.
            demand(request, LocalProject::Access::Write, path);
            request.tree.set(path, value);
        }
    });
}

Json LocalCloud::call(const CloudCaller& caller, const std::string& function, const Json& data) {
    // Looked up before serve(), so an unknown name costs no transaction. No demand() stands before
    // a function: it has to check by itself what the user may do.
    const auto found = project_.functions.find(function);
    if (found == project_.functions.end())
        throw CloudError(InvalidRequest, "there is no function " + function);
    Json reply;
    serve(caller, [&](LocalRequest& request) { reply = found->second(request, data); });
    return reply;
}

}  // namespace engine
