/*
 * Changes accounts directly in a service's database file, for tests that need a proven address or
 * a moderator.
 */
#pragma once

#include "service/functions/KelvaroProject.h"
#include "service/store/LocalAccounts.h"

/// As if a mail had shown whose address that is.
inline void proveAddress(const std::filesystem::path& file, const std::string& email) {
    Kelvaro::Backend::Sqlite data(file);
    Kelvaro::Backend::LocalAccounts accounts(data);
    // `value()` throws where nobody has a login with this address.
    accounts.proveAddress(accounts.findLogin(email).value().id);
}

inline void makeModerator(const std::filesystem::path& file, const std::string& email) {
    proveAddress(file, email);
    Kelvaro::Backend::setModerator(file, email, true);
}
