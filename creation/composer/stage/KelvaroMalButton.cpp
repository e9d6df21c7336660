#include "creation/composer/stage/Kelvaromal.h"
#include "engine/core/Log.h"
#include "engine/midi/Midi.h"
#include "engine/midi/MidiSong.h"

namespace Kelvaro {

/// Has the selected musician show what it can do, while the loop rests. The song ends when the loop starts,
/// another musician is selected, or this button is tapped again or hidden. Then the loop goes on as before.
class KelvaroMalButton : public engine::Component {
public:
    engine::Ref<Kelvaromal> kelvaromal;
    std::shared_ptr<engine::MidiSong> midiFile;

    void setMidiOnChracter() {
        if (performer_) return endSong();
        if (!midiFile) return engine::logInfo("Missing Midi file");
        performer_ = player().selectedCharacter();
        if (!performer_) return engine::logInfo("Character is null");
        before_ = player().performPlayerState;
        player().hardStop();
        performer_->characterIsSelected = false;  // or it would leave its part to the child
        MidiSeqKaraokeScript& song = *performer_->midiSeqKaraokeScript();
        song.Initialize(midiFile);
        song.OnFinished.connect(*this, [this] { hasFinished_ = true; });
        song.Play();
    }

    void onFrame() override {
        if (hasFinished_ || player().isRunning() || player().selectedCharacter() != performer_.get())
            endSong();
    }
    void onDisable() override { endSong(); }

    FIELDS(kelvaromal, midiFile)
    OPERATIONS(setMidiOnChracter)

private:
    using State = KelvaroPerformPlayer::State;

    KelvaroPerformPlayer& player() const { return *kelvaromal->kelvaroPerform; }

    void endSong() {
        hasFinished_ = false;
        const State before = std::exchange(before_, State::Stopped);
        silence(std::exchange(performer_, nullptr).get());
        if (before != State::Stopped && !player().isRunning()) player().enter(before);
    }

    void silence(CharacterScript* performer) {
        if (!performer) return;
        performer->midiSeqKaraokeScript()->OnFinished.disconnect(*this);
        performer->midiSeqKaraokeScript()->Stop();
        engine::midi().out.resetChannels();  // the loop plays on them, as loud as its sliders say
        performer->characterIsSelected = player().selectedCharacter() == performer;
    }

    engine::Ref<CharacterScript> performer_;
    State before_ = State::Stopped;
    bool hasFinished_ = false;
};

REGISTER(KelvaroMalButton);

}  // namespace Kelvaro
