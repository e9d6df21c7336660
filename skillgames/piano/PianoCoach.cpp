/*
 * Turns the game's signals into spoken instructions. A passed turn or the end of the teacher's
 * playing leads to the first-time announcements, each guarded by a flag so that it is given once.
 * sayAgain() can repeat the task at any time within a turn, and onFrame() keeps the reminder from
 * running unless the song is waiting for the child.
 */
#include "skillgames/piano/PianoCoach.h"

#include "shared/KeyboardCode.h"

namespace Kelvaro::SkillGame {

REGISTER(PianoCoach);

void PianoCoach::onCreate() {
    game->onTurnPassed.connect(*this, [this] { tellOfTurn(); });
    game->onTeacherDone.connect(*this, [this] { callChild(); });
}

const Narrator::Clip& PianoCoach::task() const {
    if (game->IsUserPlaying()) return game->IsClapGame() ? childClaps : childPlays;
    return game->IsClapGame() ? teacherClaps : teacherPlays;
}

void PianoCoach::tellOfTurn() {
    // The state is tested first, so the flag is used up only by a real teacher's turn.
    if (game->pianoGameState == PianoGameState::PlayingBeforeUser &&
        !std::exchange(hasTeacherPlayed_, true)) {
        if (game->IsClapGame())
            game->mainCharacter()->changeToInstrument(KelvaroCharacterInstruments::Clap, false);
        get<Narrator>()->sayNext(task());
    }
    // Where the child comes in on the beat after the teacher, words would cover the count-in.
    if (game->IsUserPlaying() && !hasTeacherPlayed_) callChild();
}

void PianoCoach::callChild() {
    if (!std::exchange(hasChildPlayed_, true))
        get<Narrator>()->sayNext(game->IsClapGame() ? childClaps : childPlays);
}

void PianoCoach::sayAgain() {
    using enum PianoGameState;
    if (game->pianoGameState != PlayingBeforeUser && !game->IsUserPlaying()) return;
    // Only a waiting song has one key to point at; otherwise the general task is repeated.
    const auto wanted = isWaiting() ? game->FindNextPianoNoteAsNoteToPlay() : std::nullopt;
    const bool areKeysLit = KeyboardCode{game->gameManagerScript().currentDifficulty}.lightsKeys();
    if (!wanted || !areKeysLit || game->pianoScript->rhythmDrumActive) return get<Narrator>()->say(task());
    game->pianoScript->highlightPianoNote(wanted->midiNumber);
    get<Narrator>()->say(pressKey);
}

/// Whoever presses only wrong keys needs help, too.
void PianoCoach::onFrame() {
    // Compares the count of right notes with that of the last frame. A wrong key leaves it
    // unchanged, so the reminder's time runs on.
    const bool hasPlayed = std::exchange(notesPlayed_, game->_correctNoteCount) != game->_correctNoteCount;
    if (hasPlayed || !isWaiting()) get<Reminder>()->startAnew();
}

}  // namespace Kelvaro::SkillGame
