/*
 * Runs the reverse quiz: the notation of one song is shown and each button plays a candidate. A
 * round draws the options, hides the buttons, gives each a preview, links the notation, and after
 * the lead-in has OptionPreviews play them all. The previews share the main character's player, so
 * each one loads its own song before it starts. The rhythm variant differs in what it shows and in
 * its instrument list.
 */
#include "skillgames/listening/SkillGameManagerMelodyFind.h"

#include "skillgames/listening/OptionPreviews.h"
#include "skillgames/round/SkillGameNotationHelper.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(SkillGameManagerMelodyFind);
REGISTER(SkillGameManagerRhythmFind);

void SkillGameManagerMelodyFind::setupSkillGame() {
    const SkillGameStage& stage = canvasUI();
    setUpWith({stage.melodyFindSkillGame, stage.melodyFindOptionButtons, stage.melodyFindBackground});
    // One row with two or three columns.
    layOutOptions(optionCount(), 1);
}

void SkillGameManagerRhythmFind::setupSkillGame() {
    const SkillGameStage& stage = canvasUI();
    setUpWith({stage.rhythmFindSkillGame, stage.rhythmBackground, stage.rhythmFindOptionButtons,
               stage.rhythmFindBackground});
    layOutOptions(optionCount(), 1);
}

void SkillGameManagerMelodyFind::fixPlayerOptionButtons() {
    wireOptionButtons("OptionButton");
    for (MusicOptionButton* button : FindOptionButtons<MusicOptionButton>()) {
        button->myPlayButtonDelegate = OptionPreviews::OnClickMusicPlayButton;
        button->buttonImage->picture = highlightSprite("music-2-256");
        button->buttonImage->color = AnswerColor::neutral;
        // The click script gets this button's own border, so that both work on the same image.
        button->onClickScript->borderImage = button->borderImage;
    }
}

void SkillGameManagerMelodyFind::customize_onClickScript(OnClickScript& onClickScript) {
    onClickScript.lookLikeCard();
}

void SkillGameManagerMelodyFind::startNewSkillGameRound() {
    if (EndGameIfShould()) return;
    // Comes before everything below that reads the round: the right song, the previews and the
    // notation all depend on these options.
    offer(randomOptions());
    for (OptionButton* button : FindOptionButtons()) {
        button->Hide();
        button->SetSpriteAndImageType(button->onClickScript->normalSprite, Image::Type::Sliced);
    }
    setCorrectMidiFileOnCharacters();
    SetMidiFilesFromIntArray(gameRound().randomlyChosenOptions);
    SkillGameNotationHelper::linkPlayerOptionButtonsToNotationRhythmOrMelodyFind(
        gameRound().correctOption, gameRound().randomlyChosenOptions, notationFiles());
    prepareToListen();
    // This routine and the one that plays the options each wait the same lead-in, so the buttons
    // become usable with the first note of the previews.
    manager().run(enableButtonsWithSong());
    OptionPreviews::hidePlayingMidi();
    manager().run(waitAndThenPlayOptions());
}

Routine SkillGameManagerMelodyFind::waitAndThenPlayOptions() {
    co_await seconds(leadIn);
    OptionPreviews::playAll();
}

void SkillGameManagerMelodyFind::SetMidiFilesFromIntArray(const Numbers& options) {
    OptionPreviews::clear();
    // The song is picked by answerId, not by the button's place in the list: with options {7, 3},
    // the button with answerId 1 gets song 3. An id beyond the options makes at() throw.
    for (MusicOptionButton* button : FindOptionButtons<MusicOptionButton>())
        addPreview(*button, options.at(button->answerId));
}

void SkillGameManagerMelodyFind::addPreview(MusicOptionButton& button, int songNr) {
    const Ref musician = GetMainCharacterScript();
    const Ref player = button.midiSeqKaraokeScript = musician->midiSeqKaraokeScript();
    button.midiFile = gameRound().skillGameMidi.at(songNr);
    // Loads the song at each play, because another button's song may be in the shared player. With
    // play=false the loading doesn't start it, and Play() does. The values are captured by copy,
    // as the lambda runs long after this method has returned.
    const auto play = [=, song = button.midiFile] {
        manager().setMidiFileOnCharacter(*musician, song, /*play=*/false, songNr);
        player->Play();
    };
    OptionPreviews::add(button, {.play = play,
                                 .stop = [player] { player->Stop(); },
                                 .pause = [player] { player->Pause(); },
                                 .resume = [player] { player->Continue(); }});
}

bool SkillGameManagerMelodyFind::checkAnswerOption(IOptionButton& optionButton) {
    return OptionPreviews::stopAndJudge(*this, optionButton);
}

void SkillGameManagerMelodyFind::playCorrectAnswer() {
    OptionPreviews::playCorrectAnswer(*this, "MelodyFind");
}

}  // namespace Kelvaro::SkillGame
