/*
 * Queues requests to a backend, has them carried off the main thread and delivers the answers on
 * it. `send` only adds to `requests_`; `step` collects what has ended, then `takeDue` picks what
 * may leave and `start` hands it over as a batch. To keep the order, no new batch starts before
 * the earlier ones are over or passed for taking too long. A request stays in `requests_` until
 * its delivery ends it or it is dropped as a long wait, and unanswered letters are kept for the
 * next run.
 */
#include "engine/cloud/CloudLine.h"

#include <algorithm>
#include <chrono>

#include "engine/cloud/CloudValues.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/core/Time.h"
#include "engine/files/Settings.h"
#include "engine/tasks/Tasks.h"

namespace engine {

namespace {

using RealClock = std::chrono::steady_clock;
// Limits how long a frame waits, when a batch is passed and how old a letter gets before it is
// kept.
constexpr double patience = 1;  // seconds

double secondsSince(RealClock::time_point then) {
    return std::chrono::duration<double>(RealClock::now() - then).count();
}

bool isError(const std::exception_ptr& error, CloudError::Code code) {
    try {
        if (error) std::rethrow_exception(error);
    } catch (const CloudError& thrown) {
        return thrown.code == code;
    } catch (const std::exception&) {
    }
    return false;
}

/// Why this counts as no answer, if it does.
std::optional<CloudError::Code> troubleIn(const std::exception_ptr& error) {
    using enum CloudError::Code;
    for (const CloudError::Code code : {Offline, OtherService, Untrusted})
        if (isError(error, code)) return code;
    return std::nullopt;
}

/// The service knows by it who has been here before.
std::string copySecret() {
    constexpr const char* key = "cloudCopy";
    if (settings().text(key).empty()) settings().setText(key, createToken());
    return settings().text(key);
}

}  // namespace

struct CloudLine::Request {
    double askedAt;  // seconds
    CloudRoute route;
    CloudCaller caller;
    Job job;  // none: there is only something to tell
    Delivery deliver;
    std::shared_ptr<const CloudLetter> letter;
    bool isInBatch = false;
    std::exception_ptr error;
    int failures = 0;       // without an answer, each time that there was a connection
    double pausesTill = 0;  // seconds

    /// Something on the way may stop only this one. The first time it is the connection that has gone.
    void pause() {
        constexpr int mostDoublings = 5;
        // The first failure sets no pause. The second sets 1 second, the third 2, and so on up to
        // 32 from the seventh, where the doubling stops.
        if (failures++ > 0) pausesTill = Time::realNow + (1 << std::min(failures - 2, mostDoublings));
    }
    bool waitsOffline() const { return !route.nodes.empty(); }
    bool touches(const CloudPath& path) const {
        return std::ranges::any_of(route.nodes, [&](auto& node) { return overlap(node, path); });
    }
    // Only requests of the same session with overlapping nodes keep their order; one without nodes
    // follows nothing.
    bool mustFollow(const Request& earlier) const {
        return caller.session == earlier.caller.session &&
               std::ranges::any_of(route.nodes, [&](auto& node) { return earlier.touches(node); });
    }
};

/// Requests that one thread takes to the backend, one after the other.
struct CloudLine::Batch {
    std::vector<RequestRef> requests;
    std::shared_ptr<CloudBackend> backend;  // none: offline
    bool isFailing = false;
    // `begun` hands out places, and `ended` tells the main thread how many requests it may look
    // at. It is raised only after `error` has been written.
    std::atomic<std::size_t> begun = 0, ended = 0;
    std::atomic<bool> isOver = false;
    std::atomic<RealClock::time_point> lastBegun = RealClock::now();

    // For the main thread only.
    std::size_t delivered = 0;
    bool isPassed = false;  // nothing waits for it any more
    std::stop_source stopper;

    void run(const std::stop_token& stop) {
        for (std::size_t i = 0; (i = begun++) < requests.size();) {
            lastBegun = RealClock::now();
            const bool isAnswered = carry(*requests[i], stop);
            ++ended;
            // The rest stays unbegun and returns to the line when `step` sees that the batch is
            // over.
            if (!isAnswered) break;
        }
        isOver = true;
    }

    bool carry(Request& request, const std::stop_token& stop) const {
        request.error = nullptr;
        if (!request.job) return true;
        try {
            if (!backend) throw CloudError(CloudError::Code::Offline, "there is no connection");
            if (isFailing) throw CloudError(CloudError::Code::Failure, "the service has failed");
            request.caller.givenUp = stop;
            request.job(*backend, request.caller);
        } catch (const std::exception&) {
            request.error = std::current_exception();
        }
        return !backend || !troubleIn(request.error);
    }

