#pragma once

#include "creation/machine/tune/Tune.h"
#include "engine/audio/AudioClip.h"
#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/input/ForEachFinger.h"
#include "engine/ui/Carried.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// A piece of the palette. A likeness of it follows each finger, so the palette never runs out.
class MusicBlockDrag : public engine::Carried, public engine::ForEachFinger {
public:
    enum class Kind { Rhythm, Rest, Color, Sharp, Eraser };

    Kind kind = Kind::Rhythm;
    int noteValue = 0;  // of a colour
    int noteBeats = 1;  // these two of a rhythm
    float noteLengthInRefToQuarterNote = 1;
    engine::Ref<engine::RoundedBox> noteImageColor;
    engine::Ref<engine::Image> noteImage;
    std::shared_ptr<engine::AudioClip> liftSound;

    Machine::Rhythm rhythm() const;
    /// Lets it be heard.
    void preview();

    FIELDS(kind, noteValue, noteBeats, noteLengthInRefToQuarterNote, noteImageColor, noteImage, liftSound)
    OPERATIONS(preview)

protected:
    /// The likeness.
    Carried* taken() override;
};

}  // namespace Kelvaro
