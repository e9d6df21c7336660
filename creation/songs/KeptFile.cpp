#include "creation/songs/KeptFile.h"

#include "engine/core/Secure.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

std::string keptFile(const std::string& name, const std::string& ending) {
    const auto& user = UserManagerScript::instance;
    const std::string account = user ? user->GetCurrentUserId() : "";
    if (account.empty()) return name + ending;
    constexpr std::size_t length = 24;  // ids may hold what no file's name can
    return name + "/" + engine::sha256(account + "/" + user->GetCurrentPlayerId()).substr(0, length) + ending;
}

}  // namespace Kelvaro
