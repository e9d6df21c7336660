/*
 * Plays a song from start to finish while the scene's controller scores the singing, and carries
 * that score over to the game's board. begin() ties the controller to page and player, sets the
 * star goals in points and starts sing(), which waits for the song's end and then reports the
 * piece as played. Meanwhile onFrame() refreshes the board when the controller flags a change.
 * karaokeController_ is set in begin() and cleared in end(); end() and onFrame() check it, since a
 * scene may have none.
 */
#include "skillgames/piano/KaraokeRun.h"

#include "app/localization/Worded.h"
#include "courses/scoreboard/JScoreBoard.h"
#include "engine/core/Log.h"
#include "instruments/detection/SoundDetection.h"
#include "skillgames/piano/SkillGameManagerPiano.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(KaraokeRun);

namespace {

// Gives the text of the first track name event in the first track, or nothing if the song isn't
// loaded or has no such event.
std::optional<std::string> titleOf(const MidiSeqKaraokeScript& song) {
    if (!song.IsInitialized()) return {};
    for (const MidiEvent& event : song.tracks().front())
        if (event.is(MidiMeta::TrackName)) return event.text;
    return {};
}

}  // namespace

void KaraokeRun::shapeNotation(Notation::NotationController& view) {
    view.adjustmentRule = Notation::NotationOptions::AdjustmentRule::FIT_HEIGHT;
    view.adjustPosition = Notation::NotationOptions::AdjustPosition::POSITION_LEFT_AND_SCROLL_FULL;
    view.state = Notation::NotationOptions::State::USER_PLAYING;
    view.useMidiPosition = true;
}

void KaraokeRun::begin() {
    karaokeController_ = world().find<Notation::KaraokeController>();
    // Without a controller sing() never starts, so the turn isn't passed to the child either.
    if (!karaokeController_) return logError("A song to sing needs a scene with a KaraokeController");
    karaokeController_->SetNotationController(notation());
    karaokeController_->PrepareKaraoke(player());
    karaokeController_->SetupKaraoke();
    if (const auto title = titleOf(player())) karaokeController_->setupSongName(*title);

    // The limits are shares of the full score, while the board compares points: a share of 0.5
    // with a MaxScore of 1000 would give a goal of 500.
    const auto goal = [&](int star) {
        return int(std::nearbyint(game().starLimits().shares[star] * Notation::KaraokeController::MaxScore));
    };
    game().scoreScript->oneStarGoal = goal(0);
    game().scoreScript->twoStarGoal = goal(1);
    game().scoreScript->threeStarGoal = goal(2);
    game().passTurn(PianoGameState::UserPlaying);
    run(sing());
}

Routine KaraokeRun::sing() {
    constexpr double timeForInvitation = 2.5;
    co_await seconds(timeForInvitation);
    co_await until([this] { return isQuiet(); });
    player().SetSpeed(game().speed);
    player().Play();
    player().MuteAllTracks();  // the recordings have it all
    notation().ScrollStart();
    while (player().state() != MidiSeqStates::Finished) co_await nextFrame();
    // Whoever wins no star isn't kept from the rest of the course: the microphone may be missing, muted or
    // far away, and many a child sings in a key of its own.
    if (karaokeController_->points() < game().scoreScript->oneStarGoal) game().scoreScript->keepStars(0);
    game().callLater(&SkillGameManagerPiano::FinishedPlayingAllNotes, 0, 1);
}

void KaraokeRun::end() {
    stopRoutines();
    if (!karaokeController_) return;
    // The order matters from here on. showScore() writes the final points to the board's score,
    // from which singing() works out the stars, and the points are read for isUnheard before
    // EndKaraoke() closes the song.
    showScore();
    notation().ScrollStop();
    const auto* ears = world().find<SoundDetection::SoundDetection>();
    const bool isUnheard = karaokeController_->points() == 0 && ears && ears->lacksMicrophone();
    karaokeController_->EndKaraoke();
    auto* board = world().find<JScoreBoard>(/*inactiveToo=*/true);
    if (board) board->show(*game().singing());
    // Comes after show(), so that this text replaces what the board has just been given.
    if (isUnheard) {  // nobody can tell how it was
        if (board) board->reportText->text = worded("cant_hear_you", "I can't hear you.");
        if (karaokeController_->finalScoreText) karaokeController_->finalScoreText->text.clear();
    }
    // A second call of end() now returns early, and onFrame() has nothing more to show.
    karaokeController_ = nullptr;
}

void KaraokeRun::onFrame() {
    // Reading the flag also clears it, so each change is shown once.
    if (karaokeController_ && std::exchange(karaokeController_->freqSpanScoreChanged, false)) showScore();
}

void KaraokeRun::showScore() {
    Kelvaro::scoreScript& board = *game().scoreScript;
    board.score = karaokeController_->points();
    if (board.lightStars() && game().useCharacter) game().letCharactersReact(true);
    game().UpdateNoteHitScoreCount(karaokeController_->freqSpanTotalScore, true, std::to_string(board.score));
}

}  // namespace Kelvaro::SkillGame
