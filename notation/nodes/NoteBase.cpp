/*
 * Holds what notes and rests share: their times from the page, their standing against the
 * controller's clock, and their add-ons, size and collider. An add-on's reference doubles as its
 * on/off flag, and switchAddOn keeps the two in step by making or destroying a child object.
 * Highlighting may also change the scale, which goes through ChangeScale.
 */
#include "notation/nodes/NoteBase.h"

#include "engine/scene/World.h"
#include "notation/Measuring.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

namespace {

// Asking for the state that it already has does nothing, so callers may repeat a call each frame.
// The reference is cleared with the object, because a set one means "on".
template <class AddOn>
void switchAddOn(Ref<AddOn>& addOn, bool isOn, SceneObject& note, const char* name) {
    if (isOn && !addOn) {
        addOn = &note.addChild(name).add<AddOn>();
    } else if (!isOn && addOn) {
        engine::world().destroy(addOn->object());
        addOn = nullptr;
    }
}

}  // namespace

void NoteBase::SetNode(const Node& node) {
    // Both pairs start out equal; linking may later move timeOn and timeOff, while the raw ones
    // keep the page's values.
    timeOn = rawTimeOn = node.GetAttributeValueAsInt("time_on", "-1");
    timeOff = rawTimeOff = node.GetAttributeValueAsInt("time_off", "-1");
    qstamp_on = node.GetAttributeValueAsDouble("qstamp_on", "0");
    qstamp_off = node.GetAttributeValueAsDouble("qstamp_off", "0");
}

int NoteBase::getCurrentTime() const {
    // Without a controller the time is 0, so a note from 0 to 500 doesn't count as pending;
    // isCurrentlyPlaying is still false, because isPlaying is.
    return notationController() ? notationController()->CurrentMidiTime120() : 0;
}
double NoteBase::getCurrentTicks() const {
    return notationController() ? notationController()->CurrentMidiTicks() : 0;
}
bool NoteBase::isPlaying() const { return notationController() && notationController()->isPlaying(true); }

void NoteBase::setHighlight(bool isOn) {
    if (isOn == highlight()) return;
    switchAddOn(highlighter_, isOn, object(), "highlighter");
    // Switching off resets the scale whatever the option says, so a note can't stay enlarged if
    // the option was cleared while it was lit.
    if (!isOn || changeScaleOnHighlight) ChangeScale(isOn ? 1.1f : 1);
}

void NoteBase::setHighlightColor(const Color& tint) {
    highlightColor_ = tint;
    if (highlighter_) highlighter_->SetSpriteColor(tint * Color{0.5f, 0.5f, 0.5f, 0.5f});
}

void NoteBase::setHide(bool isOn) { switchAddOn(hider_, isOn, object(), "hider"); }
void NoteBase::setShowLength(bool isOn) { switchAddOn(noteLength_, isOn, object(), "NoteLength"); }
void NoteBase::setShowText(bool isOn) { switchAddOn(nodeText_, isOn, object(), "nodeText"); }

NoteHider& NoteBase::hider() {
    // Asking for the add-on switches it on, so the reference is there to return. To look without
    // creating it, use hide().
    setHide(true);
    return *hider_;
}

NoteLength& NoteBase::noteLength() {
    setShowLength(true);
    return *noteLength_;
}

NodeText& NoteBase::nodeText() {
    setShowText(true);
    return *nodeText_;
}

void NoteBase::setCustomNodeText(const std::string& text) {
    customNodeText_ = text;
    if (nodeText_) nodeText_->updateText();
}

engine::BoxCollider* NoteBase::boundsCollider() {
    // Null if there is no collider yet and autoCreateBoundsCollider is off.
    return !boundsCollider_ && autoCreateBoundsCollider ? &CreateBoundsCollider() : boundsCollider_.get();
}

engine::BoxCollider& NoteBase::CreateBoundsCollider() {
    boundsCollider_ = &object().getOrAdd<engine::BoxCollider>();
    localBounds = NotationHelper::BoundsToLocalBounds(
        transform(), NotationHelper::estimateGameObjectBoundsRecursive(object()));
    NotationHelper::SetBoxColliderLocalBounds(*boundsCollider_, localBounds);
    return *boundsCollider_;
}

void NoteBase::ChangeScale(float scale) {
    // The scale is absolute, not a factor on the last one: 1.1 and then 1 brings the note back to
    // its size.
    if (scale == customScale) return;
    customScale = scale;
    NotationHelper::ScaleAroundWorld(transform(), FindNoteHeadBounds().center, Vec3(scale));
}

}  // namespace Kelvaro::Notation
