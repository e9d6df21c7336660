#pragma once

#include <map>
#include <vector>

#include "courses/musicians/CharacterScript.h"

namespace Kelvaro {

/// Twelve buttons with which the child plays a musician: the notes of an octave, or twelve kinds of
/// chord on its first note.
class ButtonGrid : public engine::Component {
public:
    engine::Ref<CharacterScript> characterScript;
    bool useChords = false;
    int octave = 5;                         // its first note is twelve times this
    engine::Ref<engine::Label> playedName;  // of the chord, in its button's words

    void setUseChords(bool playsChords) { useChords = playsChords; }
    void ButtonPressed(int buttonNr);
    void ButtonReleased(int buttonNr);

    void onDisable() override;

    FIELDS(characterScript, useChords, octave, playedName)
    OPERATIONS(setUseChords, ButtonPressed, ButtonReleased)

private:
    std::vector<int> notesOf(int buttonNr) const;

    std::map<int, std::vector<int>> sounding_;  // by button
    int channel_ = 0;
};

}  // namespace Kelvaro