    /// What hasn't begun is free to go with another batch.
    void letRestGo() {
        if (std::exchange(isPassed, true)) return;
        // The exchange claims all remaining places in one move, so each request is either begun or
        // freed, never both. Of 5 requests with the third under way, `begun` is 3, and the fourth
        // and fifth are freed.
        for (std::size_t i = begun.exchange(requests.size()); i < requests.size(); ++i)
            requests[i]->isInBatch = false;
    }
};

CloudLine::CloudLine() : copy_(copySecret()) {}
CloudLine::~CloudLine() = default;

void CloudLine::connect(std::shared_ptr<CloudBackend> backend) {
    const bool isFirst = !backend_;
    backend_ = std::move(backend);
    address_ = backend_->address();
    isAnswering_ = isDistant() ? std::nullopt : std::optional(true);
    trouble_.reset();
    // Only the first backend is given them: after that they are in `requests_`, and would be sent
    // twice.
    if (isFirst)
        for (const auto& letter : outbox_.load()) post(letter, nullptr);
}

void CloudLine::send(CloudRoute route, Job job, Delivery deliver) {
    requests_.push_back(std::make_shared<Request>(Request{
        Time::realNow, std::move(route), {session, Time::date, copy_}, std::move(job), std::move(deliver)}));
}

void CloudLine::post(CloudLetter letter, Delivery deliver) {
    post(std::make_shared<const CloudLetter>(std::move(letter)), std::move(deliver));
}

void CloudLine::post(std::shared_ptr<const CloudLetter> letter, Delivery deliver) {
    CloudRoute route;
    if (letter->changes)
        for (auto& [path, value] : *letter->changes) route.nodes.push_back(path);
    else
        route.nodes.emplace_back();  // the root: a session ends behind all that was asked in it
    auto job = [letter](CloudBackend& backend, const CloudCaller& caller) {
        letter->changes ? backend.write(caller, *letter->changes) : backend.signOut(caller);
    };
    auto onlyLog = [](std::exception_ptr error) {
        if (error) logWarning("The service has refused a write or a sign-out that was waiting");
        return Then::Ends;
    };
    send(std::move(route), job, deliver ? std::move(deliver) : onlyLog);
    // `send` has filled in the present session, but a letter may be of an earlier one.
    requests_.back()->caller.session = letter->session;
    requests_.back()->letter = std::move(letter);
}

void CloudLine::endLongWaits() {
    requests_.remove_if([](auto& request) { return request->route.isLongWait; });
    for (auto& batch : batches_)
        if (batch->requests[0]->route.isLongWait) {
            batch->stopper.request_stop();
            // A long wait is alone in its batch, so this makes `collect` pass over its only
            // request. The batch itself stays until its thread has ended.
            batch->delivered = 1;
        }
}

bool CloudLine::isObstructed() const {
    // The pauses after the second to seventh failures add up to 1 + 2 + 4 + 8 + 16 + 32 = 63
    // seconds before the eighth.
    constexpr int failuresInAMinute = 8;
    return std::ranges::any_of(requests_,
                               [](auto& request) { return request->failures >= failuresInAMinute; });
}

bool CloudLine::isBusyWith(const CloudPath& path) const {
    return std::ranges::any_of(requests_, [&](auto& request) {
        return (request->letter || request->route.mayGoAgain) && request->touches(path);
    });
}

void CloudLine::step() {
    if (holdsFrames) waitForServer(patience);
    for (auto batch = batches_.begin(); batch != batches_.end();) {
        // Read before collecting: a batch that ends in between counts as unfinished and is
        // collected once more in the next step, so no answer is lost.
        const bool isOver = (*batch)->isOver;
        collect(**batch);
        if (isOver || (isDistant() && secondsSince((*batch)->lastBegun) >= patience)) (*batch)->letRestGo();
        batch = isOver ? batches_.erase(batch) : std::next(batch);
    }
    if (std::ranges::all_of(batches_, &Batch::isPassed)) start(takeDue());
    // Most letters are answered at once, and never cost a write to the disk.
    keepLetters(isConnected() ? patience : 0);
}

void CloudLine::collect(Batch& batch) {
    for (const std::size_t ended = batch.ended; batch.delivered < ended;) {
        const RequestRef& request = batch.requests[batch.delivered++];
        request->isInBatch = false;
        auto trouble = troubleIn(request->error);
        // What was left of an earlier session is refused, and mustn't hold up the present one.
        if (trouble == CloudError::Code::OtherService && request->caller.session != session) trouble.reset();
        // An error for want of a backend says nothing about the server, and neither does a request
        // without a job.
        if (request->job && batch.backend) {
            isAnswering_ = !trouble;
            trouble_ = trouble;
        }
        if (trouble && batch.backend && request->waitsOffline()) {
            request->pause();
            continue;
        }
        // Whoever asked sees only `Offline`; the exact reason is left in `trouble_`.
        if (trouble)
            request->error = std::make_exception_ptr(CloudError(CloudError::Code::Offline, "no answer"));
        deliver(request);
    }
}

void CloudLine::deliver(const RequestRef& request) {
    // One that goes again keeps its place in `requests_`, so `takeDue` comes to it before all that
    // was asked later.
    if (request->deliver(request->error) == Then::Ends) {
        request->deliver = nullptr;  // here, since it may hold what belongs to the main thread
        requests_.remove(request);
    }
    if (isError(request->error, CloudError::Code::SessionEnded) && request->caller.session == session)
        onSessionEnded();
}

std::vector<CloudLine::RequestRef> CloudLine::takeDue() {
    std::vector<RequestRef> due, heldUp;
    if (conditions.answersAfter < 0) return due;
    // A server that nobody has tried yet doesn't count as offline, since an empty `isAnswering_`
    // isn't false. After a failure, requests without nodes still go out, and an answer to one lets
    // the others go.
    const bool isOffline = conditions.isOffline || isAnswering_ == false;
    for (const RequestRef& request : requests_) {
        if (request->askedAt + conditions.answersAfter > Time::realNow) break;
        if (isOffline && request->waitsOffline()) continue;
        // Whatever must follow a held request is held as well. With an unanswered write to a, a
        // later one to a/b waits while one to c may go.
        if (request->isInBatch || request->pausesTill > Time::realNow ||
            std::ranges::any_of(heldUp, [&](auto& earlier) { return request->mustFollow(*earlier); })) {
            heldUp.push_back(request);
        } else if (request->route.isLongWait || (isDistant() && !request->job)) {
            // Goes in a batch of its own: a long wait would block what comes behind it, and what
            // has no job mustn't be left unbegun because a request before it got no answer.
            start({request});
        } else {
            due.push_back(request);
            // It has to be the last of its batch, or later requests would be carried out before it
            // goes again.
            if (request->route.mayGoAgain) break;
        }
    }
    return due;
}

void CloudLine::start(std::vector<RequestRef> requests) {
    if (requests.empty()) return;
    for (auto& request : requests) request->isInBatch = true;
    const auto batch = batches_.emplace_back(std::make_shared<Batch>());
    batch->requests = std::move(requests);
    // Settled for the whole batch, since `conditions` may change while it is under way. The shared
    // pointer keeps a replaced backend alive until then.
    batch->backend = conditions.isOffline ? nullptr : backend_;
    batch->isFailing = conditions.isFailing;
    batch->isPassed = batch->requests[0]->route.isLongWait;
    if (isDistant())
        batch->stopper = threads.start([batch](std::stop_token stop) { batch->run(stop); });
    else
        tasks().onWorker([batch] { batch->run({}); });
}

void CloudLine::waitForServer(double seconds) const {
    if (!isDistant()) return;
    const auto began = RealClock::now();
    auto isAwaited = [](auto& batch) { return !batch->isOver && !batch->isPassed; };
    // With no time left this doesn't wait at all, which `close` relies on once its second is used
    // up.
    while (std::ranges::any_of(batches_, isAwaited) && secondsSince(began) < seconds)
        std::this_thread::sleep_for(std::chrono::microseconds(200));
}

void CloudLine::keepLetters(double olderThan) {
    // Before the first `connect` the letters of the last run aren't in `requests_`, and the list
    // made here would lack them.
    if (!backend_) return;
    CloudOutbox::Letters letters;
    // Those of the last run are kept already, and stay so.
    for (const RequestRef& request : requests_)
        if (request->letter && (request->askedAt == 0 || request->askedAt + olderThan <= Time::realNow))
            letters.push_back(request->letter);
    outbox_.keep(std::move(letters));
}

void CloudLine::close() {
    constexpr int rounds = 6;  // a transaction takes two
    const auto began = RealClock::now();
    // Otherwise each `step` could wait a second of its own; here all rounds share one.
    holdsFrames = false;
    endLongWaits();
    for (auto& request : requests_) request->pausesTill = 0;
    for (int round = 0; round < rounds && !requests_.empty(); ++round) {
        step();
        waitForServer(patience - secondsSince(began));
        // Batches for a service on this device run on the tasks' workers, and `waitForServer`
        // doesn't wait for those.
        tasks().finish();
    }
    for (auto& batch : batches_) collect(*batch);
    keepLetters(0);
    // A batch that is still under way may hold its requests for longer, so what the deliveries
    // hold is released here, on the main thread.
    for (auto& request : requests_) request->deliver = nullptr;
}

}  // namespace engine
