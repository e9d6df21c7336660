#include "playerdata/records/PlayerData.h"

namespace Kelvaro {

namespace {

/// Takes the place of any member; an optional date would be torn between this and a date.
struct Anything {
    template <class T>
    requires(!std::same_as<T, engine::DateTime>) constexpr operator T() const;
};

/// A record that it is derived from counts as one.
template <class T, class... Given>
consteval std::size_t memberCount() {
    if constexpr (requires { T{Given()..., Anything()}; })
        return memberCount<T, Given..., Anything>();
    else
        return sizeof...(Given);
}

template <class T>
consteval std::size_t storedCount() {
    union Unborn {
        char none = 0;
        T record;
        constexpr Unborn() {}
        constexpr ~Unborn() {}
    } unborn;
    std::size_t count = 0;
    T::eachField(unborn.record, [&](std::string_view, auto&) { ++count; });
    return count;
}

// Without the records that they are derived from.
constexpr std::size_t ownCount = memberCount<PlayerData>() - 2,
                      playersCount = memberCount<PlayerFields>() - 1;
static_assert(storedCount<Gains>() == memberCount<Gains>(),
              "a gain would be forgotten when a player starts anew: name it in Gains::FIELDS");
static_assert(storedCount<PlayerData>() ==
                  ownCount + memberCount<AccountFields>() + playersCount + memberCount<Gains>(),
              "a field of an account or a player would never be stored: name it in PlayerData::FIELDS");

}  // namespace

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
