#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Service.h"

namespace engine {

/// What a link to the app says: "kelvaro://open?OpenScreen=SignUpScreen&~channel=newsletter".
struct DeepLink {
    using Members = std::map<std::string, std::string>;

    Members metadata;
    Members properties;  // of the link itself: the members that begin with "~", without that sign
    std::string error;   // why it can't be read; it never repeats the link, which may hold a token

    static DeepLink parse(const std::string& url);
};

/// The door through which links reach the app. Those that come before anybody listens wait.
class Links : public Service<Links> {
public:
    void open(const std::string& url);
    /// The listener hears of each link once, in a later frame.
    void listen(const Object& owner, Event<const DeepLink&>::Listener listener);

private:
    void deliverLater();

    std::vector<DeepLink> waiting_;
    Event<const DeepLink&> opened_;
};

inline Links& links() { return Links::current(); }

}  // namespace engine
