#include "engine/cloud/CloudLine.h"

#include "engine/core/Time.h"
#include "engine/tasks/Tasks.h"

namespace engine {

void CloudLine::send(Offline offline, Job job, std::function<void()> deliver) {
    waiting_.push_back({Time::realNow, offline, {session, Time::date}, std::move(job), std::move(deliver)});
}

void CloudLine::step() {
    if (!working_.isFinished()) return;
    for (auto& deliver : std::exchange(deliveries_, {})) deliver();

    std::vector<Request> due = takeDue();
    if (due.empty()) return;
    for (Request& request : due) deliveries_.push_back(std::exchange(request.deliver, nullptr));
    working_ = inBackground([due = std::move(due), reach = reach()] {
        for (const Request& request : due)
            if (request.job) request.job(reach, request.caller);
    });
}

std::vector<CloudLine::Request> CloudLine::takeDue() {
    std::vector<Request> due;
    if (conditions.answersAfter < 0) return due;
    auto next = waiting_.begin();
    while (next != waiting_.end() && next->askedAt + conditions.answersAfter <= Time::realNow) {
        if (conditions.isOffline && next->offline == Offline::Waits) {
            ++next;
            continue;
        }
        due.push_back(std::move(*next));
        next = waiting_.erase(next);
    }
    return due;
}

CloudLine::Reach CloudLine::reach() const {
    return [connected = isConnected() ? backend : nullptr, fails = conditions.isFailing]() -> CloudBackend& {
        if (!connected) throw CloudError(CloudError::Code::Offline, "there is no connection");
        if (fails) throw CloudError(CloudError::Code::Failure, "the service has failed");
        return *connected;
    };
}

}  // namespace engine
