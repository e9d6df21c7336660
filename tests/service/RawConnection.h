#pragma once

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <string>

/// Bytes to and from a port on loopback, with nobody to see that they make sense.
class RawConnection {
public:
    /// All of 127.0.0.0/8 is this machine, so a stranger can have an address of their own.
    explicit RawConnection(const std::string& port, in_addr_t from = INADDR_LOOPBACK) {
        const timeval patience{.tv_sec = 60};
        const linger leavesNothing{1, 0};  // or a long run would use up the ports
        setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        setsockopt(socket_, SOL_SOCKET, SO_LINGER, &leavesNothing, sizeof leavesNothing);
        const sockaddr_in own{AF_INET, 0, {htonl(from)}};
        bind(socket_, reinterpret_cast<const sockaddr*>(&own), sizeof own);
        const sockaddr_in place{AF_INET, htons(std::uint16_t(std::stoi(port))), {htonl(INADDR_LOOPBACK)}};
        if (connect(socket_, reinterpret_cast<const sockaddr*>(&place), sizeof place) != 0)
            throw std::runtime_error("nobody listens");
    }
    ~RawConnection() { close(socket_); }
    RawConnection(const RawConnection&) = delete;

    void send(const std::string& bytes) const { ::send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    /// Of the HTTP answer; 0 where none comes.
    int status() const {
        char head[13] = {};
        return recv(socket_, head, 12, MSG_WAITALL) == 12 ? std::atoi(head + 9) : 0;
    }

    /// By the other side, with nothing left to read.
    bool hasEnded() const {
        char next = 0;
        const ssize_t count = recv(socket_, &next, 1, MSG_PEEK | MSG_DONTWAIT);
        return count == 0 || (count < 0 && errno != EAGAIN);
    }

private:
    const int socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};
