/*
 * Makes a short test song and a stage whose song player can be watched. The constructor connects
 * the player's events to `listenTo`, which notes them as text, and the MIDI output to `take`,
 * which follows the keys. `load` and `pass` move the engine's time on, and `told` and `notes` hand
 * over what has gathered and leave the lists empty.
 */
#include "tests/instruments/Bandstand.h"

#include <fmt/ranges.h>

using namespace engine;
using namespace Kelvaro;

MidiFile scaleSong() {
    MidiTrack tune{MidiEvent::meta(0, MidiMeta::InstrumentName, "DrawbarOrgan")};
    const char* words[]{"A title", "\\one ", "two ", "three.", "/four ", "five ", "six ", "seven"};
    for (int beat = 0; int note : {60, 62, 64, 65, 67, 69, 71, 72}) {
        tune.push_back(MidiEvent::meta(480 * beat, MidiMeta::Lyric, words[beat]));
        tune.push_back(MidiEvent::noteOn(480 * beat, 1, note, 100));
        // The increment sits here because the lyric and the note-on need the old beat. Each note
        // ends on the tick where the next begins: 0 to 480, 480 to 960.
        tune.push_back(MidiEvent::noteOff(480 * ++beat, 1, note));
    }
    return {480, {{MidiEvent::tempoChange(0, 500'000), MidiEvent::timeSignature(0, 4, 2)}, tune}};
}

namespace {

// Trailing spaces of sung text are cut, so "two " becomes " two". Text of nothing but spaces gives
// npos, and npos + 1 is 0, so nothing is left of it.
template <class T>
std::string describe(const T& argument) {
    if constexpr (std::is_base_of_v<MidiText, T>)
        return " " + argument.text.substr(0, argument.text.find_last_not_of(' ') + 1);
    else
        return " " + detail::logText("{0}", argument);
}

}  // namespace

// Both arguments are pieces of JSON without outer commas; the commas are added here where a piece
// isn't empty.
Bandstand::Bandstand(const std::string& settings, const std::string& beside)
    : Stage(fmt::format(R"([{{"name": "Player", {1} "MidiSeqKaraokeScript": {{
                "setInstrumentByTrackName": true, "useInstrumentTrack": true {0}}}}}])",
                        settings.empty() ? "" : "," + settings, beside.empty() ? "" : beside + ","),
            64, 64),
      player(the<MidiSeqKaraokeScript>()) {
    listenTo(player.OnMidiLoaded, "loaded");
    listenTo(player.OnMidiLoadFailed, "failed");
    listenTo(player.OnInitialized, "initialized");
    listenTo(player.OnPlay, "play");
    listenTo(player.OnResume, "resume");
    listenTo(player.OnPause, "pause");
    listenTo(player.OnFinished, "finished");
    listenTo(player.OnStop, "stop");
    listenTo(player.OnSeek, "seek");
    listenTo(player.OnTempoChange, "tempo");
    listenTo(player.OnPickUpBar, "count-in");
    listenTo(player.OnPickupBarBegin, "begin");
    listenTo(player.OnPickupBarChange, "count");
    listenTo(player.OnPickupBarEnd, "counted");
    listenTo(player.OnRepeat, "repeat");
    listenTo(player.OnBarSelectionEnd, "bars-end");
    listenTo(player.OnTicksSelectionEnd, "ticks-end");
    listenTo(player.OnSentence, "sentence");
    listenTo(midi().timeKeeper.onBeat, "beat");
    midi().out.onMessage.connect([this](ShortMessage message) { take(message); });
}

template <class Event>
void Bandstand::listenTo(Event& event, const std::string& name) {
    event.connect([this, name](const auto&... arguments) {
        // Noted before `inside` is called, so a callback that asks `told` finds this event too.
        told_.push_back((name + ... + describe(arguments)));
        if (inside) inside(name);
    });
}

// Keeps key numbers without their channels, so a note-off lets go of that key wherever it was
// played.
void Bandstand::take(const ShortMessage& message) {
    if (message.isNoteOff()) std::erase(held, message.data1);
    if (message.command == MidiCommand::ControlChange && message.data1 == MidiController::allSoundOff)
        held.clear();
    if (!message.isNoteOn()) return;
    notes_.push_back(message.data1);
    held.push_back(message.data1);
    if (inside) inside("note");
}

void Bandstand::load(const MidiFile& song) {
    player.Initialize(song.write());
    pass(0.25);
    REQUIRE_FALSE(midi().out.isLoading());
    // Throws away the events of loading, so that a test starts with an empty list.
    told();
}

void Bandstand::pass(double duration, const std::function<double()>& frameLength) {
    // The small limit keeps a rounding rest from making one more frame. 0.04 seconds become two
    // frames of 1/60 and one of about 0.0067. A frame length has to be above zero, or this doesn't
    // end.
    for (double frame; duration > 1e-9; duration -= frame) {
        frame = std::min(frameLength(), duration);
        engine.update(frame);
    }
}

std::string Bandstand::told() { return fmt::format("{}", fmt::join(std::exchange(told_, {}), ", ")); }
