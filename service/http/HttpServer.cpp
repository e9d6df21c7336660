/*
 * Serves HTTP or HTTPS through libmicrohttpd, whose single thread runs the callbacks here. Each
 * connection has a Line from start to close, and each request an Exchange, which gathers the body,
 * goes to the handler while the connection is suspended, and takes the answer that resumes it.
 * Lines, shares and sums are under one mutex, as other threads may call step. By these figures,
 * connections are ended or requests refused when one address takes too much.
 */
#include "service/http/HttpServer.h"

#include <arpa/inet.h>
#include <fmt/format.h>
#include <microhttpd.h>

#include <optional>

#include "engine/cloud/web/RemoteCloud.h"
#include "engine/cloud/web/WebText.h"
#include "service/http/Protocol.h"

namespace Kelvaro::Backend {

namespace {

using Clock = std::chrono::steady_clock;

// The library's limit, and the measure for makeRoomFor, which starts to act above 4000 - 500 =
// 3500.
constexpr int mostLines = 4000;

// "::1" becomes "[::1]", so that its colons can't be confused with the one before the port.
std::string hostInAddress(const std::string& host) {
    return host.find(':') == host.npos ? host : "[" + host + "]";
}

// A missing value becomes an empty text, as a std::string can't be made from null.
std::string lookUp(MHD_Connection* connection, MHD_ValueKind kind, const char* name) {
    const char* value = MHD_lookup_connection_value(connection, kind, name);
    return value ? value : "";
}

// Goes through all headers, since a lookup by name gives a single value and would hide a
// repetition. The callback is a plain function pointer and can't capture, so name and count travel
// through the void pointer.
int countHeaders(MHD_Connection* connection, const char* name) {
    std::pair<const char*, int> counted(name, 0);
    const auto count = [](void* counted, MHD_ValueKind, const char* key, const char*) {
        auto& [wanted, number] = *static_cast<std::pair<const char*, int>*>(counted);
        number += strcasecmp(key, wanted) == 0;
        return MHD_YES;
    };
    MHD_get_connection_values(connection, MHD_HEADER_KIND, count, &counted);
    return counted.second;
}

/// A proxy in between might take another one for the true length, and what follows for another caller's
/// request.
bool hasOneLength(MHD_Connection* connection) {
    // One of each makes 2 and is refused, like two of the same kind. A request without a body has
    // 0.
    return countHeaders(connection, "Content-Length") + countHeaders(connection, "Transfer-Encoding") <= 1;
}

/// Who has one address of IPv6 may have all that begin with the same 48 bits.
std::string originOf(const sockaddr* peer) {
    // The port is left out, so all connections from one host count together.
    if (peer->sa_family == AF_INET)
        return std::to_string(reinterpret_cast<const sockaddr_in*>(peer)->sin_addr.s_addr);
    const in6_addr& address = reinterpret_cast<const sockaddr_in6*>(peer)->sin6_addr;
    // With a dual stack, callers by IPv4 arrive as ::ffff:a.b.c.d. They get the same number as on
    // an IPv4 socket; by the line below they would all share the origin "0:0".
    if (IN6_IS_ADDR_V4MAPPED(&address)) return std::to_string(address.s6_addr32[3]);
    // 32 bits and the next 16 make the 48. The colon keeps the text apart from an IPv4 number.
    return fmt::format("{}:{}", address.s6_addr32[0], address.s6_addr16[2]);
}

MHD_Result queueResponse(MHD_Connection* connection, HttpResponse answer) {
    // The library sends the body after this function has returned, so the text moves to the heap
    // and the callback deletes it. The pointer has to come from this new string, because moving a
    // short text changes where it lies.
    auto* body = new std::string(std::move(answer.body));
    MHD_Response* response = MHD_create_response_from_buffer_with_free_callback_cls(
        body->size(), body->data(), [](void* kept) { delete static_cast<std::string*>(kept); }, body);
    for (auto& [name, value] : answer.headers) MHD_add_response_header(response, name.c_str(), value.c_str());
    const MHD_Result result = MHD_queue_response(connection, unsigned(answer.status), response);
    // Gives up only this function's reference; the queued response keeps its own until it is sent.
    MHD_destroy_response(response);
    return result;
}

}  // namespace

// Made at the first call for a request and deleted in onEnd. Once there is a response, the handler
// is no longer asked.
struct HttpServer::Exchange {
    HttpRequest request;
    std::optional<HttpResponse> response;
};

// Static functions of the form that the library calls. The server comes in as the void pointer;
// being nested, they can reach its private members.
struct HttpServer::Callbacks {
    static const sockaddr* peerOf(MHD_Connection* connection) {
        return MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr;
    }

