/*
 * Fits the music into its box and turns pitches into heights on the staff. UpdateAdjustScreenSize
 * has to run first, as it sets the backgroundPanelBounds by which UpdateAdjustScale then places
 * the page. surroundings() is what onFrame compares with the last fit to see whether a new one is
 * due. Heights are derived from the first bar line, whose bounds are cached until
 * ResetBarLineBounds.
 */
#include "engine/graphics/Graphics.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "notation/Measuring.h"
#include "notation/Pitches.h"
#include "playalong/NotationController.h"

namespace Kelvaro::Notation {

using namespace engine;

namespace {

/// In the units of its box: left, bottom, right and top. Borders that don't fit shrink alike.
glm::vec4 GetAdjustedBorders(const SceneObject& reference, Vec2 room) {
    const Image* image = reference.get<Image>();
    if (!image || !image->picture || image->type != Image::Type::Sliced) return glm::vec4(0);
    const auto [left, bottom, right, top] = image->picture->border;
    const Vec2 low = Vec2(left, bottom) * image->pictureScale, high = Vec2(right, top) * image->pictureScale;
    // Borders of 30 and 30 in a room of 40 shrink by 40 / 60 to 20 each. The lower limit avoids
    // dividing by 0 where there are no borders.
    const Vec2 shrunk = glm::min(room / glm::max(low + high, 1e-6f), 1.f);
    return {low * shrunk, high * shrunk};
}

/// The note that a sung pitch of 0 stands for, and the lowest of karaoke's two octaves.
constexpr int lowestSungNote = NotationHelper::GetTrebleBaseLineCenterMidiNote() - 11;

}  // namespace

// Into its box

Bounds NotationController::GetReferenceObjWorldBounds(const SceneObject& reference, float borderShare) {
    const Box* box = reference.get<Box>();
    // Without a box there is only a place: the bounds have no size.
    if (!box) return {reference.transform.position(), Vec3(0)};
    const Rect& area = box->area();
    const glm::vec4 inset = borderShare * GetAdjustedBorders(reference, area.size);
    return reference.transform.toWorld(Bounds::between(Vec3(area.min + Vec2(inset.x, inset.y), 0),
                                                       Vec3(area.max() - Vec2(inset.z, inset.w), 0)));
}

NotationController::Fitted NotationController::surroundings() const {
    const Bounds box = NotationHelper::RectTransformWorldBounds(originalCanvasItem.get());
    // The hit window is included, so that moving it in the options brings a new layout as well.
    return {graphics().screenSize(), device().orientation(), box.center, box.size(), hitWindowRelPos};
}

Vec3 NotationController::placeInView(float percent) const {
    const Bounds& view = backgroundPanelBounds;
    // In a view from -8 to 8, 25 percent gives -4. Values outside 0 to 100 end at the view's
    // edges.
    return {glm::mix(view.min().x, view.max().x, std::clamp(percent / 100, 0.f, 1.f)), view.center.y,
            view.center.z};
}

void NotationController::UpdateAdjustScreenSize() {
    // The canvas is brought up to date before anything is measured, so that the box has its
    // present size.
    if (Canvas* canvas = originalCanvasItem ? NotationHelper::GetRootCanvas(*originalCanvasItem) : nullptr)
        canvas->layOut();
    // Stored after the canvas is laid out; older values would differ in the next frame and cause
    // another layout. It also comes before the return, so a view without a box settles too.
    fitted_ = surroundings();
    if (!originalCanvasItem) return;
    constexpr float sideOfPlane = 10;
    backgroundPanelBounds = GetReferenceObjWorldBounds(*originalCanvasItem, 0.5f);
    backgroundPanelBounds.center.z = transform().position().z;
    transform().setPosition(backgroundPanelBounds.center);
    // A box without area leaves the old scale, as a scale of 0 would flatten the start positions
    // below the panel. A box of 16 by 4 gives a scale of 1.6 by 0.4.
    if (backgroundPanelBounds.extents.x * backgroundPanelBounds.extents.y > 0)
        NotationHelper::SetGlobalScale(backgroundPanel->transform,
                                       Vec3(Vec2(backgroundPanelBounds.size()) / sideOfPlane, 1));
}

Bounds NotationController::roomForNotes() const {
    using enum SharedUtil::LevelTypeEnum;
    Vec3 share{0.95f, 1, 1};
    if (levelType == typePiano) share.y = pianoScript && pianoScript->IsClapGame() ? 0.6f : 0.9f;
    if (levelType == typePianoLS) share = {0.9f, 0.9f, 1};
    Bounds room = GetReferenceObjWorldBounds(*originalCanvasItem, 1);
    // Shrinks around the centre: of a room 10 wide, 0.95 leaves 9.5, with 0.25 free at either
    // side.
    room.extents *= share;
    return room;
}

void NotationController::UpdateAdjustScale(bool force) {
    if (adjustScaleFunctionType != AdjustScaleFunctionType::OLD || (lockedScale && !force) ||
        !originalCanvasItem)
        return;
    // The music is measured at rest, and without the lines that were drawn out to the view's edge.
    if (scrollContent()) scrollContent()->setLocalPosition(Vec3(0));
    if (fixedPanel)
        for (const auto& line : fixedPanel->staffLines)
            line->get<LineStrip>()->points[1] = line->cachedLocalPos;
    Transform& page = panel->transform;
    // Back to the origin and to a scale of 1, so that the size measured below doesn't contain the
    // last fit.
    page.setLocalPosition(Vec3(0));
    NotationHelper::SetGlobalScale(page, Vec3(1));
    const Bounds room = roomForNotes(), music = NotationHelper::estimateGameObjectBoundsRecursive(*panel);

    // Room extents of 8 by 3 and music of 16 by 4 give 0.5 and 0.75. FIT_HEIGHT takes 0.75 and
    // lets the music run wider than the room; otherwise the smaller one makes both sides fit.
    const Vec2 fits = Vec2(room.extents) / Vec2(music.extents);
    float scale = adjustmentRule == AdjustmentRule::FIT_HEIGHT ? fits.y : std::min(fits.x, fits.y);
    // Music without extent gives infinity or NaN, which must not reach the transform.
    if (!std::isnormal(scale)) scale = 1;
    const Vec3 middle = backgroundPanelBounds.center;
    // The page's origin needn't be the middle of its music. If the music's centre lies 5 to the
    // right of it, a scale of 0.5 puts the page 2.5 left of the view's middle.
    Vec3 place = middle - scale * (music.center - page.position());
    leftStartPos->transform().setPosition(
        scrolls() ? Vec3(GetReferenceObjWorldBounds(*originalCanvasItem, 1).min().x, middle.y, middle.z)
                  : place);
    const bool isCentered = adjustPosition == AdjustPosition::POSITION_CENTER;
    fixedStartPos->transform().setPosition(isCentered ? place : Vec3(room.min().x, middle.y, middle.z));
    // Moves the music from the middle to the left: with half widths of 3 for the music and 8 for
    // the room, by 5. Music that is wider than the room moves right instead, so that its beginning
    // shows.
    if (!isCentered) place.x += scale * music.extents.x - room.extents.x;
    NotationHelper::SetGlobalScale(page, {scale, scale, 1});
    page.setPosition({place.x, place.y, middle.z - 1});
    lockedScale = true;
}

// The staff

std::optional<Bounds> NotationController::TryGetBarLineBounds() {
    if (barLineBounds_) return barLineBounds_;
    const BarLineAttr* barLine = notationData().FindFirstBarLine();
    Bounds box = barLine ? barLine->FindBounds() : Bounds();
    if (useExactPosition && originalCanvasItem) {
        const Bounds view = GetReferenceObjWorldBounds(*originalCanvasItem, 1);
        box.center.y = view.center.y;
        // Extents are half sizes, so the staff gets a quarter of the view's height: 2 in a view 8
        // high.
        box.extents.y = view.extents.y / 4;
    }
    // Empty bounds aren't cached, so the next call measures again, for instance once a page is
    // there.
    if (!NotationHelper::IsZeroBounds(box)) barLineBounds_ = box;
    return barLineBounds_;
}

float NotationController::StaffHalfLineHeight() {
    return TryGetBarLineBounds().value_or(Bounds()).size().y /
           (useKaraokeMode && !useExactPosition ? 4.f : 8.f);
}

float NotationController::NotePositionHeightFromLineBase(int lineBase) {
    // Line base 0 is the middle of the bar line. With a half step of 0.5, -3 lies 1.5 below it.
    return TryGetBarLineBounds().value_or(Bounds()).center.y + float(lineBase) * StaffHalfLineHeight();
}

int NotationController::GetAdjustedBaseLineFromMidiNote(int midiNote) const {
    // Karaoke folds all notes into two octaves: 60 and 84 both leave 12 and land on the same line.
    return NotationHelper::GetTrebleBaseLinePosFromMidiNote(
        useKaraokeMode ? midiNote % 24 + lowestSungNote : midiNote, true);
}

int NotationController::GetAdjustedBaseLineFromSoundDetectionMidiNote(int midiNote) {
    return NotationHelper::GetTrebleBaseLinePosFromMidiNote(midiNote + lowestSungNote, true);
}

}  // namespace Kelvaro::Notation
