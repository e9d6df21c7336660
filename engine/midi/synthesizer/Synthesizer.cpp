/*
 * Plays timed messages through two synthesizers whose 64-frame blocks overlap by half. `take`
 * sorts messages into `coming_`, and `mix` copies out finished turns of 32 frames, making a new
 * one whenever the last is used up. A turn applies what is due, renders one player's block and
 * adds its first half to the second half of the other's previous block. Notes whose instrument
 * isn't ready stay in `waiting_` and are tried again each turn.
 */
#include "engine/midi/synthesizer/Synthesizer.h"

#include <algorithm>

#include "engine/audio/Mixer.h"

namespace engine {

namespace {

constexpr std::size_t mostComing = 2048;
constexpr int overdueFrames = Mixer::rate / 10;
constexpr int echoFrames = 3 * Mixer::rate / 2;
constexpr float gain = 9;  // a tune on one instrument is then about as loud as speech

bool ends(const ShortMessage& message, const ShortMessage& note) {
    if (message.channel != note.channel) return false;
    if (message.isNoteOff()) return message.data1 == note.data1;
    return message.command == MidiCommand::ControlChange &&
           (message.data1 == MidiController::allSoundOff || message.data1 == MidiController::allNotesOff);
}

}  // namespace

Synthesizer::Synthesizer() : soundFont_(std::make_shared<SoundFont>()) {
    // Neither list outgrows this, so the sound thread needn't ask for memory; `apply` takes the
    // capacity of `waiting_` as its limit.
    coming_.reserve(mostComing);
    waiting_.reserve(FluidSynth::mostVoices);
    programs_.fill(GeneralMidi::noProgram);
}

void Synthesizer::take(const Timed& timed) {
    if (coming_.size() == mostComing) {
        // Early is better than never: it may be what ends a note.
        if (soundFont_->isOpen()) apply(coming_.front(), /*isOverdue=*/false);
        coming_.erase(coming_.begin());
    }
    // Messages of equal time stay in the order they came.
    coming_.insert(std::ranges::upper_bound(coming_, timed.time, {}, &Timed::time), timed);
}

void Synthesizer::mix(float* out, int frames, std::int64_t now) {
    if (!soundFont_->isOpen()) return;
    for (int done = 0, count; done < frames; done += count, turnUsed_ += count) {
        if (turnUsed_ == turnFrames) takeTurn(now + done);
        // Asked for 100 frames at a fresh turn, this copies 32, 32, 32 and 4; the next call begins
        // with the 28 left.
        count = std::min(frames - done, turnFrames - turnUsed_);
        std::copy_n(turn_.data() + 2 * turnUsed_, 2 * count, out + 2 * done);
    }
}

void Synthesizer::takeTurn(std::int64_t start) {
    const auto& older = blocks_[std::size_t(player_)];
    // Changes before messages are applied, as new notes go to the player whose block begins now.
    player_ = 1 - player_;
    auto& newer = blocks_[std::size_t(player_)];
    applyWhatIsDue(start);
    const bool isSounding = soundFont_->player(player_).render(newer.data());
    for (std::size_t i = 0; i < turn_.size(); ++i) turn_[i] = gain * (newer[i] + older[turn_.size() + i]);
    leveller_.apply(turn_.data(), turnFrames);
    framesUntilRest_ = isSounding ? echoFrames : std::max(0, framesUntilRest_ - turnFrames);
    if (framesUntilRest_ > 0) room_.apply(turn_.data(), turnFrames);
    turnUsed_ = 0;
}

void Synthesizer::applyWhatIsDue(std::int64_t start) {
    // A message less than 16 frames after the start goes now, a later one to the next turn, so one
    // that comes in time is at most 16 frames off.
    const auto end = std::ranges::lower_bound(coming_, start + turnFrames / 2, {}, &Timed::time);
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
        return;
    }
    // An overdue note waits until the whole batch is through, so its own note off can still remove
    // it here.
    std::erase_if(waiting_, [&](const Timed& note) { return ends(message, note.message); });
    // Either player may hold the note, and both need the same pedals and bends.
    for (int player : {0, 1}) soundFont_->player(player).take(message);
}

bool Synthesizer::tryToStrike(const Timed& note) {
    const int channel = note.message.channel;
    int& program = programs_[std::size_t(channel)];
    if (program != note.program && !soundFont_->choose(channel, note.program)) return false;
    program = note.program;
    FluidSynth& player = soundFont_->player(player_);
    player.take(note.message);
    // Has to follow the note on, since it looks up the new note's drum group among the voices of
    // `player`.
    soundFont_->player(1 - player_).giveWay(note.message, player);
    return true;
}

}  // namespace engine
