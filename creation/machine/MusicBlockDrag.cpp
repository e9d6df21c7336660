#include "creation/machine/MusicBlockDrag.h"

#include "creation/machine/MusicMachine.h"
#include "engine/animation/Tween.h"
#include "engine/graphics/Camera.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MusicBlockDrag);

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

void MusicBlockDrag::onBeginDrag(PointerEvent& event) {
    if (carried_) world().destroy(*carried_);
    const Vec2 size = get<Box>()->area().size;
    carried_ = &world().copy(noteImageColor->object(), object().getAbove<MusicMachine>()->dragLayer.get());
    carried_->name = "carried";
    for (Graphic* part : carried_->getAll<Graphic>()) part->takesHits = false;
    Box& box = *carried_->get<Box>();
    box.anchorMin = box.anchorMax = Vec2(0.5f);
    box.size = {size.x * float(rhythm().width()), size.y};
    tween(*carried_).scaleTo(1.15f, 0.12f);
    onDrag(event);
}

void MusicBlockDrag::onDrag(PointerEvent& event) {
    if (!carried_) return;
    const Box& layer = *carried_->parent()->get<Box>();
    carried_->get<Box>()->position = layer.toLocal(event.position, *event.camera);
}

void MusicBlockDrag::onEndDrag(PointerEvent& event) {
    const Ref<SceneObject> likeness = std::exchange(carried_, {});
    if (!likeness) return;
    if (!event.isCancelled && event.target && event.target->getAbove<MusicBlock>())
        return world().destroy(*likeness);
    tween(*likeness).moveTo(transform().position(), 0.2f).then([likeness] { world().destroy(*likeness); });
}

}  // namespace Kelvaro
