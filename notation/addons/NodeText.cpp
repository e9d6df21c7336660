/*
 * Shows a text at a note through a label that is made on start; until then, updating the text or
 * the karaoke position does nothing. Outside karaoke the label follows the note's head every
 * frame. In karaoke it is placed on start and then only when UpdatePositionVX is called, so
 * whoever moves the notes has to call that.
 */
#include "notation/addons/NodeText.h"

#include "app/startup/KelvaroManager.h"
#include "notation/nodes/Note.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

REGISTER(NodeText);

bool NodeText::isKaraoke() const {
    return controller() && (KelvaroManager::InGameTovikKaraoke || controller()->useKaraokeMode);
}

std::string NodeText::GetDefaultNodeText() const { return note() ? note()->step : ""; }

// A custom text wins over the step name. A rest without one shows nothing, since note() is none
// there.
std::string NodeText::GetNodeText() const {
    return noteBase() && !noteBase()->customNodeText().empty() ? noteBase()->customNodeText()
                                                               : GetDefaultNodeText();
}

void NodeText::updateText() {
    if (label_) label_->text = GetNodeText();
}

void NodeText::initTextMesh() {
    label_ = &object().add<engine::WorldLabel>();
    label_->wraps = false;
    label_->isBold = true;
    label_->fontSize = label_->largestSize = 1;
    if (isKaraoke()) {
        label_->fitsBox = true;
        label_->vertical = engine::VerticalAlign::Top;
    } else {
        label_->color = Color::black();
        label_->horizontal = engine::HorizontalAlign::Left;
        label_->vertical = engine::VerticalAlign::Bottom;
    }
}

void NodeText::onStart() {
    initTextMesh();
    transform().setLocalScale(Vec3(0.35f));
    updateText();
    isKaraoke() ? UpdatePositionVX() : onFrame();
}

void NodeText::onFrame() {
    // The corner with the largest coordinates, so the label, aligned left and bottom, starts at
    // the head's upper right.
    if (noteBase() && !isKaraoke()) transform().setPosition(noteBase()->FindNoteHeadBounds().max());
}

void NodeText::UpdatePositionVX() {
    NoteBase* event = noteBase();
    if (!event || !controller() || !label_) return;
    const float height = controller()->StaffLineHeight();
    const Bounds span = controller()->CalculateKaroakeBoundsFromTicks(event->ticksOn, event->ticksOff);
    Vec3 place = span.center;
    if (event->showLength()) {
        // The bar has to be placed first, because its position is read below for the label's
        // height.
        event->noteLength().UpdatePosition();
        // The room is in the label's own units, so the scale set in onStart counts: with unscaled
        // parents, a span 0.7 wide becomes 0.7 / 0.35 = 2.
        label_->room = Vec2(transform().vectorToLocal({span.size().x, height, 0}));
        place.y = event->noteLength().transform().position().y - height;
    }
    transform().setPosition(place);
}

}  // namespace Kelvaro::Notation
