/*
 * Lets callers play a mascot's instrument without knowing the class behind it.
 */
#pragma once

namespace engine {
class SceneObject;
}

namespace Kelvaro::SharedInterfaces {

/// A mascot that plays an instrument.
class IMidiCharacterScript {
public:
    virtual ~IMidiCharacterScript() = default;

    // A reference, so a caller can change the value in place.
    virtual float& adjInstrumentVolume() = 0;
    virtual int& adjInstrumentNotes() = 0;
    virtual void strumInstrument(int noteNr) = 0;
    virtual engine::SceneObject& GetGameObject() = 0;
};

}  // namespace Kelvaro::SharedInterfaces
