#pragma once

#include "engine/ui/Image.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "notation/Types.h"
#include "shared/IPianoKeyScript.h"

namespace Kelvaro::Notation {

/// Two bars, its first two children: how long the key that is down should be held, and how long it has been.
class NoteDurationDisplay final : public engine::Component {
public:
    Ref<engine::Image> notationDurationTimeImage, notationDurationImage;
    Ref<SharedInterfaces::IPianoKeyScript> pressedPianoKeyScript;
    Ref<MidiSeqKaraokeScript> midiSeqKaraokeScript;  // if none is named, the one that was created last
    float maxDuration = 2000;                        // milliseconds that fill a bar

    void SetPressedKey(SharedInterfaces::IPianoKeyScript* key) { pressedPianoKeyScript = key; }

    void onStart() override;
    void onFrame() override;

    FIELDS(midiSeqKaraokeScript)
};

}  // namespace Kelvaro::Notation
