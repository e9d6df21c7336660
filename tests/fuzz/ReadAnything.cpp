#include "tests/fuzz/ReadAnything.h"

#include "engine/files/Records.h"
#include "playerdata/device/LocalDeviceFileData.h"
#include "playerdata/records/DataHelper.h"
#include "playerdata/records/PlayerData.h"

using namespace engine;
using namespace Kelvaro;

namespace {

template <class Record>
void checkWrittenAndRead(const Record& record) {
    const std::string text = toJson(record);
    Record again;
    const Reading reading = RecordReader::read(text, again);
    if (!(reading.error + reading.firstUnknown + reading.firstWrong).empty() || toJson(again) != text)
        throw std::logic_error("this isn't read as it was written: " + text);
}

void readAsPlayer(const std::string& bytes) {
    PlayerData data;
    if (!RecordReader::read(bytes, data).error.empty()) return;
    auto [user, stored] = ConvertFromOldPlayerData(data);
    PData player;
    player.loadValuesForPlayer_Internal(stored);
    for (const std::string& course : player.FindStartedCourses()) {
        player.SetLevelGroupSavedStars(course, player.GetTopLevelNr(course), 2);
        player.SetJLevelProgress(course, player.GetCurrentLevelNr(course), {1});
    }
    const int stars = std::max(player.GetTotalStars(), stored.GetTotalStars());
    Util::DataHelper::MergeBestPlayerDataProgress(player, stored, false);
    if (player.totalStars < stars) throw std::logic_error("a merge has lost stars");
    checkWrittenAndRead(ConvertToOldPlayerData(user, player));
}

void readAsIndex(const std::string& bytes) {
    LocalDeviceFileData index;
    if (!RecordReader::read(bytes, index).error.empty()) return;
    index.CleanInvalidated();
    index.SetCurrentPlayerId("ida");
    checkWrittenAndRead(index);
    index.SetDeviceRemoteUserId("mum");
    if (!index.SetCurrentPlayerId("bo") || !index.TryFindCurrentLocalPlayerFileData())
        throw std::logic_error("a player can't be made the current one");
    index.UnloadUserPlayerFiles();
}

}  // namespace

void readAnything(const std::string& bytes) {
    readAsPlayer(bytes);
    readAsIndex(bytes);
}
