#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/Describe.h"

namespace engine {

/// Somebody who vouches for people by OpenID Connect.
struct SignInProvider {
    static constexpr const char* google = "google.com";
    static constexpr const char* facebook = "facebook.com";
    static constexpr const char* skolon = "Skolon";

    std::string id;
    std::string issuer;  // its address, at which it tells all its others
    std::string clientId;
    std::string clientSecret;  // some give one even to installed apps, where it is no secret

    bool isSet() const { return !issuer.empty() && !clientId.empty(); }

    FIELDS(id, issuer, clientId, clientSecret)
};

/// The password comes from the environment, as KELVARO_MAIL_PASSWORD.
struct MailSettings {
    std::string server;  // "smtps://host" or "smtp://host:587"; empty: mails go into a folder
    std::string from;
    std::string user;

    FIELDS(server, from, user)
};

/// What differs from one school or publisher to the next, for the app and for the server.
struct CloudSettings {
    std::string address;             // of the server; empty: the service runs inside the app
    std::string trustedCertificate;  // a file beside the settings, where the system doesn't know the server's
    std::vector<SignInProvider> providers;
    MailSettings mail;
    std::string supportAddress, schoolsAddress;  // to which families and schools write; empty: they can't

    /// Throws where the file can't be understood.
    static CloudSettings read(const std::filesystem::path& file);

    FIELDS(address, trustedCertificate, providers, mail, supportAddress, schoolsAddress)
};

}  // namespace engine
