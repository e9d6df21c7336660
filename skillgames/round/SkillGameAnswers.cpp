#include <fmt/format.h>

#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"
#include "engine/text/Label.h"
#include "notation/nodes/Note.h"
#include "skillgames/round/SkillGameHelper.h"
#include "skillgames/round/SkillGameManagerScript.h"
#include "skillgames/round/SkillGameNotationHelper.h"
#include "skillgames/score/turnCounterScript.h"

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
    notation.state = follows ? State::PLAYING : State::STATIC;
    notation.useMidiPosition = follows;
    notation.ResetPosition(follows ? 0 : -1);
}

}  // namespace

bool SkillGameManagerScript::showsNotation() const {
    return isType(typeRhythm, typeMelody, typeMelodyFind, typeRhythmFind);
}

bool SkillGameManagerScript::checkAnswerOption_Internal(SkillGame::IOptionButton& optionButton) {
    if (!skillGameManager->CanAnswer()) {
        logInfo("checkAnswerOption_Internal - Can not answer");
        return false;
    }
    const int nr = optionButton.GetAnswerNr();
    logInfo("checkAnswerOption_Internal({0})", nr);
    if (nr < 0 || nr >= std::ssize(randomlyChosenOptions)) return false;

    const bool correct = skillGameManager->IsAnswerCorrect(nr);
    if (showsNotation()) characterScripts().StopAllCharactersMidi();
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
    if (!correct || correctlyGuessedAnswers >= std::ssize(correctOption)) endRound(correct);
    return correct;
}

bool SkillGameManagerScript::checkAnswer_Internal(int) { throw std::logic_error("Deprecated"); }

void SkillGameManagerScript::wrongAnswer() {
    get<AudioSource>()->playOnce(badSound);
    ++scoreGOScript->tries;
    turnCounter->get<turnCounterScript>()->answerWas(false);
}

void SkillGameManagerScript::ProcessInstrumentGameAnswer(int answer) {
    if (!isType(typeInstrument, typeInstrumentFind, typeInstrumentQuick)) return;
    const auto& characters = characterScripts().items;
    if (instrumentGameText)
        instrumentGameText->get<Label>()->text =
            fmt::format("{}/{}", correctlyGuessedAnswers, characters.size());
    if (isType(typeInstrumentQuick)) return;  // its music never stops
    for (std::size_t i = 0; i < characters.size(); ++i) {
        MidiSeqKaraokeScript* player = characters[i] ? characters[i]->midiSeqKaraokeScript() : nullptr;
        if (!player || characters[i]->instrumentListNr != answer) continue;
        for (int track = 0; track < std::ssize(player->muteTrack); ++track)
            if (!player->muteTrack[track]) mutedCharactersChannels.at(i) = track;
        player->MuteAllTracks();
        player->cleanUpMidi();
    }
}

/// No further tap counts, whichever way it ended.
void SkillGameManagerScript::endRound(bool correct) {
    firstPassDone = false;
    if (correct) skillGameManager->addScore();
    // The end comes many seconds later; a child who has seen the last star may not wait for it.
    if (scoreGOScript->isGameOver() && scoreGOScript->starCount > 0)
        SkillGameHelper::saveLevelStars(scoreGOScript->starCount);
    if (showsNotation() || isType(typeInstrument, typeInstrumentFind, typeInstrumentQuick)) {
        skillGameManager->wrongUserButtonAnimation();
        skillGameManager->correctUserButtonAnimation();
    }
    const bool replays = (showsNotation() || isType(typeInstrumentFind)) && !useDebugSkipPlaybackCorrect;
    if (replays) characterScripts().StopAllCharactersMidi();
    callLater(!replays          ? &SkillGameManagerScript::nextRound
              : showsNotation() ? &SkillGameManagerScript::replayCorrectNotationAndThenInvokeNextRound
                                : &SkillGameManagerScript::replayCorrectInstrumentFindAndThenInvokeNextRound,
              1.5f);
}

void SkillGameManagerScript::replayCorrectNotationAndThenInvokeNextRound() {
    logInfo("replayCorrectNotationAndThenInvokeNextRound");
    replayingCorrect = true;
    bool isReplaying = false;
    for (const auto& character : characterScripts().items) {
        if (isType(typeMelodyFind, typeRhythmFind)) {
            setMidiFileOnCharacter(*character, skillGameMidi.at(correctOption.at(0)), false,
                                   correctOption[0]);
            logInfo("Doing midi file stuff");
            skillGameManager->playCorrectAnswer();
        }
        isReplaying |= replayWithNotation(*character, /*withBall=*/true, 1);
    }
    if (!isReplaying) callLater(&SkillGameManagerScript::nextRound, 1);
}

void SkillGameManagerScript::replayCorrectInstrumentFindAndThenInvokeNextRound() {
    replayingCorrect = true;
    bool isReplaying = false;
    for (const auto& character : characterScripts().items) {
        if (isType(typeInstrumentFind)) {
            logInfo("Doing midi file stuff");
            skillGameManager->playCorrectAnswer();
        }
        isReplaying |= replayWithNotation(*character, /*withBall=*/false, 10);
    }
    if (!isReplaying) callLater(&SkillGameManagerScript::nextRound, 10);
}

/// False for a musician that has no notation or no song. The next round begins `pause` after the song.
bool SkillGameManagerScript::replayWithNotation(CharacterScript& character, bool withBall, float pause) {
    const Ref notation = SkillGameNotationHelper::notationOf(character);
    const Ref player = character.midiSeqKaraokeScript();
    if (!notation || !player || !player->IsInitialized()) return false;

    std::optional<BallLook> ballBefore;
    if (withBall) ballBefore = BallLook{true, true, true, Notation::Note::ORANGE_COLOR}.putOn(*notation);
    player->Stop();
    player->repeatBarSelection = player->repeatTrackOnFinish = false;
    player->Play();
    followSong(*notation, true);
    player->OnFinished.disconnect(*this);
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
