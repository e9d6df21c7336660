#pragma once

#include <array>
#include <bitset>
#include <limits>
#include <memory>

#include "engine/core/Event.h"
#include "engine/midi/ShortMessage.h"

namespace engine {

class MidiSchedule;
class Synthesizer;
struct MidiFile;

/// The output port: what is sent here is heard, in the audio group Music. Channels count from 0.
///
/// A player hands out its events once a frame, so each is a little late. It says how late: `ago` is
/// `audio().now()` less the time of that clock at which the message was due. The message is then
/// heard `delay` after it was due, to 0.4 ms, at any frame rate from 30 up. Whatever its `ago`, a
/// message never overtakes an earlier one for the same key, and none overtakes or is overtaken by
/// one for its whole channel. A program change holds for the notes that are sent after it.
///
/// The synthesizer takes no time and no memory until it is first needed. Then it and each new
/// instrument are loaded on a worker, for about a tenth of a second each; a note whose instrument
/// isn't there yet begins when it is, unless it has ended by then. So call `prepare` early.
class MidiOut {
public:
    /// Seconds: a frame at 30 a second, and what the device has been given ahead.
    static constexpr double delay = 0.07;
    /// As `ago`, for what a finger plays: heard without the delay, in a lane of its own. It has its
    /// channel's instrument, volume and pan, but waits for nothing that a song has sent, and neither a
    /// song's note on the same key nor its cutting of the sound ends it.
    static constexpr double atOnce = std::numeric_limits<double>::infinity();
    /// The time of `audio().now()` at which a message is heard that is sent now.
    static double heardAt(double ago);

    MidiOut();
    ~MidiOut();

    /// Has the synthesizer loaded, without any instrument.
    void open();
    /// Has an instrument loaded: a program, or `GeneralMidi::percussionKit`.
    void prepare(int program);
    /// All that the song's instrument names and program changes ask for.
    void prepare(const MidiFile& song);
    /// Between two screens: a synthesizer that is silent and has loaded many instruments by now is let go,
    /// and what is needed again is loaded anew.
    void rest();
    /// The synthesizer was asked for and is there; or it can't be had, which the log says once,
    /// and songs play silently.
    bool isInitialized() const;
    /// The synthesizer or an instrument is still on its way.
    bool isLoading() const;

    /// What isn't for a channel from 0 to 15, or has data outside 0 to 127, is left out.
    void send(const ShortMessage& message, double ago = 0);
    void noteOn(int note, int velocity, int channel, double ago = 0);
    void noteOff(int note, int channel, double ago = 0);
    void controlChange(int controller, int value, int channel, double ago = 0);
    /// Also takes `GeneralMidi::percussionKit`, which the percussion channel plays whatever it is told.
    void programChange(int program, int channel);
    /// The last that the channel was given; at first the piano.
    int programOf(int channel) const { return programs_.at(std::size_t(channel)); }

    /// Cuts what sounds on one channel.
    void channelSoundOff(int channel, double ago = 0);
    // On all channels.
    void allSoundOff(double ago = 0);
    void allPedalsOff(double ago = 0);
    void resetAllControllers(double ago = 0);
    /// Volume, pan and whatever else is set by controllers are again as at first.
    void resetChannel(int channel, double ago = 0);
    /// Of all channels those on which anything was set.
    void resetChannels();

    /// Each message, while it is being sent.
    Event<ShortMessage> onMessage;
    /// When the message that is being sent will be heard; what shows it waits until then.
    double messageHeardAt() const { return messageHeardAt_; }
    /// Off for what no listener should take for music, such as a metronome's clicks.
    bool fireMidiOutEvents = true;
    /// Each message whatever `fireMidiOutEvents` says, and when it is to be heard: for other outputs.
    Event<ShortMessage, double> onOutput;

private:
    void sound(const ShortMessage& message, double ago);
    bool schedule(const ShortMessage& message, double ago);
    void toAllChannels(int controller, double ago);

    std::array<int, midiChannelCount> programs_{};
    std::bitset<midiChannelCount> hasSettings_;
    double messageHeardAt_ = 0;
    std::unique_ptr<MidiSchedule> schedule_;
    std::shared_ptr<Synthesizer> synthesizer_;
};

}  // namespace engine
