#include "notation/MidiLinking.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "notation/Attributes.h"
#include "notation/nodes/Measure.h"
#include "notation/nodes/Note.h"
#include "notation/nodes/Rest.h"
#include "notation/view/INotationView.h"

namespace Kelvaro::Notation::NotationHelper {

namespace {

using engine::MidiEvent;

std::string textOfEvent(const MidiEvent& event) {
    return fmt::format("{} {} {} {}", event.absoluteTime,
                       event.isNoteOn()    ? "NoteOn"
                       : event.isNoteOff() ? "NoteOff"
                                           : "Other",
                       event.data1, event.data2);
}

void LogAllMidiEvents(const engine::MidiTrack& track) {
    for (int eventNr = 0; eventNr < std::ssize(track); ++eventNr)
        engine::logInfo("NC.MidiEvent: ({0}) - {1}", eventNr, textOfEvent(track[eventNr]));
}

/// A rhythm is written on one line, whatever drum plays it.
bool goesByPitch(SharedUtil::LevelTypeEnum levelType) {
    using enum SharedUtil::LevelTypeEnum;
    return levelType != typeRhythm && levelType != typeRhythmTap && levelType != typeRhythmFind;
}

/// The pages of these waltzes don't keep the time of their recordings.
bool goesByQuarterStamps(const MidiSeqKaraokeScript& player) {
    if (player.timeSignatureNumerator != 3 || player.timeSignatureDenominator != 4 ||
        !player.midiFileTextAsset)
        return true;
    const std::string name = player.midiFileTextAsset->name();
    return name.find("RowRowRow") == name.npos && name.find("karaoke") == name.npos;
}

/// One linking of one track.
class TrackLinking {
public:
    TrackLinking(MidiSeqKaraokeScript& player, INotationView& controller, int trackNr)
        : player_(player),
          controller_(controller),
          trackNr_(trackNr),
          matchesPitch_(goesByPitch(controller.levelType)),
          usesStamps_(goesByQuarterStamps(player)) {}

    void link() {
        const std::vector<Note*> notes = controller_.notationData().FindNoteList();
        if (const engine::MidiTrack* track = player_.GetTrackMidiEvents(trackNr_)) bind(notes, *track);
        int number = 0;
        for (Rest* rest : controller_.notationData().FindRestList()) {
            rest->object().name = fmt::format("rest{}", ++number);
            setSpan(*rest, ticksOf(rest->qstamp_on), ticksOf(rest->qstamp_off));
        }
        number = 0;
        for (Note* note : notes) {
            name(*note, ++number);
            place(*note);
        }
    }

private:
    /// The page lists one staff and one voice after the other, the track goes by time. Either may have notes
    /// that the other lacks: a score with repeats is written once, and another staff is another track.
    void bind(std::vector<Note*> notes, const engine::MidiTrack& track) const {
        std::erase_if(notes, [](const Note* note) { return note->midiEventNoteOnNr == NO_INT_INDEX; });
        std::ranges::stable_sort(notes, {}, &Note::qstamp_on);
        if (useLog) LogAllMidiEvents(track);
        for (int eventNr = 0; eventNr < std::ssize(track); ++eventNr) {
            const MidiEvent& event = track[eventNr];
            if (!event.isNoteOn()) continue;
            const auto best = bestFor(notes, eventNr, event, engine::noteOffOf(track, event));
            if (best == notes.end()) continue;
            Note& note = **best;
            if (note.midiEventNoteOnNr <= INVALID_INT_INDEX) note.midiEventNoteOnNr = eventNr;
            if (note.midiEventNoteOffNr <= INVALID_INT_INDEX) note.midiEventNoteOffNr = event.noteOffIndex;
            notes.erase(best);
        }
    }

    /// Of the notes that may be meant the nearest in time, pitch and length. Where the page keeps a time of
    /// its own, they are those that come next.
    std::vector<Note*>::iterator bestFor(std::vector<Note*>& waiting, int eventNr, const MidiEvent& on,
                                         const MidiEvent* off) const {
        if (waiting.empty() || waiting.front()->qstamp_off <= 0) return waiting.begin();
        const auto distance = [&](const Note* note) {
            return std::abs(ticksOf(note->qstamp_on) - on.absoluteTime);
        };
        const auto isPossible = [&](const Note* note) {
            if (!usesStamps_) return note->qstamp_on == waiting.front()->qstamp_on;
            return note->midiEventNoteOnNr == eventNr ||
                   (matches(*note, on) && distance(note) < player_.PPQN / 2);
        };
        const auto rank = [&](const Note* note) {
            const Ticks miss = off ? std::abs(ticksOf(note->qstamp_off) - off->absoluteTime) : 0;
            return std::tuple(note->midiEventNoteOnNr != eventNr, usesStamps_ ? distance(note) : 0,
                              note->noteNumber != on.data1, miss);
        };
        auto best = waiting.end();
        for (auto note = waiting.begin(); note != waiting.end(); ++note)
            if (isPossible(*note) && (best == waiting.end() || rank(*note) < rank(*best))) best = note;
        return best;
    }

