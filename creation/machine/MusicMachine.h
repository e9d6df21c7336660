#pragma once

#include <string>
#include <vector>

#include "creation/machine/MusicBlock.h"
#include "creation/machine/MusicBlockInstrument.h"
#include "creation/machine/MusicPalette.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "engine/ui/forms/Slider.h"
#include "engine/ui/forms/Toggle.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"

namespace Kelvaro {

/// The block composer: holds the tune, shows one page of one channel of it, and plays it. Blocks, pieces and
/// channel buttons stand below its object. Its audio source has the clap.
class MusicMachine : public engine::Component {
public:
    using Song = std::shared_ptr<engine::MidiSong>;

    static inline const std::string folder = "MusicMachine", ending = ".mid.bytes";
    /// Has what stands in the grid; each player's own.
    static inline const std::string scratchName = "MusicMachine_Internal";

    Song midiFile;  // for a child who has left nothing in the grid
    engine::Ref<MidiSeqKaraokeScript> midiSeqKaraokeScript;
    engine::Ref<MusicPalette> palette;
    engine::Ref<engine::SceneObject> musicArea, dragLayer;
    std::shared_ptr<engine::Template> musicBlock;
    std::vector<engine::Ref<MusicBlockInstrument>> instrumentButtons;
    std::vector<engine::Ref<engine::Graphic>> pagesButtons;
    engine::Color pageColor, currentPageColor;
    engine::Ref<engine::Image> playButton;
    std::shared_ptr<engine::Picture> playImage, stopImage;
    engine::Ref<engine::Slider> tempoSlider;
    engine::Ref<engine::Toggle> advancedModeSlider;
    engine::Ref<engine::Label> tempoText, timeSignatureText, advanceModeOnOff;
    engine::Ref<engine::SceneObject> pages, instruments;  // in advanced mode
    engine::Ref<engine::SceneObject> mascot;              // in their place otherwise
    std::shared_ptr<engine::AudioClip> dropSound;
    engine::Event<> onPlay, onFinished;

    const Machine::Tune& tune() const { return tune_; }
    int currentChannel() const { return currentChannel_; }
    int currentPage() const { return currentPage_; }
    bool isPlaying() const { return isPlaying_; }
    const KelvaroInstrument& activeInstrument() const {
        return instrumentButtons.at(currentChannel_)->buttonInstrument();
    }

    // The grid. Slots count within the page that is shown.
    /// Whether it was let go over the grid. The slot under the finger takes it.
    bool drop(const MusicBlockDrag& piece, engine::Vec3 point);
    void dropOnSlot(int slot, const MusicBlockDrag& piece);
    void tapSlot(int slot);
    void changeChannel(int newChannel);
    void changePageToPage(int newPage);
    /// Empties the grid.
    void changeTimeSignature();
    void clearAllBlocks();
    void turnOnOffAdvancedMode();

    // Songs.
    std::string midiFileBytes() const;
    /// Writes the scratch file, where it holds something else.
    void exportMidi();
    /// Notes, instruments and tempo are an example as they are now.
    void noteAsKept();
    /// Whether anything would be lost with them: they are neither that nor a saved song.
    bool isKept() const;
    /// The one that is shown, as it sounds here.
    std::string channelAsSong() const;
    /// As loud as the other music of the app, where the files have it softer.
    static constexpr int velocity = 90;
    // These two throw an `engine::MidiError`, and leave the grid as it is, where that is no song.
    void loadSong(std::string_view bytes);
    /// Into the channel that is shown.
    void loadSongFromAsset(const engine::MidiSong& asset);

    // Sound.
    void startStopPlaying();
    void startPlaying();
    void stopPlaying();
    void changeTempoSlider();
    /// Takes up what the channel buttons say, and lets the present one be heard.
    void changeInstrument();
    /// Once, on the instrument of the channel that is shown; `block` is lit meanwhile.
    void sound(const Machine::Slot& slot, MusicBlock* block = nullptr);

    void onStart() override;
    void onFrame() override;
    void onAppPause(bool) override { exportMidi(); }
    void onDisable() override { exportMidi(); }

    FIELDS(midiFile, midiSeqKaraokeScript, palette, musicArea, dragLayer, musicBlock, instrumentButtons,
           pagesButtons, pageColor, currentPageColor, playButton, playImage, stopImage, tempoSlider,
           advancedModeSlider, tempoText, timeSignatureText, advanceModeOnOff, pages, instruments, mascot,
           dropSound, onPlay, onFinished)
    OPERATIONS(changeChannel, changePageToPage, changeTimeSignature, clearAllBlocks, turnOnOffAdvancedMode,
               startStopPlaying, stopPlaying, changeTempoSlider)

private:
    // MusicMachine.cpp
    Machine::Channel& channel() { return tune_.channels.at(currentChannel_); }
    int indexOf(int slot) const { return currentPage_ * Machine::slotsPerPage + slot; }
    MusicBlock& blockAt(int index) const;
    void take(const Machine::Tune& tune);
    /// Shows the first page that has notes, and there a channel that has some.
    void open(const Machine::ReadTune& read);
    Machine::Voicings voicings() const;
    void setAdvancedMode(bool isOn);
    int heardChannel() const;
    void setCurrentMusicArea();
    void placeBlock(int slot, int width);

    // MusicMachinePlaying.cpp
    engine::Routine playAfterAMoment();
    void setTempo(int tempo);
    void setupInstruments();
    void followSong();
    void clapAlong(int index, int beat);
    int heardSlot() const { return lastEighth_ < 0 ? -1 : tune_.slotAt(lastEighth_ / 2); }
    void highlight(int index);
    engine::Routine playSlot(Machine::Slot slot, engine::Ref<MusicBlock> block);

    Machine::Tune tune_;
    int currentChannel_ = 0, currentPage_ = 0;
    bool advancedModeOn_ = false;
    bool isPlaying_ = false;             // from the tap on, before anything is heard
    int lastEighth_ = -1;                // of the song, that was heard
    std::string scratchPath_, scratch_;  // and what it holds
    std::string keptPath_, kept_;        // likewise, of the example as it was loaded
    double keptAt_ = 0;
    engine::RoutineHandle starting_;
};

}  // namespace Kelvaro
