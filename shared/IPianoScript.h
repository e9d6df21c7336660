#pragma once

namespace Kelvaro::SharedInterfaces {

class IPianoKeyScript;

/// The piano on the screen.
class IPianoScript {
public:
    virtual ~IPianoScript() = default;

    /// None where the piano has no key for that MIDI note.
    virtual IPianoKeyScript* GetIPianoKeyScriptByPitch(int pitch) = 0;
    virtual bool IsClapGame() = 0;
    virtual bool IsKaraokeGame() = 0;
};

}  // namespace Kelvaro::SharedInterfaces
