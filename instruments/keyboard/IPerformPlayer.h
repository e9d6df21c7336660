#pragma once

namespace Kelvaro {

class Musician;

/// The band composer, as the keyboard knows it.
class IPerformPlayer {
public:
    virtual ~IPerformPlayer() = default;

    virtual Musician* selectedCharacter() const = 0;
    virtual bool isRecording() const = 0;
    /// Adds to the selected one's clip, at the present time of the performance, while there is room.
    virtual void recordNoteOn(int note, int velocity) = 0;
    virtual void recordNoteOff(int note) = 0;
};

}  // namespace Kelvaro
