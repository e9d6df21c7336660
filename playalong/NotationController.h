#pragma once

#include <functional>
#include <map>

#include "engine/device/Device.h"
#include "engine/tasks/Task.h"
#include "notation/view/INotationView.h"
#include "playalong/ITimelineScroll.h"
#include "playalong/NotationBall.h"
#include "playalong/NotationTiming.h"
#include "playalong/hits/NotationHitWindow.h"
#include "shared/TextAsset.h"

namespace Kelvaro::Notation {

/// The root of a notation view: loads a page, fits it into a box of the screen, and follows a song.
///
///     controller.midiSeqKaraokeScript = &player;
///     controller.mainMidiTrackNr = 1;
///     controller.state = NotationController::State::PLAYING;
///     controller.setSvgFile(TextAsset::load("songs/lullaby.mid.svg.txt"));
///
/// Its options, its position and its time line stand in its base classes.
class NotationController final : public engine::Component, public INotationView, public NotationTiming {
public:
    /// After the song player, and after the games that set its position.
    static constexpr int ORDER_EXECUTION = 1;

    // The view's parts.

    Ref<SceneObject> originalCanvasItem;  // the box that it fills; at first its parent, if that has one
    Ref<SceneObject> notationPlane;       // behind the notes
    Ref<SceneObject> panel;               // holds the page
    Ref<SceneObject> backgroundPanel;     // ten units square, scaled to the box
    Ref<SceneObject> leftBackground;      // while it is active, what has been played fades towards the clef
    Ref<SceneObject> positionLine;
    Ref<NotationPosition> leftStartPos, fixedStartPos, scrollStartPos;
    Ref<NotationBall> notationBall1, notationBall2;

    NotationData& notationData() const override { return object().getOrAdd<NotationData>(); }
    void ModifyAllNotes(const std::function<void(Note&)>& change) const;
    void ModifyAllNodeBases(const std::function<void(NodeBase&)>& change) const;
    void AddChild(SceneObject& child);
    void InitSimpleDisplay();
    static void DestroyAllChilds(SceneObject& parent);
    /// The one asked for, else the default, else -1.
    static int GetValidStaffNr(int requestedStaffNr, int staffCount, int defaultStaffNr);

    // Loading. What was shown goes at once; the new page is there in a later frame. Where that fails, the
    // log names the file and the view stays empty.

    std::shared_ptr<TextAsset> svgFile, xmlFile;  // for scene files, and to be read
    std::string svgFileName;
    bool loaded = false;
    long loadingTimeMS = 0;
    TimemapData timemapData;  // of the last score that was engraved
    engine::Event<> afterLoadingNotationDelegate;
    /// The page or score can't be shown; names the file, and says why.
    engine::Event<const std::string&> onRefused;

    /// An engraved page. None: nothing is shown.
    void setSvgFile(std::shared_ptr<TextAsset> page);
    /// MusicXML or MEI, which is engraved off the frame first.
    void setXmlFile(std::shared_ptr<TextAsset> score);
    bool isLoading() const { return isBuildDue_ || engraving_; }

    // Fitting. It follows the screen and its box by itself.

    bool invalidateScale = true;      // set it to have everything laid out anew
    bool didInvalidateScale = false;  // that has happened in this frame
    bool visible = true, lastVisible = true;
    bool lockedScale = false;
    bool useLongNotation = false;  // a piece of many bars, which wants a wide page

    void InvalidateTiming() override { isTimingStale_ = invalidateScale = true; }
    void UpdateAdjustScreenSize();
    /// Unless it is forced, only the first time.
    void UpdateAdjustScale(bool force);
    /// Less that share of the borders of its sliced picture, if it has one.
    static Bounds GetReferenceObjWorldBounds(const SceneObject& reference, float borderShare = 0);

    // From ticks to places. Only x counts; it is in the world, and moves as the music scrolls.

    /// `relative`: where what scrolls would have to be instead.
    Vec3 CalculatePositionFromTicks(double ticks, bool relative = false) const;
    Bounds CalculateBoundsFromTicks(double ticksFrom, double ticksTo, bool relative) const override;
    Bounds CalculateKaroakeBoundsFromTicks(double ticksOn, double ticksOff) override;
    /// In the space of what scrolls.
    Vec3 CalculateLocalPositionFromTicks(double ticks) const;
    /// Where the note that is heard stands, and where its hit window begins.
    Vec3 HitWindowCenterPos() const { return placeInView((hitWindowRelPos.x + hitWindowRelPos.y) / 2); }
    Vec3 HitWindowLeftPos() const { return placeInView(hitWindowRelPos.x); }

