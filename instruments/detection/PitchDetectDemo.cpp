/*
 * Turns what the microphone hears into presses on the piano or pitches on the notation, by the
 * route that detectionType selects. Pitch records queue up until onFrame, which passes them to
 * midiKeys one by one and sends the keys that qualify, or in karaoke hands rested pitches to
 * sungPitches. Claps come from the recorder's levels through the monitor and wait for the next
 * frame. SetupDetection finds the piano and picks the route.
 */
#include "instruments/detection/PitchDetectDemo.h"

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "instruments/detection/SoundDetection.h"
#include "instruments/listening/MicrophoneFeed.h"

using namespace engine;

namespace Kelvaro {

REGISTER(PitchDetectDemo);

namespace {

using Switches = SoundDetection::SoundDetection;

constexpr double recordSeconds = 368. / Mixer::rate;  // the tracker's step

}  // namespace

// Starting and stopping

PitchDetectDemo::DetectionType PitchDetectDemo::FindDectionType() const {
    // Karaoke is asked first, so forceClap doesn't change it. Without a piano the answer is PITCH,
    // unless claps are forced.
    if (pianoScript && pianoScript->IsKaraokeGame()) return DetectionType::KARAOKE;
    const bool claps = Switches::forceClap || (pianoScript && pianoScript->IsClapGame());
    return claps ? DetectionType::CLAP : DetectionType::PITCH;
}

void PitchDetectDemo::SetupDetection() {
    if (!pianoScript) pianoScript = world().find<PianoScript>(/*inactiveToo=*/true);
    if (pianoScript) pianoScript->pitchDetectDemo = this;
    useLog |= Switches::inputDebug;
    Setup_Clap();
    detectionType = FindDectionType();
    if (detectionType == DetectionType::CLAP) {
        if (game()) game()->acceptAnyNote();
        StartClapRecording();
    } else if (pianoScript) {
        pianoScript->allowPianoGameMultiplePresses = true;
    }
}

void PitchDetectDemo::StopMicRecording() {
    if (microphoneFeed) microphoneFeed->StopMicRecording();
}

void PitchDetectDemo::StopRecording() {
    // With no type set, onFrame still empties the queue but sends nothing more; takeRecords lets
    // go of the keys once the feed has stopped.
    detectionType = DetectionType::NONE;
    StopMicRecording();
    if (rec) rec->StopRecording();
}

void PitchDetectDemo::onFrame() {
    takeRecords();
    if (detectionType == DetectionType::CLAP) stepClap();
}

int PitchDetectDemo::strengthOf(double volume) const {
    // With the lowest at -25, -10.4 dB gives 15, -40 gives 0 and anything above 0 gives 25. The
    // lowest must not exceed 0, or the clamp has no valid range.
    return int(std::clamp(volume, double(lowestSoundVolume), 0.)) - lowestSoundVolume;
}

void PitchDetectDemo::pressOnPiano(int index, double age) {
    pianoScript->playPianoNote(index, /*midiOut=*/false, {KeyPress::By::Microphone, age});
}

// Pitches

double PitchDetectDemo::soundTime() const { return lastPitchRecord.RecordIndex * recordSeconds; }

int PitchDetectDemo::FindPitchRecordVolumeStrength(const Pitch::PitchRecord& record) const {
    return record.MidiNote == 0 ? 0 : strengthOf(record.EstimatedRawVolume);
}

/// A long frame is taken in several steps, lest a short note begins and ends unseen within it.
void PitchDetectDemo::takeRecords() {
    constexpr std::size_t mostInOneStep = 4;
    const auto records = std::exchange(arrived_, {});
    const bool findsKeys = detectionType == DetectionType::PITCH || detectionType == DetectionType::VOCAL;
    for (std::size_t taken = 1; taken <= records.size(); ++taken) {
        // soundTime reads this record, so it is set first. Silent keys are released before the
        // hit, or a note that returns after a gap would prolong the old press.
        lastPitchRecord = records[taken - 1];
        if (findsKeys) releaseSilentKeys();
        if (findsKeys && lastPitchRecord.MidiNote != 0) CheckPitchRecord(lastPitchRecord);
        if (lastPitchRecord.MidiNote != 0)
            restingPitch_.hear(lastPitchRecord.MidiNote - lastPitchRecord.MidiCents / 100., soundTime());
        const std::size_t later = records.size() - taken;
        // The newest record always ends a step: ten records make steps of two, four and four, with
        // eight, four and none left to come.
        if (later % mostInOneStep != 0) continue;
        const double ago = double(later) * recordSeconds + hearingDelay;
        if (findsKeys) stepPitch(ago);
        if (detectionType == DetectionType::KARAOKE) stepKaraoke(ago);
    }
    // Keys time out only as records arrive, so a stopped feed would leave them down.
    if (microphoneFeed && !microphoneFeed->IsRecording())
        for (MidiKey& key : midiKeys) release(key);
}

void PitchDetectDemo::CheckPitchRecord(const Pitch::PitchRecord& record) {
    const bool logs = Switches::inputDebug && useLog;
    const int strength = FindPitchRecordVolumeStrength(record);
    const float volume = record.EstimatedRawVolume;
    if (logs)
        logInfo("Midi Note: {0} RawVol: {1} Vol: {2}\n{3}", record.MidiNote, volume, strength,
                record.ToString());
    // A record that is filtered out doesn't renew its key, which then comes up after holdSeconds.
    // With a minimum of 10 and a lowest volume of -25, -16 dB gives 9 and is dropped.
    if (filterMinMidiVolumeStrength && strength < minMidiVolumeStrength) {
        if (logs) logInfo("Midi Note Vol Filter: {0} < {1}", strength, minMidiVolumeStrength);
    } else if (filterMinMidiRawVolume && volume < minMidiRawVolume) {
        if (logs) logInfo("Midi Note RawVol Filter: {0} < {1}", volume, minMidiRawVolume);
    } else {
        midiKeys.hit(record, soundTime());
    }
}

/// With each record, or a note that is soon played again would go on. Keys come up in anybody's turn, or
/// what was heard before would count as the child's first note.
void PitchDetectDemo::releaseSilentKeys() {
    for (MidiKey& key : midiKeys)
        if (key.isPressed && soundTime() - key.lastPressTime > MidiKeys::holdSeconds) release(key);
}

void PitchDetectDemo::stepPitch(double ago) {
    // Hits still gather in midiKeys outside the turn, unsent. Past this line there is a game, and
    // so a piano, which send relies on.
    if (!IsUserPlaying()) return;
    for (MidiKey& key : midiKeys) {
        // A stroke goes out at once, even if the key hasn't been held long enough yet.
        if (key.forceStopAndPlay) {
            send(key, ago);
        } else if (!key.pressSent && key.isHeld()) {
            // At most one newly held note goes out in a step, the lowest first; another waits for
            // the next step.
            return send(key, ago);
        } else if (key.pressSent && !key.isTone && key.steadyDuration() > MidiKeys::toneSeconds) {
            // The game is told once for each press, and only of a key that the piano already has.
            // Reset clears the mark.
            key.isTone = true;
            game()->toneHeld(key.noteNr);
        }
    }
    if (sungPitches)
        sungPitches->AddShowNoteHeightFreqSpan(lastPitchRecord.MidiNote, lastPitchRecord.MidiCents, 0);
}

void PitchDetectDemo::send(MidiKey& key, double ago) {
    const int index = key.noteNr - pianoScript->pianoOffset;
    if (useLog) logInfo("Play note: {0} after {1}", key.noteNr, key.realPressDuration() * 1000);
    key.forceStopAndPlay = false;
    // A key that already sounds comes up first, so that the piano gets a second stroke.
    if (std::exchange(key.pressSent, true)) pianoScript->stopPianoNote(index, /*midiOut=*/false);
    // A note that began at 2.00 and is sent at 2.07, with ago at 0.03, is 0.125 seconds old.
    pressOnPiano(index, ago + onsetDelay + soundTime() - key.attackTime);
}

void PitchDetectDemo::release(MidiKey& key) {
    if (key.pressSent && pianoScript) {
        if (useLog) logInfo("Stopping Note: ({0}) dur: {1}", key.noteNr, key.realPressDuration());
        pianoScript->stopPianoNote(key.noteNr - pianoScript->pianoOffset, /*midiOut=*/false);
    }
    key.Reset();
}

void PitchDetectDemo::stepKaraoke(double ago) {
    if (!IsUserPlaying() || !sungPitches || lastPitchRecord.MidiNote == 0) return;
    const auto songTime = sungPitches->songTime(ago);
    // A time of 0 would mean now to sungPitches, so nothing from before the song may get through.
    if (!songTime || *songTime <= 0) return;
    // Pitches that were held back come with their own times: on a new pitch, steps at 5.00 and
    // 5.02 yield nothing, and one at 5.05 yields all three.
    for (const auto& [note, cents, time] :
         restingPitch_.take({lastPitchRecord.MidiNote, lastPitchRecord.MidiCents, *songTime}))
        sungPitches->AddShowNoteHeightFreqSpan(note, cents, time);
}

// Claps

void PitchDetectDemo::Setup_Clap() {
    logInfo("Setup_Clap");
    logClapEvents.clear();
    if (rec) return;
    rec = std::make_shared<SoundDetection::SoundRecorder>();
    rec->Setup();
    rec->VolumeChanged.connect(*this, [this](const auto& level) { OnVolumeChanged(level); });
    mon = &object().add<SoundDetection::VolumeMonitor>().Initialize(100, -0.1, -20, 1000, 1000);
    mon->ClapHandle.connect(*this, [this](const auto& clap) { OnClapReceived(clap); });
}

std::string PitchDetectDemo::SelectedRecordingDeviceName() const {
    return useDefaultRecordingDevice && rec ? rec->defaultRecordingDeviceName : customRecordingDeviceName;
}

void PitchDetectDemo::ToggleRecording() {
    if (!IsClapRecording()) StartClapRecording();
}

void PitchDetectDemo::StartClapRecording() {
    logInfo("StartClapRecording");
    if (!rec) Setup_Clap();
    if (!game()) logInfo(pianoScript ? "Missing pianoscript manager" : "Missing pianoscript");
    // Set before the return below: stepClap runs only for this type, and it is what tries again
    // once the feed records.
    detectionType = DetectionType::CLAP;
    if (microphoneFeed) {
        // The feed comes first: only what goes through it is rid of the app's own sound.
        if (!microphoneFeed->IsRecording()) microphoneFeed->StartMicRecording();
        if (!microphoneFeed->IsRecording()) return;
        rec->SetRecordingDevice(*microphoneFeed->recordingDevice());
    }
    rec->SetRecordingDevice(SelectedRecordingDeviceName());
    if (!rec->IsRecording())
        rec->SetBufferProperties(bufferDurationMS / 1000., volumeWindowDurationMS / 1000.);
    mon->silenceThreshold = silenceThreshold;
    mon->SetClapThreshold(clapThreshold);
    mon->softestClap = silenceThreshold;
    mon->risingEdgeThresholdInMilliSeconds = risingEdgeThresholdMS;
    mon->maximumDelayBetweenConsecutiveClapsInMilliSeconds = maxConsecutiveClapsDelayMS;
    mon->Flush();
    rec->StartRecording();
}

void PitchDetectDemo::OnVolumeChanged(const SoundDetection::VolumeChangedEvent& level) {
    mon->SetCurrentVolume(level.volume, level.elapsedMilliSeconds);
    volumeStrength = strengthOf(level.volume);
}

void PitchDetectDemo::OnClapReceived(const SoundDetection::ClapEvent& clap) {
    // Only noted here; stepClap presses the key. A second clap before that frame replaces the
    // first, so both make one press.
    clapDetected_ = clap.elapsedMilliSeconds;
    logClapEvents.push_back(clap);
    if (std::ssize(logClapEvents) > maxLogClapEvents) logClapEvents.pop_front();
}

/// A clap is a press for one frame. One outside the child's turn isn't saved up for it.
void PitchDetectDemo::stepClap() {
    if (microphoneFeed && microphoneFeed->IsRecording()) ToggleRecording();  // it may have come late
    // The last clap's key comes up first, even when the turn is over, so that claps in successive
    // frames stay separate strokes.
    if (std::exchange(lastClapDetected_, false) && pianoScript) pianoScript->stopPianoNote(0);
    const auto clap = std::exchange(clapDetected_, std::nullopt);
    if (!clap || !IsUserPlaying()) return;
    if (useLog) logInfo("PlayClap");
    // With the clock at 10300 ms, a clap at 10200 and a window of 0.2 seconds, the press is 0.2
    // seconds old.
    lastClapDetected_ = true;
    // It fell somewhere in its window.
    pressOnPiano(
        0, double(rec->elapsedMilliSeconds() - *clap) / 1000 + rec->volumeWindowDurationInSeconds() / 2);
}

}  // namespace Kelvaro
