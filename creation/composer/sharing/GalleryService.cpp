/*
 * Calls the gallery's functions on the server and reduces each outcome to a value. Uploading,
 * listing, changing a status and cheering go through callGallery, which turns failures and
 * refusals into null, so that a null reply means false or no page. The web request variants bypass
 * it but end in the same null, and both ways share Page::read for lists.
 */
#include "creation/composer/sharing/GalleryService.h"

#include <nlohmann/json.hpp>

#include "app/outside/KelvaroAnalytics.h"
#include "engine/cloud/Cloud.h"
#include "engine/cloud/CloudValues.h"
#include "engine/cloud/web/WebRequest.h"
#include "engine/core/EnumNames.h"
#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "engine/files/Records.h"

namespace Kelvaro::Gallery {

using namespace engine;

namespace {

std::string nameOfStatus(fibBeatsStatus status) { return std::string(EnumNames<fibBeatsStatus>::of(status)); }

/// Null where it fails or is refused.
Task<Json> callGallery(std::string function, Json data) {
    try {
        const Json reply = co_await cloud().call(function, std::move(data));
        // A reply with an `error` entry has arrived but is a refusal, so it is logged and ends as
        // null.
        if (reply.is_object() && !reply.contains("error")) co_return reply;
        logWarning("UM.{0} - {1}", function,
                   reply.is_object() ? jsonText(reply.at("error")) : "no dictionary");
    } catch (const CloudError& error) {
        logWarning("UM.{0} - {1}", function, error.what());
    }
    co_return Json();
}

}  // namespace

Task<bool> FIBUploadBeat(KelvaroUserPerformScene scene) {
    // An upload is sent as pending, whatever status the scene carried.
    scene.status = nameOfStatus(fibBeatsStatus::pending);
    const Json data{{"beat", toJson(scene, JsonForm::Compact)}};
    const bool isUploaded = !(co_await callGallery("createNewBeat", data)).is_null();
    if (!isUploaded) KelvaroAnalytics::KAmplitude::logEvent("ZT_Failed_Uploading");
    co_return isUploaded;
}

Task<std::optional<Page>> FIBGetListOfBeats(int page, fibBeatsStatus status) {
    const Json data{{"page", page}, {"status", nameOfStatus(status)}};
    // A null reply isn't an object, so Page::read gives none for it.
    co_return Page::read(co_await callGallery("getAllBeatsByStatus", data));
}

Task<bool> FIBUpdateStatusOfBeat(fibBeatsStatus status, std::string id) {
    const Json data{{"status", nameOfStatus(status)}, {"beatId", id}};
    co_return !(co_await callGallery("updateBeatStatus", data)).is_null();
}

Task<bool> FIBCheerForScene(std::string id) {
    const Json data{{"beatId", id}};
    co_return !(co_await callGallery("likeBeat", data)).is_null();
}

Task<Json> CustomGameWebRequestAsync(std::string funcName, Json data) {
    // The arguments go under `data` in the body, not at its top.
    const WebRequest request{.url = cloud().functionsAddress() + funcName,
                             .method = "POST",
                             .headers = {{"Content-Type", "application/json"}},
                             .body = jsonText({{"data", data}})};
    const WebResponse response = co_await sendWebRequest(request);
    // Even an answer that arrived gives null if its text can't be parsed.
    if (response.result == WebResponse::Result::Success)
        co_return parseCloudJson(response.text).value_or(Json());
    // An empty error leaves the status as the only thing to tell.
    if (response.error.empty())
        logWarning("Status Code: {0}", response.status);
    else
        logWarning("Error: {0}", response.error);
    co_return Json();
}

Task<std::optional<Page>> getAllBeatsByStatusWebRequestAsync(Json dataToSend) {
    co_return Page::read(co_await CustomGameWebRequestAsync("getAllBeatsByStatus", std::move(dataToSend)));
}

}  // namespace Kelvaro::Gallery
