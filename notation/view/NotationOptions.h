#pragma once

#include "notation/engraving/Engraving.h"
#include "notation/view/NotationPosition.h"
#include "shared/LevelTypeEnum.h"

namespace Kelvaro::Notation {

/// How a notation looks and behaves. Those under "Shape" count from the next load, all others at once.
struct NotationOptions {
    enum class State {
        STATIC,        // it stands still, as on a card
        PLAYING,       // the app plays, and the note that is heard lights up
        USER_PLAYING,  // the child plays, and notes show how
    };
    enum class AdjustmentRule { FIT_INSIDE, FIT_HEIGHT };
    enum class AdjustPosition { POSITION_CENTER, POSITION_LEFT, POSITION_LEFT_AND_SCROLL_FULL };
    /// `NEW` leaves the size of the notes to whoever made the view.
    enum class AdjustScaleFunctionType { OLD, NEW };
    enum class ScrollCalculation { None, Tween_MoveTo_Between_Nodes, TweenSequence, Timeline };

    State state = State::STATIC;

    // Shape.
    SharedUtil::LevelTypeEnum levelType{};
    int mainMidiTrackNr = 0;
    AdjustmentRule adjustmentRule = AdjustmentRule::FIT_INSIDE;
    AdjustPosition adjustPosition = AdjustPosition::POSITION_CENTER;
    AdjustScaleFunctionType adjustScaleFunctionType = AdjustScaleFunctionType::OLD;
    bool useFixedPanelFullStaffLines = false;  // the lines beside the clef run through the whole view
    bool useKaraokeMode = false;
    bool useExactPosition = false;  // karaoke: places go by ticks alone, not by the page
    int pitchCenter = 66;           // karaoke: the MIDI note in the middle
    int defaultStaffNr = 0;
    Ref<VerovioStringOptionsSO> verovioOptions;  // none: the app's own
    bool useXmlRhythmPercussionFix = false, useMeiRhythmPercussionFix = false;

    // What follows the song player.
    bool useMidiPosition = true;
    bool useCurrentMidiPosition = false;  // the notes do, even where the position doesn't
    bool useMidiHitWindowPosition = false, useMidiFocusHitWindowPosition = false;
    bool useNotationBallPositionTicks = true;
    bool useDummyPosition = false;  // for developers: the time runs by itself

    // Scrolling.
    ScrollCalculation scrollCalculation = ScrollCalculation::Timeline;
    bool useTimelineScroll = true, useTimelineTime = true;
    bool skipOptTimingCurve = true;
    bool canScroll = true, canTween = true;

    // Hit windows. Their edges are in per cent of the view's width; the note that is heard stands between
    // them.
    bool useHitWindow = false, useFocusHitWindow = false;
    Vec2 hitWindowRelPos{37.5f, 47.5f}, focusHitWindowRelPos{30, 55};
    bool usePauseOnMissedNote = false;

    // Marks.
    bool showPositionLine = false;
    bool useNotationBall = false;
    bool useNotationBallRealPosX = false;  // it travels, instead of hopping at the hit window
    bool highlightIfPlayingNote = true, highlightUpcomingNote = false;
    bool highlightHittableNote = true, highlightPausedNote = true;
    bool highlightNotePianoKey = false;
    bool usePlaybackLength = false;  // length bars fill
    bool useNotationFader = false;
    Ref<NotationPosition> fadeLeftPos, fadeRightPos;
    bool useFreqSpan = false, useFreqSpanLineOnlyIfCorrect = false;
    bool showDebugColors = false, showHitStatusDebugColors = false;

    bool scrolls() const { return adjustPosition == AdjustPosition::POSITION_LEFT_AND_SCROLL_FULL; }

    FIELDS(state, levelType, mainMidiTrackNr, adjustmentRule, adjustPosition, adjustScaleFunctionType,
           useFixedPanelFullStaffLines, useKaraokeMode, useExactPosition, pitchCenter, defaultStaffNr,
           verovioOptions, useXmlRhythmPercussionFix, useMeiRhythmPercussionFix, useMidiPosition,
           useCurrentMidiPosition, useMidiHitWindowPosition, useMidiFocusHitWindowPosition,
           useNotationBallPositionTicks, scrollCalculation, useTimelineScroll, useTimelineTime, useHitWindow,
           useFocusHitWindow, hitWindowRelPos, focusHitWindowRelPos, usePauseOnMissedNote, showPositionLine,
           useNotationBall, useNotationBallRealPosX, highlightIfPlayingNote, highlightUpcomingNote,
           highlightHittableNote, highlightPausedNote, usePlaybackLength, useNotationFader, fadeLeftPos,
           fadeRightPos, useFreqSpan, useFreqSpanLineOnlyIfCorrect, showDebugColors, showHitStatusDebugColors)
};

}  // namespace Kelvaro::Notation
