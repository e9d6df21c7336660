/*
 * Edits, shows, saves and loads the tune of the block composer. Drops and taps arrive as slots of
 * the visible page, become indices into the whole channel, and go to the slot that governs that
 * place; setCurrentMusicArea() then redraws the page from the tune. A replacement tune goes
 * through take(), which stops the music and returns to the first page. Saving writes the tune as
 * MIDI bytes, and isKept() reads such bytes back to compare tunes.
 */
#include "creation/machine/MusicMachine.h"

#include <algorithm>

#include "app/localization/Worded.h"
#include "creation/songs/KeptFile.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Saves.h"
#include "engine/ui/Box.h"
#include "engine/ui/PlaceUnder.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MusicMachine);

namespace {
const KeptFile scratchFile(MusicMachine::folder + "/" + MusicMachine::scratchName, MusicMachine::ending);
const KeptFile keptFile(MusicMachine::folder + "/MusicMachine_Kept", ".mid");

/// Empty where nothing was left.
std::string readSave(const std::string& path) {
    std::string bytes;
    saves().loadText(path, [&](const std::string& text) {
        bytes = text;
        return Reading();
    });
    return bytes;
}

void save(const std::string& path, const std::string& bytes) {
    saves().saveText(path, [bytes] { return bytes; });
}

/// A tune that has lain in a file has rests in its gaps, and is still the same.
std::optional<Machine::ReadTune> tuneIn(const std::string& bytes) {
    try {
        return Machine::importMidiEvents(bytes);
    } catch (const MidiError&) {
        // No tune, which compares unequal to one that could be read.
        return std::nullopt;
    }
}
}  // namespace

void MusicMachine::onStart() {
    // The blocks come first, because everything below that redraws the grid looks them up as
    // children of musicArea, in slot order.
    for (int slot = 0; slot < Machine::slotsPerPage; ++slot)
        musicBlock->make(musicArea.get()).name = "slot" + std::to_string(slot + 1);
    palette->checkForAltColours();
    changeTempoSlider();
    turnOnOffAdvancedMode();
    scratchPath_ = scratchFile.path();
    keptPath_ = keptFile.path();
    try {
        open(Machine::readTune(readSave(scratchPath_), 0, voicings()));
        kept_ = readSave(keptPath_);
    } catch (const MidiError&) {  // nothing was left
        // Only the example's notes are taken; instruments and tempo stay as the scene has them.
        // noteAsKept() must follow, since it records what the grid now holds.
        take(Machine::importMidiEvents(midiFile->bytes()).tune);
        noteAsKept();
    }
}

// What is dropped and tapped

bool MusicMachine::drop(const MusicBlockDrag& piece, Vec3 point) {
    constexpr float reach = 30;  // canvas units
    if (nearnessOf(*musicArea, point).beside > reach) return false;
    const Rect& area = musicArea->get<Box>()->area();
    const Vec2 share = (Vec2(musicArea->transform.toLocal(point)) - area.min) / area.size;
    const int columns = tune_.timeSignature;
    // A drop may land up to `reach` outside the grid, so the share can leave 0 to 1 and is clamped
    // to the edge. With four columns, 0.6 across gives int(2.4), column 2.
    const int column = std::clamp(int(share.x * float(columns)), 0, columns - 1);
    // The share counts from the bottom and rows from the top: 0.9 up gives int(0.4), row 0.
    const int row = std::clamp(int((1 - share.y) * 4), 0, 3);
    logInfo("Dropped object was: {0}", piece.object().name);
    dropOnSlot(row * columns + column, piece);
    return true;
}

void MusicMachine::dropOnSlot(int slot, const MusicBlockDrag& piece) {
    using enum MusicBlockDrag::Kind;
    stopPlaying();
    // A piece dropped on the later part of a long note applies to the note itself.
    int index = channel().controllerOf(indexOf(slot));
    switch (piece.kind) {
        case Rhythm:
        case Rest:
            // The rhythm may come to lie at another index than the one it was dropped on, and that
            // one is sounded below.
            index = channel().takeRhythm(index, piece.rhythm(), tune_.timeSignature);
            break;
        case Color:
            channel().takePitch(index, piece.noteValue);
            break;
        case Sharp:
            channel().takeSharp(index);
            break;
        case Eraser:
            channel().clear(index);
            break;
    }
    setCurrentMusicArea();
    get<AudioSource>()->playOnce(dropSound, 0.5f);
    sound(channel()[index], &blockAt(index));
}

