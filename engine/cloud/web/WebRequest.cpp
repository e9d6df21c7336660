/*
 * Hands a request to the cloud's threads with a client made for it alone, so no connection
 * outlasts the call.
 */
#include "engine/cloud/web/WebRequest.h"

#include "engine/cloud/Cloud.h"
#include "engine/cloud/web/WebClient.h"

namespace engine {

Task<WebResponse> sendWebRequest(WebRequest request) {
    return cloud().threads.run([request = std::move(request), trusted = cloud().trustedCertificate](
                                   std::stop_token stop) { return WebClient(trusted).send(request, stop); });
}

}  // namespace engine