    // Takes no lock, since greetings_ is touched on the library's thread alone. MHD_NO drops the
    // connection before the costly handshake.
    static MHD_Result onGreeting(void* self, const sockaddr* peer, socklen_t) {
        return static_cast<HttpServer*>(self)->mayGreet(originOf(peer)) ? MHD_YES : MHD_NO;
    }

    static void onLine(void* self, MHD_Connection* connection, void**, MHD_ConnectionNotificationCode code) {
        HttpServer& server = *static_cast<HttpServer*>(self);
        const std::lock_guard lock(server.mutex_);
        if (code == MHD_CONNECTION_NOTIFY_STARTED) {
            const int socket =
                MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
            Line& line = server.lines_[connection] = {originOf(peerOf(connection)), socket, Clock::now()};
            // Counted before makeRoomFor, which compares the shares with the new line included.
            ++server.shares_[line.origin].lines;
            server.makeRoomFor(line);
        } else if (const auto line = server.lines_.extract(connection)) {
            // The share goes with its last line, or the map would grow with each address that ever
            // called.
            if (--server.shares_[line.mapped().origin].lines <= 0) server.shares_.erase(line.mapped().origin);
        }
    }

    // Restarts the clock, so step measures from the last change. Pieces of a body don't call this,
    // so a slow caller can't win time by sending a little now and then.
    static void setWaiting(HttpServer& server, MHD_Connection* connection, bool isWaiting) {
        const std::lock_guard lock(server.mutex_);
        Line& line = server.lines_.at(connection);
        line.isWaiting = isWaiting;
        line.waitingSince = Clock::now();
    }

    /// Called when the head has come, for each piece of the body, at its end, and after the answer is there.
    static MHD_Result onProgress(void* self, MHD_Connection* connection, const char* path, const char* method,
                                 const char*, const char* bytes, std::size_t* count, void** kept) {
        HttpServer& server = *static_cast<HttpServer*>(self);
        auto* exchange = static_cast<Exchange*>(*kept);
        // The first call brings the head alone. An answer queued here refuses the request before
        // its body is read.
        if (!exchange) {
            setWaiting(server, connection, true);
            *kept = new Exchange{{.method = method,
                                  .path = path,
                                  .token = lookUp(connection, MHD_GET_ARGUMENT_KIND, "token"),
                                  .authorization = lookUp(connection, MHD_HEADER_KIND, "Authorization"),
                                  .copy = lookUp(connection, MHD_HEADER_KIND, "Kelvaro-Copy"),
                                  .origin = originOf(peerOf(connection))}};
            if (!hasOneLength(connection)) return queueResponse(connection, notClear());
            // Without the header the text is empty and reads as 0, which fits; gather then
            // measures what really comes.
            const std::string length = lookUp(connection, MHD_HEADER_KIND, "Content-Length");
            const bool fits =
                std::strtoull(length.c_str(), nullptr, 10) <= engine::RemoteCloud::largestRequest;
            return fits ? MHD_YES : queueResponse(connection, tooLarge());
        }
        if (*count > 0) {
            // Setting the count to 0 tells the library that the whole piece has been used.
            gather(server, connection, *exchange, {bytes, std::exchange(*count, 0)});
        } else if (exchange->response) {
            return handOut(server, connection, *exchange);
        } else {
            // From here the delay is the server's own, so step must not end the line for it.
            setWaiting(server, connection, false);
            // Has to come before the handler, which may answer at once, even from another thread:
            // a resume ahead of the suspension would leave the connection asleep.
            MHD_suspend_connection(connection);
            server.handler_(exchange->request, [exchange, connection](HttpResponse response) {
                // Stored before the resume. Otherwise onProgress could run again, find no response
                // and call the handler a second time.
                exchange->response = std::move(response);
                MHD_resume_connection(connection);
            });
        }
        return MHD_YES;
    }

    // Sets a refusal instead of queueing it. Later pieces are then dropped, and the call at the
    // body's end hands the refusal out without asking the handler.
    static void gather(HttpServer& server, MHD_Connection* connection, Exchange& exchange,
                       std::string_view bytes) {
        if (exchange.response) return;
        std::string& body = exchange.request.body.append(bytes);
        if (body.size() > engine::RemoteCloud::largestRequest)
            exchange.response = tooLarge();
        else if (!server.hold(connection, body.size()))
            exchange.response = notNow();
        // Exchanging frees the memory at once, where clear() would keep it.
        if (exchange.response) std::exchange(body, "");
    }

    static MHD_Result handOut(HttpServer& server, MHD_Connection* connection, Exchange& exchange) {
        // The request's body goes first, because hold then replaces its size with that of the
        // answer. If that finds no room, the caller gets a short refusal instead.
        std::exchange(exchange.request.body, "");
        HttpResponse response = std::move(*exchange.response);
        if (!server.hold(connection, response.body.size())) response = notNow();
        setWaiting(server, connection, true);
        return queueResponse(connection, std::move(response));
    }

