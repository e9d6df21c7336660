#pragma once

#include <functional>
#include <string>

namespace engine {

/// A free port of this machine at which the app waits for the person's own browser. Not for the main thread.
class LoopbackPort {
public:
    struct Visit {
        std::string method, path, query, body;
    };
    /// Gives the page to show; nothing where there is no such page.
    using Host = std::function<std::string(const Visit&)>;

    /// Throws a `CloudError` where there is none.
    LoopbackPort();
    ~LoopbackPort();
    LoopbackPort(const LoopbackPort&) = delete;

    /// "http://127.0.0.1:41234"
    const std::string& address() const { return address_; }
    /// Answers the next visitor, if one comes within a moment.
    void receive(const Host& host) const;

private:
    int socket_;
    std::string address_;
};

}  // namespace engine
