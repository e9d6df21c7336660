#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "creation/composer/records/KelvaroPerformSharePlayJsonMessage.h"
#include "engine/outside/GroupActivity.h"

namespace Kelvaro {

/// The relay between a stage and the group activity on its object: named messages out and in.
class KelvaroPerformSharePlay : public engine::Component {
public:
    using Message = KelvaroPerformSharePlayJsonMessage;

    std::string mySenderId;
    std::vector<std::string> players;  // by their ids; whoever has been there longest comes first
    engine::Event<> onPlayers, onEntered;

    void AddJsonMessageHandler(const std::string& name, std::function<void(const Message&)> handler);
    void SendJsonMessage(const Message& message);
    /// What can't be read, or has no handler, is passed over.
    void OnJsonReceived(const std::string& json);
    /// "key: value"
    void OnMessageReceived(const std::string& status);

    void onCreate() override;

private:
    std::map<std::string, std::function<void(const Message&)>> jsonMessageHandlers_;
};

}  // namespace Kelvaro
