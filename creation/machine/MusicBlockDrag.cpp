/*
 * Lets palette pieces be heard and dragged. For each drag taken() makes a copy on the machine's
 * drag layer and gives it a CarriedPiece, which offers itself to the machine when let go. A copy
 * that the grid accepts is destroyed at once, any other when it has come home.
 */
#include "creation/machine/MusicBlockDrag.h"

#include "creation/machine/MusicMachine.h"
#include "engine/animation/Tween.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MusicBlockDrag);

/// The likeness. It is gone when it lies in the grid, or is back at the palette.
class CarriedPiece : public Carried {
public:
    Ref<MusicBlockDrag> piece;
    Ref<MusicMachine> machine;

    CarriedPiece() { secondsHome = 0.2f; }

protected:
    void lifted() override { tween(*this).scaleTo(1.15f, 0.12f); }
    void letGo(Vec3 point) override {
        if (!hasComeBack() && machine->drop(*piece, point)) world().destroy(object());
    }
    void cameHome() override { world().destroy(object()); }
};
REGISTER(CarriedPiece);

// Colour, sharp and eraser get the default rhythm, whose width taken() uses for the size of the
// likeness.
Machine::Rhythm MusicBlockDrag::rhythm() const {
    if (kind == Kind::Rest) return Machine::silence;
    return kind == Kind::Rhythm ? Machine::Rhythm{noteBeats, noteLengthInRefToQuarterNote}
                                : Machine::Rhythm{};
}

void MusicBlockDrag::preview() {
    MusicMachine& machine = *object().getAbove<MusicMachine>();
    if (kind == Kind::Rhythm)
        machine.sound({.rhythm = rhythm()});
    else if (kind == Kind::Color)
        machine.sound({.rhythm = Machine::quarterNote, .noteValueSet = true, .noteValue = noteValue});
    else
        machine.get<AudioSource>()->playOnce(liftSound);
}

Carried* MusicBlockDrag::taken() {
    MusicMachine& machine = *object().getAbove<MusicMachine>();
    const Vec2 size = get<Box>()->area().size;
    SceneObject& likeness = world().copy(noteImageColor->object(), machine.dragLayer.get());
    likeness.name = "carried";
    // Touches pass through the likeness to what lies under it.
    for (Graphic* part : likeness.getAll<Graphic>()) part->takesHits = false;
    likeness.transform.setPosition(transform().position());
    Box& box = *likeness.get<Box>();
    // Both anchors in one point make the size below absolute, rather than stretched with the drag
    // layer.
    box.anchorMin = box.anchorMax = Vec2(0.5f);
    box.position = box.placedAt = Vec2(likeness.transform.localPosition());
    // By its first square: there the note begins.
    box.pivot.x = 0.5f / float(rhythm().width());
    box.size = {size.x * float(rhythm().width()), size.y};
    auto& carried = likeness.add<CarriedPiece>();
    carried.piece = this;
    carried.machine = &machine;
    return &carried;
}

}  // namespace Kelvaro