    // From pitches to heights in the world.

    std::optional<Bounds> TryGetBarLineBounds();
    void ResetBarLineBounds() { barLineBounds_.reset(); }
    float StaffHalfLineHeight() override;
    float NotePositionHeightFromLineBase(int lineBase) override;
    int GetAdjustedBaseLineFromMidiNote(int midiNote) const override;
    static int GetAdjustedBaseLineFromSoundDetectionMidiNote(int midiNote);

    // Scrolling. With the song while that plays and `canScroll` is set; else it stands at `positionTicks`.

    float localPosStartX = 0;  // of `scrollStartPos`, in the scroll panel's space
    bool forceUpdatePos = false;

    Vec3 CalculateTimelineScrollLocalPosition(double ticks) const;
    void SetScrollPosition_Timeline(double ticks);
    void SetCanScroll(bool value);
    float LeftFadeOf(const engine::Drawable& drawn) const override;
    /// Has the song player keep time by the view's timeline, where it has one.
    void SetupMidiTimeLineIfNeeded();
    // For a game to call as its song does the same.
    void ScrollStart();
    void ScrollPause();
    void ScrollResume();
    void ScrollStop();

    // Playing along. The windows are made with the first page, and take each new page's notes.

    Ref<NotationHitWindow> notationHitWindow;       // judges
    Ref<NotationHitWindow> notationFocusHitWindow;  // frames the note that the song waits for

    Vec3 CalculateHitWindowPositionFromTicks(double ticks) const;
    void PauseOnAllNotesOn() const;
    void PauseOnAllNotesOff() const;
    /// A sign rises from the note.
    void initHitGO(const Note& note) { showVerdict("Hit", note); }
    void initMissGO(const Note& note) { showVerdict("Miss", note); }
    /// Where on the staff a key's note would stand, for two seconds at most.
    void AddShowNoteHeight(int midiNote);
    bool RemoveShowNoteHeight(int midiNote);

    void onCreate() override;
    void onStart() override;
    void onFrame() override;

    MORE_FIELDS(NotationOptions, originalCanvasItem, notationPlane, panel, backgroundPanel, leftBackground,
                positionLine, leftStartPos, fixedStartPos, scrollStartPos, notationBall1, notationBall2,
                midiSeqKaraokeScript, svgFile, xmlFile, afterLoadingNotationDelegate)
    OPERATIONS(ScrollStart, ScrollPause, ScrollResume, ScrollStop, SetCanScroll)

private:
    /// What the last fit went by.
    struct Fitted {
        Vec2 screen{0};
        engine::ScreenOrientation orientation{};
        Vec3 center{0}, size{0};
        Vec2 hitWindow{0};

        bool operator==(const Fitted&) const = default;
    };

    // NotationController.cpp
    void InitNotationPositions();
    void UpdateVisibility();
    void UpdatePlaying();
    void layOut();

    // NotationLoading.cpp
    void beginLoad(const std::shared_ptr<TextAsset>& next);
    void cleanUp();
    void InitXML();
    void goOnLoading();
    void takeEngraving();
    void InitSVG();
    void OnAfterLoadingNotation();

    // NotationFitting.cpp
    Fitted surroundings() const;
    Bounds roomForNotes() const;
    Vec3 placeInView(float percent) const;

    // NotationScrolling.cpp
    engine::Transform* scrollContent() const;
    ITimelineScroll* timeline() const;
    void InitScrollPanel();
    void UpdateScrollStartPos();
    void UpdateTimeNodePositions(bool first);
    void UpdateLeftBackground();
    void UpdateScrollPosition();
    void UpdateShowPositionLine();
    void UpdateNotationBall(NotationBall* ball, float shift);
    Vec3 CalculateNotationBallPosition(const Between& notes, float shift);

    // hits/NotationHits.cpp
    NotationHitWindow& makeHitWindow(const std::string& name, int reach);
    void InitNotationHitWindow();
    void InitNotationFocusHitWindow();
    void UpdateNotationHitWindow();
    void UpdateNotationFocusHitWindow();
    SceneObject& showMarker(const std::string& name, Vec3 place);
    void showVerdict(const std::string& name, const Note& note);

    std::map<int, Ref<SceneObject>> shownNoteHeights;  // by line base
    bool isBuildDue_ = false;
    std::optional<engine::Task<Engraving>> engraving_;
    bool isTimingStale_ = false;
    Fitted fitted_;
    std::optional<Bounds> barLineBounds_;
    float fadeStart_ = 0, fadeWidth_ = 0;  // in the world
};

}  // namespace Kelvaro::Notation
