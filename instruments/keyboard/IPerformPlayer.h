#pragma once

namespace Kelvaro {

class CharacterScript;

/// The band composer, as the keyboard knows it.
class IPerformPlayer {
public:
    virtual ~IPerformPlayer() = default;

    virtual CharacterScript* selectedCharacter() const = 0;
    virtual bool isRecording() const = 0;
    virtual int noteCountOf(const CharacterScript& character) const = 0;
    /// Adds to its clip, at the present time of the performance and on its present instrument.
    virtual void recordNoteOn(CharacterScript& character, int note, int velocity) = 0;
    virtual void recordNoteOff(CharacterScript& character, int note) = 0;
};

}  // namespace Kelvaro
