#pragma once

#include <chrono>
#include <map>
#include <mutex>

#include "service/http/Http.h"

struct MHD_Connection;
struct MHD_Daemon;

namespace Kelvaro::Backend {

/// Keeps all connections on one thread, and hands on each request once it is whole. A connection that waits
/// for its answer costs no thread. No address gets more than its share of connections and memory.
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
    /// About once a second: ends the connections that take too long over a request.
    void step();

private:
    struct Exchange;
    struct Callbacks;
    struct Line {
        std::string origin;
        int socket;
        std::chrono::steady_clock::time_point waitingSince;  // for the caller to send, or to take an answer
        bool isWaiting = true;
        std::size_t largeBytes = 0;  // of the request or the answer that lies here
        bool isEnding = false;
    };
    struct Greetings {
        double count = 0;
        std::chrono::steady_clock::time_point last;
    };
    struct Share {
        int lines = 0;
        std::size_t largeBytes = 0;
    };

    bool mayGreet(const std::string& origin);
    void makeRoomFor(Line& newest);
    bool hold(MHD_Connection* connection, std::size_t bytes);
    void setLargeBytes(Line& line, std::size_t bytes);
    void end(Line& line);
    bool endOldest(const std::function<bool(const Line&)>& isMeant);

    const Options options_;
    const Handler handler_;
    std::map<std::string, Greetings> greetings_;  // by network address; only the library's thread sees them
    std::mutex mutex_;                            // for what follows
    std::map<MHD_Connection*, Line> lines_;
    std::map<std::string, Share> shares_;  // by network address
    std::size_t largeBytes_ = 0;           // of all
    std::size_t holders_ = 0;              // addresses that have some of them
    MHD_Daemon* daemon_ = nullptr;
};

}  // namespace Kelvaro::Backend
