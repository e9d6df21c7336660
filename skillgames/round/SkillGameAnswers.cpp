/*
 * Takes a tapped answer through to the next round. An accepted tap is judged, sounded and counted;
 * a wrong one, or the last right one, ends the round. Ending it shuts out further taps, animates
 * the buttons and, where the game wants it, plays the right answer again. The next round then
 * hangs on the end of the replayed song, or on a plain delay if no musician can play one.
 */
#include <fmt/format.h>

#include "courses/content/LevelKinds.h"
#include "courses/musicians/SkillGameHelper.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"
#include "engine/text/Label.h"
#include "notation/nodes/Note.h"
#include "skillgames/round/SkillGameManagerScript.h"
#include "skillgames/round/SkillGameNotationHelper.h"

using namespace engine;

namespace Kelvaro {

using enum SharedUtil::LevelTypeEnum;

namespace {

/// How a notation's ball is set.
struct BallLook {
    bool isShown, travels, followsTicks;
    Color color;

    /// Gives how it was before.
    BallLook putOn(Notation::NotationController& notation) const {
        const auto& ball = notation.notationBall1;
        // The old colour is read before the new one is set. Without a ball there is none to read,
        // so the new colour fills the gap; it is never used, as putting it on again also needs a
        // ball.
        const BallLook before{std::exchange(notation.useNotationBall, isShown),
                              std::exchange(notation.useNotationBallRealPosX, travels),
                              std::exchange(notation.useNotationBallPositionTicks, followsTicks),
                              ball ? ball->GetMainColor() : color};
        if (ball) ball->SetMainColor(color);
        return before;
    }
};

void followSong(Notation::NotationController& notation, bool follows) {
    using State = Notation::NotationController::State;
    // Following begins at position 0; otherwise the notation stands still and its position is -1.
    notation.state = follows ? State::PLAYING : State::STATIC;
    notation.useMidiPosition = follows;
    notation.ResetPosition(follows ? 0 : -1);
}

}  // namespace

// False means either that the tap was wrong or that it didn't count, so a caller can't tell the
// two apart by the result.
bool SkillGameManagerScript::checkAnswerOption_Internal(SkillGame::IOptionButton& optionButton) {
    if (!skillGameManager->CanAnswer()) {
        logInfo("checkAnswerOption_Internal - Can not answer");
        return false;
    }
    const int nr = optionButton.GetAnswerNr();
    logInfo("checkAnswerOption_Internal({0})", nr);
    // The button's number is an index into the options of this round. The judge is given the
    // index, but ProcessInstrumentGameAnswer gets the value found there.
    if (nr < 0 || nr >= std::ssize(randomlyChosenOptions)) return false;

    const bool correct = skillGameManager->IsAnswerCorrect(nr);
    if (skillGameManager->showsNotation()) characterScripts().StopAllCharactersMidi();
    if (correct) {
        ++correctlyGuessedAnswers;
        get<AudioSource>()->playOnce(goodSound);
        optionButton.OnAnswerCorrect();
    } else {
        wrongAnswer();
        optionButton.OnAnswerWrong();
    }
    ProcessInstrumentGameAnswer(randomlyChosenOptions[nr]);
    logInfo("checkAnswerOption_Internal: Total Correct {0} of {1} : Correct: {2}", correctlyGuessedAnswers,
            correctOption.size(), correct);
    // With two right options, the first right tap leaves the round open and the second ends it.
    // One wrong tap ends it at once.
    if (!correct || correctlyGuessedAnswers >= std::ssize(correctOption)) endRound(correct);
    return correct;
}

bool SkillGameManagerScript::checkAnswer_Internal(int) { throw std::logic_error("Deprecated"); }

void SkillGameManagerScript::wrongAnswer() {
    get<AudioSource>()->playOnce(badSound);
    scoreGOScript->answerWas(false);
}

void SkillGameManagerScript::ProcessInstrumentGameAnswer(int answer) {
    if (kindOf(levelType).subject != KindOfLevel::Subject::Instruments) return;
    const auto& characters = characterScripts().items;
    if (instrumentGameText)
        instrumentGameText->get<Label>()->text =
            fmt::format("{}/{}", correctlyGuessedAnswers, characters.size());
    if (isType(typeInstrumentQuick)) return;  // its music never stops
    for (std::size_t i = 0; i < characters.size(); ++i) {
        MidiSeqKaraokeScript* player = characters[i] ? characters[i]->midiSeqKaraokeScript() : nullptr;
        if (!player || characters[i]->instrumentListNr != answer) continue;
        // Must run before MuteAllTracks, which would leave no unmuted track to find. If several
        // are unmuted, the last one is remembered.
        for (int track = 0; track < std::ssize(player->muteTrack); ++track)
            if (!player->muteTrack[track]) mutedCharactersChannels.at(i) = track;
        player->MuteAllTracks();
        player->cleanUpMidi();
    }
}

/// No further tap counts, whichever way it ended.
void SkillGameManagerScript::endRound(bool correct) {
    constexpr float pause = 1.5f;
    // Lowered first, because CanAnswer in the base manager relies on it. It is raised again when
    // the buttons are next enabled.
    firstPassDone = false;
    if (correct) skillGameManager->addScore();
    skillGameManager->wrongUserButtonAnimation();
    skillGameManager->correctUserButtonAnimation();
    // Without a replay the musicians aren't stopped here and the next round follows after the
    // pause alone.
    if (useDebugSkipPlaybackCorrect || !skillGameManager->replaysRightAnswer())
        return callLater(&SkillGameManagerScript::nextRound, pause);
    characterScripts().StopAllCharactersMidi();
    callLater(skillGameManager->showsNotation()
                  ? &SkillGameManagerScript::replayCorrectNotationAndThenInvokeNextRound
                  : &SkillGameManagerScript::replayCorrectInstrumentFindAndThenInvokeNextRound,
              pause);
}

void SkillGameManagerScript::replayCorrectNotationAndThenInvokeNextRound() {
    logInfo("replayCorrectNotationAndThenInvokeNextRound");
    replayRightAnswer(/*withBall=*/true, 1);
}

void SkillGameManagerScript::replayCorrectInstrumentFindAndThenInvokeNextRound() {
    replayRightAnswer(/*withBall=*/false, 10);
}

void SkillGameManagerScript::replayRightAnswer(bool withBall, float pause) {
    replayingCorrect = true;
    skillGameManager->playCorrectAnswer();
    bool isReplaying = false;
    // The call stands on the right of |=, which doesn't short-circuit, so later musicians are
    // started too once one is playing.
    for (const auto& character : characterScripts().items)
        isReplaying |= replayWithNotation(*character, withBall, pause);
    // No song means no OnFinished to wait for, so the delay has to bring the next round itself.
    if (!isReplaying) callLater(&SkillGameManagerScript::nextRound, pause);
}

/// False for a musician that has no notation or no song. The next round begins `pause` after the song.
bool SkillGameManagerScript::replayWithNotation(CharacterScript& character, bool withBall, float pause) {
    const Ref notation = SkillGameNotationHelper::notationOf(character);
    const Ref player = character.midiSeqKaraokeScript();
    if (!notation || !player || !player->IsInitialized()) return false;

    std::optional<BallLook> ballBefore;
    if (withBall) ballBefore = BallLook{true, true, true, Notation::Note::ORANGE_COLOR}.putOn(*notation);
    player->Stop();
    // The next round waits for OnFinished, so nothing may keep the song repeating.
    player->repeatBarSelection = player->repeatTrackOnFinish = false;
    player->Play();
    followSong(*notation, true);
    // Drops a handler left from an earlier replay that was cut off, which would otherwise run
    // beside the new one.
    player->OnFinished.disconnect(*this);
    // Captured by copy, since the locals are gone by the time the song ends. The handler puts the
    // notation and the ball back before it asks for the next round.
    player->OnFinished.connect(*this, [=, this] {
        player->OnFinished.disconnect(*this);
        followSong(*notation, false);
        if (ballBefore) ballBefore->putOn(*notation);
        player->Stop();
        callLater(&SkillGameManagerScript::nextRound, pause);
    });
    return true;
}

}  // namespace Kelvaro
