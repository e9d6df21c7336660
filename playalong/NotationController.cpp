/*
 * Sets up a notation view and drives it frame by frame. onCreate makes the parts that the scene
 * didn't set and starts loading, and onStart looks up the game's scripts. onFrame goes on with
 * loading, settles whether the view is seen, lays it out if its surroundings changed, and only
 * then moves the music, balls and hit windows, which build on that layout. Setting invalidateScale
 * asks for a new layout in the next frame that is visible.
 */
#include "playalong/NotationController.h"

#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "notation/building/NotationBuilder.h"
#include "notation/building/NotationSimpleDisplay.h"
#include "shared/KeyboardCode.h"

namespace Kelvaro::Notation {

REGISTER(NotationController);

void NotationController::onCreate() {
    if (!notationPlane) notationPlane = &object().addChild("Plane");
    if (!panel) panel = &object().addChild("Layout");
    if (!backgroundPanel) backgroundPanel = &object().addChild("Background");
    // Comes after the background panel is made, because the missing positions are hung below it.
    InitNotationPositions();
    // A load that was asked for before this call goes on; starting the preset file would replace
    // it. If both files are set, the score wins.
    if (isLoading()) return;
    if (xmlFile)
        setXmlFile(xmlFile);
    else if (svgFile)
        setSvgFile(svgFile);
}

void NotationController::InitNotationPositions() {
    for (auto [anchor, name] : {std::pair(&leftStartPos, "leftStartPos"),
                                {&fixedStartPos, "fixedStartPos"},
                                {&scrollStartPos, "scrollStartPos"}})
        if (!*anchor) *anchor = &backgroundPanel->addChild(name).add<NotationPosition>();
}

void NotationController::onStart() {
    using enum SharedUtil::LevelTypeEnum;
    if (SceneObject* parent = object().parent(); !originalCanvasItem && parent && parent->get<engine::Box>())
        originalCanvasItem = parent;
    if (!gameManagerScript) gameManagerScript = engine::world().find<SharedInterfaces::IGameManagerScript>();
    if (!pianoScript) pianoScript = engine::world().find<SharedInterfaces::IPianoScript>();
    // Without a game manager, highlightNotePianoKey stays as the options set it.
    if (!gameManagerScript) return;
    if (gameManagerScript->IsSelectedSkillGametype(int(typePianoLS))) highlightNotePianoKey = false;
    if (gameManagerScript->IsSelectedSkillGametype(int(typePiano)))
        highlightNotePianoKey = KeyboardCode{gameManagerScript->GetCurrentDifficulty()}.lightsKeys();
}

void NotationController::onFrame() {
    // Cleared before the early returns, so that the flag never outlasts the frame of its layout,
    // even if the view is hidden in the next.
    didInvalidateScale = false;
    // Nothing can be measured within what is scaled to nothing, as a card is before it pops up.
    const Vec3 scale = transform().scale();
    if (std::abs(scale.x * scale.y) < 1e-12f) return;
    // Runs while the view is hidden too, since visibility itself waits for `loaded`.
    goOnLoading();
    UpdateVisibility();
    if (!visible) return;
    if (invalidateScale || surroundings() != fitted_) layOut();

    if (state != State::STATIC) UpdatePlaying();
    UpdateScrollPosition();
    UpdateShowPositionLine();
    UpdateNotationBall(notationBall1.get(), 0);
    const engine::Transform* content = scrollContent();
    // The second ball gets the distance that the content lies from the scroll start, or 0 if
    // nothing scrolls.
    UpdateNotationBall(notationBall2.get(),
                       content ? content->position().x - scrollStartPos->transform().position().x : 0);
    UpdateNotationHitWindow();
    UpdateNotationFocusHitWindow();
}

void NotationController::UpdateVisibility() {
    lastVisible = visible;
    // Without a box, being loaded is enough to be seen.
    visible = loaded && (!originalCanvasItem || originalCanvasItem->isActiveInTree());
    if (originalCanvasItem && originalCanvasItem->isActiveInTree())
        if (auto* frame = originalCanvasItem->get<engine::Image>()) frame->setEnabled(loaded);
    for (SceneObject* part : {notationPlane.get(), backgroundPanel.get(), panel.get()})
        part->setActive(visible);
    if (notationBall1) notationBall1->SetVisibility(visible);
}

void NotationController::UpdatePlaying() {
    UpdatePositionsFromMidi();
    // Comes after the player's position and so overrides it. It starts over every ten seconds:
    // 12.5 s gives 2500.
    if (useDummyPosition) positionTime = int(engine::Time::realNow * 1000) % 10'000;
}

void NotationController::layOut() {
    // Taken and cleared in one step: the timing curve is built only in the first layout after
    // InvalidateTiming, not each time the box changes.
    const bool isFirst = std::exchange(isTimingStale_, false);
    // Cleared before the work, so a step below that sets it again gets another layout in the next
    // frame.
    invalidateScale = false;
    didInvalidateScale = true;
    if (isFirst) InitTimingCurve(notationData());
    if (scrollPanel) scrollPanel->usePositionPerc = false;
    UpdateAdjustScreenSize();
    UpdateAdjustScale(/*force=*/true);
    // The cached bounds were measured at the old scale, so they go before a later step asks for
    // staff heights.
    ResetBarLineBounds();
    UpdateScrollStartPos();
    if (!scrollPanel) return;
    UpdateLeftBackground();
    UpdateTimeNodePositions(isFirst);
    scrollPanel->usePositionPerc = true;
}

void NotationController::ModifyAllNotes(const std::function<void(Note&)>& change) const {
    for (Note* note : notationData().FindNoteList()) change(*note);
}

void NotationController::ModifyAllNodeBases(const std::function<void(NodeBase&)>& change) const {
    for (NodeBase* node : object().getAll<NodeBase>(/*inactiveToo=*/true)) change(*node);
}

void NotationController::AddChild(SceneObject& child) {
    // A surface that brings its own material keeps it.
    if (auto* surface = child.get<engine::Surface>(); surface && !surface->material)
        surface->material = NotationBuilder::getDefaultMaterial();
    child.setParent(&object());
}

void NotationController::InitSimpleDisplay() {
    if (object().getBelow<NotationSimpleDisplay>(/*inactiveToo=*/true)) return;
    object().addChild("SimpleDisplay").add<NotationSimpleDisplay>().object().setSiblingIndex(2);
}

void NotationController::DestroyAllChilds(SceneObject& parent) { parent.clear(); }

int NotationController::GetValidStaffNr(int requestedStaffNr, int staffCount, int defaultStaffNr) {
    // With 2 staves, a request for 3 and a default of 0 give 0. With no staves neither fits, and
    // the result is -1.
    for (const int staffNr : {requestedStaffNr, defaultStaffNr})
        if (staffNr >= 0 && staffNr < staffCount) return staffNr;
    return -1;
}

}  // namespace Kelvaro::Notation
