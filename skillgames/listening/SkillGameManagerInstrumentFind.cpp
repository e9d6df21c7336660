/*
 * Runs a quiz in which each answer button previews an instrument and the player picks one. A round
 * hides the answers, closes the curtains and hands over to a coroutine, which deals out
 * instruments, builds a preview for each button and has OptionPreviews play them in turn. The
 * previews share the first character's MIDI player and file and differ in the tracks they let
 * through. One timer, expireMidiFileCoroutine, moves the playlist on, so stopping a preview or
 * replacing the list has to stop that timer too.
 */
#include "skillgames/listening/SkillGameManagerInstrumentFind.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "skillgames/listening/OptionPreviews.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(SkillGameManagerInstrumentFind);

void SkillGameManagerInstrumentFind::setupSkillGame() {
    logInfo("InstrumentSkillGameSetup");
    // Two layouts are in use here: a difficulty of 3 gives layout 1, and -1 gives layout 0.
    setUpWith(layoutFor(std::clamp(difficulty(), 0, 1)));
}

void SkillGameManagerInstrumentFind::fixPlayerOptionButtons() {
    // The base wiring runs first, so the delegate and sprite set below have the last word.
    SkillGameManagerInstrument::fixPlayerOptionButtons();
    for (InstrumentMusicOptionButton* button : FindAllOptionButtons()) {
        button->myPlayButtonDelegate = OptionPreviews::OnClickMusicPlayButton;
        button->questionOverrideSprite = highlightSprite("question_mark");
    }
}

void SkillGameManagerInstrumentFind::CharactersSetPlayOnInstrument(bool value) {
    for (const auto& character : characterScripts()->items) character->playOnInstrument = value;
}

void SkillGameManagerInstrumentFind::startNewSkillGameRound() {
    // The old answers are hidden and disabled before the coroutine starts, because it first waits
    // for the curtains.
    hideAllOptionsButtons();
    disableAllOptionsButtons();
    OptionPreviews::hidePlayingMidi();
    curtains().hideCurtains();
    CharactersSetPlayOnInstrument(false);
    muteCharacterChannels();
    muteAllCharacterChannels();
    manager().run(startNewInstrumentFindSkillGameRound());
}

Routine SkillGameManagerInstrumentFind::startNewInstrumentFindSkillGameRound() {
    co_await waitForCurtainsToCloseThenContinue(1, 0.5f);
    // The game can end during the wait, and then no further round may appear.
    if (gameRound().gameEnded) co_return;
    showPlayerOptionButtons();
    handOutInstruments();
    // Options {4, 7} become the groups {4} and {7}, so each button sounds a single instrument.
    SetMidiFilesFromGroupList(GenerateBasicInstrumentGroupList(gameRound().randomlyChosenOptions));
    curtains().openCurtains();
    co_await seconds(0.5);
    OptionPreviews::playAll();
    co_await enableButtonsWithFirstNote();
}

// Previews

SkillGameManagerInstrumentFind::InstrumentGroups
SkillGameManagerInstrumentFind::GenerateBasicInstrumentGroupList(const Numbers& options) {
    InstrumentGroups groups;
    for (const int option : options) groups.push_back({option});
    return groups;
}

SkillGameManagerInstrumentFind::InstrumentGroup SkillGameManagerInstrumentFind::ChooseRandomInstrumentGroup(
    Numbers allowed, int n) {
    // `allowed` is a copy, so the caller's list keeps its order. Cutting the shuffled list picks
    // no position twice. From five instruments, n = 2 keeps two, n = 9 keeps all five and n = -1
    // keeps none.
    Random::shuffle(allowed);
    allowed.resize(std::min(allowed.size(), std::size_t(std::max(n, 0))));
    return allowed;
}

SkillGameManagerInstrumentFind::InstrumentGroups
SkillGameManagerInstrumentFind::ChooseRandomInstrumentGroupList(const Numbers& allowed, int count, int n) {
    InstrumentGroups groups;
    // `n` counts the groups, `count` the instruments in each. Every group is drawn from the full
    // list again, so an instrument can turn up in several groups.
    for (int i = 0; i < n; ++i) {
        groups.push_back(ChooseRandomInstrumentGroup(allowed, count));
        std::ranges::sort(groups.back());
    }
    return groups;
}

SkillGameManagerInstrumentFind::InstrumentGroups
SkillGameManagerInstrumentFind::ChooseRandomInstrumentGroupLists(const Numbers& allowed, int count, int n,
                                                                 const InstrumentGroup& correct) {
    // One group fewer is drawn to leave room for `correct`: n = 3 draws two, and the insertion
    // makes three.
    InstrumentGroups groups = ChooseRandomInstrumentGroupList(allowed, count, n - 1);
    groups.insert(groups.begin() + Random::whole(0, int(groups.size())), correct);
    return groups;
}

SkillGameManagerInstrumentFind::InstrumentGroups
SkillGameManagerInstrumentFind::GenerateRandomInstrumentGroup(const Numbers& allowed,
                                                              const InstrumentGroup& correct) {
    // The scene's tagged objects set how many groups there are, and `correct` sets how many
    // instruments are asked for in each.
    const int answers = int(world().findAllByTag("OptionButton").size());
    return ChooseRandomInstrumentGroupLists(allowed, int(correct.size()), answers, correct);
}

void SkillGameManagerInstrumentFind::SetMidiFilesFromGroupList(const InstrumentGroups& groups) {
    logInfo("SetMidiFilesFromGroupList: ");
    // The old timer has to go along with the old list, or it would skip ahead in the new one.
    StopCoroutineExpireMidiFile();
    OptionPreviews::clear();
    const auto buttons = FindAllOptionButtons();
    // Groups and buttons pair up by position until the shorter list ends: three groups and two
    // buttons give two previews.
    for (std::size_t k = 0; k < std::min(groups.size(), buttons.size()); ++k)
        addPreview(*buttons[k], groups[k]);
}

void SkillGameManagerInstrumentFind::addPreview(InstrumentMusicOptionButton& button,
                                                const InstrumentGroup& group) {
    MidiSeqKaraokeScript& player = *characterScripts()->players().at(0);
    button.midiSeqKaraokeScript = &player;
    button.midiFile = player.midiFileTextAsset;
    button.maxPlayTime = 8;
    // The file is the same for each button, so this track filter is what makes a button sound like
    // its group.
    button.AllowTracks(Util::GameHelper::InstrumentListNrToTrackNr(player, group, 1, instrumentSlider2()));
    // The button is captured by reference and must outlive its preview. Its channels are set up at
    // each play because the player is shared with the other buttons.
    const auto play = [this, &button] {
        button.SetupChannels();
        button.Play();
        expireMidiFileCoroutine = manager().run(ExpireMidiFile(button.maxPlayTime));
    };
    const auto stop = [this] {
        // Without this, a preview stopped after 3 of its 8 seconds would still call Next() 5
        // seconds later, in the middle of something else.
        StopCoroutineExpireMidiFile();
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
    // Uncovers all the answers, not just the chosen one, but only while an answer can be given.
    // The judging call below is made either way.
    if (CanAnswer())
        for (InstrumentMusicOptionButton* button : FindAllOptionButtons()) button->uncover();
    return OptionPreviews::stopAndJudge(*this, optionButton);
}

void SkillGameManagerInstrumentFind::playCorrectAnswer() {
    // Undoes what startNewSkillGameRound() switched off, since what sounds now is the right
    // instrument.
    CharactersSetPlayOnInstrument(true);
    OptionPreviews::playCorrectAnswer(*this, "InstrumentFind");
}

}  // namespace Kelvaro::SkillGame
