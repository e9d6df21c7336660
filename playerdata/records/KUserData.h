#pragma once

#include <optional>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/TextOrNone.h"

namespace Kelvaro {

/// What of an account is stored just as it is held.
struct AccountFields {
    bool userIsDebugger = false;  // sees the developer's tab
    bool userIsTester = false;
    engine::TextOrNone userEmail;
    bool useDoReMi = false;                // in place of letters, as names of notes
    bool sendKelvaroEmailAllowed = false;  // reports to the parent
    bool sendKelvaroNewsAllowed = false;
    bool openingScreenShown = false;
};

/// What is known of the account.
struct KUserData : AccountFields {
    engine::TextOrNone provider, providerUID, userType;  // as the cloud has them
    engine::TextOrNone localeSetting;                    // a language, or "Automatic"
    std::optional<engine::DateTime> lastSaveTime;
    std::optional<engine::DateTime> lastRemoteSaveTime;  // that of the last save to reach the cloud

    void SetLastSaveTime(std::optional<engine::DateTime> time) { lastSaveTime = time; }
    void SetLastRemoteSaveTime(std::optional<engine::DateTime> time) { lastRemoteSaveTime = time; }
    void SetLocaleSetting(const std::string& text) { localeSetting = text; }
    void SetUserEmail(const std::string& text) { userEmail = text; }
    void SetUseDoReMi(bool flag) { useDoReMi = flag; }
    void SetOpeningScreenShown(bool flag) { openingScreenShown = flag; }

    // What isn't given stays as it is.

    void SetKelvaroNotificationAllow(std::optional<bool> allowEmails, std::optional<bool> allowNews) {
        sendKelvaroEmailAllowed = allowEmails.value_or(sendKelvaroEmailAllowed);
        sendKelvaroNewsAllowed = allowNews.value_or(sendKelvaroNewsAllowed);
    }
    void SetKelvaroDebugState(std::optional<bool> isDebugger, std::optional<bool> isTester) {
        userIsDebugger = isDebugger.value_or(userIsDebugger);
        userIsTester = isTester.value_or(userIsTester);
    }

    /// Takes all but what the cloud tells and the save times.
    void loadValuesForUser(const KUserData& other) {
        AccountFields::operator=(other);
        localeSetting = other.localeSetting;
    }

    FIELDS(provider, providerUID, userType, userIsDebugger, userIsTester, userEmail, localeSetting, useDoReMi,
           sendKelvaroEmailAllowed, sendKelvaroNewsAllowed, openingScreenShown, lastSaveTime,
           lastRemoteSaveTime)
};

using UData = KUserData;

}  // namespace Kelvaro
