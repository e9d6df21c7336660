#pragma once

#include "server/Http.h"

struct MHD_Daemon;

namespace server {

/// Keeps all connections on one thread, and hands on each request once it is whole. A connection that waits
/// for its answer costs no thread.
class HttpServer {
public:
    struct Options {
        std::string host = "127.0.0.1";  // as a number
        int port = 8470;                 // 0: any that is free
        std::string certificate, key;    // as PEM texts; none: plain HTTP

        bool isLoopback() const;
    };
    /// It mustn't wait. The request lasts until it is answered.
    using Handler = std::function<void(const HttpRequest&, Respond)>;

    /// Throws where it can't listen, and for plain HTTP beyond loopback.
    HttpServer(Options options, Handler handler);
    /// Every request must have been answered by now.
    ~HttpServer();

    /// "https://127.0.0.1:8470"
    std::string address() const;

private:
    struct Exchange;
    struct Callbacks;

    const Options options_;
    const Handler handler_;
    std::size_t largeBytes_ = 0;  // held by all large requests together
    MHD_Daemon* daemon_ = nullptr;
};

}  // namespace server
