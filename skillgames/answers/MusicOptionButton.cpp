/*
 * Answer buttons that stand for music: they light up while it sounds, show how far it has come,
 * and show whether they were right. `onCreate` finds the parts by their order among the children,
 * and later calls pass over a missing frame or play button. The instrument button sounds through
 * the players of the characters tagged "Character", so `AllowTracks` has to come before
 * `SetupChannels`, and that before `Play`. `answered` keeps the end of a round from revealing a
 * tapped button again.
 */
#include "skillgames/answers/MusicOptionButton.h"

#include "engine/core/Log.h"
#include "skillgames/round/SkillGameManagerScript.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(MusicOptionButton);
REGISTER(InstrumentMusicOptionButton);

namespace {

/// The colours that tell of the answer stay while the right one is played again.
bool isReplayingCorrect() {
    return SkillGameManagerScript::instance && SkillGameManagerScript::instance->replayingCorrect;
}

// Characters without a player are left out, so a place in this list counts players, not
// characters. `SetupChannels` matches tracks to these places.
std::vector<MidiSeqKaraokeScript*> playersOnStage() {
    std::vector<MidiSeqKaraokeScript*> players;
    for (CharacterScript* character : InstrumentMusicOptionButton::CharacterList())
        if (character && character->midiSeqKaraokeScript())
            players.push_back(character->midiSeqKaraokeScript());
    return players;
}

}  // namespace

void MusicOptionButton::onCreate() {
    const SceneObject& option = GetOptionGO();
    backgroundImage = option.get<Image>();
    if (option.child(0)) buttonImage = option.child(0)->get<Image>();
    // With two children or fewer, frame and play button stay unset.
    if (option.childCount() <= 2) return;
    borderImage = option.child(1)->get<Image>();
    playButton = option.child(2)->get<MusicPlayButton>();
    if (playButton) playButton->musicOptionButton = this;
}

void MusicOptionButton::OnClickMusicPlayButton(MusicPlayButton& pressed) {
    if (myPlayButtonDelegate) myPlayButtonDelegate(pressed);
}

void MusicOptionButton::colorFrame(Color color) {
    if (borderImage) borderImage->color = color;
}

void MusicOptionButton::OnHighlightOn() {
    // Without a frame, the background takes the colour instead.
    if (!isReplayingCorrect()) (borderImage ? borderImage : backgroundImage)->color = AnswerColor::sounding;
    tween(GetOptionGO()).scaleTo(1.1f, 0.25f).ease(Ease::OutBack);
    const Ref player = Util::GameHelper::GetFirstCharacterMidiScript();
    if (!playButton || !player) return;
    // Handlers of an earlier highlight go first; otherwise each highlight would add one more that
    // writes the progress from an older start.
    playButton->RemoveAllOnUpdateMidi();
    playButton->On();
    // The start is taken as the highlight begins, so progress counts from there and not from the
    // song's beginning. With a limit of 10, a song of 30 seconds shows 0.5 after 5 seconds, and
    // one of 4 seconds is full after 4. A length of 0 keeps the progress at 0 and avoids a
    // division by zero.
    playButton->updateMidiDelegate.connect(
        *player, [this, player, start = player->heardTime()](auto* control) {
            const double length = std::min(player->duration(), maxPlayTime);
            control->progress = length > 0 ? float((player->heardTime() - start) / length) : 0;
        });
}

void MusicOptionButton::OnHighlightOff() {
    if (!isReplayingCorrect()) {
        backgroundImage->color = Color();
        colorFrame(AnswerColor::neutral);
    }
    // The size goes back even during a replay of the right answer; only the colours are kept then.
    tween(GetOptionGO()).scaleTo(1, 0.2f);
    if (playButton) playButton->Off();
}

void MusicOptionButton::SetOverrideSprite(Sprite sprite) {
    OptionButton::SetOverrideSprite(std::move(sprite));
    setShown(true);
    setInteractable(true);
}

// An instrument's sound

std::vector<CharacterScript*> InstrumentMusicOptionButton::CharacterList() {
    return Util::GameHelper::FindCharacterScriptsWithTag("Character");
}

void InstrumentMusicOptionButton::AllowTracks(const std::vector<int>& tracks) {
    // All places are set to 0 before copying, so nothing stays from the last round: {3, 5} gives
    // 3, 5 and six zeros. Tracks past the eighth are dropped.
    unmutedCharactersTracks = {};
    std::copy_n(tracks.begin(), std::min(tracks.size(), unmutedCharactersTracks.size()),
                unmutedCharactersTracks.begin());
}

