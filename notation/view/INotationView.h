#pragma once

#include <memory>

#include "notation/view/NotationData.h"
#include "notation/view/NotationPanels.h"
#include "notation/view/NotationPlayState.h"
#include "shared/IGameManagerScript.h"
#include "shared/IPianoScript.h"

namespace Kelvaro::Notation {

namespace NotationBuilder {
struct XmlProcessor;
}

/// The view that a page is shown in, as its notes and its builder know it: a `NotationController`.
class INotationView : public NotationPlayState {
public:
    // Found as it starts.
    Ref<SharedInterfaces::IGameManagerScript> gameManagerScript;
    Ref<SharedInterfaces::IPianoScript> pianoScript;

    Bounds backgroundPanelBounds;         // the view, in the world
    Ref<NotationFixedPanel> fixedPanel;   // these two only where it scrolls
    Ref<NotationScrollPanel> scrollPanel;
    std::shared_ptr<NotationBuilder::XmlProcessor> xmlProcessor;

    virtual NotationData& notationData() const = 0;
    /// The notes' ticks have changed.
    virtual void InvalidateTiming() = 0;

    // Places, in the world.

    virtual Bounds CalculateBoundsFromTicks(double ticksFrom, double ticksTo, bool relative) const = 0;
    /// By ticks alone: a quarter note is as long as eight spaces of the staff are high.
    virtual Bounds CalculateKaroakeBoundsFromTicks(double ticksOn, double ticksOff) = 0;
    virtual float StaffHalfLineHeight() = 0;
    float StaffLineHeight() { return 2 * StaffHalfLineHeight(); }
    /// A line base counts lines and spaces up from the middle line.
    virtual float NotePositionHeightFromLineBase(int lineBase) = 0;
    virtual int GetAdjustedBaseLineFromMidiNote(int midiNote) const = 0;
    static int GetAdjustedKaraokeBaseLineFromMidiNote(int midiNote, int center) { return midiNote - center; }
    /// From 1 down to 0 as it nears the clef.
    virtual float LeftFadeOf(const engine::Drawable& drawn) const = 0;
};

}  // namespace Kelvaro::Notation
