#pragma once

#include <string>
#include <vector>

#include "creation/composer/player/KelvaroPerformPlayer.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// What a tap on the note board writes: a note or a triad, in one of three octaves, or nothing.
class NotePalette : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    engine::Ref<KelvaroPerformPlayer> player;
    std::vector<engine::Ref<engine::Label>> noteTexts;  // by pitch class
    std::vector<Part> noteHighlights;
    Part major, minor, octaveUp, octaveDown, eraser;  // seen while they are on

    void setNote(int pitchClass);
    void setMajor() { toggle(third_, majorThird); }
    void setMinor() { toggle(third_, minorThird); }
    void setOctaveUp() { toggle(octave_, 12); }
    void setOctaveDown() { toggle(octave_, -12); }
    void toggleEraser();

    /// The root first, counted from the C that is given. None for the eraser.
    std::vector<int> chord(int offset) const;
    /// Such as "Dm".
    std::string label() const;
    /// The same for one that was written, maybe where notes have other names.
    std::string labelOf(const KelvaroSoundClipNote& note) const;

    void onFrame() override;

    FIELDS(player, noteTexts, noteHighlights, major, minor, octaveUp, octaveDown, eraser)
    OPERATIONS(setNote, setMajor, setMinor, setOctaveUp, setOctaveDown, toggleEraser)

private:
    static constexpr int minorThird = 3, majorThird = 4;

    void toggle(int& setting, int value);
    void preview() const;

    int selectedMidiNoteNr = 0;
    bool eraserIsOn = false;
    int third_ = 0, octave_ = 0;  // semitones; 0: off
};

}  // namespace Kelvaro
