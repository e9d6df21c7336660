/*
 * Moves the fields of LPData to and from the settings. eachSetting() pairs each stored field with
 * its key and hands both to Load or Store, so reading and writing can't disagree about a key.
 */
#include "playerdata/device/LPData.h"

#include "engine/files/Files.h"
#include "engine/files/Records.h"
#include "engine/files/Settings.h"

namespace Kelvaro {

using engine::settings;

namespace {

/// Every field with the key that it has in the settings.
template <class Flags, class Visit>
void eachSetting(Flags& flags, Visit visit) {
    // A field that isn't listed here is stored under its own name: `groupId` under "groupId", but
    // `isRemoteStudent` under "remoteStudentLoggedIn". With another key, values already stored
    // would no longer be found.
    static const std::map<std::string_view, std::string> otherKeys{
        {"isOpeningScreenShown", "lp_isOpeningScreenShown"},
        {"useLocalDeviceFileData", "lp_useLocalDeviceFileData"},
        {"isRemoteStudent", "remoteStudentLoggedIn"},
        {"remoteUserTokenUpdateDate", "remoteUserTokenUpdatedDate"},
    };
    LPData::eachField(flags, [&](std::string_view name, auto& field) {
        visit(otherKeys.contains(name) ? otherKeys.at(name) : std::string(name), field);
    });
    // FIELDS leaves this one out, which keeps it from the JSON copy, so without this line it would
    // be neither loaded nor stored.
    visit("remoteUserTokenId", flags.remoteUserTokenId);
}

struct Load {
    void operator()(const std::string& key, bool& flag) const { flag = settings().flag(key); }
    void operator()(const std::string& key, int& number) const { number = settings().number(key); }
    void operator()(const std::string& key, LPData::Text& text) const { text = settings().text(key); }
    void operator()(const std::string& key, LPData::Date& date) const { date = settings().date(key); }
};

struct Store {
    void operator()(const std::string& key, bool flag) const { settings().setFlag(key, flag); }
    void operator()(const std::string& key, int number) const { settings().setNumber(key, number); }
    void operator()(const std::string& key, const LPData::Text& text) const { settings().setText(key, text); }
    void operator()(const std::string& key, const LPData::Date& date) const { settings().setDate(key, date); }
};

}  // namespace

// A number that is set wins: 8 gives 8 for a family too. With 0, a family gets 5 and any other
// account 0.
int LPData::MaxPlayers() const {
    constexpr int inFamily = 5;
    if (maxPlayers != 0) return maxPlayers;
    return isFamilyAccount ? inFamily : 0;
}

void LPData::LoadLocalData() { eachSetting(*this, Load()); }

void LPData::SaveLocalData() const {
    eachSetting(*this, Store());
    settings().save();
    engine::files().writeLater("lpdata.json", engine::toJson(*this));
}

}  // namespace Kelvaro
