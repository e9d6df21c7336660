#include "creation/songs/KeptFile.h"

#include "engine/core/Secure.h"
#include "engine/files/Files.h"
#include "engine/files/Saves.h"
#include "playerdata/UserManagerScript.h"
#include "shared/Belongings.h"

namespace Kelvaro {

using namespace engine;

namespace {

std::string presentAccount() {
    const auto& user = UserManagerScript::instance;
    return user ? user->GetCurrentUserId() : "";
}

/// Unless there is one already. Whether it is there now.
bool copyFile(const std::string& from, const std::string& to) {
    const auto kept = saves().exists(to) ? std::nullopt : files().read(from);
    return kept && files().write(to, *kept);
}

}  // namespace

KeptFile::KeptFile(std::string name, std::string ending)
    : name_(std::move(name)), ending_(std::move(ending)) {
    Belongings({.copy = [this](auto& playerId, auto& successor) { copy(playerId, successor); },
                .remove = [this](auto& playerId) { remove(playerId); }});
}

std::string KeptFile::path() const {
    const std::string shared = name_ + ending_;
    if (presentAccount().empty()) return shared;
    const std::string own = pathOf(UserManagerScript::instance->GetCurrentPlayerId());
    // All players of a device once had the same file; it goes to the first of them who comes.
    if (copyFile(shared, own)) saves().remove(shared);
    return own;
}

/// An account's main player has no id, or the account's.
std::string KeptFile::pathOf(const std::string& playerId) const {
    constexpr std::size_t length = 24;  // ids may hold what no file's name can
    const std::string account = presentAccount();
    const std::string player = playerId == account ? "" : playerId;
    return name_ + "/" + sha256(account + "/" + player).substr(0, length) + ending_;
}

void KeptFile::copy(const std::string& playerId, const std::string& successor) const {
    if (!copyFile(pathOf(playerId), pathOf(successor)) && playerId.empty())
        copyFile(name_ + ending_, pathOf(successor));
}

void KeptFile::remove(const std::string& playerId) const {
    saves().remove(pathOf(playerId));
    if (playerId.empty()) saves().remove(name_ + ending_);
}

}  // namespace Kelvaro
