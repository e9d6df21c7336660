#include "service/LocalCloud.h"

#include <chrono>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/text/Characters.h"
#include "engine/text/TypedAddress.h"
#include "service/ResetPage.h"

using namespace engine;

namespace Kelvaro::Backend {

using enum CloudError::Code;
using Access = LocalProject::Access;

namespace {

constexpr const char* resetToken = "reset";
constexpr std::uintmax_t keptForDeletions = 64 << 20;  // bytes of the disk, which saves leave free

CloudSession beginSession(LocalRequest& request, const std::string& userId) {
    return {request.accounts.enter(userId, request.date),
            request.accounts.beginSession(userId, request.date)};
}

CloudError badToken() { return {InvalidToken, "the token is not valid"}; }

std::string checkPassword(LocalRequest& request, const std::string& email, const std::string& password) {
    LocalAccounts::checkEmail(email);
    if (password.empty()) throw CloudError(MissingPassword, "a password is needed");
    // Nobody learns here which addresses have an account, and trying them out counts as guessing too.
    const auto login =
        request.accounts.findLogin(email).value_or(LocalAccounts::Login{.id = lowerCase(email)});
    if (request.isRightGuess("password " + login.id, login.passwordHash, password)) return login.id;
    throw CloudError(WrongPassword, "the address or the password is wrong");
}

/// An account that isn't there yet is made for those a provider vouches for.
std::string authenticate(LocalRequest& request, const CloudCredential& credential) {
    const auto& [provider, secret, email] = credential;
    if (provider == CloudCredential::password) return checkPassword(request, email, secret);
    if (provider == CloudCredential::customToken) {
        if (const auto id = request.accounts.useLink(secret, request.copy, request.date)) return *id;
        const char* const printed = CloudCredential::printedToken;
        if (const auto id = request.accounts.findToken(printed, secret, request.date)) return *id;
    } else if (const auto person = request.askProvider(provider, secret)) {
        return request.accounts.findOrCreate(provider, *person, request.date);
    }
    throw badToken();
}

}  // namespace

LocalCloud::Store& LocalCloud::store() {
    if (!store_) store_ = std::make_unique<Store>(path_);
    return *store_;
}

void LocalCloud::check() {
    FairLock::Knock knock(lock_, "");
    const std::lock_guard lock(knock);
    std::error_code error;
    if (!std::filesystem::is_directory(path_.parent_path(), error))
        throw CloudError(Failure, "there is no folder " + path_.parent_path().string());
    if (std::filesystem::exists(path_, error)) store();
}

/// Of an account that is made now: it shares its room with all that are made at one address on one day, and
/// comes behind those that are there. Nobody can tell the address by it. Empty inside the app, where there
/// are no strangers.
std::string LocalCloud::newPurse(const CloudCaller& caller) const {
    if (caller.origin.empty()) return "";
    const std::string shared = sha256(salt_ + caller.origin + caller.date.text().substr(0, 10));
    return shared.substr(0, 16) + '.' + caller.date.text() + createToken().substr(0, 16);
}

void LocalCloud::insistOnRoom(const CloudCaller& caller) {
    Store& data = store();
    data.tree.insistOnRoom();
    const bool grows =
        data.tree.takeGrowth() > 0 ||
        (data.accounts.hasIssued && !caller.origin.empty());  // inside the app are no strangers
    if (grows && data.accounts.removed.empty() && data.file.room().free < keptForDeletions)
        throw CloudError(NoRoom, "the disk is full");
}

/// Gives what has to be done before the next attempt, if the request didn't get through.
std::function<void()> LocalCloud::attempt(LocalRequest& request, const Work& work) {
    constexpr std::size_t mostAnswers = 20;
    try {
        request.tree.allowance = LocalTree::Allowance();
        request.tree.purse = request.accounts.purse = newPurse(request.caller_);
        request.tree.takeGrowth();
        request.tree.takeRemoved();
        request.accounts.removed.clear();
        request.accounts.hasIssued = false;
        store().file.transact([&] {
            work(request);
            insistOnRoom(request.caller_);
        });
        return nullptr;
    } catch (const LocalRequest::SlowWork& slowWork) {
        if (request.answers_.size() >= mostAnswers)
            throw CloudError(Failure, "a function asks for something else each time; see `remember`");
        return slowWork.run;
    }
}

/// A little, and whoever has removed something goes on. Others are served between the pieces, but the thread
/// is kept, so only one from each place does that, and four in all. They erase more than they have removed,
/// for the others.
void LocalCloud::eraseRemoved(std::unique_lock<FairLock::Knock>& lock, const std::string& from,
                              std::int64_t removed, bool wasAccount) {
    lock.lock();
    Store& data = store();
    constexpr std::size_t mostAtOnce = 4;
    const bool goesOn =
        (removed > 0 || wasAccount) && erasing_.size() < mostAtOnce && erasing_.insert(from).second;
    std::int64_t bytes = 8 * removed;
    try {
        // Of an account nothing stays. With one byte more than there is, it sees that all has gone.
        if (goesOn && wasAccount) bytes = data.tree.leftToErase() + 1;
        do {
            if (std::filesystem::space(path_).available < keptForDeletions) data.file.reuseLog();
            data.file.transact([&] { bytes -= data.tree.eraseSome(); });
            lock.unlock();
            lock.lock();
        } while (goesOn && bytes > 0 && data.tree.hasToErase());
        if (!data.tree.hasToErase() && hasRemovedAccount_) hasRemovedAccount_ = !data.file.emptyLog();
    } catch (const std::exception& error) {
        // The request itself is through. The next one goes on here.
        logError("What was removed can't be erased yet: {0}", error.what());
    }
    if (goesOn) erasing_.erase(from);
    lock.unlock();
}

void LocalCloud::serveAnybody(const CloudCaller& caller, const Work& work) {
    FairLock::Knock knock(lock_, caller.origin);
    std::unique_lock lock(knock);
    LocalRequest request(*this, caller);
    Sqlite& file = store().file;
    const std::int64_t changesBefore = file.changeCount();
    try {
        while (const auto slowWork = attempt(request, work)) {
            lock.unlock();
            slowWork();
            lock.lock();
        }
    } catch (const Json::exception&) {
        // Its own text may quote what was sent.
        throw CloudError(InvalidRequest, "a value is missing or of another kind");
    }
    const std::vector<std::string> removed = std::exchange(request.accounts.removed, {});
    hasRemovedAccount_ |= !removed.empty();
    std::vector<CloudPath> changed = request.tree.takeChanged();
    for (CloudPath& session : request.accounts.takeEndedSessions()) changed.push_back(std::move(session));
    const bool hasToErase = request.tree.hasToErase() || hasRemovedAccount_;
    const std::int64_t removedBytes = request.tree.takeRemoved();
    const bool hasChanged = file.changeCount() != changesBefore;
    lock.unlock();
    if (outside_.onChange && !changed.empty()) outside_.onChange(changed);
    if (outside_.removeMails)
        for (const std::string& email : removed) outside_.removeMails(email);
    if (hasToErase) eraseRemoved(lock, caller.origin, removedBytes, !removed.empty());
    if (hasChanged) file.waitForDisk();
}

void LocalCloud::serve(const CloudCaller& caller, const Work& work) {
    serveAnybody(caller, [&](LocalRequest& request) {
        if (!caller.session.empty()) {
            const auto user = request.accounts.findSession(caller.session, caller.date);
            if (!user) throw CloudError(SessionEnded, "the session has ended");
            request.userId = *user;
            request.tree.purse = request.accounts.purse = request.accounts.purseOf(*user);
        }
        work(request);
    });
}

CloudSession LocalCloud::signIn(const CloudCaller& caller, const CloudCredential& credential) {
    CloudSession session;
    serveAnybody(caller, [&](LocalRequest& request) {
        session = beginSession(request, authenticate(request, credential));
    });
    return session;
}

CloudSession LocalCloud::createUser(const CloudCaller& caller, const std::string& email,
                                    const std::string& password) {
    LocalAccounts::checkEmail(email);
    // Nobody could type it again. Older accounts may have such an address, so only new ones are refused it.
    if (typedAddress(email) != email) throw CloudError(InvalidEmail, "the address holds hidden signs");
    LocalAccounts::checkNewPassword(password);
    CloudSession session;
    serveAnybody(caller, [&](LocalRequest& request) {
        request.countAttempt("sign-up " + email);
        request.accounts.checkIsFree(email);
        const std::string hash = request.hash(password);
        session = beginSession(request, request.accounts.createWithPassword(email, hash, request.date));
        request.trustDevice("password " + session.user.id);
    });
    return session;
}

void LocalCloud::signOut(const CloudCaller& caller) {
    serveAnybody(caller, [&](LocalRequest& request) {
        request.accounts.takeToken(LocalAccounts::sessionToken, caller.session, request.date);
    });
}

void LocalCloud::deleteUser(const CloudCaller& caller) {
    serve(caller, [&](LocalRequest& request) {
        if (request.userId.empty()) throw CloudError(PermissionDenied, "nobody is signed in");
        if (project_.forgetUser) project_.forgetUser(request);
        request.accounts.remove(request.userId);
    });
}

/// Where there is no account nobody gets a mail, and the caller is told the same after the same time.
bool LocalCloud::sendPasswordReset(const CloudCaller& caller, const std::string& email) {
    constexpr double hour = 60 * 60;
    constexpr std::chrono::seconds usual(2);  // by then most mail servers have taken a mail
    const auto answerTime = std::chrono::steady_clock::now() + usual;
    LocalAccounts::checkEmail(email);
    std::string token;
    serveAnybody(caller, [&](LocalRequest& request) {
        const auto login = request.accounts.findLogin(email);
        const std::string account = login ? login->id : lowerCase(email);
        // Nobody's mailbox is to be flooded. What strangers wish for doesn't use up what the owner may.
        const std::string whose =
            request.attemptAt("password " + account).wasRightBefore ? "owner's reset " : "reset ";
        request.countAttempt(whose + account);
        // An address that nobody has proven may be a stranger's, who never asked for a letter.
        const std::string wish = whose + lowerCase(email);
        const auto mayWrite = [&] {  // one stranger doesn't keep the owner's letters away
            return login->isProven ? mayWriteTo(wish + ' ' + caller.origin, 10, request.date) &&
                                         mayWriteTo(wish, 40, request.date)
                                   : mayWriteTo(wish, 3, request.date);
        };
        if (!login || !mayWrite()) return;
        token = createToken();
        // Not by `issueToken`: that a full disk refuses it would show that there is an account.
        request.accounts.keepToken(resetToken, token, login->id, request.date.plus(hour));
    });
    if (outside_.checkMailServer) outside_.checkMailServer();
    if (outside_.sendMail && !token.empty()) {
        try {
            outside_.sendMail(resetMail(project_.name, email, outside_.pagesAddress(), token));
        } catch (const CloudError&) {
            // That this one was refused would show that there is an account.
            if (!outside_.checkMailServer) throw;
        }
    }
    if (!outside_.checkMailServer) return false;
    std::this_thread::sleep_until(answerTime);
    return true;
}

/// So many in a day.
bool LocalCloud::mayWriteTo(const std::string& wish, int mostLetters, DateTime now) {
    constexpr double day = 24 * 60 * 60;
    std::erase_if(letters_,
                  [&](auto& entry) { return std::abs(now.secondsSince(entry.second.first)) > day; });
    Letters& sent = letters_.try_emplace(sha256(wish), Letters{now}).first->second;
    return ++sent.count <= mostLetters;
}

bool LocalCloud::isResetOpen(const CloudCaller& caller, const std::string& token) {
    bool isOpen = false;
    serveAnybody(caller, [&](LocalRequest& request) {
        isOpen = request.accounts.findToken(resetToken, token, request.date).has_value();
    });
    return isOpen;
}

bool LocalCloud::wouldResetEndOthers(const CloudCaller& caller, const std::string& token) {
    bool wouldEnd = false;
    serveAnybody(caller, [&](LocalRequest& request) {
        const auto id = request.accounts.findToken(resetToken, token, request.date);
        const auto login = id ? request.accounts.findLogin(request.accounts.emailOf(*id)) : std::nullopt;
        wouldEnd = login && !login->isProven && project_.hasOldLogins && project_.hasOldLogins(request, *id);
    });
    return wouldEnd;
}

bool LocalCloud::resetPassword(const CloudCaller& caller, const std::string& token,
                               const std::string& password) {
    if (!isResetOpen(caller, token)) throw badToken();
    LocalAccounts::checkNewPassword(password);
    bool haveOthersEnded = false;
    serveAnybody(caller, [&](LocalRequest& request) {
        const auto id = request.accounts.takeToken(resetToken, token, request.date);
        if (!id) throw badToken();
        request.accounts.setPassword(*id, request.hash(password));
        if (request.accounts.proveAddress(*id)) {
            request.distrustDevices("password " + *id);
            haveOthersEnded = project_.endOldLogins && project_.endOldLogins(request, *id);
        }
        guesses_.forget("password " + *id);
    });
    return haveOthersEnded;
}

void LocalCloud::demand(LocalRequest& request, Access access, const CloudPath& path) const {
    if (!project_.allows(request, access, path)) throw CloudError(PermissionDenied, "permission denied");
}

void LocalCloud::insistThatFits(const CloudPath& path, const Json& value) const {
    if (project_.fits && !project_.fits(path, value))
        throw CloudError(InvalidRequest, "this node holds something else");
}

Json LocalCloud::read(const CloudCaller& caller, const CloudPath& path) {
    Json value;
    serve(caller, [&](LocalRequest& request) {
        demand(request, Access::Read, path);
        value = request.tree.get(path);
    });
    return value;
}

void LocalCloud::write(const CloudCaller& caller, const CloudChanges& changes) {
    constexpr std::size_t most = 1'000;
    if (changes.size() > most) throw CloudError(InvalidRequest, "there are too many changes at once");
    serve(caller, [&](LocalRequest& request) {
        for (auto& [path, value] : changes) {
            demand(request, Access::Write, path);
            insistThatFits(path, value);
            request.tree.set(path, value);
        }
    });
}

bool LocalCloud::replace(const CloudCaller& caller, const CloudPath& path, const std::string& fingerprint,
                         const Json& value) {
    bool isUnchanged = false;
    serve(caller, [&](LocalRequest& request) {
        demand(request, Access::Read, path);
        demand(request, Access::Write, path);
        insistThatFits(path, value);
        isUnchanged = request.tree.fingerprint(path) == fingerprint;
        if (isUnchanged) request.tree.set(path, value);
    });
    return isUnchanged;
}

CloudNews::Node LocalCloud::look(LocalRequest& request, const CloudQuestion::Node& node) const {
    try {
        demand(request, Access::Read, node.path);
        std::optional<Json> value;
        const std::string fingerprint = request.tree.fingerprint(node.path, &value);
        if (fingerprint == node.fingerprint) return {.fingerprint = fingerprint};
        return {value ? std::move(*value) : request.tree.get(node.path), "", fingerprint};
    } catch (const CloudError& error) {
        return {nullptr, error.what(), error.what()};
    }
}

CloudNews LocalCloud::news(const CloudCaller& caller, const CloudQuestion& question) {
    constexpr std::size_t mostNodes = 100;
    if (question.nodes.size() > mostNodes) throw CloudError(InvalidRequest, "there are too many listeners");
    CloudNews news{.date = caller.date};
    serve(caller, [&](LocalRequest& request) {
        news.version = request.tree.version();
        if (news.version == question.version) return;
        for (std::size_t place = 0; place < question.nodes.size(); ++place) {
            if (!news.nodes.empty() && request.tree.allowance.toRead < LocalTree::Allowance().toRead / 2) {
                news.version = -1;  // the caller asks again, and is told the rest
                break;
            }
            if (auto node = look(request, question.nodes[place]);
                node.fingerprint != question.nodes[place].fingerprint)
                news.nodes[place] = std::move(node);
        }
    });
    return news;
}

Json LocalCloud::call(const CloudCaller& caller, const std::string& function, const Json& data) {
    const auto found = project_.functions.find(function);
    if (found == project_.functions.end()) throw CloudError(InvalidRequest, "there is no such function");
    Json reply;
    serve(caller, [&](LocalRequest& request) { reply = found->second(request, data); });
    return reply;
}

}  // namespace Kelvaro::Backend
