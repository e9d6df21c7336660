/*
 * Serves single HTTP visits from this machine's browser on a loopback port that the system picks.
 * `receive` takes one connection, collects its bytes until `parseVisit` finds a whole request, and
 * answers with the host's page. Every wait for input goes through `hasSomething`, so a silent
 * browser can't hold the thread for long. No connection is kept for a second request.
 */
#include "engine/cloud/web/LoopbackPort.h"

#include <glib.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <memory>
#include <optional>
#include <sstream>

#include "engine/cloud/CloudError.h"
#include "engine/cloud/web/WebText.h"

namespace engine {

namespace {

// Waits up to a tenth of a second; a failed or interrupted poll counts as nothing.
bool hasSomething(int socket) {
    pollfd watched{socket, POLLIN};
    return poll(&watched, 1, /*milliseconds=*/100) > 0;
}

/// None while some of it is missing.
std::optional<LoopbackPort::Visit> parseVisit(const std::string& text) {
    // The line break before the header's name keeps it from matching inside another name. The head
    // is put in small letters, as names of headers may come in any case.
    constexpr std::string_view gap = "\r\n\r\n", lengthHeader = "\r\ncontent-length:";
    const std::size_t headEnd = text.find(gap);
    if (headEnd == text.npos) return std::nullopt;
    LoopbackPort::Visit visit{.body = text.substr(headEnd + gap.size())};
    g_autofree char* head = g_ascii_strdown(text.c_str(), gssize(headEnd));
    // With a length of 5 and 3 bytes of body so far, the visit isn't complete. Without the header,
    // it is complete at the end of the head.
    if (const char* length = std::strstr(head, lengthHeader.data()))
        if (visit.body.size() < std::strtoul(length + lengthHeader.size(), nullptr, 10)) return std::nullopt;
    std::string target;
    std::istringstream(text) >> visit.method >> target;
    visit.path = target.substr(0, target.find('?'));
    // "/signed-in?code=1" has a path of 10 characters, so its query starts at 11. Without a "?",
    // `min` keeps the start at the end of the text, where `substr` gives nothing instead of
    // throwing.
    visit.query = target.substr(std::min(target.size(), visit.path.size() + 1));
    return visit;
}

/// Browsers also open connections on which they say nothing.
std::optional<LoopbackPort::Visit> readVisit(int socket) {
    constexpr std::size_t longest = 64 << 10;
    const auto latest = std::chrono::steady_clock::now() + std::chrono::seconds(1);
    std::string text;
    // The time limit covers the whole request and not each piece, so one that trickles in is
    // dropped as well.
    while (text.size() < longest && std::chrono::steady_clock::now() < latest) {
        if (!hasSomething(socket)) continue;
        char bytes[4096];
        const ssize_t count = recv(socket, bytes, sizeof bytes, 0);
        if (count <= 0) break;
        if (auto visit = parseVisit(text.append(bytes, std::size_t(count)))) return visit;
    }
    return std::nullopt;
}

std::string responseWith(const std::string& page) {
    std::string text = page.empty() ? "HTTP/1.1 404 Not Found\r\n" : "HTTP/1.1 200 OK\r\n";
    for (auto& [name, value] : webPageHeaders()) text += name + ": " + value + "\r\n";
    return text + "Connection: close\r\nContent-Length: " + std::to_string(page.size()) + "\r\n\r\n" + page;
}

}  // namespace

// Non-blocking, because a visitor may leave between `poll` and `accept4`, which would then wait
// for the next one.
LoopbackPort::LoopbackPort() : socket_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
    // The port is left zero, which lets the system choose a free one; `getsockname` then writes it
    // into `place`.
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    auto* general = reinterpret_cast<sockaddr*>(&place);
    if (bind(socket_, general, size) != 0 || listen(socket_, 8) != 0 ||
        getsockname(socket_, general, &size) != 0) {
        // The destructor doesn't run for an object whose constructor throws.
        close(socket_);
        throw CloudError(CloudError::Code::Failure, "there is no free port for the browser");
    }
    address_ = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
}

LoopbackPort::~LoopbackPort() { close(socket_); }

void LoopbackPort::receive(const Host& host) const {
    const int visitor = hasSomething(socket_) ? accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC) : -1;
    if (visitor < 0) return;
    // Closes the connection on every way out, also when the host throws.
    const std::shared_ptr<void> closing(nullptr, [visitor](void*) { close(visitor); });
    if (const auto visit = readVisit(visitor)) {
        const std::string response = responseWith(host(*visit));
        // If the browser has gone, this flag makes `send` fail instead of raising a signal that
        // would end the app.
        send(visitor, response.data(), response.size(), MSG_NOSIGNAL);
    }
}

}  // namespace engine
