#pragma once

#include <optional>
#include <string>

#include "engine/core/Describe.h"
#include "engine/outside/Links.h"

namespace Kelvaro {

/// What the app understands of a link to it.
struct KelvaroBranchLinkData {
    using Text = std::optional<std::string>;

    Text OpenScreen;   // "Advent_Calendar", "NotificationScreen" or "SignUpScreen"
    Text SkolonLogin;  // whatever it holds: sign in through the school platform
    Text action;       // "loginUser", "loginPlayerWithToken" …
    Text userId, playerId, groupId, token;
    Text Source_channel, Source_campaign, Source_tags;  // where the link was found

    static KelvaroBranchLinkData of(const engine::DeepLink& link) {
        KelvaroBranchLinkData data;
        eachField(data, [&](const char* name, Text& field) {
            if (auto found = link.metadata.find(name); found != link.metadata.end()) field = found->second;
        });
        return data;
    }

    FIELDS(OpenScreen, SkolonLogin, action, userId, playerId, groupId, token, Source_channel, Source_campaign,
           Source_tags)
};

}  // namespace Kelvaro
