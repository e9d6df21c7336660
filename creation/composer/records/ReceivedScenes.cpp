/*
 * Turns JSON from elsewhere into scenes that the program can use. A single text becomes a scene
 * only if it parses and its charactersInOrder isn't empty, and it is then brought into range. A
 * gallery reply becomes a page, with each item put through the same check.
 */
#include "creation/composer/records/ReceivedScenes.h"

#include <nlohmann/json.hpp>

#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "engine/files/Records.h"

namespace Kelvaro {

using namespace engine;

std::optional<KelvaroUserPerformScene> TryDeserializePerformScene(const std::string& json) {
    KelvaroUserPerformScene scene;
    if (json.empty() || !fromJson(json, scene) || scene.charactersInOrder.empty()) {
        logWarning(json.empty() ? "TryDeserializePerformScene : performScene json is null"
                                : "TryDeserializePerformScene : json is invalid");
        return std::nullopt;
    }
    scene.bringIntoRange();
    return scene;
}

std::optional<Gallery::Page> Gallery::Page::read(const Json& reply) {
    if (!reply.is_object()) return std::nullopt;
    // The page may lie in `result` or in the reply itself.
    const Json& result = reply.contains("result") && reply["result"].is_object() ? reply["result"] : reply;
    if (!result.contains("beats") || !result["beats"].is_array()) return std::nullopt;
    // A flag missing in `result` is looked up in the reply. Only a JSON true counts, not 1 or
    // "true".
    const auto isSaid = [&](const char* key) { return result.value(key, reply.value(key, Json())) == true; };
    Page page{.success = isSaid("success"), .isModerator = isSaid("isModerator")};
    for (const Json& item : result["beats"]) {
        const Json id = item.is_object() ? item.value("id", Json()) : Json();
        if (auto scene = TryDeserializePerformScene(jsonText(item)))
            page.beats.push_back(std::move(*scene));
        else if (id.is_string())
            page.beats.emplace_back(KelvaroUserPerformScene{.id = id}).bringIntoRange();
    }
    return page;
}

}  // namespace Kelvaro
