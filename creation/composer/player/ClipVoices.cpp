/*
 * Sends the notes of the musicians' clips to MIDI as the loop passes over them. ringing_ ties the
 * methods together: playNextNote enters channel and key, and the releases send an end just for
 * what is entered there. Percussionists share one channel, and so share entries. The musicians'
 * movements are queued for the time at which a note is heard, not when it is sent.
 */
#include "creation/composer/player/ClipVoices.h"

#include <algorithm>

#include "courses/musicians/GameHelper.h"
#include "creation/composer/records/ClipNotes.h"
#include "engine/midi/Midi.h"

using namespace engine;

namespace Kelvaro {

namespace {

int channelOf(const CharacterScript& character) {
    return isPercussion(character.currentActiveInstrumentName) ? percussionChannel : character.charNr;
}

}  // namespace

std::span<const KelvaroSoundClipNote> ClipVoices::dueNotes(const KelvaroUserSoundClip& clip,
                                                           const LoopStretch& stretch) {
    const auto firstFrom = [&](double time) {
        // The notes must be sorted by time. One exactly at the end of a stretch is left out, and a
        // stretch that begins there takes it, so it isn't played twice.
        return std::ranges::lower_bound(clip.notes, time, {}, &KelvaroSoundClipNote::seconds);
    };
    return {firstFrom(stretch.from), firstFrom(stretch.to)};
}

void ClipVoices::play(CharacterScript& character, const LoopStretch& stretch) {
    for (const KelvaroSoundClipNote& note : dueNotes(character.kelvaroUserSoundClip, stretch)) {
        const double ago = stretch.ago(note.seconds());
        note.on ? playNextNote(character, note, ago) : release(character, note.m, ago);
    }
}

void ClipVoices::playNextNote(CharacterScript& character, const KelvaroSoundClipNote& note, double ago) {
    const auto instrument = character.currentActiveInstrumentName;
    // A note of 80 at a volume of 2 makes 160, which is cut to 127, the most that MIDI allows.
    const int velocity = std::min(int(character.adjustInstrumentVolume * float(note.v)), 127);
    // In MIDI a note-on with velocity 0 means an end, so a silent note is neither sent nor entered
    // in ringing_.
    if (velocity <= 0) return;
    const int channel = channelOf(character), key = heardNote(instrument, note.m);
    // The keyboard and songs use these channels too.
    const int program = Util::GameHelper::InstrumentToProgramEnum(instrument);
    if (!isPercussion(instrument) && midi().out.programOf(channel) != program)
        midi().out.programChange(program, channel);
    midi().out.noteOn(key, velocity, channel, ago);
    ringing_.emplace(channel, key);

    const int drum = instrument == KelvaroCharacterInstruments::Drums ? key : 0;
    // The musician may be gone by the time the note is heard, hence the test inside the call.
    strums_.add(MidiOut::heardAt(ago), [musician = Ref(&character), drum] {
        if (musician) musician->strumInstrument(drum);
    });
}

/// An end without a beginning could cut off what a finger holds on the same key.
void ClipVoices::release(const CharacterScript& character, int note, double ago) {
    const int channel = channelOf(character), key = heardNote(character.currentActiveInstrumentName, note);
    if (ringing_.erase({channel, key})) midi().out.noteOff(key, channel, ago);
}

void ClipVoices::releaseAll(const CharacterScript& character) {
    for (const KelvaroSoundClipNote& note : character.kelvaroUserSoundClip.notes) release(character, note.m);
}

void ClipVoices::beginRound(std::span<const Ref<CharacterScript>> band, int pages, double ago) {
    // Gathered from the whole band first, since an entry in ringing_ doesn't say whose it is: on a
    // shared channel, one musician's lasting note keeps the key ringing for the others too.
    std::set<std::pair<int, int>> lasting;
    for (const Ref<CharacterScript>& character : band) {
        if (!character) continue;
        for (const ClipNote& note : wholeNotesOf(character->kelvaroUserSoundClip))
            if (note.goesRound() && note.on.t < pages * pageLength)
                lasting.emplace(channelOf(*character),
                                heardNote(character->currentActiveInstrumentName, note.on.m));
    }
    std::erase_if(ringing_, [&](const auto& key) {
        if (lasting.contains(key)) return false;
        midi().out.noteOff(key.second, key.first, ago);
        return true;
    });
}

void ClipVoices::releaseAll(double ago) {
    for (const auto& [channel, key] : std::exchange(ringing_, {})) midi().out.noteOff(key, channel, ago);
}

}  // namespace Kelvaro
