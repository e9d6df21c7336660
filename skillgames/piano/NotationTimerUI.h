#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "playalong/NotationController.h"

namespace Kelvaro {

/// Fills the image beside it as far as a notation has been played.
class NotationTimerUI final : public engine::Component {
public:
    engine::Ref<MidiSeqKaraokeScript> midiSeq;
    std::vector<engine::Ref<engine::SceneObject>> listOfNotes;

    Notation::NotationController* nc() const { return _nc.get(); }
    /// Adds its notes to the list.
    void setNc(Notation::NotationController& controller);

    void onFrame() override;

    FIELDS(midiSeq, _nc)

private:
    engine::Ref<Notation::NotationController> _nc;
};

}  // namespace Kelvaro
