#include "skillgames/piano/PianoCoach.h"

namespace Kelvaro::SkillGame {

REGISTER(PianoCoach);

void PianoCoach::onCreate() {
    game->onTurnPassed.connect(*this, [this] { tellOfTurn(); });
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
    const bool isInTime = hasTeacherPlayed_ && game->pianoGameType == PianoGameType::PlayAlong;
    if (game->IsUserPlaying() && !std::exchange(hasChildPlayed_, true) && !isInTime)
        narrator.say(claps ? childClaps : childPlays);
}

}  // namespace Kelvaro::SkillGame
