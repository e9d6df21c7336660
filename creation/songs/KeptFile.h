#pragma once

#include <string>

namespace Kelvaro {

/// The file in which a toy keeps what somebody leaves unsaved: each has their own, which goes with them.
/// Make one of each for the whole run.
class KeptFile {
public:
    KeptFile(std::string name, std::string ending);

    /// That of whoever is playing. Without an account it is `name` with that ending.
    std::string path() const;

private:
    std::string pathOf(const std::string& maker) const;
    /// In `name`'s own folder.
    std::string ownPath(const std::string& key) const;

    const std::string name_, ending_;
};

}  // namespace Kelvaro
