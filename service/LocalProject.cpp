/*
 * Answers what the work of one request asks: hashes, guesses, a provider's word, trusted devices.
 * Slow answers aren't found inside the transaction: `answerTo` throws `SlowWork`,
 * `LocalCloud::attempt` catches it, and `serveAnybody` runs it with the store unlocked. Then the
 * work starts over from the top and finds the answer kept. So work may run several times, and has
 * to ask the same questions each time.
 */
#include "service/LocalProject.h"

#include "engine/core/Secure.h"
#include "service/LocalCloud.h"

using namespace engine;

namespace Kelvaro::Backend {

namespace {

constexpr const char *proofToken = "proof", *deviceToken = "device";

/// Something that nobody has chosen takes as long to compare as a password.
const std::string& nobodysHash() {
    static const std::string hash = hashPassword(createToken());
    return hash;
}

}  // namespace

// `store()` may open the file here, so the caller already holds the store's lock.
LocalRequest::LocalRequest(LocalCloud& service, const CloudCaller& caller)
    : accounts(service.store().accounts),
      tree(service.store().tree),
      date(caller.date),
      copy(caller.copy),
      service_(service),
      caller_(caller) {}

// The question is the key, so it must hold everything the answer depends on. `SlowWork` takes
// copies of both arguments, as it runs after this call has been unwound.
template <class Answer>
Answer LocalRequest::answerTo(const std::string& question, const std::function<Answer()>& findOut) {
    const auto known = answers_.find(question);
    if (known == answers_.end()) throw SlowWork{[=, this] { answers_[question] = findOut(); }};
    return std::any_cast<Answer>(known->second);
}

// Made up at once, without `SlowWork`, and the same in each later run. A fresh token that went
// into `hash` would otherwise be a new question every time.
std::string LocalRequest::remember(const std::string& name, const std::function<std::string()>& makeUp) {
    std::any& known = answers_["remembered " + name];
    if (!known.has_value()) known = makeUp();
    return std::any_cast<std::string>(known);
}

Guesses::Attempt LocalRequest::attemptAt(const std::string& subject) {
    const bool wasRight = !copy.empty() && accounts.findToken(deviceToken, subject + copy, date);
    return {.subject = subject, .origin = caller_.origin, .device = copy, .wasRightBefore = wasRight};
}

void LocalRequest::trustDevice(const std::string& subject) {
    constexpr double year = 365 * 24 * 60 * 60;
    // The file isn't to name an account that is gone.
    if (!copy.empty()) accounts.keepToken(deviceToken, subject + copy, sha256(subject), date.plus(year));
}

// Finds them by the hash that `trustDevice` kept as their owner.
void LocalRequest::distrustDevices(const std::string& subject) { accounts.revokeTokens(sha256(subject)); }

void LocalRequest::countAttempt(const std::string& subject) {
    // Once per request, though the work may run again: in `createUser` the first `hash` restarts
    // it after this count.
    if (counted_.insert(subject).second) service_.guesses_.count(attemptAt(subject), date);
}

std::string LocalRequest::hash(const std::string& secret) {
    return answerTo<std::string>("hash of " + secret, [=, this] {
        FairLock::Knock turn(service_.hashing_, caller_.origin);
        const std::lock_guard oneAtATime(turn);
        return hashPassword(secret);
    });
}

bool LocalRequest::isRightGuess(const std::string& subject, const std::string& hash, const std::string& guess,
                                Guesses::Secret secret) {
    auto attempt = attemptAt(subject);
    attempt.secret = secret;
    // With the stored hash in the question, a password changed in between is compared anew. The
    // zeros keep "ab", "c" apart from "a", "bc".
    const bool isRight = answerTo<bool>("guess " + subject + '\0' + hash + '\0' + guess, [=, this] {
        service_.guesses_.count(attempt, date);  // beforehand, or many could be made at once
        FairLock::Knock turn(service_.hashing_, caller_.origin);
        const std::lock_guard oneAtATime(turn);
        const bool isKnown = !hash.empty();
        const bool isMatch = matchesPassword(isKnown ? hash : nobodysHash(), guess);
        if (isKnown && isMatch) service_.guesses_.forgive(attempt, date);
        return isKnown && isMatch;
    });
    // Not in the answer above, since that runs outside the transaction.
    if (isRight) trustDevice(subject);
    return isRight;
}

std::optional<VouchedPerson> LocalRequest::askProvider(const std::string& providerId,
                                                       const std::string& token) {
    using Person = std::optional<VouchedPerson>;
    return answerTo<Person>("who shows " + providerId + '\0' + token, [=, this] {
        return service_.outside_.vouch ? service_.outside_.vouch(providerId, token, date) : Person();
    });
}

void LocalRequest::noteProof(const std::string& provenUserId) {
    constexpr double seconds = 60;
    if (!copy.empty()) accounts.keepToken(proofToken, proofToken + copy, provenUserId, date.plus(seconds));
}

std::string LocalRequest::takeProof() {
    return accounts.takeToken(proofToken, proofToken + copy, date).value_or("");
}

}  // namespace Kelvaro::Backend
