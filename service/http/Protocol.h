#pragma once

#include <optional>

#include "service/LocalCloud.h"
#include "service/http/Http.h"

// What the server speaks; `engine::RemoteCloud` is the other end.
//
//   POST /v1/OPERATION    one of `CloudBackend`'s, with its arguments as a JSON object and the session as
//                         "Authorization: Bearer …". The answer is {"result": …}.
//   POST /functions/NAME  runs a function as nobody, with {"data": …}. The answer is the function's own.
//   GET, POST /reset      the page that a reset mail links to.
//
// What is refused is answered with {"error": {"code", "text"}}, as a `CloudError` has them.

namespace Kelvaro::Backend {

/// Bytes. Most requests are no larger, and none that the server keeps waiting.
constexpr std::size_t smallRequest = 32 << 10;

/// It may take as long as the service does, and throws nothing. A question for news is answered at once;
/// where there is none and the caller would rather wait, `isWorthWaiting` is set.
HttpResponse answer(LocalCloud& service, const HttpRequest& request, bool* isWorthWaiting = nullptr);

/// For a question for news: the nodes whose change would be some. Else none.
std::vector<engine::CloudPath> nodesAskedAbout(const HttpRequest& request);
/// Whether it is about the database only. All else may have to wait for a hash or a provider.
bool isQuick(const HttpRequest& request);
/// Whether it has to wait for the mail server.
bool sendsMail(const HttpRequest& request);

HttpResponse tooLarge();
HttpResponse notClear();
/// Makes the app try again later.
HttpResponse notNow();

}  // namespace Kelvaro::Backend
