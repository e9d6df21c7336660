#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/TextOrNone.h"
#include "engine/outside/GroupActivity.h"

namespace Kelvaro {

struct KelvaroPerformSharePlayJsonMessage {
    engine::TextOrNone senderId;
    std::string name;  // of the handler
    engine::TextOrNone contentType;
    std::string content;  // JSON, or empty
    std::optional<engine::DateTime> timestamp;

    FIELDS(senderId, name, contentType, content, timestamp)
};

/// The relay between a stage and the group activity on its object: named messages out and in.
class KelvaroPerformSharePlay : public engine::Component {
public:
    using Message = KelvaroPerformSharePlayJsonMessage;

    std::string mySenderId;
    /// How many others there are.
    engine::Event<int> onPeerCount;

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
