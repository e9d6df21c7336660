#pragma once

#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "playalong/karaoke/KaraokeSentencePlane.h"
#include "playalong/karaoke/KaraokeWords.h"

namespace Kelvaro::Notation {

/// Follows a song's words: each turns white as it is heard, and once a line's last one has been held a ball
/// runs out to the right and comes back from the left to the next line.
class KaraokeLyrics final : public engine::Component, public KaraokeWords {
public:
    engine::Ref<KaraokeSentencePlane> karaokeSentencePlane;
    engine::Ref<engine::SceneObject> ballGO2;
    int lineNr = -1;  // that was last changed to
    /// The lane of the word that is coming, and the seconds until it does.
    engine::Event<PitchHeightType, float> onNextLane;

    /// The words come `delaytime` seconds later than the song has them.
    void follow(MidiSeqKaraokeScript& player, int melodyTrackNr, double delaytime);
    void ChangeSentence(int nextLineNr, float nextWordDuration);

    FIELDS(karaokeSentencePlane, ballGO2)

private:
    void ShowFirstSentence();
    void OnMidiWord();
    engine::Routine ColorWord(int wordNr);
    std::pair<double, double> timesAfter(const WordData& word, const WordData& next) const;

    engine::Ref<MidiSeqKaraokeScript> midiSeq_;
    double delaytime_ = 0;
    engine::Tween sentenceChangeTweener_;
};

}  // namespace Kelvaro::Notation
