#include "creation/songs/KeptFile.h"

#include "engine/core/Secure.h"
#include "engine/files/Files.h"
#include "engine/files/Saves.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

namespace {

/// All players of a device once had the same file; it goes to the first of them who comes.
void takeOver(const std::string& sharedFile, const std::string& own) {
    const auto kept = saves().exists(own) ? std::nullopt : files().read(sharedFile);
    if (kept && files().write(own, *kept)) saves().remove(sharedFile);
}

}  // namespace

std::string keptFile(const std::string& name, const std::string& ending) {
    const auto& user = UserManagerScript::instance;
    const std::string account = user ? user->GetCurrentUserId() : "";
    if (account.empty()) return name + ending;
    constexpr std::size_t length = 24;  // ids may hold what no file's name can
    const std::string player = sha256(account + "/" + user->GetCurrentPlayerId()).substr(0, length);
    std::string own = name + "/" + player + ending;
    takeOver(name + ending, own);
    return own;
}

}  // namespace Kelvaro