    void name(Note& note, int number) const {
        const Measure* measure = note.getMeasure();
        note.object().name =
            measure ? fmt::format("note_{}_{}", measure->measureNr, number) : fmt::format("note{}", number);
        const Ticks before = measure ? GetMeasureMs(player_) * (Ticks(measure->measureNr) - 1) : 0;
        note.adjTimeOn = int(note.rawTimeOn + before);
        note.adjTimeOff = int(note.rawTimeOff + before);
    }

    /// It begins as it is written, and ends as written or as it sounds, whichever is later.
    void place(Note& note) {
        const MidiEvent* on = eventOf(note.midiEventNoteOnNr, "EventOnNr");
        const MidiEvent* off = eventOf(note.midiEventNoteOffNr, "EventOffNr");
        const bool isStamped = usesStamps_ && (note.qstamp_on > 0 || note.qstamp_off > 0);
        Ticks start = isStamped ? ticksOf(note.qstamp_on) : carried_;
        if (on && !(isStamped && note.qstamp_on > 0)) start = on->absoluteTime;
        Ticks end = isStamped && note.qstamp_off > 0 ? ticksOf(note.qstamp_off) : start;
        if (off && end < off->absoluteTime) {
            if (isStamped)
                engine::logInfo("EventOffNr: {0}, {1} - ADJ {2} < {3}", note.midiEventNoteOffNr,
                                textOfEvent(*off), end, off->absoluteTime);
            end = off->absoluteTime;
        }
        setSpan(note, start, end);
        CacheNoteMidiEvent(note, on, off);
    }

    /// The controller finds the note by the event that begins it, or else by the one that ends it.
    void CacheNoteMidiEvent(Note& note, const MidiEvent* on, const MidiEvent* off) {
        if (off && off->isNoteOff() && matches(note, *off)) note.midiEventNoteOffValid = true;
        if (on && on->isNoteOn() && matches(note, *on)) {
            note.midiEventNoteOnValid = true;
            controller_.AddTrackEventNoteCache(trackNr_, note.midiEventNoteOnNr, note);
        } else if (!on && note.midiEventNoteOffValid) {
            controller_.AddTrackEventNoteCache(trackNr_, note.midiEventNoteOffNr, note);
        }
    }

    bool matches(const Note& note, const MidiEvent& event) const {
        return !matchesPitch_ || note.unPitched || note.noteNumber == event.data1;
    }

    const MidiEvent* eventOf(int eventNr, const char* logName) const {
        const MidiEvent* event = eventNr < 0 ? nullptr : player_.GetMidiEventForTrack(trackNr_, eventNr);
        if (event && useLog) engine::logInfo("{0}: {1} , {2}", logName, eventNr, textOfEvent(*event));
        return event;
    }

    Ticks ticksOf(double quarters) const {
        // A third of a beat is written as 0.3333…, and still means its whole number of ticks.
        constexpr double rounding = 0.01, longest = 1e6;
        return Ticks(std::clamp(quarters, 0., longest) * player_.PPQN + rounding);
    }

    void setSpan(NoteBase& event, Ticks start, Ticks end) {
        event.ticksOn = start;
        event.ticksOff = carried_ = end;
        event.timeOn = TicksToMs120(player_, double(start));
        event.timeOff = TicksToMs120(player_, double(end));
    }

    MidiSeqKaraokeScript& player_;
    INotationView& controller_;
    const int trackNr_;
    const bool matchesPitch_, usesStamps_;
    Ticks carried_ = 0;  // for a note with no time of its own: where the one before has ended
};

}  // namespace

void linkNotationToMidi(int referenceNr, MidiSeqKaraokeScript* player, INotationView* controller) {
    if (!controller) return;
    controller->midiSeqKaraokeScript = player;
    if (!player) return;
    controller->ResetTrackEventNoteCache();
    linkNotationToMidiTrack(referenceNr, *player, *controller, controller->mainMidiTrackNr);
}

void linkNotationToMidiTrack(int, MidiSeqKaraokeScript& player, INotationView& controller, int trackNr) {
    TrackLinking(player, controller, trackNr).link();
    controller.InvalidateTiming();
}

int GetMeasureMs(const MidiSeqKaraokeScript& player) {
    return int(std::lrint(player.timeSignatureNumerator * 2000. / player.timeSignatureDenominator));
}

int TicksToMs120(const MidiSeqKaraokeScript& player, double ticks) {
    return int(std::lrint(ticks * 500 / player.PPQN));
}

}  // namespace Kelvaro::Notation::NotationHelper
