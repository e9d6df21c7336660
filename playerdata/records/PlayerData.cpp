#include "playerdata/records/PlayerData.h"

namespace Kelvaro {

PlayerData ConvertToOldPlayerData(const UData& user, PData& player) {
    PlayerData data{user, player};
    data.userTotalStars = player.GetTotalStars();
    data.userLocaleSetting = user.localeSetting;
    return data;
}

std::pair<UData, PData> ConvertFromOldPlayerData(PlayerData data) {
    UData user{data};
    user.localeSetting = data.userLocaleSetting;
    user.lastSaveTime = data.lastSaveTime;
    user.lastRemoteSaveTime = data.lastRemoteSaveTime;
    PData player{std::move(data)};
    player.GetTotalStars();
    return {std::move(user), std::move(player)};
}

}  // namespace Kelvaro
