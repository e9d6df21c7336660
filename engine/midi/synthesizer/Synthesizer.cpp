#include "engine/midi/synthesizer/Synthesizer.h"

#include <algorithm>

#include "engine/audio/Mixer.h"

namespace engine {

namespace {
constexpr std::size_t mostComing = 2048;
constexpr int overdueFrames = Mixer::rate / 10;
constexpr int echoFrames = 3 * Mixer::rate / 2;
constexpr float gain = 4;  // a song is then about as loud as the recorded music
}  // namespace

Synthesizer::Synthesizer() : soundFont_(std::make_shared<SoundFont>(2 * Mixer::rate)) {
    coming_.reserve(mostComing);
    waiting_.reserve(SoundFont::mostVoices);
    programs_.fill(GeneralMidi::noProgram);
}

void Synthesizer::take(const Timed& timed) {
    if (coming_.size() == mostComing) {
        // Early is better than never: it may be what ends a note.
        if (synth_) apply(coming_.front(), /*isOverdue=*/false);
        coming_.erase(coming_.begin());
    }
    coming_.insert(std::ranges::upper_bound(coming_, timed.time, {}, &Timed::time), timed);
}

void Synthesizer::mix(float* out, int frames, std::int64_t now) {
    synth_ = soundFont_->player();
    if (!synth_) return;
    for (int done = 0, count; done < frames; done += count, blockUsed_ += count) {
        if (blockUsed_ == blockFrames) makeBlock(now + done);
        count = std::min(frames - done, blockFrames - blockUsed_);
        std::copy_n(block_.data() + 2 * blockUsed_, 2 * count, out + 2 * done);
    }
}

void Synthesizer::makeBlock(std::int64_t start) {
    applyWhatIsDue(start);
    if (fluid_synth_get_active_voice_count(synth_) > 0) framesUntilRest_ = echoFrames;
    if (framesUntilRest_ > 0) {
        framesUntilRest_ -= blockFrames;
        render();
    } else {
        block_.fill(0);
    }
    blockUsed_ = 0;
}

/// Each message goes to the block that begins nearest to its time.
void Synthesizer::applyWhatIsDue(std::int64_t start) {
    const auto end = std::ranges::lower_bound(coming_, start + blockFrames / 2, {}, &Timed::time);
    for (auto timed = coming_.begin(); timed != end; ++timed)
        apply(*timed, start - timed->time > overdueFrames);
    coming_.erase(coming_.begin(), end);
    std::erase_if(waiting_, [this](const Timed& note) { return tryToStrike(note); });
}

void Synthesizer::apply(const Timed& timed, bool isOverdue) {
    const ShortMessage& message = timed.message;
    if (message.isNoteOn()) {
        // After a halt, notes that have ended meanwhile are not to be struck all at once.
        if ((isOverdue || !tryToStrike(timed)) && waiting_.size() < waiting_.capacity())
            waiting_.push_back(timed);
    } else if (message.isNoteOff()) {
        std::erase_if(waiting_, [&](const Timed& note) {
            return note.message.channel == message.channel && note.message.data1 == message.data1;
        });
        fluid_synth_noteoff(synth_, message.channel, message.data1);
    } else if (message.command == MidiCommand::ControlChange) {
        control(message);
    } else if (message.command == MidiCommand::PitchBend) {
        fluid_synth_pitch_bend(synth_, message.channel, message.data2 << 7 | message.data1);
    } else if (message.command == MidiCommand::ChannelPressure) {
        fluid_synth_channel_pressure(synth_, message.channel, message.data1);
    } else if (message.command == MidiCommand::KeyPressure) {
        fluid_synth_key_pressure(synth_, message.channel, message.data1, message.data2);
    }
}

void Synthesizer::control(const ShortMessage& message) {
    using namespace MidiController;
    const int controller = message.data1;
    if (controller == allSoundOff || controller == allNotesOff)
        std::erase_if(waiting_, [&](const Timed& note) { return note.message.channel == message.channel; });
    if (controller == allSoundOff)
        fadeOut(message.channel);
    else if (controller <= allNotesOff)  // those beyond would switch other channels off
        fluid_synth_cc(synth_, message.channel, controller, message.data2);
}

bool Synthesizer::tryToStrike(const Timed& note) {
    const int channel = note.message.channel;
    int& program = programs_[std::size_t(channel)];
    if (program != note.program && !soundFont_->choose(channel, note.program)) return false;
    program = note.program;
    fluid_synth_noteon(synth_, channel, note.message.data1, note.message.data2);
    return true;
}

/// The library's own way to cut the sound is heard as a click.
void Synthesizer::fadeOut(int channel) {
    constexpr float release = -5600;  // 2 to the power of a 1200th of it: 40 ms
    std::array<fluid_voice_t*, SoundFont::mostVoices + 1> voices{};
    fluid_synth_get_voicelist(synth_, voices.data(), int(voices.size()), /*ID=*/-1);
    for (fluid_voice_t* voice : voices) {
        if (!voice || fluid_voice_get_channel(voice) != channel) continue;
        fluid_voice_gen_set(voice, GEN_VOLENVRELEASE, release);
        fluid_voice_update_param(voice, GEN_VOLENVRELEASE);
    }
    fluid_synth_all_notes_off(synth_, channel);
    // What a pedal holds ends when that is lifted for a moment.
    for (int pedal : {MidiController::sostenutoPedal, MidiController::sustainPedal}) {
        int value = 0;
        fluid_synth_get_cc(synth_, channel, pedal, &value);
        fluid_synth_cc(synth_, channel, pedal, 0);
        fluid_synth_cc(synth_, channel, pedal, value);
    }
}

void Synthesizer::render() {
    std::copy(fine_.end() - 2 * filterFrames, fine_.end(), fine_.begin());
    float* fresh = fine_.data() + 2 * filterFrames;
    fluid_synth_write_float(synth_, 2 * blockFrames, fresh, 0, 2, fresh, 1, 2);
    // Every other sample, through a filter that keeps out what is too high for the mixer's rate.
    for (int frame = 0; frame < blockFrames; ++frame)
        for (int side = 0; side < 2; ++side) {
            const auto at = [&](int offset) { return fine_[std::size_t(2 * (2 * frame + offset) + side)]; };
            block_[std::size_t(2 * frame + side)] =
                gain / 32 * (16 * at(3) + 9 * (at(2) + at(4)) - (at(0) + at(6)));
        }
    room_.apply(block_.data(), blockFrames);
}

}  // namespace engine
