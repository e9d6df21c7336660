#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/tasks/Task.h"

namespace engine {

/// Names with their values: headers, or the members of a form.
using WebFields = std::vector<std::pair<std::string, std::string>>;

/// Plain HTTP is refused except on loopback. Redirects aren't followed.
struct WebRequest {
    std::string url;
    std::string method = "GET";
    WebFields headers;
    std::string body;
    double timeOut = 15;  // seconds
    /// It does something each time. libcurl would send it anew where a connection that was kept open ends
    /// without an answer, so it goes by one of its own.
    bool mustGoOnce = false;
};

struct WebResponse {
    enum class Result { Success, ConnectionError, ProtocolError };

    Result result = Result::ConnectionError;
    int status = 0;
    std::string text;          // the body
    std::string error;         // why no answer came; it never repeats the address
    bool isUntrusted = false;  // because nobody vouches for the server's certificate
};

/// Ends in a later frame, and tells of a failure in its result.
Task<WebResponse> sendWebRequest(WebRequest request);

}  // namespace engine
