#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/graphics/Picture.h"

namespace Kelvaro {

/// What lay on a course's sheet before: what the bin has taken, and the painting as each visit found it that
/// changed it. The last ones are kept beside the present one, the latest first.
class EarlierPaintings {
public:
    EarlierPaintings(std::string courseTitle, std::string maker);

    /// Where the latest lies.
    std::string latest() const { return file(0); }
    /// For another one there; the oldest may go.
    void makeRoom() const;
    /// Puts a copy of the present one among them, unless it is there already. Whether it is now.
    bool addPresent() const;
    /// The same with what a visit has found, before it changes it.
    void addFound();
    /// Where nothing is left of what the visit has changed.
    void putFoundBack() const { putBack(found_); }
    void putBack(const std::optional<std::string>& painting) const;
    /// Puts the next older one in the place of the present one, which stays among them; after the oldest the
    /// latest. None where there is no other.
    std::shared_ptr<engine::Picture> bringBack();

private:
    std::string file(int age) const;
    std::vector<std::string> all() const;

    const std::string courseTitle_, maker_, present_;
    std::optional<std::string> found_;
};

}  // namespace Kelvaro
