#pragma once

#include "courses/scoreboard/ISungGame.h"
#include "engine/audio/Audio.h"
#include "playalong/hits/NoteDurationDisplay.h"
#include "skillgames/piano/HitScoreDisplay.h"
#include "skillgames/piano/PianoRun.h"
#include "skillgames/round/SkillGameManagerBase.h"

namespace Kelvaro::SkillGame {

enum class PianoGameType { Unknown, IPlayYouPlay, PlayAlong };

enum class PianoGameState {
    Unknown,
    Initializing,       // also between two turns
    PlayingBeforeUser,  // the teacher plays
    UserPlaying,
    Finished,
};

/// The game of playing, clapping or singing from notes. It sets a level up, loads piece after piece and
/// gives the stars; how a piece is played is its `PianoRun`'s affair. See README.md.
class SkillGameManagerPiano final : public SkillGameManagerBase,
                                    public IPianoSkillGame,
                                    public IPianoGame,
                                    public ISungGame {
public:
    // As the scene has them.
    engine::Ref<Notation::NotationController> mainNotationController;  // none: the teacher is given one
    engine::Ref<MidiSeqKaraokeScript> backgroundMidiSeqKaraokeScript;  // or none
    engine::Ref<Notation::NoteDurationDisplay> noteDurationDisplay;    // or none
    bool useCharacter = false;                                         // the musicians cheer
    bool useReplay = false;  // after a wrong key the teacher plays the piece again
    bool useHints = true;    // the wanted key lights up
    bool useAnyNoteCorrect = false, useAnyOctCorrect = true;  // in playing along

    // From the level.
    PianoGameType pianoGameType = PianoGameType::IPlayYouPlay;
    bool _isClapGame = false, _isKaraokeGame = false;
    int mainMidiTrackNr = 1;  // the child's
    bool useAllInstrumentTracks = false;
    std::vector<KelvaroCharacterInstruments> usedInstruments;  // else these accompany
    int instrumentTracksFrom = 2;

    // Found as it is set up.
    engine::Ref<PianoScript> pianoScript;
    engine::Ref<MidiSeqKaraokeScript> mainMidiSeqKaraokeScript;  // the teacher's
    engine::Ref<Kelvaro::scoreScript> scoreScript;
    engine::Ref<PianoRun> pianoRun;

    // The level.

    int pianoSkillGameProgression = 0,
        pianoSkillGameProgressionTotal = 1;  // the piece, and how many there are

    void setupSkillGame() override;
    void loadPieces(const std::string& folderPath, const std::string& fileName);
    void startSkillGame() override { startNewSkillGameRound(); }
    /// The present piece, or the end where none is left.
    void startNewSkillGameRound() override;
    void nextRound() override {}
    void loadNotationPiano(int nr, MidiSeqKaraokeScript& player, Notation::NotationController& nc) override;
    /// What they are worth is the child's from then on.
    void countPieces(int levelInc);
    /// Goes on by so many pieces.
    void FinishedPlayingAllNotes(int levelInc);
    void ReplaySection() { FinishedPlayingAllNotes(0); }
    void endGame(bool victory) override;

    // Turns.

    PianoGameState pianoGameState = PianoGameState::Unknown;
    engine::Event<> onTurnPassed;
    engine::Event<> onTeacherDone;  // at its own pace the child begins once nobody speaks any more

    /// Also locks or frees the keyboard.
    void passTurn(PianoGameState next);
    bool IsUserPlaying() const { return pianoGameState == PianoGameState::UserPlaying; }

    // Tempo. All changes of pace reach the songs as their speed.

    float speed = 1;
    float speedMultiplier = 1;  // brings the piece to the level's tempo

    void SetMidiSpeed(float newSpeed);
    float currentSpeed() const override { return speed; }
    void overrideSpeedByShare(float share) override { SetMidiSpeed(speedMultiplier * share); }

    // The keyboard: PianoKeys.cpp

    /// Seconds by which a played note comes late, as through a microphone. The hit window waits as long.
    float hearingDelay = 0;

    bool IsClapGame() const override { return _isClapGame; }
    bool IsKaraokeGame() const override { return _isKaraokeGame; }
    bool isPlayersTurn() const override { return IsUserPlaying(); }
    /// Claps and songs always; notes where the player has chosen so.
    bool isHeard() const override;
    bool takesAnyOctave() const override;
    CharacterScript* mainCharacter() const override { return GetMainCharacterScript(); }
    int getNextPianoNoteToPlay() override;
    std::optional<NoteToPlay> FindNextPianoNoteAsNoteToPlay() override;
    void acceptAnyNote() override { useAnyNoteCorrect = true; }
    void notePlayed(int note, float duration) override;
    void noteReleased(int note, float duration) override;
    void toneHeld(int note) override;
    void struckInVain() override;
    void MidiOutMonitorNoteOn(int note, int volume, int channel) override;
    void MidiOutMonitorNoteOff(int note, int volume, int channel) override;

    // The score: PianoScore.cpp

    int _correctNoteCount = 0, _wrongNoteCount = 0, _missedNoteCount = 0;  // of the whole level
    int strayStrokeCount = 0;  // claps beyond the written ones; each takes a right one back

    StarLimits starLimits() const {
        return _isKaraokeGame ? StarLimits{{0.25f, 0.4f, 0.7f}} : StarLimits{{0.5f, 0.75f, 0.9f}};
    }
    std::optional<JLevelProgress> singing() const override;
    /// From the counts.
    void UpdateNoteHitScoreCount(bool useStars);
    /// Each call brings one point at most towards the star that `score`, from 0 to 1, has reached.
    void UpdateNoteHitScoreCount(float score, bool useStars, const std::string& scoreText);
    void wrongKey();
    void addScore() override;
    void letCharactersReact(bool wasRight);

    void onCreate() override;
    void onDestroy() override;

    FIELDS(mainNotationController, backgroundMidiSeqKaraokeScript, noteDurationDisplay, useCharacter,
           useReplay, useHints, useAnyNoteCorrect, useAnyOctCorrect, _isKaraokeGame, scoreScript)
    OPERATIONS(ReplaySection)

private:
    // PianoSetUp.cpp
    void readLevel();
    void chooseRun();
    void setUpKeyboard();
    void setUpTeacher();
    engine::Routine makeRoomForOwnInstrument();

    // SkillGameManagerPiano.cpp
    void MainMidi_afterLoading();
    void chooseInstrument();
    void showProgression();
    void stopDetection();

    // PianoScore.cpp
    int totalNoteCount() const;
    void scorePiece();
    void settleStars();

    engine::VolumeHold band_{engine::AudioGroup::Music};  // beside the child's own instrument
    HitScoreDisplay hitScore_;
    Notation::Ticks latestPlayed_ = -1;  // where the latest right note is written
    int shownStars_ = 0;
};

}  // namespace Kelvaro::SkillGame
