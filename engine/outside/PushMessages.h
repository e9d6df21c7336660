#pragma once

#include <map>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Service.h"

namespace engine {

struct PushMessage {
    std::string from;
    std::map<std::string, std::string> data;
    bool isOpenedFromNotification = false;  // else it came while the app was open
};

/// The door through which push messages reach the app. No service on a desktop sends any; whatever
/// stands in for one raises these events.
class PushMessages : public Service<PushMessages> {
public:
    bool reachThisDevice = false;  // else nobody is to be asked whether they may come
    Event<const PushMessage&> onMessage;
    Event<const std::string&> onToken;  // under which the service reaches this device
};

inline PushMessages& pushMessages() { return PushMessages::current(); }

}  // namespace engine
