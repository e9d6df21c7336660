#pragma once

namespace Kelvaro {

/// What a save was asked for.
enum class SaveCallOrigin {
    UserData = 0,
    PlayerData = 2,
    LPData = 3,
    PerformData = 4,
    CharactersCustomization = 5,
    PlayerProgress = 6,
    AllData = 7,
    RemoteDataChanged = 8,
};

struct SaveInfo {
    SaveCallOrigin saveCallOrigin = SaveCallOrigin::AllData;
};

}  // namespace Kelvaro