void InstrumentMusicOptionButton::SetupChannels() {
    logInfo("InstrumentMusicOptionButton: SetupChannels");
    const auto players = playersOnStage();
    // Stops at the shorter of the two, so players past the eighth keep the tracks they had.
    for (std::size_t i = 0; i < std::min(players.size(), unmutedCharactersTracks.size()); ++i) {
        // Muting everything first leaves just the one chosen track to be heard, whatever an
        // earlier button had set.
        players[i]->MuteAllTracks();
        players[i]->UnMuteTrack(unmutedCharactersTracks[i]);
    }
}

void InstrumentMusicOptionButton::Play() {
    for (auto* player : playersOnStage()) player->Play();
}

void InstrumentMusicOptionButton::Pause() { std::ranges::for_each(playersOnStage(), &MidiSeqKaraoke::Pause); }

void InstrumentMusicOptionButton::Continue() {
    std::ranges::for_each(playersOnStage(), &MidiSeqKaraoke::Continue);
}

void InstrumentMusicOptionButton::Stop() { std::ranges::for_each(playersOnStage(), &MidiSeqKaraoke::Stop); }

// Its looks

void InstrumentMusicOptionButton::onCreate() {
    // The base comes first, as it fills in the images that the other methods here use.
    MusicOptionButton::onCreate();
    const auto& game = GameManagerScript::instance;
    if (instrumentName && game && game->kelvaroLevel && game->kelvaroLevel->sceneBackgroundIsWhite)
        instrumentName->color = {100 / 255.f, 100 / 255.f, 100 / 255.f, 1};
}

void InstrumentMusicOptionButton::showParts(bool areShown) {
    setShown(areShown);
    if (borderImage) borderImage->setEnabled(areShown);
    if (buttonImage) buttonImage->object().setActive(areShown);
    // Showing the button brings up its play button only where `usePlayButton` allows it, while
    // hiding always takes it away.
    if (playButton) playButton->object().setActive(areShown && usePlayButton);
}

void InstrumentMusicOptionButton::Show() {
    // Asked before `showParts` changes anything, so that a button whose background is already
    // enabled doesn't bounce again.
    if (!backgroundImage->isEnabled()) tween(*this).punchScale(Vec3(0.15f), 0.4f);
    showParts(true);
    if (onClickScript) onClickScript->showInstrumentName();
}

void InstrumentMusicOptionButton::Hide() {
    showParts(false);
    if (!onClickScript) return;
    onClickScript->hideCorrectIndicator();
    onClickScript->hideInstrumentName();
}

void InstrumentMusicOptionButton::cover() {
    if (!questionOverrideSprite || !buttonImage) return;
    // The cover goes into the override and leaves the button's own picture alone, so `uncover`
    // only has to clear it.
    buttonImage->overridePicture = questionOverrideSprite;
    buttonImage->color = AnswerColor::neutral;
}

void InstrumentMusicOptionButton::uncover() {
    if (!buttonImage) return;
    buttonImage->overridePicture = nullptr;
    buttonImage->color = Color();
}

void InstrumentMusicOptionButton::Reset() {
    // Cleared before the check for a click script, since `OnCorrect` and `OnWrong` would pass over
    // a button still marked as answered.
    answered = rightAnswer = false;
    if (!onClickScript) return;
    colorFrame(onClickScript->normalColor);
    onClickScript->hideCorrectIndicator();
    cover();
}

// The part that a tap and the end of a round share: the name and the uncovered picture appear
// either way, the indicator only for the right answer. The frame's colour is left to the callers,
// so only a tapped button gets one.
void InstrumentMusicOptionButton::reveal(bool isRight) {
    if (!onClickScript) return;
    if (isRight) onClickScript->showCorrectIndicator();
    onClickScript->showInstrumentFindName();
    uncover();
}

void InstrumentMusicOptionButton::OnAnswerCorrect() {
    answered = rightAnswer = true;
    nod(true);
    reveal(true);
    if (onClickScript) colorFrame(onClickScript->correctColor);
}

void InstrumentMusicOptionButton::OnAnswerWrong() {
    answered = true;
    nod(false);
    reveal(false);
    if (onClickScript) colorFrame(onClickScript->wrongColor);
}

void InstrumentMusicOptionButton::OnCorrect() {
    // A tapped button was revealed at once by `OnAnswerCorrect`; this catches the right one that
    // nobody chose.
    if (!answered) reveal(true);
}

void InstrumentMusicOptionButton::OnWrong() {
    if (!answered) reveal(false);
}

}  // namespace Kelvaro::SkillGame
