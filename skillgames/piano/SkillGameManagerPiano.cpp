/*
 * Leads the piano game from piece to piece. A round ends the previous run, loads the song and its
 * page of notation, and lets pianoRun begin once that page is there. The run reports back through
 * FinishedPlayingAllNotes(), which moves the progression on and starts the next round, or the end
 * when no piece is left. passTurn() keeps the piano's keys in step with the state of the game.
 */
#include "skillgames/piano/SkillGameManagerPiano.h"

#include "app/startup/KelvaroManager.h"
#include "engine/core/Log.h"
#include "engine/midi/Midi.h"
#include "skillgames/piano/UserTempo.h"
#include "skillgames/round/SkillGameNotationHelper.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(SkillGameManagerPiano);

/// A tablet that is tilted by playing keeps its picture.
void SkillGameManagerPiano::onCreate() { device().allowRotations(false, false, false, false); }

void SkillGameManagerPiano::onDestroy() {
    device().allowRotations(false, false, true, true);
    device().setOrientation(ScreenOrientation::AutoRotation);
    stopDetection();
    band_.set(1);
}

// A piece

void SkillGameManagerPiano::startNewSkillGameRound() {
    // A call still pending from the last piece could otherwise count it twice.
    cancelCalls();
    pianoRun->end();
    // The progression counts from 0: with three pieces, 0 to 2 are played and 3 ends the game,
    // which is won with at least one star.
    if (pianoSkillGameProgression >= pianoSkillGameProgressionTotal)
        return endGame(scoreHandler().starCount > 0);
    gameRound().correctlyGuessedAnswers = 0;
    gameRound().correctOption = {pianoSkillGameProgression};
    passTurn(PianoGameState::Initializing);
    pianoScript->disableAllPianoButtons();
    linkPlayerOptionButtonsToNotationPiano();
    const KelvaroLevelSO* level = gameManagerScript().kelvaroLevel.get();
    setCorrectMidiFileOnCharacter([this] { MainMidi_afterLoading(); }, _isKaraokeGame ? level : nullptr);
    // Both players are needed, since the main song's file stands in where the level has no backing
    // of its own.
    if (backgroundMidiSeqKaraokeScript && mainMidiSeqKaraokeScript)
        backgroundMidiSeqKaraokeScript->Initialize(level && level->pianoBackgroundMidi
                                                       ? level->pianoBackgroundMidi
                                                       : mainMidiSeqKaraokeScript->midiFileTextAsset);
    chooseInstrument();
    showProgression();
    manager().ChangeTempoWithSlider();
}

void SkillGameManagerPiano::MainMidi_afterLoading() {
    const Bar* first = mainMidiSeqKaraokeScript->GetBar(0);
    const bool keepsOwnTempo = KelvaroManager::InAppFablink || KelvaroManager::InGameTovikKaraoke || !first;
    // Speed is a ratio to the tempo of the first bar: a level at 90 and a bar at 120 give 0.75.
    // Without a first bar there is nothing to divide by, and it stays 1.
    speed = speedMultiplier =
        keepsOwnTempo ? 1 : float(FindTempoFromLevel(gameManagerScript().kelvaroLevel.get())) / first->tempo;
}

void SkillGameManagerPiano::loadNotationPiano(int nr, MidiSeqKaraokeScript& player,
                                              Notation::NotationController& nc) {
    mainNotationController = &nc;
    nc.midiSeqKaraokeScript = &player;
    nc.mainMidiTrackNr = mainMidiTrackNr;
    nc.levelType = manager().levelType;
    pianoRun->shapeNotation(nc);
    // The same controller may be loaded again for the next piece. Without this, begin() could be
    // called once for each load so far. The connection is made before the page is shown, so that
    // its signal can't be missed.
    nc.afterLoadingNotationDelegate.disconnect(*this);
    nc.afterLoadingNotationDelegate.connect(*this, [this] { pianoRun->begin(); });
    nc.svgFileName = GetMidiResourePath(nr);
    SkillGameNotationHelper::showPage(nc.svgFileName, nc);
}

/// What the child's keys sound like.
void SkillGameManagerPiano::chooseInstrument() {
    using Util::GameHelper;
    constexpr int steelDrums = 114;
    KelvaroCharacterInstruments instrument = gameManagerScript().mainInstrument;
    // Clapping has no pitch, so outside a clap game the keys need a melody instrument.
    if (instrument == KelvaroCharacterInstruments::Clap && !_isClapGame)
        instrument = KelvaroCharacterInstruments::AcousticGrandPiano;
    if (GameHelper::FindInstrumentType(instrument) == KelvaroCharacterInstrumentType::Melody)
        midi().out.programChange(GameHelper::InstrumentToProgramEnum(instrument), 0);
    else if (_isClapGame && pianoGameType == PianoGameType::PlayAlong)
        midi().out.programChange(steelDrums, 0);
}

void SkillGameManagerPiano::showProgression() {
    const auto& counter = canvasUI().pianoGameText;
    if (!counter) return;
    // The first piece, number 0, is shown as "1/3" when there are three.
    counter->get<Label>()->text =
        fmt::format("{}/{}", pianoSkillGameProgression + 1, pianoSkillGameProgressionTotal);
    canvasUI().pianoGameProgressionCounter = counter->parent();
    counter->parent()->setActive(pianoSkillGameProgressionTotal > 1);
}

void SkillGameManagerPiano::passTurn(PianoGameState next) {
    using enum PianoScript::PianoState;
    // Set first, because IsUserPlaying() below is asked about the new turn.
    pianoGameState = next;
    PianoScript& piano = *pianoScript;
    piano.setPianoState(IsUserPlaying() ? Enabled : Disabled);
    if (piano.rhythmDrumActive)
        IsUserPlaying() ? piano.enableRhythmInstrumentForPlaying()
                        : piano.disableRhythmInstrumentWhileListening();
    else if (next == PianoGameState::PlayingBeforeUser)
        piano.disablePianoWhileListening();
    else
        piano.enablePianoForPlaying();
    onTurnPassed();
}

void SkillGameManagerPiano::SetMidiSpeed(float newSpeed) {
    // Kept even if no song is there yet; a play-along pass hands it on again before it starts.
    speed = newSpeed;
    for (MidiSeqKaraokeScript* song : {mainMidiSeqKaraokeScript.get(), backgroundMidiSeqKaraokeScript.get()})
        if (song) song->SetSpeed(speed);
}

void SkillGameManagerPiano::countPieces(int levelInc) {
    // Going back from the first piece stays at 0. Only a step forward is scored.
    pianoSkillGameProgression = std::max(0, pianoSkillGameProgression + levelInc);
    if (levelInc > 0) scorePiece();
}

void SkillGameManagerPiano::FinishedPlayingAllNotes(int levelInc) {
    // A call that arrives after the end must not score or start another round.
    if (gameRound().gameEnded) return;
    countPieces(levelInc);
    startNewSkillGameRound();
}

// The end

void SkillGameManagerPiano::endGame(bool victory) {
    // Pending calls and routines go first, so that none of them starts something new while the
    // game closes.
    cancelCalls();
    stopRoutines();
    pianoRun->end();
    passTurn(PianoGameState::Finished);
    stopDetection();
    manager().endGame(victory);
}

void SkillGameManagerPiano::stopDetection() {
    // The scene can be torn down before there is a piano or a detector, so both are checked.
    if (pianoScript && pianoScript->pitchDetectDemo) pianoScript->pitchDetectDemo->StopRecording();
}

}  // namespace Kelvaro::SkillGame
