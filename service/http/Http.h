#pragma once

#include <functional>
#include <string>

#include "engine/cloud/web/WebRequest.h"

namespace Kelvaro::Backend {

struct HttpRequest {
    std::string method, path, body;
    std::string token;                // the query's member of that name
    std::string authorization, copy;  // the headers "Authorization" and "Kelvaro-Copy"
    std::string origin;               // the caller's network address
};

struct HttpResponse {
    int status = 200;
    engine::WebFields headers;
    std::string body;
};

/// To be called once, at any time and from any thread.
using Respond = std::function<void(HttpResponse)>;

}  // namespace Kelvaro::Backend
