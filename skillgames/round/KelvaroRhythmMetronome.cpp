/*
 * Shows and sounds the beat through two independent components. One copies a template dot for each
 * beat of the bar and swaps the dots' pictures as the count moves on; the other answers the time
 * keeper's beats with percussion notes.
 */
#include "skillgames/round/KelvaroRhythmMetronome.h"

#include "engine/midi/GeneralMidi.h"
#include "engine/midi/Midi.h"
#include "engine/scene/World.h"

using namespace engine;

namespace Kelvaro {

REGISTER(KelvaroRhythmMetronome);
REGISTER(BeatClick);

void KelvaroRhythmMetronome::setupMetronome(int timeSignatureNumerator) {
    // Old dots go first, so a new time signature doesn't add to the former row.
    object().clear();
    metronomeCircle.clear();
    for (int beat = 0; beat < timeSignatureNumerator; ++beat) {
        SceneObject& dot = world().copy(*metronomeCircleObject, &object());
        dot.show();
        metronomeCircle.emplace_back(dot.get<Image>());
    }
    object().show();
}

void KelvaroRhythmMetronome::updateStatus(int tick) {
    const int count = int(metronomeCircle.size());
    // In a bar of 4, tick 3 fills three dots, while 0 or 5 empties the row.
    for (int i = 0; i < count; ++i)
        if (metronomeCircle[i])
            metronomeCircle[i]->picture = i < tick && tick <= count ? circleFull : circleEmpty;
}

void BeatClick::onCreate() {
    midi().out.prepare(GeneralMidi::percussionKit);
    midi().timeKeeper.onBeat.connect(*this, [this](int beat, int, int) {
        constexpr int highBlock = 76, lowBlock = 77;
        const TimeKeeper& keeper = midi().timeKeeper;
        MidiOut& out = midi().out;
        // Lowered for the click alone, then put back as it was found.
        const bool wasTelling = std::exchange(out.fireMidiOutEvents, false);
        const int velocity = beat == 1 ? keeper.downBeatVolume : keeper.upBeatVolume;
        out.noteOn(beat == 1 ? highBlock : lowBlock, int(loudness * float(velocity)), percussionChannel,
                   keeper.beatAgo);
        out.fireMidiOutEvents = wasTelling;
    });
}

}  // namespace Kelvaro
