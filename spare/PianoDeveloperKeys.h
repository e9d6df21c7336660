#pragma once

#include <string>
#include <vector>

#include "skillgames/piano/SkillGameManagerPiano.h"

namespace Kelvaro::SkillGame {

/// A developer puts it beside the piano game.
///
///     left, right, space   the piece before, the next one, this one again
///     0 to 9               that one of `levels`
///     P   the time runs by itself       V   debug colours
///     N   select all notes, or none     T   select each A      R   a rainbow of notes and keys
///     K   play `karaokeSong`
class PianoDeveloperKeys final : public engine::Component {
public:
    std::vector<std::string> levels;  // each "FOLDER/NAME"
    std::string karaokeSong = "songs/twinkle-twinkle.mid";

    void onFrame() override;

    FIELDS(levels, karaokeSong)

private:
    void goToLevel(SkillGameManagerPiano& game, int digit) const;
    void playKaraokeSong(SkillGameManagerPiano& game) const;
};

}  // namespace Kelvaro::SkillGame
