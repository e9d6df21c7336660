// The controller's hit windows and markers.

#include "engine/animation/Tween.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "notation/Measuring.h"
#include "playalong/NotationController.h"

namespace Kelvaro::Notation {

// Windows

NotationHitWindow& NotationController::makeHitWindow(const std::string& name, int reach) {
    // The reach counts both ways, so 360 covers 720 ticks in all. The window starts out hidden.
    NotationHitWindow& window = notationPlane->addChild(name).add<NotationHitWindow>();
    window.notationController = this;
    window.ticksOffsetLeft = window.ticksOffsetRight = reach;
    window.object().hide();
    return window;
}

// The window is built on the first call and kept; a later call just resets its notes. Both
// delegates read the controller's fields at the moment they are asked, so the window follows the
// position without being told.
void NotationController::InitNotationHitWindow() {
    if (!notationHitWindow) {
        notationHitWindow = &makeHitWindow("NotationHitWindow", 360);
        notationHitWindow->hitWindowPositionTicksDelegate = [this] { return hitWindowPositionTicks; };
        notationHitWindow->hitWindowRelPosDelegate = [this] { return hitWindowRelPos; };
        notationHitWindow->SetSpriteColor({192 / 255.f, 192 / 255.f, 192 / 255.f, 1});
    }
    notationHitWindow->ResetNotes();
}

// Reaches a third as far as the main window and follows a position of its own. It turns
// useSetHittable off, where the main window keeps the default.
void NotationController::InitNotationFocusHitWindow() {
    if (!notationFocusHitWindow) {
        notationFocusHitWindow = &makeHitWindow("NotationFocusHitWindow", 120);
        notationFocusHitWindow->hitWindowPositionTicksDelegate = [this] {
            return focusHitWindowPositionTicks;
        };
        notationFocusHitWindow->hitWindowRelPosDelegate = [this] { return focusHitWindowRelPos; };
        notationFocusHitWindow->useSetHittable = false;
    }
    notationFocusHitWindow->ResetNotes();
}

// This bar has a fixed width of 0.2 and does not show how far the window reaches; the focus
// window's bar does, through HitWindowExtentX. While useHitWindow is off, the bounds stay as they
// were.
void NotationController::UpdateNotationHitWindow() {
    constexpr float halfWidth = 0.1f;
    if (!notationHitWindow) return;
    notationHitWindow->object().setActive(useHitWindow);
    if (useHitWindow)
        notationHitWindow->SetSpriteBounds(
            {notationHitWindow->HitWindowCenterPos(), {halfWidth, backgroundPanelBounds.extents.y, 1}});
}

void NotationController::UpdateNotationFocusHitWindow() {
    NotationHitWindow* window = notationFocusHitWindow.get();
    if (!window) return;
    window->object().setActive(useFocusHitWindow);
    if (useFocusHitWindow)
        window->SetSpriteBounds(
            {window->HitWindowCenterPos(), {window->HitWindowExtentX(), backgroundPanelBounds.extents.y, 1}});
}

// Ticks decide x alone; y and z come from the panel's centre.
Vec3 NotationController::CalculateHitWindowPositionFromTicks(double ticks) const {
    return {CalculatePositionFromTicks(ticks).x, backgroundPanelBounds.center.y,
            backgroundPanelBounds.center.z};
}

void NotationController::PauseOnAllNotesOn() const {
    ModifyAllNotes([](Note& note) { note.setPauseBefore(true); });
}

void NotationController::PauseOnAllNotesOff() const {
    ModifyAllNotes([](Note& note) { note.setPauseBefore(false); });
}

// Markers

/// Their templates are drawn for a staff whose lines are one unit apart.
SceneObject& NotationController::showMarker(const std::string& name, Vec3 place) {
    SceneObject& marker = engine::Template::load("templates/notation/" + name + ".json")->make(&object());
    marker.transform.setPosition(place - Vec3(0, 0, 4));
    NotationHelper::SetGlobalScale(marker.transform, {StaffLineHeight(), StaffLineHeight(), 1});
    return marker;
}

void NotationController::showVerdict(const std::string& name, const Note& note) {
    constexpr float size = 0.36f;  // however small the staff is
    Vec3 place = note.FindNoteHeadBounds().center;
    // With a panel centre of 0 and extents of 10 this gives 7, whatever the height of the note.
    place.y = backgroundPanelBounds.center.y + 0.7f * backgroundPanelBounds.extents.y;
    SceneObject& marker = showMarker(name, place);
    // Replaces the scale by staff height that showMarker has just set.
    NotationHelper::SetGlobalScale(marker.transform, Vec3(size));
    engine::tween(marker).wait(0.6f).fadeTo(0, 0.6f);
}

// Markers are kept by adjusted base line, not by key, so two keys on one line share an entry. The
// old marker has to go first: assigning over it would leave it in the scene with no entry to
// remove it by.
void NotationController::AddShowNoteHeight(int midiNote) {
    if (!notationHitWindow) return;
    RemoveShowNoteHeight(midiNote);
    shownNoteHeights[GetAdjustedBaseLineFromMidiNote(midiNote)] =
        &showMarker("NoteHeight", notationHitWindow->HitWindowCenterMidiNotePos(midiNote));
}

// True if there was an entry, even one that holds no marker; hence the second test before destroy.
bool NotationController::RemoveShowNoteHeight(int midiNote) {
    const auto shown = shownNoteHeights.extract(GetAdjustedBaseLineFromMidiNote(midiNote));
    if (shown && shown.mapped()) engine::world().destroy(*shown.mapped());
    return bool(shown);
}

}  // namespace Kelvaro::Notation
