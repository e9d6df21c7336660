#pragma once

#include <optional>
#include <string>

#include "shared/Belongings.h"

namespace Kelvaro {

/// Where a profile's recordings and pictures lie. Scenes and challenges count from 1.
class ProfileFolder {
public:
    /// None for a name that wouldn't be exactly one folder.
    static std::optional<ProfileFolder> of(const std::string& userName);

    std::string recording(int sceneNr, int challengeNr) const;
    /// Each of the three ways to play a picture has its own.
    std::string screenshot(int sceneNr, int levelKind) const;

    void make() const;
    /// The other one then holds the same files, so none is lost if the app ends before the profile has its
    /// new name.
    bool linkTo(const ProfileFolder& other) const;
    /// The recordings and pictures, by their names within the folder.
    Belongings::Things things() const;
    void copyTo(const ProfileFolder& other, const Belongings::Things& listed) const;
    void removeFiles(const Belongings::Things& listed) const;
    /// With the folder itself, unless something else is in it.
    void remove() const;

private:
    explicit ProfileFolder(std::string root) : root_(std::move(root)) {}

    std::string root_;
};

}  // namespace Kelvaro
