/*
 * Logs the messages that the base class passes on as they are heard, and turns notes into either
 * the first-run game or lit places on a fingerboard. In the game the tune's notes first light the
 * keys. Once the tune has been heard to its end, userStartedPlaying sends further notes to
 * judge(), which compares them with the front of notesPlayedList. The game is won when that list
 * is empty and finishedPlayingSample is set, in whichever order the two come about.
 */
#include "instruments/monitors/KelvaroMidiMonitor.h"

#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"

using namespace engine;

namespace Kelvaro {

REGISTER(KelvaroMidiMonitor);

namespace {

void showPart(const Ref<SceneObject>& part, bool isShown) {
    if (part) part->setActive(isShown);
}

// The text is kept as a bare pointer, so it has to outlive the connection, as a string literal
// does.
auto pedalLogger(const char* what) {
    return [what](MidiPedal pedal, int, int channel) {
        logInfo("Pedal {0} : {1} Channel : {2}", what, EnumNames<MidiPedal>::of(pedal), channel);
    };
}

}  // namespace

void KelvaroMidiMonitor::onCreate() {
    // The base class connects to the MIDI output; without it neither ShortMessageEvent nor
    // splitter_ would get anything to tell.
    MidiOutMonitor::onCreate();
    ShortMessageEvent.connect([this](ShortMessage message) { log(message); });
    // These four switches are read once, here, so a later change has no effect, while log() reads
    // its three at each message.
    if (noteOn)
        splitter_.onNoteOn.connect([this](int note, int volume, int on) { takeNoteOn(note, volume, on); });
    if (noteOff) splitter_.onNoteOff.connect([this](int note, int, int on) { takeNoteOff(note, on); });
    if (pedalOn) splitter_.onPedalOn.connect(pedalLogger("ON"));
    if (pedalOff) splitter_.onPedalOff.connect(pedalLogger("OFF"));
}

void KelvaroMidiMonitor::onDisable() {
    if (!onboardingQuorvanManager) return;
    if (pianoScript) pianoScript->setPianoState(PianoScript::PianoState::Disabled);
    showPart(wrongSound, false);
    showPart(correctSound, false);
}

void KelvaroMidiMonitor::log(const ShortMessage& message) const {
    if (rawMessage)
        logInfo("RawComand : {0}\tCommand : {1}\tChannel : {2}\tData1 : {3}\tData2 : {4}", message.status(),
                int(message.command), message.channel, message.data1, message.data2);
    if (command) logInfo("Command : {0}", int(message.command));
    if (channel) logInfo("Channel : {0}", message.channel);
}

// Notes

void KelvaroMidiMonitor::takeNoteOn(int note, int volume, int onChannel) {
    // Note 52 becomes 0, e2, and note 81 becomes 29, a4, the highest that has a name.
    constexpr int lowE = 52;
    // After the win, or while the piano isn't enabled, notes fall through to the log or the
    // fingerboard even with the game present.
    if (onboardingQuorvanManager && !userFinishedPlayingAllNotes &&
        pianoScript->pianoState() == PianoScript::PianoState::Enabled) {
        userStartedPlaying ? judge(note) : pianoScript->highlightPianoNote(note);
        // The exchange gives back the old value, so the first note of the game sets it up and
        // later ones don't.
        if (!std::exchange(onboardingPianoGameSetup, true)) setUpGame();
    } else if (!showGuitarNotes) {
        logInfo("Note ON : {0} Volume : {1} Channel : {2}", note, volume, onChannel);
    } else if (auto* fingerboard = fingerboardFor(onChannel)) {
        fingerboard->ShowNoteInRange(GuitarNote::noteHeight(note - lowE));
    }
}

void KelvaroMidiMonitor::takeNoteOff(int note, int onChannel) {
    if (onboardingQuorvanManager) {
        pianoScript->SetPianoKeyPressedByNoteNr(note - pianoScript->pianoOffset, false);
        pianoScript->deHighlightAllPianoNotes();
        // The key that is wanted stays lit after the wrong one has come up.
        if (helperArrowPiano && helperArrowPiano->isActive() && !notesPlayedList.empty())
            pointAt(notesPlayedList.front());
    }
    // A note off on this channel darkens the whole fingerboard, not just the note that ended.
    if (auto* fingerboard = fingerboardFor(onChannel)) fingerboard->clearNotes();
}

GuitarNoteHighlighter* KelvaroMidiMonitor::fingerboardFor(int onChannel) {
    if (!showGuitarNotes || onChannel != 1) return nullptr;
    // What is found is kept; as long as there is none, the scene is searched again at the next
    // note.
    if (!guitarNoteHighlighter) guitarNoteHighlighter = world().find<GuitarNoteHighlighter>();
    return guitarNoteHighlighter.get();
}

// The game

/// Only the keys between the tune's lowest and highest note answer.
void KelvaroMidiMonitor::setUpGame() {
    auto range = midiSeqKaraokeScript->FindNoteRangeForTrack(0);
    // Notes still to be played widen the range, so that each of them gets a key that answers even
    // if track 0 doesn't reach it.
    for (int note : notesPlayedList) range.AddValue(note);
    pianoScript->adjustKeyboardToRange(range);
    for (int note = range.Minimum; note <= range.Maximum; ++note) pianoScript->enablePianoNote(note);
    midiSeqKaraokeScript->OnFinished.connect(*this, [this] {
        // The tune's last note isn't to be taken for the child's.
        midiSeqKaraokeScript->whenHeard(0, [self = Ref<KelvaroMidiMonitor>(this)] {
            if (!self) return;
            self->userStartsPlaying();
            self->finishedPlaying();
        });
    });
}

void KelvaroMidiMonitor::judge(int note) {
    // A stroke that is turned down here counts as neither right nor wrong.
    if (!strokes_.begin(note, audio().now(), /*inAnyOctave=*/false)) return;
    // With 60, 62 in the list, playing 62 first is wrong and leaves the list alone; playing 60
    // takes it off and makes 62 the next.
    if (!notesPlayedList.empty() && note != notesPlayedList.front()) {
        // Hiding it first lets it sound again if the last wrong note left it shown.
        showPart(wrongSound, false);
        showPart(wrongSound, true);
        return pointAt(notesPlayedList.front());
    }
    if (!notesPlayedList.empty()) notesPlayedList.erase(notesPlayedList.begin());
    // A hidden arrow also keeps takeNoteOff() from lighting the next key as a hint.
    showPart(helperArrowPiano, false);
    if (notesPlayedList.empty() && finishedPlayingSample) userSuccessFullyFinishedAllNotes();
}

void KelvaroMidiMonitor::pointAt(int note) {
    pianoScript->highlightPianoNote(note);
    showPart(helperArrowPiano, true);
    // For a note without a key the arrow stays where it was.
    if (auto* key = pianoScript->GetPianoKeyScriptByPitch(note); key && helperArrowPiano)
        helperArrowPiano->transform.setPosition(key->getPianoKeyTopCenterInWorld(0.5f));
}

void KelvaroMidiMonitor::finishedPlaying() {
    finishedPlayingSample = true;
    showPart(keyboardOverlay, false);
    // The list can already be empty as the tune ends; judge() covers the case where the last note
    // comes later.
    if (notesPlayedList.empty()) userSuccessFullyFinishedAllNotes();
}

void KelvaroMidiMonitor::userSuccessFullyFinishedAllNotes() {
    // From here on takeNoteOn() no longer judges notes.
    userFinishedPlayingAllNotes = true;
    pianoScript->setPianoState(PianoScript::PianoState::Disabled);
    showPart(correctSound, true);
    if (isActiveAndEnabled()) onAllNotesPlayed();
}

}  // namespace Kelvaro
