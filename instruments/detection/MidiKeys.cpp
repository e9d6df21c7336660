/*
 * Turns pitch records into pressed keys, one slot for each MIDI note. A record goes through hit,
 * which picks its own key or one already held, and then through Press, which updates that key's
 * times, mean pitch and volume. Nothing here lets a key go after a silence or tells the piano; the
 * owner reads the keys' fields and resets them.
 */
#include "instruments/detection/MidiKeys.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

namespace Kelvaro {

void MidiKey::Press(float volume, double pitch, double now) {
    constexpr float attackRise = 5;       // dB from one record to the next
    constexpr double unrest = 0.2;        // semitones
    constexpr double newestShare = 0.35;  // beside a band each record is off by some cents
    const bool isNew = !std::exchange(isPressed, true);
    if (isNew) pressTime = attackTime = now;
    // Differences are folded to within half an octave and only partly taken in: with a mean of 60,
    // a pitch of 72.2 is 0.2 off and moves it to 60.07.
    meanPitch = isNew ? pitch : meanPitch + newestShare * std::remainder(pitch - meanPitch, 12);
    if (isNew || std::abs(std::remainder(meanPitch - steadyPitch, 12)) > unrest) {
        steadyPitch = meanPitch;
        steadySince = now;
    }
    if (!pressSent) sentPitch = pitch;
    // A rise from -20 to -14 dB is a new stroke. Until the piano knows the note, attackTime stays
    // at the first hit.
    if (lastVolume && volume - *lastVolume > attackRise) {
        if (pressSent && !forceStopAndPlay) attackTime = now;
        forceStopAndPlay = true;
    }
    lastVolume = volume;
    lastPressTime = now;
    ++pressCount;
}

bool MidiKey::isHeld() const {
    constexpr double restSeconds = 0.06;
    return isPressed && realPressDuration() > MidiKeys::holdSeconds && steadyDuration() > restSeconds;
}

MidiKeys::MidiKeys() {
    for (int note = 0; MidiKey & key : keys_) key.noteNr = note++;
}

MidiKey* MidiKeys::GetMidiKey(int midiNote) {
    return midiNote >= 0 && midiNote < std::ssize(keys_) ? &keys_[std::size_t(midiNote)] : nullptr;
}

std::vector<MidiKey> MidiKeys::GetPressedMidiKeys() const {
    std::vector<MidiKey> pressed;
    std::ranges::copy_if(keys_, std::back_inserter(pressed), &MidiKey::isPressed);
    return pressed;
}

void MidiKeys::ResetMidiKeys() { std::ranges::for_each(keys_, &MidiKey::Reset); }

void MidiKeys::hit(const Pitch::PitchRecord& record, double now) {
    MidiKey* key = GetMidiKey(record.MidiNote);
    if (!key || record.MidiNote == 0) return;
    // Positive cents lie below the note: 60 with 30 cents is 59.7.
    const double pitch = record.MidiNote - record.MidiCents / 100.;
    MidiKey* held = key->isPressed ? nullptr : heldKeyFor(*key, pitch);
    (held ? held : key)->Press(record.EstimatedRawVolume, pitch, now);
}

/// A voice that sinks or rises by half a semitone still holds its note.
MidiKey* MidiKeys::heldKeyFor(const MidiKey& own, double pitch) {
    constexpr double longestSlide = 0.6, farthestFromKey = 0.9;  // semitones
    constexpr int octavesApart = 50;
    // Measured from the pitch at sending, so that a slow drift can't add up: a key sent at 60.3
    // keeps 60.8 but not 60.95.
    for (MidiKey& key : keys_)
        if (key.pressSent && std::abs(pitch - key.sentPitch) < longestSlide &&
            std::abs(pitch - key.noteNr) < farthestFromKey)
            return &key;
    // After a jump in pitch the old volumes no longer compare, or a return to a note could pass
    // for a stroke.
    for (MidiKey& other : keys_) other.lastVolume.reset();
    MidiKey* held = FindClosestPressedMidiKey(own);
    return held && MidiKeyClosenessCompare(*held, own) >= octavesApart ? held : nullptr;
}

/// Of the held keys within a semitone, in any octave, the least alike: a neighbour keeps an octave
/// from being taken for a slip of the tracker.
MidiKey* MidiKeys::FindClosestPressedMidiKey(const MidiKey& own) {
    MidiKey* found = nullptr;
    for (MidiKey& key : keys_) {
        if (!key.isPressed || std::abs(key.midiChromaKey() - own.midiChromaKey()) > 1) continue;
        // For 72, with 60 and 73 held, this settles on 73, at 35 against 50, and heldKeyFor then
        // returns null.
        if (!found || MidiKeyClosenessCompare(key, own) < MidiKeyClosenessCompare(*found, own)) found = &key;
    }
    return found;
}

int MidiKeys::MidiKeyClosenessCompare(const MidiKey& one, const MidiKey& other) {
    if (one.noteNr == other.noteNr) return 100;
    const int steps = std::abs(one.midiChromaKey() - other.midiChromaKey());
    return (one.midiOct() == other.midiOct() ? 10 : 0) + (steps == 0 ? 50 : steps == 1 ? 25 : 0);
}

}  // namespace Kelvaro
