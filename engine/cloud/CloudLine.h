#pragma once

#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <vector>

#include "engine/cloud/CloudOutbox.h"
#include "engine/cloud/NetworkThreads.h"

namespace engine {

/// How well the outside services can be reached. Tests change it at any time.
struct CloudConditions {
    double answersAfter = 0;  // seconds; a negative number: never
    bool isOffline = false;
    bool isFailing = false;  // every request ends with an error
};

/// How a request travels.
struct CloudRoute {
    /// What it reads or writes. With any it waits while there is no connection, and never passes an
    /// earlier request for the same; with none it fails offline.
    std::vector<CloudPath> nodes;
    bool isLongWait = false;  // a server may take its time, and nothing waits for it
    bool mayGoAgain = false;  // nothing leaves behind it before its answer has been looked at
};

/// Carries requests to the backend and the answers back: in a later frame, never inside the call, and in
/// the order in which they were asked for. Only one that a server has left unanswered for a second is passed.
class CloudLine {
public:
    using Job = std::function<void(CloudBackend&, const CloudCaller&)>;
    enum class Then { Ends, GoesAgain };
    /// Is given what the job has thrown, if anything.
    using Delivery = std::function<Then(std::exception_ptr)>;

    CloudLine();
    ~CloudLine();

    CloudConditions conditions;
    std::string session;  // sent along with what is asked from now on
    std::function<void()> onSessionEnded;
    /// Whether a frame waits up to a second for a server, so that runs out of sight go the same way.
    bool holdsFrames = false;
    NetworkThreads threads;

    /// What the last run couldn't send goes first.
    void connect(std::shared_ptr<CloudBackend> backend);
    /// Of the server; empty for a service on this device.
    const std::string& address() const { return address_; }
    bool hasBackend() const { return backend_ != nullptr; }
    /// A server has answered, and has left nothing unanswered since.
    bool isConnected() const { return backend_ && !conditions.isOffline && isAnswering_.value_or(false); }
    /// `Offline`, `OtherService` or `Untrusted`, as long as it is so.
    std::optional<CloudError::Code> trouble() const { return trouble_; }
    /// For a minute a request has had no answer though others had.
    bool isObstructed() const;

    /// `job` runs off the main thread, `deliver` on it.
    void send(CloudRoute route, Job job, Delivery deliver);
    /// The same for work with a result. `arrive` is given the task that `work` has ended, and makes the
    /// answer of it.
    template <class Work, class Arrive>
    auto ask(CloudRoute route, Work work, Arrive arrive) {
        const Task<std::invoke_result_t<Work, CloudBackend&, const CloudCaller&>> done;
        const Task<std::invoke_result_t<Arrive, decltype((done))>> answer;
        send(
            std::move(route),
            [done, work = std::move(work)](CloudBackend& backend, const CloudCaller& caller) {
                if constexpr (std::is_void_v<decltype(work(backend, caller))>)
                    work(backend, caller), done.state()->complete({});
                else
                    done.state()->complete(work(backend, caller));
            },
            [done, answer, arrive = std::move(arrive), guard = detail::orCancelled(answer)](auto error) {
                if (error) done.state()->fail(error);
                answer.settle([&] { return arrive(done); });
                return Then::Ends;
            });
        return answer;
    }
    template <class Work>
    auto ask(CloudRoute route, Work work) {
        return ask(std::move(route), std::move(work), [](const auto& done) { return done.await_resume(); });
    }
    /// For what the device knows by itself: it is told in its turn, with or without a connection.
    template <class News>
    auto tell(News news) {
        const Task<std::invoke_result_t<News>> answer;
        send({}, nullptr, [answer, news = std::move(news), guard = detail::orCancelled(answer)](auto) {
            answer.settle(news);
            return Then::Ends;
        });
        return answer;
    }
    /// For what outlasts this run, if it has to.
    void post(CloudLetter letter, Delivery deliver = nullptr);
    /// Drops the requests that are a long wait, without an answer.
    void endLongWaits();
    /// Whether a write to that node, or to one in or around it, is still to be answered.
    bool isBusyWith(const CloudPath& path) const;

    /// Once a frame.
    void step();
    /// Sends what can be sent in a second, and keeps the rest for the next run.
    void close();

private:
    struct Request;
    struct Batch;
    using RequestRef = std::shared_ptr<Request>;

    void post(std::shared_ptr<const CloudLetter> letter, Delivery deliver);
    void collect(Batch& batch);
    void deliver(const RequestRef& request);
    std::vector<RequestRef> takeDue();
    void start(std::vector<RequestRef> requests);
    void waitForServer(double seconds) const;
    void keepLetters(double olderThan);
    bool isDistant() const { return !address_.empty(); }

    std::shared_ptr<CloudBackend> backend_;  // none: every request fails
    std::string address_;
    const std::string copy_;
    std::optional<bool> isAnswering_;  // none: nobody has tried yet
    std::optional<CloudError::Code> trouble_;
    CloudOutbox outbox_;
    std::list<RequestRef> requests_;             // all that are still to be answered, in order
    std::list<std::shared_ptr<Batch>> batches_;  // those of them that are with the backend
};

}  // namespace engine
