/*
 * Works out a song's timing from its MIDI events. `findStretches` cuts the song wherever tempo,
 * time signature or key change and notes the seconds at which each stretch begins, so a conversion
 * between ticks and seconds needs only one stretch and a straight line within it. `findBars` then
 * lays bars and beats over the stretches, which must therefore exist first. `lengthen` rebuilds
 * the bars but keeps the stretches.
 */
#include "instruments/songs/Song.h"

#include <algorithm>

#include "engine/text/Characters.h"

using namespace engine;

namespace Kelvaro {

namespace {

// Keeps a file with an enormous last tick from filling the memory. It is checked between bars, so
// the last bar added may go beyond it.
constexpr std::size_t mostBeats = 200'000;

/// The first of several tracks conducts, and often ends long after the music. Only its notes count.
std::int64_t lengthOf(const MidiFile& file) {
    std::int64_t length = 0;
    for (const MidiTrack& track : file.tracks) {
        // A lone track counts with all its events. Where the first of two ends at 9600 without
        // notes and the second at 7680, the length is 7680.
        const bool conducts = &track == &file.tracks.front() && file.tracks.size() > 1;
        for (const MidiEvent& event : track)
            if (!conducts || event.isNoteOff()) length = std::max(length, event.absoluteTime);
    }
    return length;
}

}  // namespace

Song::Song(MidiFile midiFile, const Conducting& opening) : file(std::move(midiFile)) {
    findStretches(opening);
    if (!file.tracks.empty()) findBars();
}

void Song::readLyrics(int track, const LyricOptions& options) {
    lyrics = {};
    if (track < 0 || track >= std::ssize(file.tracks)) return;
    for (const MidiEvent& event : file.tracks[track])
        if (event.isText() && event.absoluteTime > 0)
            lyrics.add({.text = textFrom(event.text),
                        .absoluteStartTime = event.absoluteTime,
                        .deltaTime = event.deltaTime},
                       options);
}

void Song::lengthen(std::int64_t ticks) {
    for (MidiTrack& track : file.tracks) {
        // Moves only the last event, so all before it keep their places. Both times must grow
        // alike, as one is the distance and the other the sum. Each track needs at least one
        // event.
        track.back().absoluteTime += ticks;
        track.back().deltaTime += int(ticks);
    }
    findBars();
}

// Tempo

void Song::findStretches(const Conducting& opening) {
    std::vector<const MidiEvent*> changes;
    for (const MidiTrack& track : file.tracks)
        for (const MidiEvent& event : track)
            if (Conducting().follow(event)) changes.push_back(&event);
    // Stable, so that of changes at the same tick the one from the later track, or later in its
    // track, is followed last and holds.
    std::ranges::stable_sort(changes, {}, &MidiEvent::absoluteTime);

    stretches_ = {{0, 0, opening}};
    for (const MidiEvent* change : changes) {
        const auto ticks = double(change->absoluteTime);
        // Changes at one tick share a stretch, and those at 0 alter the opening itself. With 480
        // ticks a quarter at tempo 120, 960 ticks pass in a second, so a change at 1920 begins at
        // 2 seconds. If it sets tempo 60, tick 2400 lies at 3 seconds.
        if (ticks > stretches_.back().ticks)
            stretches_.push_back({ticks, secondsAt(ticks), conductingAt(ticks)});
        stretches_.back().conducting.follow(*change);
    }
}

const Song::Stretch& Song::stretchAt(double ticks) const {
    // There is always a stretch at 0, and negative places are raised to it, so `prev` has
    // something to step back to. A place where a stretch begins belongs to that stretch.
    return *std::prev(std::ranges::upper_bound(stretches_, std::max(ticks, 0.), {}, &Stretch::ticks));
}

double Song::ticksPerSecond(const Stretch& stretch) const {
    return file.ticksPerQuarter * double(stretch.conducting.tempo) / 60;
}

double Song::secondsAt(double ticks) const {
    const Stretch& stretch = stretchAt(ticks);
    return stretch.seconds + (ticks - stretch.ticks) / ticksPerSecond(stretch);
}

double Song::ticksAt(double seconds) const {
    const Stretch& stretch =
        *std::prev(std::ranges::upper_bound(stretches_, std::max(seconds, 0.), {}, &Stretch::seconds));
    return stretch.ticks + (seconds - stretch.seconds) * ticksPerSecond(stretch);
}

// Bars

void Song::findBars() {
    const std::int64_t length = lengthOf(file);
    if (length > std::numeric_limits<int>::max()) throw MidiError("the song has too many ticks");
    totalTicks = int(length);
    bars.clear();
    beats.clear();
    // Added without a condition, so even a song of length 0 has one bar, though no beats.
    lastBarLine_ = addBar(0);
    while (lastBarLine_ < totalTicks) {
        if (beats.size() > mostBeats) throw MidiError("the song has too many beats");
        lastBarLine_ = addBar(lastBarLine_);
    }
}

/// Gives the place of its closing line.
double Song::addBar(double start) {
    const Conducting& now = conductingAt(start);
    const double beatLength = file.ticksPerQuarter * 4. / now.timeSignatureDenominator;
    // The line is where the bar would close in full, while `end` is cut off at the song's end. At
    // 480 ticks a quarter in 4/4, a song of 5000 ticks has its third bar from 3840 to 5000, but
    // its line at 5760.
    const double line = nextMeterChange(start, start + beatLength * now.timeSignatureNumerator);
    const double end = std::min<double>(line, totalTicks);
    bars.push_back({.time = secondsAt(start),
                    .timeDuration = secondsAt(end) - secondsAt(start),
                    .ticks = start,
                    .ticksDuration = end - start,
                    .tempo = now.tempo,
                    .timeSignatureNumerator = now.timeSignatureNumerator,
                    .timeSignatureDenominator = now.timeSignatureDenominator,
                    .sharpsFlats = now.keySharpsFlats,
                    .majorMinor = now.keyMajorMinor});
    // Each place is multiplied out rather than summed, so rounding doesn't add up. The bar is
    // already in the list, hence its size is the bar's number from 1.
    for (int beat = 0; start + beat * beatLength < end; ++beat)
        beats.push_back({start + beat * beatLength, int(bars.size()), beat + 1});
    return line;
}

/// A new time signature begins a new bar. Gives `before` where there is none in between.
double Song::nextMeterChange(double after, double before) const {
    const Conducting& old = conductingAt(after);
    // Starts behind `after` and passes over changes of tempo or key alone. A 4/4 bar from 0 with
    // 480 ticks a beat closes at 960 if 3/4 begins there.
    for (auto next = std::ranges::upper_bound(stretches_, after, {}, &Stretch::ticks);
         next != stretches_.end() && next->ticks < before; ++next)
        if (next->conducting.timeSignatureNumerator != old.timeSignatureNumerator ||
            next->conducting.timeSignatureDenominator != old.timeSignatureDenominator)
            return next->ticks;
    return before;
}

double Song::barLineAfter(int barIndex) const {
    const int last = int(bars.size()) - 1;
    if (barIndex < 0) return 0;
    if (barIndex < last) return bars[barIndex + 1].ticks;
    // The last bar has an end only if the song fills it. With its line at 5760, a song of 5000
    // ticks gives `never` and one of 5760 gives 5760.
    return barIndex == last && lastBarLine_ <= totalTicks ? lastBarLine_ : never;
}

}  // namespace Kelvaro
