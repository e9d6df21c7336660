#pragma once

#include "engine/cloud/Cloud.h"
#include "service/LocalCloud.h"
#include "service/functions/KelvaroProject.h"

using Kelvaro::Backend::VouchedPerson;

/// Believes every token of the form "provider|person|e-mail", as far as it is shown as that provider's.
inline std::optional<VouchedPerson> believeStandIn(const std::string& providerId, const std::string& token,
                                                   engine::DateTime) {
    if (!token.starts_with(providerId + "|")) return std::nullopt;
    const std::size_t begin = providerId.size() + 1, end = token.rfind('|');
    return VouchedPerson{token.substr(begin, end - begin), token.substr(end + 1)};
}

/// Until the app restarts it offers this provider, who vouches for this person without a browser; without
/// a person, the sign-in is cancelled there. For the service inside the app.
inline void standInForProvider(const std::string& id, std::optional<VouchedPerson> person) {
    using namespace engine;
    using namespace Kelvaro::Backend;
    cloud().connect(
        std::make_shared<LocalCloud>(cloud().localFile, kelvaroProject(), LocalOutside{believeStandIn}));
    cloud().providers.offer(id, [=] {
        return Task<void>::of().then([=](auto) {
            if (!person) throw CloudError(CloudError::Code::Cancelled, "the sign-in was cancelled");
            return id + "|" + person->id + "|" + person->email;
        });
    });
}
