/*
 * Passes messages between a group activity and the rest of the program. onCreate connects two
 * streams: JSON messages, which go to the handler registered under their name, and status lines of
 * the form key:value, which set the own sender id or the list of players.
 */
#include "creation/composer/sharing/KelvaroPerformSharePlay.h"

#include <ranges>

#include "engine/files/Records.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KelvaroPerformSharePlay);

void KelvaroPerformSharePlay::onCreate() {
    get<GroupActivity>()->onMessage.connect(*this, [this](const std::string& json) { OnJsonReceived(json); });
    get<GroupActivity>()->onStatus.connect(*this,
                                           [this](const std::string& status) { OnMessageReceived(status); });
    AddJsonMessageHandler("SenderId", [this](const Message& message) { mySenderId = message.content; });
}

void KelvaroPerformSharePlay::AddJsonMessageHandler(const std::string& name,
                                                    std::function<void(const Message&)> handler) {
    // There is one handler for a name: a later one replaces the earlier.
    jsonMessageHandlers_[name] = std::move(handler);
}

void KelvaroPerformSharePlay::SendJsonMessage(const Message& message) {
    get<GroupActivity>()->submit(toJson(message, JsonForm::Compact));
}

void KelvaroPerformSharePlay::OnJsonReceived(const std::string& json) {
    Message message;
    if (!fromJson(json, message)) return;
    const auto handler = jsonMessageHandlers_.find(message.name);
    // Messages whose name has no handler are passed over in silence.
    if (handler != jsonMessageHandlers_.end()) handler->second(message);
}

void KelvaroPerformSharePlay::OnMessageReceived(const std::string& status) {
    // Only the first colon divides, so the value may hold others.
    const std::size_t colon = status.find(':');
    if (colon == status.npos) return;
    const std::string key = status.substr(0, colon);
    const std::string value = engine::withoutOuterBlanks(status.substr(colon + 1));
    if (key == "GetLocalSenderId") {
        mySenderId = value;
        onEntered();
    }
    if (key != "GetPlayersListString") return;
    // The list is replaced as a whole: "a,b" gives two players, and an empty value none.
    players.clear();
    for (const auto& player : std::views::split(value, ','))
        players.emplace_back(player.begin(), player.end());
    onPlayers();
}

}  // namespace Kelvaro
