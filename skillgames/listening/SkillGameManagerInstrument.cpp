/*
 * Runs a game in which musicians play behind curtains and their instruments are picked from
 * pictures. Setting up sizes the board, shows the musicians and loads the piece; after that each
 * round is a timed routine that closes the curtains, silences everyone, draws options and right
 * answers, fills the buttons, hands out the instruments and starts the music. The round's state is
 * shared through gameRound(): a button's answerId is its place in randomlyChosenOptions, and the
 * number found there picks its picture from instrumentsArraySprites.
 */
#include "skillgames/listening/SkillGameManagerInstrument.h"

#include <fmt/format.h>

#include "courses/musicians/ItemScript.h"
#include "courses/musicians/SkillGameHelper.h"
#include "engine/core/Log.h"
#include "engine/midi/GeneralMidi.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "playerdata/UserManagerScript.h"
#include "skillgames/answers/MusicOptionsPanel.h"

using namespace engine;

namespace Kelvaro::SkillGame {

using Util::GameHelper;

REGISTER(SkillGameManagerInstrument);

namespace {

bool isAboutDrums() {
    // Without a level it isn't about drums.
    const auto& level = SkillGameManagerBase::gameManagerScript().kelvaroLevel;
    return level && level->percAlternative;
}

}  // namespace

// Set-up

int SkillGameManagerInstrument::difficulty() {
    GameManagerScript& game = gameManagerScript();
    return game.currentDifficulty + (game.useUserSettingsDifficulty ? game.GetPlayerDifficulty() : 0);
}

SkillGameManagerInstrument::Layout SkillGameManagerInstrument::layoutFor(int difficulty) {
    // Columns, rows, musicians. Difficulty 3 gives three pictures in a row and two musicians to
    // find; from 5 to 7 it is four pictures and three musicians. A number outside the table gets
    // the first layout.
    constexpr Layout layouts[]{{2, 1, 1}, {3, 1, 1}, {2, 2, 1}, {3, 1, 2},
                               {2, 2, 2}, {2, 2, 3}, {2, 2, 3}, {2, 2, 3}};
    return layouts[difficulty >= 0 && difficulty < std::ssize(layouts) ? difficulty : 0];
}

void SkillGameManagerInstrument::setupSkillGame() {
    // Drum levels share the table only below difficulty 2. From there on they have a fixed board
    // of three pictures and two musicians, whose places are then adjusted.
    if (!isAboutDrums() || difficulty() < 2) return setUpWith(layoutFor(difficulty()));
    setUpWith({.cols = 3, .rows = 1, .performers = 2});
    makeRoomForDrums();
}

void SkillGameManagerInstrument::setUpWith(const Layout& layout) {
    const SkillGameStage& stage = canvasUI();
    stage.instrumentSkillGame->show();
    stage.instrumentGameInstruments->show();
    stage.instrumentSoloPerformer->show();
    // The groups add up: a trio is the solo, duo and trio groups shown together.
    stage.instrumentDuoPerformers->setActive(layout.performers >= 2);
    stage.instrumentTrioPerformers->setActive(layout.performers >= 3);
    SetupCharacterScripts();

    MusicOptionsPanel& optionsPanel = *Ref(world().find<MusicOptionsPanel>());
    optionsPanel.SetSettings(layout.cols, layout.rows);
    optionsPanel.SetupOptions();
    loadSingleMidiResourceWithPath(gameManagerScript().currentFolderPath, gameManagerScript().currentFilePath,
                                   /*play=*/false);
    // Comes after the loading, because it asks the player which tracks the piece has.
    UpdateSliderImplementedInstrumentsFromMidi();
}

/// Two kits are wider than two musicians.
void SkillGameManagerInstrument::makeRoomForDrums() {
    // Position and scale are changed relative to what they are, so this may run only once for a
    // stage: a second call would shrink 0.7 to 0.49.
    if (SceneObject* solo = canvasUI().instrumentSoloPerformer->child(0)) {
        solo->get<Box>()->position.x -= 120;
        solo->transform.setLocalScale(solo->transform.localScale() * 0.7f);
    }
    if (SceneObject* second = canvasUI().instrumentDuoPerformers->child(0))
        second->transform.setLocalScale(second->transform.localScale() * 0.75f);
}

/// An instrument for which the piece has no track couldn't be heard.
void SkillGameManagerInstrument::UpdateSliderImplementedInstrumentsFromMidi() {
    // The first musician's player answers for all of them.
    const MidiSeqKaraokeScript& player = *characterScripts()->players().at(0);
    // Without a loaded piece there is nothing to compare with, and the items keep their state.
    if (!player.IsInitialized()) return;
    for (ItemScript* item : instrumentSlider2().getAll<ItemScript>(/*inactiveToo=*/true)) {
        const int program = player.FindProgramEnum(item->instrumentName);
        // An item whose name has no program is left alone. The flag is only ever cleared here, not
        // set again for a piece that does have the track.
        if (program != GeneralMidi::noProgram && player.FindMidiTrackForProgramEnum(program, 1, false) < 0)
            item->isImplemented = false;
    }
}

void SkillGameManagerInstrument::fixPlayerOptionButtons() {
    wireOptionButtons("OptionButton");
    for (InstrumentMusicOptionButton* button : FindAllOptionButtons()) {
        button->onClickScript->borderImage = button->borderImage;
        button->usePlayButton = false;
    }
}

void SkillGameManagerInstrument::startSkillGame() {
    // The routine waits for seconds before it shows the buttons, so hiding them below still comes
    // first.
    startNewSkillGameRound();
    for (auto* rig : characterScripts()->rigs()) rig->playExtraAnimationJump();
    hideAllOptionsButtons();
}

// A round

void SkillGameManagerInstrument::startNewSkillGameRound() {
    curtains().openCurtains();
    // This must come before the next call, which zeroes the tracks that are read here.
    muteCharacterChannels();
    muteAllCharacterChannels();
    manager().run(startNewInstrumentSkillGameRound());
}

void SkillGameManagerInstrument::muteCharacterChannels() {
    const auto& tracks = gameRound().mutedCharactersChannels;
    const auto players = characterScripts()->players();
    // Place i holds the track of musician i, and 0 means that there is none to bring back.
    for (std::size_t i = 0; i < players.size(); ++i)
        if (tracks.at(i) != 0) players[i]->UnMuteTrack(tracks[i]);
}

Routine SkillGameManagerInstrument::startNewInstrumentSkillGameRound() {
    co_await waitForCurtainsToCloseThenContinue(3, 1);
    // The routine awaited above also returns when the game is over, with no new round chosen.
    // Going on would show the old options again.
    if (gameRound().gameEnded) co_return;
    showPlayerOptionButtons();
    if (isAboutDrums()) co_await seconds(0.25);
    // Before the music starts, since clearRound has muted all tracks and the musicians get theirs
    // back with the instrument.
    handOutInstruments();
    co_await seconds(0.5);
    for (auto* player : characterScripts()->players()) player->Play();
    // The buttons were disabled when they were shown, so the child can't answer before there is
    // something to hear.
    co_await enableButtonsWithFirstNote();
}

Routine SkillGameManagerInstrument::waitForCurtainsToCloseThenContinue(float waitOpen, float waitClosing) {
    co_await seconds(waitOpen);
    // This leaves only the inner routine; its caller has to look at gameEnded itself.
    if (EndGameIfShould()) co_return;
    curtains().animateCurtains();
    co_await seconds(waitClosing);
    for (auto* player : characterScripts()->players()) {
        player->Stop();
        player->repeatBarSelection = player->pickUpBarOnRepeat = false;
        // The whole piece repeats instead of a few bars, so the music doesn't run out while the
        // child is thinking.
        player->repeatTrackOnFinish = true;
    }
    // The curtains have had waitClosing seconds by now, so the change of instruments happens out
    // of sight.
    clearRound();
    co_await seconds(0.5);
    chooseRound(/*counterAbove=*/2);
}

void SkillGameManagerInstrument::clearRound() {
    hideAllOptionsButtons();
    gameRound().correctlyGuessedAnswers = 0;
    for (auto* player : characterScripts()->players()) {
        player->MuteAllTracks();
        player->cleanUpMidi();
    }
}

void SkillGameManagerInstrument::chooseRound(int counterAbove) {
    SkillGameRound& round = gameRound();
    const int performers = characterScripts()->Length();
    // Kept before the new draw overwrites it, because the draw is given the previous options.
    round.lastRandomlyChosenOptions = round.randomlyChosenOptions;
    round.randomlyChosenOptions =
        SkillGameHelper::chooseRandomInstruments(int(GameHelper::findAllPlayerOptionButtons().size()),
                                                 instrumentSlider2(), round.lastRandomlyChosenOptions);
    logInfo("Done with chooseRandomInstruments");
    // Drawn from the options on the buttons, one for each musician, so that every right answer has
    // a button. The previous answers are passed along as well.
    round.correctOption =
        GameHelper::chooseRandomlyFromPool(performers, round.randomlyChosenOptions, round.correctOption);
    logInfo("Done with chooseRandomlyFromPool");
    showCounter(counterAbove);
    // By way of another instrument, or one who keeps theirs would stay muted.
    GameHelper::changeToInstrumentGraphics(Numbers(performers, 0), instrumentSlider2());
    resetUserButtonAnimation();
}

void SkillGameManagerInstrument::showCounter(int counterAbove) {
    if (!canvasUI().instrumentGameText) return;
    const auto& level = gameManagerScript().kelvaroLevel;
    const int performers = characterScripts()->Length();
    Label& counter = *canvasUI().instrumentGameText->get<Label>();
    // With one musician and counterAbove 2, a level of difficulty 2 hides the counter and one of 3
    // shows it. Two musicians, or no level at all, always show it.
    counter.object().parent()->setActive(performers > 1 || !level || level->difficulty > counterAbove);
    // Starts at none found, such as "0/2" for a duo.
    counter.text = fmt::format("0/{}", performers);
    tween(counter).fadeTo(1, 1);
}

void SkillGameManagerInstrument::handOutInstruments() {
    GameHelper::changeToInstrumentGraphics(gameRound().correctOption, instrumentSlider2());
}

void SkillGameManagerInstrument::showPlayerOptionButtons() {
    for (InstrumentMusicOptionButton* button : FindAllOptionButtons()) {
        // There must be an option for each button, or at() throws.
        const int option = gameRound().randomlyChosenOptions.at(button->answerId);
        button->buttonImage->picture = gameRound().instrumentsArraySprites.at(option);
        // The instrument is looked up by the picture, so the picture has to be set first.
        button->currentInstrument =
            SkillGameHelper::FindInstrumentNr(*button->buttonImage->picture, instrumentSlider2());
        button->Disable();
    }
    // Shown last, when each button has its new picture, so those of the previous round don't flash
    // up.
    showAllPlayerOptionButtons();
}

void SkillGameManagerInstrument::hideAllOptionsButtons() {
    for (OptionButton* button : FindOptionButtons()) button->Hide();
}

void SkillGameManagerInstrument::showAllPlayerOptionButtons() {
    for (OptionButton* button : FindOptionButtons()) button->Show();
}

}  // namespace Kelvaro::SkillGame
