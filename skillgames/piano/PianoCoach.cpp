#include "skillgames/piano/PianoCoach.h"

namespace Kelvaro::SkillGame {

REGISTER(PianoCoach);

void PianoCoach::onCreate() {
    game->onTurnPassed.connect(*this, [this] { tellOfTurn(); });
    game->onTeacherDone.connect(*this, [this] { callChild(); });
}

void PianoCoach::tellOfTurn() {
    Narrator& narrator = *get<Narrator>();
    const bool claps = game->IsClapGame();
    if (game->pianoGameState == PianoGameState::PlayingBeforeUser &&
        !std::exchange(hasTeacherPlayed_, true)) {
        if (claps) game->mainCharacter()->changeToInstrument(KelvaroCharacterInstruments::Clap, false);
        narrator.say(claps ? teacherClaps : teacherPlays);
    }
    // Where the child comes in on the beat after the teacher, words would cover the count-in.
    if (game->IsUserPlaying() && !hasTeacherPlayed_) callChild();
}

void PianoCoach::callChild() {
    if (!std::exchange(hasChildPlayed_, true))
        get<Narrator>()->say(game->IsClapGame() ? childClaps : childPlays);
}

}  // namespace Kelvaro::SkillGame
