#pragma once

#include "challenges/profiles/JUserManager.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// Of the selected profile; none earned where there is no such profile.
inline JUser::Stars starsOfSelectedUser(int kind, int levelNr) {
    const auto& manager = JUserManager::Instance;
    return manager && manager->selectedUser ? manager->selectedUser->starsOf(kind, levelNr) : JUser::Stars{};
}

/// The three stars of a level.
struct StarPictures {
    std::vector<engine::Ref<engine::Image>> stars;
    std::shared_ptr<engine::Picture> starActive, starInActive;

    void checkStarsForLevel(int kind, int levelNr) const {
        const JUser::Stars earned = starsOfSelectedUser(kind, levelNr);
        for (std::size_t i = 0; i < std::min(stars.size(), earned.size()); ++i)
            stars[i]->picture = earned[i] >= 1 ? starActive : starInActive;
    }

    FIELDS(stars, starActive, starInActive)
};

}  // namespace Kelvaro
