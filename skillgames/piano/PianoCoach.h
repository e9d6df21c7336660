#pragma once

#include "shared/Reminder.h"
#include "skillgames/piano/SkillGameManagerPiano.h"

namespace Kelvaro::SkillGame {

/// Tells a child who can't read what to do: at the first turn of each kind, whenever the teacher is tapped,
/// and where the song has waited for a while. It also puts the right instrument into the teacher's hands. A
/// narrator and a reminder stand beside it.
class PianoCoach final : public engine::Component {
public:
    engine::Ref<SkillGameManagerPiano> game;
    // In the teacher's turn and in the child's: with keys, and in a clap game.
    Narrator::Clip teacherPlays, childPlays, teacherClaps, childClaps;
    Narrator::Clip pressKey;  // where the song waits; the key lights up

    void sayAgain();

    void onCreate() override;
    void onFrame() override;

    FIELDS(game, teacherPlays, childPlays, teacherClaps, childClaps, pressKey)
    OPERATIONS(sayAgain)

private:
    bool isWaiting() const { return game->IsUserPlaying() && game->pianoRun->isWaiting(); }
    const Narrator::Clip& task() const;
    void tellOfTurn();
    void callChild();

    bool hasTeacherPlayed_ = false, hasChildPlayed_ = false;
    int notesPlayed_ = 0;
};

}  // namespace Kelvaro::SkillGame
