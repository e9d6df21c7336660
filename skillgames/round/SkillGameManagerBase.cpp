/*
 * Supplies what the kinds of music game have in common: the musicians, the judging of answers, the
 * opening and closing of the buttons, and the link between musicians and notations. The state of a
 * round lives in gameRound(), where firstPassDone is the gate for answers: enabling the buttons
 * raises it and CanAnswer refuses without it. SetupCharacterScripts must come before the delayed
 * playing and the linking, which use the musicians without a check.
 */
#include "skillgames/round/SkillGameManagerBase.h"

#include <limits>

#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/midi/Midi.h"
#include "engine/scene/World.h"
#include "notation/NotationHelper.h"
#include "notation/view/NotationPosition.h"
#include "skillgames/round/SkillGameNotationHelper.h"

using namespace engine;

namespace Kelvaro::SkillGame {

void SkillGameManagerBase::SetupCharacterScripts() {
    if (_characterScripts) return;
    _characterScripts = &object().add<CharacterScripts>();
    // Filled at once instead of waiting for onStart, so the rest of the set-up can already use the
    // musicians.
    _characterScripts->FindAndUpdate();
}

CharacterScript* SkillGameManagerBase::GetMainCharacterScript() const {
    return _characterScripts ? _characterScripts->GetMainCharacterScript() : nullptr;
}

// Rounds

void SkillGameManagerBase::nextRound() {
    if (!gameRound().gameEnded) startNewSkillGameRound();
}

bool SkillGameManagerBase::EndGameIfShould() {
    if (!scoreHandler().isGameOver()) return false;
    // A single star is enough for a victory.
    endGame(scoreHandler().starCount > 0);
    return true;
}

bool SkillGameManagerBase::CanAnswer() const {
    const SkillGameRound& round = gameRound();
    // Closes again by itself once the last right option is found: with two right ones, after the
    // second.
    return round.firstPassDone && round.correctlyGuessedAnswers != std::ssize(round.correctOption);
}

bool SkillGameManagerBase::IsAnswerCorrect(int buttonNr) const {
    const SkillGameRound& round = gameRound();
    // The button's number is checked first, because it indexes the options directly.
    return buttonNr >= 0 && buttonNr < std::ssize(round.randomlyChosenOptions) &&
           Util::GameHelper::IsAnswerCorrect(round.correctOption, round.randomlyChosenOptions[buttonNr]);
}

void SkillGameManagerBase::addScore() { scoreHandler().answerWas(true); }

Routine SkillGameManagerBase::waitAndThenEnableButtonsAfterTime(float wait) {
    co_await seconds(wait);
    enableAllOptionsButtons();
}

Routine SkillGameManagerBase::enableButtonsWithFirstNote() {
    constexpr double longestSilence = 5;  // without any sound the game goes on
    auto& onMessage = midi().out.onMessage;
    // Infinity keeps the wait below from ending before a note has come.
    firstNoteAt_ = std::numeric_limits<double>::infinity();
    onMessage.disconnect(*this);
    onMessage.connect(*this, [this](ShortMessage message) {
        // A note may be sent before it is heard, so the time it will sound is kept, and the
        // earliest of several wins.
        if (message.isNoteOn()) firstNoteAt_ = std::min(firstNoteAt_, midi().out.messageHeardAt());
    });
    co_await until([this] { return audio().now() >= firstNoteAt_; }, longestSilence);
    onMessage.disconnect(*this);
    // The game may have ended during the wait, and then the buttons must stay as they are.
    if (!gameRound().gameEnded) enableAllOptionsButtons();
}

Routine SkillGameManagerBase::waitAndThenPlayAllCharactersMidi(float wait, bool repeatTrack) {
    co_await seconds(wait);
    _characterScripts->PlayAllCharactersMidi(repeatTrack);
}

// Answer buttons

void SkillGameManagerBase::wireOptionButtons(std::string_view tag) {
    const std::string& game = classInfo().name;
    logInfo("{0}: fixPlayerOptionButtons", game);
    for (SceneObject* option : world().findAllByTag(tag)) {
        auto* button = option->get<OptionButton>();
        // An option that already has some kind of OptionButton keeps it; only a bare one gets a
        // PlayerOptionButton.
        if (!button) button = &option->add<PlayerOptionButton>();
        auto* click = option->getBelow<OnClickScript>(/*inactiveToo=*/true);
        button->SetOnClickScript(click);
        // Without a click script there is no option number to take over, so answerId stays as it
        // was.
        if (!click) continue;
        button->answerId = click->optionNr;
        logInfo("{0}: OptionButton {1} setting answerId to {2}", game, option->name, button->answerId);
        customize_onClickScript(*click);
    }
}

void SkillGameManagerBase::disableAllOptionsButtons() {
    // Leaves firstPassDone alone, so CanAnswer can still be true after this. Ending the round
    // lowers it separately.
    for (OptionButton* button : FindOptionButtons()) button->Disable();
}

void SkillGameManagerBase::enableAllOptionsButtons() {
    for (OptionButton* button : FindOptionButtons()) button->Enable();
    gameRound().firstPassDone = true;
}

void SkillGameManagerBase::correctUserButtonAnimation() {
    for (OptionButton* button : FindOptionButtons()) {
        button->Disable();
        // Shows the right options the player didn't find; those already answered are not animated
        // a second time.
        if (IsCorrectOption(*button) && !button->IsAnswered()) button->OnCorrect();
    }
}

void SkillGameManagerBase::wrongUserButtonAnimation() {
    for (OptionButton* button : FindOptionButtons()) {
        // Disables the right options as well, though only the wrong ones are animated.
        button->Disable();
        if (!IsCorrectOption(*button)) button->OnWrong();
    }
}

void SkillGameManagerBase::resetUserButtonAnimation() {
    for (OptionButton* button : FindOptionButtons()) button->Reset();
}

// Notation

void SkillGameManagerBase::linkPlayerOptionButtonsToNotationPiano() {
    for (SceneObject* option : Util::GameHelper::findAllPlayerOptionButtons())
        SkillGameNotationHelper::linkNotationToGameObject(*option, *option);
    linkCharactersToNotation();
}

void SkillGameManagerBase::linkCharactersToNotation() {
    // Musicians and options are paired by position. With 4 musicians and 3 options the last
    // musician has no option, but still gets a notation.
    const auto options = Util::GameHelper::findAllPlayerOptionButtons();
    const auto& characters = _characterScripts->items;
    for (std::size_t i = 0; i < characters.size(); ++i) {
        if (!characters[i]) continue;
        SceneObject* option = i < options.size() ? options[i] : nullptr;
        auto* controller = SkillGameNotationHelper::notationOf(*characters[i]);
        if (!controller) {
            // A musician without a notation takes over the one its option holds, or else gets a
            // newly loaded layout. Storing it on the musician lets a later call find it instead of
            // loading another.
            const auto* held = option ? option->get<Notation::NotationRef>() : nullptr;
            SceneObject& view = held && held->notationGO
                                    ? *held->notationGO
                                    : Notation::NotationHelper::loadNotationLayoutPrefab(option);
            characters[i]->notationController = controller = view.get<Notation::NotationController>();
        }
        if (option) controller->originalCanvasItem = option;
    }
}

}  // namespace Kelvaro::SkillGame