void MusicMachine::tapSlot(int slot) {
    const int index = channel().controllerOf(indexOf(slot));
    const Machine::Slot& held = channel()[index];
    // A slot with neither pitch nor clap still answers the tap with a soft sound.
    if (!held.noteValueSet && !held.isClapped()) get<AudioSource>()->playOnce(dropSound, 0.3f);
    sound(held, &blockAt(index));
}

// The grid as a whole

void MusicMachine::changeChannel(int newChannel) {
    currentChannel_ = newChannel >= 0 && newChannel < Machine::channelCount ? newChannel : 0;
    setCurrentMusicArea();
}

void MusicMachine::changePageToPage(int newPage) {
    if (newPage == currentPage_) return;
    // In advanced mode the music plays on while pages are turned.
    if (!advancedModeOn_) stopPlaying();
    currentPage_ = advancedModeOn_ && newPage >= 0 && newPage < Machine::pageCount ? newPage : 0;
    setCurrentMusicArea();
}

void MusicMachine::changeTimeSignature() { take({.timeSignature = tune_.timeSignature == 4 ? 3 : 4}); }

void MusicMachine::clearAllBlocks() { take({.timeSignature = tune_.timeSignature}); }

void MusicMachine::turnOnOffAdvancedMode() { setAdvancedMode(advancedModeSlider->isOn); }

void MusicMachine::setAdvancedMode(bool isOn) {
    // The switch is set too, because loading a song can turn the mode on without a tap on it.
    advancedModeSlider->isOn = advancedModeOn_ = isOn;
    advanceModeOnOff->text = isOn ? worded("switch_on", "ON") : worded("switch_off", "OFF");
    pages->setActive(isOn);
    instruments->setActive(isOn);
    mascot->setActive(!isOn);
    if (!isOn) {
        // The page goes back first, since heardChannel() looks for notes on the page that is
        // current.
        changePageToPage(0);
        currentChannel_ = heardChannel();
    }
    setCurrentMusicArea();
}

/// On the page that is shown: the present one, or else the first; where none is, the first of all.
int MusicMachine::heardChannel() const {
    const auto isHeard = [this](int channel) {
        for (int slot = 0; slot < Machine::slotsPerPage; ++slot)
            if (tune_.channels[channel][indexOf(slot)].hasNotes()) return true;
        return false;
    };
    if (isHeard(currentChannel_)) return currentChannel_;
    for (int channel = 0; channel < Machine::channelCount; ++channel)
        if (isHeard(channel)) return channel;
    return 0;
}

// The current channel is kept; open() chooses another one afterwards.
void MusicMachine::take(const Machine::Tune& tune) {
    stopPlaying();
    tune_ = tune;
    currentPage_ = 0;
    timeSignatureText->text = std::to_string(tune_.timeSignature);
    palette->fitTo(tune_.timeSignature);
    setCurrentMusicArea();
    for (MusicBlock* block : musicArea->getAll<MusicBlock>()) block->bounce();
}

// Showing it

MusicBlock& MusicMachine::blockAt(int index) const {
    // The index counts through the whole channel, and one from another page yields the block at
    // the same place on this page.
    return *musicArea->child(index % Machine::slotsPerPage)->get<MusicBlock>();
}

void MusicMachine::setCurrentMusicArea() {
    const int columns = tune_.timeSignature;
    for (int slot = 0; slot < Machine::slotsPerPage; ++slot) {
        const int index = indexOf(slot), controller = channel().controllerOf(index);
        const Machine::Slot& held = channel()[controller];
        // In 3/4 time an older tune's long note may go on in the next row.
        const bool isTail = controller != index && slot % columns == 0;
        // A covered slot is hidden beneath the wide block of its note, except at the start of a
        // row, where a block has to show the rest.
        blockAt(slot).object().setActive(tune_.isShown(index) && (controller == index || isTail));
        blockAt(slot).show(held, isTail);
        // What is left of the note, but no further than the end of the row. In 3/4, a note of
        // width 4 at index 2 gets min(4, 1) = 1 there, and its tail at index 3 gets min(3, 3) = 3.
        placeBlock(slot, std::min(controller + held.rhythm.width() - index, columns - slot % columns));
    }
    for (int i = 0; i < Machine::channelCount; ++i) instrumentButtons.at(i)->mark(i == currentChannel_);
    for (int i = 0; i < Machine::pageCount; ++i)
        pagesButtons.at(i)->color = i == currentPage_ ? currentPageColor : pageColor;
    highlight(heardSlot());
}

