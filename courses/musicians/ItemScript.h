#pragma once

#include <string>

#include "courses/musicians/AtlasAnimationScript.h"

namespace Kelvaro {

/// Something to give to a musician: an instrument or a costume, in a slider or on a shelf.
class ItemScript : public engine::Component {
public:
    using Sprite = std::shared_ptr<engine::Picture>;

    bool isImplemented = true;  // games may offer it
    bool isACostume = false;
    bool showBaseBody = false;   // the musician's own body stays in sight with this costume
    std::string instrumentName;  // of a `KelvaroCharacterInstruments`; empty: `instrumentNr` says which
    int instrumentNr = 0;
    int instrumentBankNr = 0;
    std::string displayName;  // a key of the dictionary
    bool itemIsLocked = false;

    // For musicians that are made of layers: the item itself, and what is behind and in front of it.
    Sprite sprite, behindSprite, frontSprite;
    SpriteAtlas spriteAtlas, behindAtlas, frontAtlas;
    bool doNotRotateInstrument = false;
    bool putInstrumentInFront = false;

    // How it sounds.
    int adjustInstrumentNotes = 0;  // semitones
    float adjustInstrumentVolume = 1;
    int overRidePercussionNote = 0;  // the one drum that plays all notes; 0: none
    int pianoInstrumentOffset = 0;
    bool sustainNotes = false;

    FIELDS(isImplemented, isACostume, showBaseBody, instrumentName, instrumentNr, instrumentBankNr,
           displayName, itemIsLocked, sprite, behindSprite, frontSprite, spriteAtlas, behindAtlas, frontAtlas,
           doNotRotateInstrument, putInstrumentInFront, adjustInstrumentNotes, adjustInstrumentVolume,
           overRidePercussionNote, pianoInstrumentOffset, sustainNotes)
};

}  // namespace Kelvaro