    // Also runs when a connection breaks off during a request. It gives back the bytes, and the
    // line waits for its next request.
    static void onEnd(void* self, MHD_Connection* connection, void** kept, MHD_RequestTerminationCode) {
        const std::unique_ptr<Exchange> exchange(static_cast<Exchange*>(std::exchange(*kept, nullptr)));
        if (!exchange) return;
        HttpServer& server = *static_cast<HttpServer*>(self);
        server.hold(connection, 0);
        setWaiting(server, connection, true);
    }
};

bool HttpServer::Options::isLoopback() const { return engine::isLoopback("http://" + hostInAddress(host)); }

HttpServer::HttpServer(Options options, Handler handler)
    : options_(std::move(options)), handler_(std::move(handler)) {
    constexpr int idleSeconds = 60, bytesForHead = 16 << 10;
    const bool hasTls = !options_.certificate.empty();
    if (!hasTls && !options_.isLoopback())
        throw std::runtime_error("beyond loopback it takes a certificate and its key");

    // Port and address go into the socket address in network byte order.
    const std::uint16_t port = htons(std::uint16_t(options_.port));
    sockaddr_in four{.sin_family = AF_INET, .sin_port = port};
    sockaddr_in6 six{.sin6_family = AF_INET6, .sin6_port = port};
    const bool isSix = inet_pton(AF_INET6, options_.host.c_str(), &six.sin6_addr) == 1;
    if (!isSix && inet_pton(AF_INET, options_.host.c_str(), &four.sin_addr) != 1)
        throw std::runtime_error(options_.host + " is no network address");

    std::vector<MHD_OptionItem> settings{
        {MHD_OPTION_SOCK_ADDR, 0, isSix ? static_cast<void*>(&six) : &four},
        {MHD_OPTION_CONNECTION_LIMIT, mostLines},
        {MHD_OPTION_CONNECTION_TIMEOUT, idleSeconds},
        {MHD_OPTION_CONNECTION_MEMORY_LIMIT, bytesForHead},
        {MHD_OPTION_NOTIFY_CONNECTION, reinterpret_cast<std::intptr_t>(Callbacks::onLine), this},
        {MHD_OPTION_NOTIFY_COMPLETED, reinterpret_cast<std::intptr_t>(Callbacks::onEnd), this}};
    if (hasTls) {
        settings.push_back({MHD_OPTION_HTTPS_MEM_CERT, 0, const_cast<char*>(options_.certificate.c_str())});
        settings.push_back({MHD_OPTION_HTTPS_MEM_KEY, 0, const_cast<char*>(options_.key.c_str())});
        // Without the exchange by RSA, whoever gets hold of the key one day can't read what was said before.
        settings.push_back(
            {MHD_OPTION_HTTPS_PRIORITIES, 0, const_cast<char*>("NORMAL:-VERS-TLS1.0:-VERS-TLS1.1:-RSA")});
    }
    // The array has no length of its own; this entry ends it.
    settings.push_back({MHD_OPTION_END});
    // The library's own log stays off: it quotes what callers send.
    const unsigned flags = MHD_USE_EPOLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME |
                           (hasTls ? MHD_USE_TLS : 0) | (isSix ? MHD_USE_DUAL_STACK : 0);
    // Callbacks may come before the constructor returns, so everything they use has to be set up
    // by now.
    daemon_ =
        MHD_start_daemon(flags, std::uint16_t(options_.port), hasTls ? Callbacks::onGreeting : nullptr, this,
                         Callbacks::onProgress, this, MHD_OPTION_ARRAY, settings.data(), MHD_OPTION_END);
    if (!daemon_)
        throw std::runtime_error(fmt::format("port {} is taken or not allowed{}", options_.port,
                                             hasTls ? ", or certificate and key don't fit" : ""));
}

// Stopping still runs onEnd and onLine, which need the maps and the mutex, so it happens before
// the members are destroyed.
HttpServer::~HttpServer() { MHD_stop_daemon(daemon_); }

/// Each new line with TLS costs the one thread more than a request. A school whose tablets all start at once
/// may have its lines, and whoever goes on and on gets no more than a part of that thread.
bool HttpServer::mayGreet(const std::string& origin) {
    // The count drains by 100 a second. After 1,000 greetings at once the next is refused; a
    // second later the count is 900 and there is room for 100 more.
    constexpr double atOnce = 1'000, eachSecond = 100;
    constexpr std::size_t mostOrigins = 10'000;
    const auto now = Clock::now();
    const auto left = [&](const Greetings& made) {
        return std::max(0., made.count - eachSecond * std::chrono::duration<double>(now - made.last).count());
    };
    // An entry that has drained to 0 counts the same as none, so dropping it changes nothing. The
    // number sets off this sweep; it is no hard limit.
    if (greetings_.size() > mostOrigins)
        std::erase_if(greetings_, [&](auto& entry) { return left(entry.second) == 0; });
    Greetings& made = greetings_[origin];
    made = {left(made), now};
    // Refused attempts aren't counted, so trying again doesn't prolong the refusal.
    if (made.count >= atOnce) return false;
    ++made.count;
    return true;
}

/// Once most lines are taken, an address with few gets one from that with most. So a few strangers can't take
/// them all, and a school's devices, which keep two each, may share an address.
void HttpServer::makeRoomFor(Line& newest) {
    // Expects the mutex to be held, as do the other helpers that end lines.
    constexpr std::size_t kept = 500;
    if (lines_.size() <= mostLines - kept) return;
    const auto& [greatest, share] =
        *std::ranges::max_element(shares_, {}, [](auto& entry) { return entry.second.lines; });
    // If the greatest share is 400 lines, an address with 201, this one included, loses its new
    // line; with 200 it is let in at the cost of the greatest.
    if (shares_[newest.origin].lines > share.lines / 2) return end(newest);
    const auto isTheirs = [&](const Line& line) { return line.origin == greatest; };
    // Prefers lines that wait for their caller, and ends one whose request is being worked on only
    // if there are none.
    if (!endOldest([&](const Line& line) { return isTheirs(line) && line.isWaiting; })) endOldest(isTheirs);
}

/// Notes how much of a request or an answer lies here. What is large shares one allowance. Once that is used
/// up, an address with more than its part of it loses what has waited for its callers longest; so nobody who
/// is slow keeps out others, there or elsewhere. False where there is no room even then.
bool HttpServer::hold(MHD_Connection* connection, std::size_t bytes) {
    constexpr std::size_t allowance = 64 << 20;
    const std::lock_guard lock(mutex_);
    Line& held = lines_.at(connection);
    // Entered first, so that the sums tested below already include it.
    setLargeBytes(held, bytes > smallRequest ? bytes : 0);
    // Only lines of the same address may go, and not the one that asks.
    const auto mayGo = [&](const Line& line) {
        return line.origin == held.origin && line.largeBytes > 0 && line.isWaiting && &line != &held;
    };
    // With 3 holders the part is 64 / 4 = 16 MiB. At 70 MiB in all, an address with 20 loses its
    // oldest waiting line, while one with 10 is let through. The loop ends because each line ended
    // gives up its bytes, and if there is none to end, the request gives up its own.
    while (held.largeBytes > 0 && largeBytes_ > allowance &&
           shares_[held.origin].largeBytes > allowance / (holders_ + 1))
        if (!endOldest(mayGo)) setLargeBytes(held, 0);
    return held.largeBytes > 0 || bytes <= smallRequest;
}

// The one place where largeBytes changes, so that line, share, total and number of holders agree.
// The differences may wrap below zero; unsigned sums still come out right, say 5 + (2 - 5) = 2.
void HttpServer::setLargeBytes(Line& line, std::size_t bytes) {
    std::size_t& ofOne = shares_[line.origin].largeBytes;
    const bool hadSome = ofOne > 0;
    ofOne += bytes - line.largeBytes;
    largeBytes_ += bytes - line.largeBytes;
    line.largeBytes = bytes;
    holders_ += std::size_t(ofOne > 0) - std::size_t(hadSome);
}

/// Of these lines. False where there is none.
bool HttpServer::endOldest(const std::function<bool(const Line&)>& isMeant) {
    Line* oldest = nullptr;
    // Lines already ending are passed over, or the loop in hold could pick the same one again and
    // again.
    for (auto& [connection, line] : lines_)
        if (!line.isEnding && isMeant(line) && (!oldest || line.waitingSince < oldest->waitingSince))
            oldest = &line;
    if (oldest) end(*oldest);
    return oldest;
}

void HttpServer::end(Line& line) {
    line.isEnding = true;
    setLargeBytes(line, 0);
    // Only shuts the socket down. The library owns it, notices the end and closes it; until onLine
    // hears of that, the line stays in lines_, so callers may go on iterating.
    shutdown(line.socket, SHUT_RDWR);
}

void HttpServer::step() {
    constexpr std::chrono::seconds longest(120);
    const std::lock_guard lock(mutex_);
    for (auto& [connection, line] : lines_)
        if (line.isWaiting && !line.isEnding && Clock::now() - line.waitingSince > longest) end(line);
}

// Asks the library for the port, since the option may be 0.
std::string HttpServer::address() const {
    return fmt::format("{}://{}:{}", options_.certificate.empty() ? "http" : "https",
                       hostInAddress(options_.host),
                       MHD_get_daemon_info(daemon_, MHD_DAEMON_INFO_BIND_PORT)->port);
}

}  // namespace Kelvaro::Backend