/// A bar is a row.
void MusicMachine::placeBlock(int slot, int width) {
    const int columns = tune_.timeSignature, column = slot % columns, row = slot / columns;
    const Vec2 cell{1.f / float(columns), 0.25f};
    Box& box = *blockAt(slot).get<Box>();
    // Anchors count upwards, so row 0 takes the top quarter. With four columns, slot 6 at width 2
    // spans 0.5 to 1 across and 0.5 to 0.75 up.
    box.anchorMin = cell * Vec2(column, 3 - row);
    box.anchorMax = cell * Vec2(column + width, 4 - row);
}

// Songs

Machine::Voicings MusicMachine::voicings() const {
    Machine::Voicings voicings;
    for (int i = 0; i < Machine::channelCount; ++i)
        voicings[i] = instrumentButtons.at(i)->buttonInstrument().voicing();
    return voicings;
}

std::string MusicMachine::midiFileBytes() const {
    return Machine::writeTune(tune_, voicings(), {.tempo = int(tempoSlider->value)});
}

std::string MusicMachine::channelAsSong() const {
    // The channel becomes the first of a tune that is otherwise empty, so its voicing is the first
    // as well.
    const Machine::Tune alone{tune_.timeSignature, {tune_.channels.at(currentChannel_)}};
    return Machine::writeTune(
        alone, {activeInstrument().voicing()},
        {.tempo = int(tempoSlider->value), .velocity = velocity, .closesPages = true, .hasClaps = true});
}

void MusicMachine::exportMidi() {
    keptAt_ = Time::realNow;
    std::string bytes = midiFileBytes();
    // scratch_ starts empty even when onStart() has read a file, so the first call writes; later
    // ones write only after a change.
    if (bytes != scratch_) save(scratchPath_, scratch_ = std::move(bytes));
}

void MusicMachine::noteAsKept() { save(keptPath_, kept_ = midiFileBytes()); }

/// Each time it is looked for among the songs: any of them may have been deleted since.
bool MusicMachine::isKept() const {
    // The present tune is also written and read back, so both sides of the comparison have the
    // same form.
    const auto present = tuneIn(midiFileBytes());
    return !tune_.hasBeats() || tuneIn(kept_) == present ||
           std::ranges::any_of(files().list(folder, ending), [&](const std::string& file) {
               // The scratch file holds the grid itself and would match without the song having
               // been saved.
               return file != scratchName + ending &&
                      tuneIn(files().read(folder + "/" + file).value_or("")) == present;
           });
}

void MusicMachine::loadSong(std::string_view bytes) { open(Machine::importMidiEvents(bytes, 0, voicings())); }

void MusicMachine::open(const Machine::ReadTune& read) {
    const auto& [tune, programs, tempo] = read;
    if (tempo) setTempo(*tempo);
    // A channel for which the file names no program keeps its instrument, as does one whose button
    // doesn't offer it.
    for (int i = 0; i < Machine::channelCount; ++i)
        if (programs[i]) instrumentButtons.at(i)->selectProgram(*programs[i]);
    take(tune);
    // Outside advanced mode only the first page can be reached, so a tune that needs more switches
    // it on. A simple tune leaves the mode as it is.
    if (!tune.isSimple()) setAdvancedMode(true);
    // This has to follow take(), which resets the page to 0, and precede heardChannel(), which
    // searches the current page.
    currentPage_ = tune.firstNote() / Machine::slotsPerPage;
    // heardChannel() prefers the current channel, so starting from 0 finds the lowest one with
    // notes.
    currentChannel_ = 0;
    changeChannel(heardChannel());
}

void MusicMachine::loadSongFromAsset(const MidiSong& asset) {
    // The song is imported into the current channel but replaces the whole tune, so notes in other
    // channels go. Its tempo and programs are not used.
    take(Machine::importMidiEvents(asset.bytes(), currentChannel_).tune);
    setAdvancedMode(true);
}

}  // namespace Kelvaro
