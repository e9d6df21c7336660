#pragma once

#include <unordered_map>

#include "engine/graphics/shapes/ParticleEffect.h"
#include "engine/ui/Image.h"
#include "playalong/karaoke/FreqSpans.h"
#include "playalong/karaoke/KaraokeLyrics.h"

namespace Kelvaro::Notation {

/// Makes a karaoke game of a notation: bars in place of its notes, a marker for the voice, the words
/// (through the `KaraokeLyrics` beside it) and the score. README.md has the order of the calls.
class KaraokeController final : public engine::Component, public PitchLanes {
public:
    /// The points of a song that is sung all right.
    static constexpr int MaxScore = 100000;

    Ref<engine::Image> pitchHeightCenter;       // the marker
    Ref<engine::ParticleEffect> pitchHeightPS;  // plays while the voice is right
    Ref<engine::Label> songNameText, finalScoreText;
    float vocalsVolume = 0.2f, musicVolume = 0.5f;
    float audioOffset = 0.125f;  // seconds of the recordings that lie before the song's start
    bool useFadeOut = true, usePS = true;
    bool useTicksLine = false;  // for developers: draws how far the voice's recording is off the song

    PitchHeightType pitchHeight = PitchHeightType::None;  // the lane that is to be sung in
    bool gameEnded = false;

    // Mean scores from 0 to 1: of the notes that have one, and of all.
    float freqSpanTotalHitScore = 0, freqSpanTotalScore = 0;
    bool freqSpanScoreChanged = false;  // whoever shows them clears it

    /// Hides the page that it has loaded, and makes a bar of each note that sounds.
    void SetNotationController(NotationController& controller);
    /// Counts from the player's next load.
    static void PrepareKaraoke(MidiSeqKaraokeScript& player);
    /// Before it plays.
    void SetupKaraoke(double delaytime = 0);
    void EndKaraoke();

    /// None for a note without a bar.
    KaraokeNote* karaokeNoteOf(const Note* note) const;
    void CalculateScores();
    int points() const { return int(std::nearbyint(freqSpanTotalScore * MaxScore)); }
    /// Half-way to the next word.
    void ChangePitchHeight(PitchHeightType lane, float nextWordDuration);
    void setupSongName(const std::string& songName);
    /// Of the recordings as they sound now: the mean of their newest samples.
    float GetMidiVocalsCurrentVolume() const;
    float GetMidiMusicCurrentVolume() const;

    void onCreate() override;
    void onStart() override { SetupSongSettings(); }
    void onLateFrame() override;

    FIELDS(pitchHeightCenter, pitchHeightPS, songNameText, finalScoreText, vocalsVolume, musicVolume,
           audioOffset, useFadeOut, usePS, useTicksLine)

private:
    MidiSeqKaraokeScript* midiSeq() const;
    void SetupSongSettings();
    void CreateKaraokeNoteFromNote(const Note& note);
    void UpdateVisiblePitch(const FreqSpan& span);
    void AddTicks();

    Ref<NotationController> notationController_;
    Ref<FreqSpans> freqSpans_;
    Ref<SceneObject> karaokePanel_;
    std::unordered_map<const Note*, Ref<KaraokeNote>> karaokeNotes_;  // the keys are never followed
    Ref<engine::LineStrip> ticksLine_;
    bool isSparkling_ = false;
};

}  // namespace Kelvaro::Notation
