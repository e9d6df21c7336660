#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/cloud/CloudBackend.h"
#include "engine/tasks/Task.h"

namespace engine {

/// How well the outside services can be reached. Tests change it at any time.
struct CloudConditions {
    double answersAfter = 0;  // seconds; a negative number: never
    bool isOffline = false;
    bool isFailing = false;  // every request ends with an error
};

/// Carries requests to the backend and the answers back: in a later frame, never inside the call,
/// and in the order in which they were asked for.
class CloudLine {
public:
    /// What becomes of a request while there is no connection.
    enum class Offline { Fails, Waits };

    CloudConditions conditions;
    std::shared_ptr<CloudBackend> backend;  // none: every request fails
    std::string session;                    // sent along with what is asked from now on

    bool isConnected() const { return backend && !conditions.isOffline; }

    /// `work` is given the backend and the caller, off the main thread. `arrive` is given the task that
    /// this has ended, on the main thread, and makes the answer of it.
    template <class Work, class Arrive>
    auto ask(Offline offline, Work work, Arrive arrive) {
        const Task<std::invoke_result_t<Work, CloudBackend&, const CloudCaller&>> done;
        const Task<std::invoke_result_t<Arrive, decltype((done))>> answer;
        send(
            offline,
            [done, work = std::move(work)](const Reach& reach, const CloudCaller& caller) {
                done.settle([&] { return work(reach(), caller); });
            },
            [done, answer, arrive = std::move(arrive), guard = detail::orCancelled(answer)] {
                answer.settle([&] { return arrive(done); });
            });
        return answer;
    }
    template <class Work>
    auto ask(Offline offline, Work work) {
        return ask(offline, std::move(work), [](const auto& done) { return done.await_resume(); });
    }
    /// For what the device knows by itself: it is told in its turn, with or without a connection.
    template <class News>
    auto tell(News news) {
        const Task<std::invoke_result_t<News>> answer;
        send(Offline::Fails, nullptr,
             [answer, news = std::move(news), guard = detail::orCancelled(answer)] { answer.settle(news); });
        return answer;
    }

    /// Once a frame.
    void step();

private:
    /// Gives the backend, or throws why it can't be had.
    using Reach = std::function<CloudBackend&()>;
    using Job = std::function<void(const Reach&, const CloudCaller&)>;

    struct Request {
        double askedAt;  // seconds
        Offline offline;
        CloudCaller caller;
        Job job;
        std::function<void()> deliver;
    };

    void send(Offline offline, Job job, std::function<void()> deliver);
    std::vector<Request> takeDue();
    Reach reach() const;

    std::deque<Request> waiting_;
    std::vector<std::function<void()>> deliveries_;  // of the requests that are with the backend
    Task<void> working_ = Task<void>::of();
};

}  // namespace engine
