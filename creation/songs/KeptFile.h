#pragma once

#include <string>

namespace Kelvaro {

/// The file in which a toy keeps what a player leaves unsaved: each player has their own, which goes with
/// them. Make one of each for the whole run.
class KeptFile {
public:
    KeptFile(std::string name, std::string ending);

    /// The present player's. Whoever plays without an account has `name` with that ending.
    std::string path() const;

private:
    std::string pathOf(const std::string& playerId) const;
    void copy(const std::string& playerId, const std::string& successor) const;
    void remove(const std::string& playerId) const;

    const std::string name_, ending_;
};

}  // namespace Kelvaro
