#pragma once

#include "creation/machine/tune/Tune.h"
#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/scene/Component.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

class MusicMachine;

/// A slot of the grid as it is seen and touched. What it holds is the machine's.
class MusicBlock : public engine::Component {
public:
    engine::Ref<engine::RoundedBox> noteImageColor, highLightImage;
    engine::Ref<engine::Image> noteImage, noteSign;
    engine::Ref<engine::Label> noteName;
    engine::Ref<engine::SceneObject> tail;  // says how long a long note is held
    engine::Color defaultCColor;            // with a rhythm and no pitch
    engine::Color defaultNoColor;           // empty

    /// `isTail`: it shows the rest of a note that has begun in the row above.
    void show(const Machine::Slot& slot, bool isTail);
    void highLightMusicBlock(bool isLit);
    void bounce();
    void OnMusicBlockTap();

    FIELDS(noteImageColor, highLightImage, noteImage, noteSign, noteName, tail, defaultCColor, defaultNoColor)
    OPERATIONS(OnMusicBlockTap)

private:
    MusicMachine& musicMachine() const;
};

}  // namespace Kelvaro
