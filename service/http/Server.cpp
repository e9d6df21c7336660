/*
 * Sorts requests into three queues by what they may have to wait for, and lets questions without
 * news sit in a waiting room. A change that the service reports, or a step after the longest wait,
 * calls them from there, and the quick workers then answer them for good. Where a queue is full or
 * ending, the caller gets notNow instead.
 */
#include "service/http/Server.h"

#include "engine/cloud/web/RemoteCloud.h"
#include "service/Mail.h"
#include "service/TokenCheck.h"
#include "service/http/Protocol.h"

namespace Kelvaro::Backend {

Server::Server(const std::filesystem::path& file, LocalProject project, const engine::CloudSettings& settings,
               HttpServer::Options options)
    : service_(
          file, std::move(project),
          {.vouch = tokenCheck(settings.providers, ending_.get_token()),
           .sendMail = mailSender(settings.mail, file, ending_.get_token()),
           .removeMails = mailRemover(file),
           .checkMailServer = mailServerCheck(settings.mail, ending_.get_token()),
           .pagesAddress = [this, given = settings.address] { return given.empty() ? address() : given; },
           .onChange = [this](auto& changed) { room_.callFor(changed); }}) {
    service_.news({}, {});  // a file that can't be used is told of now, not to the first caller
    http_.emplace(std::move(options),
                  [this](const HttpRequest& request, Respond respond) { take(request, std::move(respond)); });
}

Server::~Server() {
    // The stop frees workers that wait for somebody else, and finish joins them, so nobody is left
    // between enter and wait. Only then is the room emptied: its callbacks go to quick_, which now
    // refuses them with notNow.
    ending_.request_stop();
    for (Workers* workers : {&mails_, &slow_, &quick_}) workers->finish();
    room_.callOlderThan(0);
}

void Server::step() {
    room_.callOlderThan(engine::RemoteCloud::longestWait);
    http_->step();
}

void Server::take(const HttpRequest& request, Respond respond) {
    Workers& workers = isQuick(request) ? quick_ : sendsMail(request) ? mails_ : slow_;
    workers.add(request.origin, {[this, &request, respond] { answerOrKeep(request, respond); },
                                 [respond] { respond(notNow()); }});
}

void Server::answerOrKeep(const HttpRequest& request, const Respond& respond) {
    const auto nodes = nodesAskedAbout(request);
    if (nodes.empty()) return respond(answer(service_, request));
    const WaitingRoom::Seat seat = room_.enter(nodes);
    bool isWorthWaiting = false;
    HttpResponse response = answer(service_, request, &isWorthWaiting);
    if (!isWorthWaiting) {
        room_.leave(seat);
        return respond(std::move(response));
    }
    // The request is held by reference, so it has to outlive the wait and the second job. That job
    // passes no isWorthWaiting and answers even if there is still no news.
    room_.wait(seat, [this, &request, respond] {
        quick_.add(request.origin, {[this, &request, respond] { respond(answer(service_, request)); },
                                    [respond] { respond(notNow()); }});
    });
}

}  // namespace Kelvaro::Backend
