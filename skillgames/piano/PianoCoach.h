#pragma once

#include "shared/Narrator.h"
#include "skillgames/piano/SkillGameManagerPiano.h"

namespace Kelvaro::SkillGame {

/// Tells a child who can't read what to do, once a level, and puts the right instrument into the teacher's
/// hands. A narrator stands beside it.
class PianoCoach final : public engine::Component {
public:
    engine::Ref<SkillGameManagerPiano> game;
    // At the teacher's first turn and at the child's: with keys, and in a clap game.
    Narrator::Clip teacherPlays, childPlays, teacherClaps, childClaps;

    void onCreate() override;

    FIELDS(game, teacherPlays, childPlays, teacherClaps, childClaps)

private:
    void tellOfTurn();
    void callChild();

    bool hasTeacherPlayed_ = false, hasChildPlayed_ = false;
};

}  // namespace Kelvaro::SkillGame
