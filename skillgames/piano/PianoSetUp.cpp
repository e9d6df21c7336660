// What the piano game makes of its level and of the player's difficulty.

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/midi/Midi.h"
#include "instruments/detection/SoundDetection.h"
#include "shared/KeyboardCode.h"
#include "skillgames/piano/IPlayYouPlayRun.h"
#include "skillgames/piano/KaraokeRun.h"
#include "skillgames/piano/PlayAlongRun.h"
#include "skillgames/piano/SkillGameManagerPiano.h"
#include "skillgames/piano/UserTempo.h"

using namespace engine;

namespace Kelvaro::SkillGame {

namespace {

void showIfThere(const Ref<SceneObject>& thing, bool isShown) {
    if (thing) thing->setActive(isShown);
}

}  // namespace

// The order matters: readLevel() sets the clap and karaoke flags that the canvas options and
// chooseRun() depend on, and chooseRun() sets the game type that setUpTeacher() reads. Pieces are
// loaded last, when run, keyboard and player are in place.
void SkillGameManagerPiano::setupSkillGame() {
    pianoGameState = PianoGameState::Initializing;
    scoreScript = manager().scoreGOScript;
    manager().twoStarGoal = 3;
    manager().threeStarGoal = 4;
    readLevel();
    showIfThere(canvasUI().pianoSkillGame, true);
    showIfThere(canvasUI().pianoPianoOption, !_isClapGame && !_isKaraokeGame);
    showIfThere(canvasUI().pianoClapOption, _isClapGame);
    showIfThere(canvasUI().pianoKaraokeOption, _isKaraokeGame);
    showIfThere(canvasUI().pianoKaraokeLyricsGO, _isKaraokeGame);
    chooseRun();
    setUpKeyboard();
    setUpTeacher();
    // isHeard() is also true for clap games, which are left out here; this leaves singing and
    // playing an instrument by note recognition.
    if (isHeard() && !_isClapGame) run(makeRoomForOwnInstrument());
    loadPieces(gameManagerScript().currentFolderPath, gameManagerScript().currentFilePath);
}

/// Beside a loud band the microphone couldn't tell the child's notes or voice. Where there is none, the band
/// plays up as soon as the child has been told.
Routine SkillGameManagerPiano::makeRoomForOwnInstrument() {
    constexpr float accompanying = 0.3f;
    const Ref ears = world().find<SoundDetection::SoundDetection>(/*inactiveToo=*/true);
    // Each round fades the band, then waits for the microphone's state to change while nobody
    // speaks. The first round goes to 0.3; if the microphone turns out to be lacking, the next
    // goes to 1, and back to 0.3 once there is one. Without a detector the wait never ends and the
    // band stays at 0.3. The loop has no exit of its own and lasts as long as the routine does.
    for (bool isDeaf = false;; isDeaf = !isDeaf) {
        tween(*this).value(band_.share(), isDeaf ? 1 : accompanying, 0.3f,
                           [this](float share) { band_.set(share); });
        co_await until(
            [=, this] { return ears && ears->lacksMicrophone() != isDeaf && pianoRun->isQuiet(); });
    }
}

void SkillGameManagerPiano::loadPieces(const std::string& folderPath, const std::string& fileName) {
    // Emptied first, so that a folder with fewer pieces doesn't leave earlier ones in the later
    // slots, where they would be counted into the total.
    std::ranges::fill(gameRound().skillGameMidi, nullptr);
    loadAllMidisAndImagesWithPath(folderPath, fileName);
    pianoSkillGameProgression = 0;
    pianoSkillGameProgressionTotal =
        Util::GameHelper::realContentCountOfTextAssetArray(gameRound().skillGameMidi);
}

void SkillGameManagerPiano::readLevel() {
    GameManagerScript& app = gameManagerScript();
    const KelvaroLevelSO* level = app.kelvaroLevel.get();
    usedInstruments = app.usedInstruments;
    instrumentTracksFrom = app.instrumentsFromTrackNr;
    mainMidiTrackNr = level ? level->mainMidiTrackNr : app.mainMidiTrackNr;
    if (Slider* slider = manager().pianoTempoSlider.get()) {  // it is read as per cent
        // The player's tempo as a share of the level's: 90 against 120 gives 75.
        slider->value = 100.f * float(FindUserTempoFromLevel(level, app.GetPlayerDifficulty())) /
                        float(FindTempoFromLevel(level));
        slider->object().hide();
    }
    // Without a level the clap, karaoke and track flags keep the values they had.
    if (!level) return;
    _isClapGame = level->IsClapGame();
    _isKaraokeGame = level->IsKaraokeGame();
    useAllInstrumentTracks = level->useAllInstrumentTracks;
}

void SkillGameManagerPiano::chooseRun() {
    using enum SharedUtil::LevelTypeEnum;
    const auto type = manager().levelType;
    // Every type but these two is played in turns, whatever the level's flags say. The karaoke
    // flag is looked at only after that, so it picks a run just among the play-along types.
    pianoGameType =
        type == typePiano || type == typeKaraokeLS ? PianoGameType::PlayAlong : PianoGameType::IPlayYouPlay;
    logInfo("PianoGameType: {0}", type == typeClapLS      ? "Clap"
                                  : type == typeKaraokeLS ? "Karaoke"
                                  : type == typePiano     ? "PlayAlong"
                                                          : "IPlayYouPlay");
    if (pianoGameType == PianoGameType::IPlayYouPlay) {
        // getOrAdd() takes a run that already stands on this object, so setting up again doesn't
        // pile up components.
        pianoRun = &object().getOrAdd<IPlayYouPlayRun>();
        return;
    }
    if (_isKaraokeGame) {
        pianoRun = &object().getOrAdd<KaraokeRun>();
        return;
    }
    GameManagerScript& app = gameManagerScript();
    const KeyboardCode code{app.currentDifficulty};
    PlayAlongRun& along = object().getOrAdd<PlayAlongRun>();
    pianoRun = &along;
    along.usePlayInSections = _isClapGame || code.isInTurns();
    // A clap game never waits for a missed note. Elsewhere it does for an easy player, or where
    // the keyboard code asks for it.
    along.usePauseOnMissedNote =
        !_isClapGame && (app.GetPlayerDifficulty() == easyPlayer || code.waitsAndClicks());
    along.useMetronome = code.waitsAndClicks();
    if (const KelvaroLevelSO* level = app.kelvaroLevel.get()) {
        along.usePickupBar = level->useCountDown;
        // Filled in the order of the fields in MidiSectionsInfo: size in bars, first bar, last
        // bar, offset in ticks.
        along.sections = {2, level->firstBarNr, level->lastBarNr, level->ticksOffset};
    }
    // Has to follow the assignment above, which would set the size back to 2.
    if (_isClapGame) along.sections.sectionBarSize = 1;
}

void SkillGameManagerPiano::setUpKeyboard() {
    // Comes first, since the rest of this method and later the runs reach the keyboard through
    // pianoScript.
    pianoScript = canvasUI().pianoScriptObject->get<PianoScript>();
    if (_isClapGame || KeyboardCode{gameManagerScript().currentDifficulty}.isDrummed()) {
        pianoScript->showRhythmInstrument();
        pianoScript->allowPianoGameMultiplePresses = true;
    }
    if (noteDurationDisplay)
        pianoScript->onHeldKey.connect(*noteDurationDisplay,
                                       [this](auto* key) { noteDurationDisplay->SetPressedKey(key); });
}

void SkillGameManagerPiano::setUpTeacher() {
    SetupCharacterScripts();
    CharacterScript* teacher = GetMainCharacterScript();
    if (!teacher) return;
    if (mainNotationController) teacher->notationController = mainNotationController.get();
    for (const auto& character : GetCharacterScripts()->items) character->SetClapSkillGame(_isClapGame);
    // The song is played by the teacher's own player, and PianoRun::player() hands this same
    // object to the runs.
    mainMidiSeqKaraokeScript = teacher->midiSeqKaraokeScript();
    MidiSeqKaraokeScript& song = *mainMidiSeqKaraokeScript;
    song.setInstrumentByTrackName = song.useInstrumentTrack = true;
    // Karaoke counts as PlayAlong here and gets the router too; IPlayYouPlayRun::begin() switches
    // it off again for its pieces.
    song.useMidiRouter = pianoGameType == PianoGameType::PlayAlong;
    if (_isKaraokeGame) song.lyricTrack = 0;
    // Clears what may still sound or be set on the MIDI output, so that no held pedal, hanging
    // note or changed controller carries over into this level.
    midi().out.allPedalsOff();
    midi().out.allSoundOff();
    midi().out.resetAllControllers();
}

}  // namespace Kelvaro::SkillGame
