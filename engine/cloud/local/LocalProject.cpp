/*
 * Does one request's work on the service's shared accounts, tree and guess counter. Slow work,
 * such as password hashing or asking a provider, goes through `letOthersIn`, which pauses the file
 * and gives up the service's lock meanwhile. Password work also takes the service's `hashing_`
 * lock, so one hash is computed at a time.
 */
#include "engine/cloud/local/LocalProject.h"

#include "engine/cloud/local/LocalCloud.h"
#include "engine/core/Secure.h"

namespace engine {

namespace {
constexpr const char* proofToken = "proof";
}

LocalRequest::LocalRequest(LocalCloud& service, const CloudCaller& caller)
    : accounts(service.store().accounts),
      tree(service.store().tree),
      date(caller.date),
      service_(service),
      caller_(caller) {}

// The caller must hold the service's `mutex_`: it is unlocked here and held again on return.
void LocalRequest::letOthersIn(const std::function<void()>& slowWork) {
    service_.store().file.pause([&] {
        service_.mutex_.unlock();
        // A `shared_ptr` runs its deleter for a null pointer too, so the lock is back before
        // `pause` goes on, even when `slowWork` throws.
        const std::shared_ptr<void> comeBack(nullptr, [&](void*) { service_.mutex_.lock(); });
        slowWork();
    });
}

void LocalRequest::countAttempt(const std::string& subject) {
    service_.guesses_.count(subject, caller_.origin, date);
}

std::string LocalRequest::hash(const std::string& secret) {
    std::string hashed;
    letOthersIn([&] {
        // Taken after `mutex_` is let go and freed before that is locked again, so whoever queues
        // here doesn't hold `mutex_`.
        const std::lock_guard oneAtATime(service_.hashing_);
        hashed = hashPassword(secret);
    });
    return hashed;
}

bool LocalRequest::isRightGuess(const std::string& subject, const std::string& hash,
                                const std::string& guess) {
    countAttempt(subject);  // beforehand, or many could be made at once
    bool isRight = false;
    letOthersIn([&] {
        const std::lock_guard oneAtATime(service_.hashing_);
        isRight = matchesPassword(hash, guess);
    });
    if (isRight) service_.guesses_.forgive(subject, caller_.origin);
    return isRight;
}

std::optional<VouchedPerson> LocalRequest::askProvider(const std::string& providerId,
                                                       const std::string& token) {
    std::optional<VouchedPerson> person;
    if (service_.outside_.vouch)
        letOthersIn([&] { person = service_.outside_.vouch(providerId, token, date); });
    return person;
}

void LocalRequest::noteProof(const std::string& provenUserId) {
    constexpr double seconds = 60;
    // Copies without a name would all share one key, so they leave no proof. Copy "a1" gets the
    // key "proofa1".
    if (!caller_.copy.empty())
        accounts.keepToken(proofToken, proofToken + caller_.copy, provenUserId, date.plus(seconds));
}

std::string LocalRequest::takeProof() {
    return accounts.takeToken(proofToken, proofToken + caller_.copy, date).value_or("");
}

}  // namespace engine
