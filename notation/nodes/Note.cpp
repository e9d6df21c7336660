/*
 * Turns a page node into a playable note and decides what colour it shows. SetNode fills in the
 * pitch, the event numbers and the note's place in beam, tie and chord. From then on
 * SetNoteHitStatus moves the hit status along and tells the controller, and getNoteColor reads
 * that status with the controller's state to switch the highlighter, choose a colour and fade it.
 * PlayNote and endSound share isSounding_, so that each sound is ended once.
 */
#include "notation/nodes/Note.h"

#include "engine/midi/Midi.h"
#include "notation/Pitches.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation {

REGISTER(Note);

void Note::SetNode(const Node& node) {
    NoteBase::SetNode(node);
    oct = node.GetAttributeValueAsInt("oct", "-1");
    pitch = noteNumber = node.GetAttributeValueAsInt("pitch", "-1");
    step = noteName = NotationHelper::NoteNameFromNumber(pitch);
    // A page that gives no event number leaves -2 here, so that linking looks for the event; the
    // fields' own -1 would say that there is none.
    midiEventNoteOnNr = node.GetAttributeValueAsInt("event_on", "-2");
    midiEventNoteOffNr = node.GetAttributeValueAsInt("event_off", "-2");
    unPitched = node.GetAttributeValueAsBool("unpitched", "0");
    inBeam = node.GetAttributeValueAsBool("in_beam", "0");
    inTie = node.GetAttributeValueAsBool("in_tie", "0");
    inChord = node.GetAttributeValueAsBool("in_chord", "0");
    chordPos = node.GetAttributeValueAsInt("chord_pos", "0");
    beamPos = node.GetAttributeValueAsInt("beam_pos", "0");
    tiePos = node.GetAttributeValueAsString("tie", "");
}

void Note::SetNoteHitStatus(NoteHitStatus status) {
    if (status == hitStatus_) return;
    // The new status is stored before the controller hears of it, so a callback that reads
    // hitStatus() already sees the new one.
    const NoteHitStatus old = std::exchange(hitStatus_, status);
    if (INotationView* controller = notationController())
        controller->CallOnNoteHitStatusChange(*this, old, status);
}

Color Note::ColorByHitStatus(NoteHitStatus status) const {
    return notationController() ? notationController()->NoteColorByHitStatus(status) : Color::black();
}

engine::Routine Note::PlayNote(bool setSelected) {
    constexpr int velocity = 80;
    if (setSelected) isSelected_ = true;
    isSounding_ = true;
    engine::midi().out.noteOn(pitch, velocity, channel);
    // duration() is in whole milliseconds; the decimal point keeps 500 ms from being cut down to 0
    // seconds.
    co_await engine::seconds(duration() / 1000.);
    endSound();
}

void Note::endSound() {
    isSelected_ = false;
    // Both the end of PlayNote and onDisable come here, and the exchange lets just the first of
    // them send the note-off. Pitch and channel must stay as they were at the note-on, or another
    // key is released.
    if (std::exchange(isSounding_, false)) engine::midi().out.noteOff(pitch, channel);
}

SharedInterfaces::IPianoKeyScript* Note::pianoKey() {
    // A change of pitch makes the stored key stale. A search that found nothing is repeated at the
    // next call, so a piano that is set later is still found.
    if (!pianoKey_ || pitch != pianoKeyPitch_) {
        const INotationView* controller = notationController();
        pianoKey_ = controller && controller->pianoScript
                        ? controller->pianoScript->GetIPianoKeyScriptByPitch(pitch)
                        : nullptr;
        pianoKeyPitch_ = pitch;
    }
    return pianoKey_.get();
}

std::optional<Vec3> Note::getPianoKeyTopCenter() {
    auto* key = pianoKey();
    return key ? std::optional(key->getTopCenterInWorld()) : std::nullopt;
}

bool Note::wantsHighlight(const INotationView& controller) const {
    using enum INotationView::State;
    // Returning the present state makes setHighlight do nothing, so a highlight that was switched
    // on by hand stays.
    if (controller.state == STATIC) return highlight();
    // A note without a status follows the song even while the child plays. With one, the status
    // must match its option: a CORRECT note gets no highlight in USER_PLAYING.
    if (controller.state == PLAYING || hitStatus_ == NoteHitStatus::NONE)
        return controller.highlightIfPlayingNote && isCurrentlyPlaying();
    return (hitStatus_ == NoteHitStatus::UPCOMING && controller.highlightUpcomingNote) ||
           (IsHittable() && controller.highlightHittableNote) ||
           (IsPaused() && controller.highlightPausedNote);
}

Color Note::getNoteColor() {
    // This also skips the highlighter, so with the cache on, a status that changes later in the
    // same frame shows from the next frame.
    if (useCachedColor && cachedFrameCount_ == engine::Time::frame) return cachedNoteColor_;
    const INotationView* controller = notationController();
    if (!controller) return color;

    using enum INotationView::State;
    const bool isJudged = hitStatus_ != NoteHitStatus::NONE;
    // Must come before the choice below, which asks highlight() for the result.
    setHighlight(wantsHighlight(*controller));
    Color shown = color;
    if (isJudged && controller->state == USER_PLAYING)
        shown = controller->NoteColorByHitStatus(hitStatus_);
    else if (highlight() && (!isJudged || controller->state == PLAYING))
        shown = ORANGE_COLOR;
    cachedFrameCount_ = engine::Time::frame;
    return cachedNoteColor_ = FindFadeColor(shown);
}

Color Note::FindFadeColor(const Color& noteColor) const {
    const INotationView* controller = notationController();
    if (!controller || !controller->useNotationFader || !controller->fadeLeftPos || !controller->fadeRightPos)
        return noteColor;
    const float left = controller->fadeLeftPos->transform().position().x;
    const float right = controller->fadeRightPos->transform().position().x;
    const float x = FindBounds().center.x, low = std::min(left, right);
    // Equal markers would divide by zero. Notes outside the markers keep their colour, on the left
    // side too.
    if (left == right || x < low || x > std::max(left, right)) return noteColor;
    constexpr Color pale{0.75f, 0.75f, 0.75f, 0.75f};
    // With the left marker at 2 and the right one at 6, a note at 3 gets (3 - 2) / 4 = 0.25: a
    // quarter of its own colour, the rest pale.
    return engine::mix(pale, noteColor, std::clamp((x - low) / (right - left), 0.f, 1.f));
}

Color Note::getDebugColor() const {
    constexpr Color red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1}, cyan{0, 1, 1}, magenta{1, 0, 1};
    if (!notationController() || !notationController()->midiSeqKaraokeScript) return Color::black();
    // Red: neither event is linked; cyan: only the note-off; magenta: only the note-on. With both,
    // blue marks a pause before the note and green none.
    if (!midiEventNoteOnValid) return midiEventNoteOffValid ? cyan : red;
    if (!midiEventNoteOffValid) return magenta;
    return pauseBefore() ? blue : green;
}

}  // namespace Kelvaro::Notation
