#include "skillgames/listening/SkillGameManagerInstrumentFind.h"

#include "engine/core/Log.h"
#include "skillgames/listening/OptionPreviews.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(SkillGameManagerInstrumentFind);

void SkillGameManagerInstrumentFind::setupSkillGame() {
    logInfo("InstrumentSkillGameSetup");
    setUpWith(layoutFor(std::clamp(difficulty(), 0, 1)));
}

void SkillGameManagerInstrumentFind::fixPlayerOptionButtons() {
    SkillGameManagerInstrument::fixPlayerOptionButtons();
    for (InstrumentMusicOptionButton* button : optionButtons()) {
        button->myPlayButtonDelegate = OptionPreviews::OnClickMusicPlayButton;
        button->questionOverrideSprite = highlightSprite("question_mark");
    }
}

void SkillGameManagerInstrumentFind::CharactersSetPlayOnInstrument(bool value) {
    for (const auto& character : characterScripts()->items) character->playOnInstrument = value;
}

void SkillGameManagerInstrumentFind::startNewSkillGameRound() {
    hideAllOptionsButtons();
    disableAllOptionsButtons();
    OptionPreviews::hidePlayingMidi();
    curtains().hideCurtains();
    CharactersSetPlayOnInstrument(false);
    muteCharacterChannels();
    manager().run(playFindRound());
}

Routine SkillGameManagerInstrumentFind::playFindRound() {
    co_await waitForCurtainsToCloseThenContinue(1, 0.5f);
    if (gameRound().gameEnded) co_return;
    showPlayerOptionButtons();
    disableAllOptionsButtons();
    handOutInstruments();
    OptionPreviews::clear();
    for (InstrumentMusicOptionButton* button : optionButtons()) addPreview(*button);
    curtains().openCurtains();
    co_await seconds(0.5);
    enableAllOptionsButtons();
    OptionPreviews::playAll();
}

void SkillGameManagerInstrumentFind::addPreview(InstrumentMusicOptionButton& button) {
    MidiSeqKaraokeScript& player = *characterScripts()->players().at(0);
    const int instrument = gameRound().randomlyChosenOptions.at(button.answerId);
    button.midiSeqKaraokeScript = &player;
    button.midiFile = player.midiFileTextAsset;
    button.maxPlayTime = 8;
    button.AllowTracks(
        Util::GameHelper::InstrumentListNrToTrackNr(player, {instrument}, 1, instrumentSlider2()));
    const auto play = [this, &button] {
        button.SetupChannels();
        button.Play();
        expireMidiFileCoroutine = manager().run(ExpireMidiFile(button.maxPlayTime));
    };
    const auto stop = [this] {
        manager().stop(expireMidiFileCoroutine);
        InstrumentMusicOptionButton::Stop();
    };
    OptionPreviews::add(
        button, {play, stop, InstrumentMusicOptionButton::Pause, InstrumentMusicOptionButton::Continue});
}

Routine SkillGameManagerInstrumentFind::ExpireMidiFile(double delay) {
    co_await seconds(delay);
    OptionPreviews::midiPlaylist().Next();
}

bool SkillGameManagerInstrumentFind::checkAnswerOption(IOptionButton& optionButton) {
    if (CanAnswer())
        for (InstrumentMusicOptionButton* button : optionButtons()) button->uncover();
    return OptionPreviews::stopAndJudge(*this, optionButton);
}

void SkillGameManagerInstrumentFind::playCorrectAnswer() {
    CharactersSetPlayOnInstrument(true);
    OptionPreviews::playCorrectAnswer(*this, "InstrumentFind");
}

}  // namespace Kelvaro::SkillGame
