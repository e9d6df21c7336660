/*
 * Tests the pitch tracker from its parts up to the whole: filters, circular buffer and note
 * arithmetic first, then tracking of pure sines, and at last of made voices and instruments in a
 * noisy room. `Ear` is a tracker that gathers the records it emits, so a test feeds it samples and
 * compares the gathered pitches with the known truth. Since records come at a fixed step, their
 * place in the list tells which stretch of sound they heard. Filters are judged by the level of a
 * sine sent through them.
 */
#include <doctest/doctest.h>

#include <cmath>

#include "instruments/listening/Level.h"
#include "instruments/listening/PitchTracker.h"
#include "tests/Allocations.h"
#include "tests/instruments/MadeSound.h"

using namespace Kelvaro::Pitch;
using doctest::Approx;
using Source = MadeSound::Source;

namespace {

constexpr int rate = MadeSound::rate;
// Record n of a fresh tracker hears samples 368 n to 368 n + 1998, about 45 ms, and there are
// about 120 records a second.
constexpr int blockLength = 1999, blockStep = 368;  // samples, at that rate

// The phase starts at 0 on each call, so two sines put end to end form one sound with a sudden
// change of pitch.
std::vector<float> sine(double hertz, float amplitude = 0.5f, double seconds = 0.3, int sampleRate = rate) {
    std::vector<float> samples(std::size_t(seconds * sampleRate));
    double phase = 0;
    PitchDsp::CreateSineWave(samples, sampleRate, hertz, amplitude, phase);
    return samples;
}

// The listener holds `this`, so an Ear must stay where it was made: a copied or moved one would
// not gather its own records.
struct Ear : PitchTracker {
    std::vector<PitchRecord> records;

    explicit Ear(int sampleRate = rate) {
        SetSampleRate(sampleRate);
        PitchDetected.connect([this](const PitchRecord& record) { records.push_back(record); });
    }
    // Delegates first, so the listener is already connected when the samples arrive.
    explicit Ear(const std::vector<float>& samples) : Ear() { ProcessBuffer(samples); }

    // Records without a pitch are kept as 0, so that positions still match block numbers.
    std::vector<float> pitches() const {
        std::vector<float> all;
        for (const PitchRecord& record : records) all.push_back(record.Pitch);
        return all;
    }
    /// Of the records whose blocks lie wholly between those seconds.
    std::vector<float> pitchesWithin(double from, double to) const {
        // From 0.15 s to 0.48 s is samples 6615 to 21168. The first block taken is 6615 / 368 + 1
        // = 18, starting at 6624; the last is (21168 - 1999) / 368 = 52, ending at 21134. The
        // tracker must have started at sample 0 and heard the sound up to `to`.
        const auto all = pitches();
        return {all.begin() + int(from * rate) / blockStep + 1,
                all.begin() + (int(to * rate) - blockLength) / blockStep + 1};
    }
};

/// How many of them are there and no further off than that.
double shareNear(const std::vector<float>& pitches, double truth, double cents) {
    const auto isNear = [&](float pitch) {
        // The test for 0 comes first, since 0 has no logarithm. Such records count as misses, as
        // they stay in the divisor.
        return pitch > 0 && std::abs(centsBetween(pitch, truth)) <= cents;
    };
    return double(std::ranges::count_if(pitches, isNear)) / double(pitches.size());
}

using Proto = IIRFilter::ProtoType;
using Pass = IIRFilter::FilterType;

// An edge the type does not use is given as 0. The ripple shows in the Chebyshev cases.
IIRFilter filter(Proto proto, Pass pass, int order, float low, float high) {
    IIRFilter made;
    made.SetProto(proto);
    made.SetType(pass);
    made.SetOrder(order);
    made.SetFreqLow(low);
    made.SetFreqHigh(high);
    made.SetRipple(1);
    made.SetSampleRate(rate);
    return made;
}

/// In dB, once the filter has settled.
double gainAt(IIRFilter tried, double hertz) {
    // The filter is a copy, so the caller's keeps its state. With amplitude 1 going in, the peak
    // coming out is the gain itself.
    auto samples = sine(hertz, 1, 0.6);
    tried.FilterBuffer(samples, samples);
    // The last 0.1 s of 0.6 s leaves the filter time to settle, and still holds a full cycle of 10
    // Hz, the lowest tone tried.
    return 20 * std::log10(Kelvaro::peakOf(std::span(samples).last(rate / 10)));
}

}  // namespace

TEST_CASE("filters pass and stop what their design says") {
    const auto lowPass = filter(Proto::Butterworth, Pass::LP, 5, 0, 280);
    const auto highPass = filter(Proto::Butterworth, Pass::HP, 5, 45, 0);
    const auto bandPass = filter(Proto::Butterworth, Pass::BP, 6, 500, 2000);
    const auto rippling = filter(Proto::Chebyshev, Pass::LP, 4, 0, 1000);
    // The figures follow from the designs. A Butterworth edge lies at -3.01 dB, and order 5 is 10
    // log10(1 + 2^10) = 30.1 dB down one octave further. The band pass has order 3 on each side. A
    // Chebyshev filter of even order starts at the bottom of its 1 dB ripple, and with order 4 it
    // first touches 0 dB at 0.383 of its edge.
    const struct {
        const IIRFilter& tried;
        double hertz, decibels;
    } cases[] = {{lowPass, 50, 0},       {lowPass, 280, -3.01},  {lowPass, 560, -30.1},
                 {highPass, 10, -65.3},  {highPass, 45, -3.01},  {highPass, 1000, 0},
                 {bandPass, 500, -3.01}, {bandPass, 1000, 0},    {bandPass, 2000, -3.01},
                 {bandPass, 250, -23.8}, {rippling, 10, -1},     {rippling, 383, 0},
                 {rippling, 1000, -1},   {rippling, 2000, -34.1}};
    for (const auto& [tried, hertz, decibels] : cases) {
        CAPTURE(hertz);
        CHECK(std::abs(gainAt(tried, hertz) - decibels) < 0.2);
    }
}

TEST_CASE(
    "a filter takes a sensible order, keeps its design while its settings make none, and can start settled") {
    // A negative order loses its sign, 20 is cut to 16, 0 is raised to 1, and a band pass needs an
    // even order, so 5 becomes 6.
    for (auto [pass, asked, taken] :
         {std::tuple{Pass::LP, -5, 5}, {Pass::LP, 20, 16}, {Pass::LP, 0, 1}, {Pass::BP, 5, 6}})
        CHECK(filter(Proto::Butterworth, pass, asked, 2000, 8000).Order() == taken);

    auto highPass = filter(Proto::Butterworth, Pass::HP, 5, 45, 0);
    // A high pass with its edge at 0 is no design. The filter says so but goes on working with the
    // last good one, whose edge at 45 Hz the gain below still shows.
    highPass.SetFreqLow(0);
    highPass.SetOrder(9);
    CHECK_FALSE(highPass.FilterValid());
    CHECK(gainAt(highPass, 45) == Approx(-3.01).epsilon(0.02));

    auto lowPass = filter(Proto::Butterworth, Pass::LP, 5, 0, 280);
    // Settles both as if 1 had been coming in forever. Otherwise the low pass would climb from 0
    // and the high pass would let the first step through, and both peaks would be far above the
    // limit.
    highPass.Reset(1);
    lowPass.Reset(1);
    std::vector<float> passed, stopped;
    for (int i = 0; i < 3000; ++i) {
        passed.push_back(lowPass.FilterSample(1) - 1);
        stopped.push_back(highPass.FilterSample(1));
    }
    CHECK(Kelvaro::peakOf(passed) < 1e-3);
    CHECK(Kelvaro::peakOf(stopped) < 1e-3);
}

TEST_CASE("a circular buffer gives what it still holds, across its seam") {
    CircularBuffer<int> ring(4);
    ring.WriteBuffer(std::vector{0, 1, 2});
    ring.WriteBuffer(std::vector{3, 4, 5});
    std::vector<int> read(3);
    // Positions count from the first value ever written. Six values went into four places, so 2 to
    // 5 are left: reading from 1 asks for what is overwritten, and reading three from 4 asks for
    // position 6, not yet written.
    CHECK_FALSE(ring.ReadBuffer(read, 1));
    CHECK_FALSE(ring.ReadBuffer(read, 4));
    REQUIRE(ring.ReadBuffer(read, 3));
    CHECK(read == std::vector{3, 4, 5});
    // Nine values cannot fit, so the count returned is the size of the ring.
    CHECK(ring.WriteBuffer(std::vector<int>(9)) == 4);
    CHECK(ring.Available() == 4);
}

TEST_CASE("pitches, notes and names") {
    // The cents tell how far the note lies above the pitch, cut towards 0: 445 Hz is 19.6 cents
    // above 440, giving -19, and 430 Hz is 39.8 below, giving 39. Too low a pitch gives 0 for
    // both.
    for (auto [hertz, note, cents] :
         {std::tuple{440.f, 69, 0}, {445.f, 69, -19}, {430.f, 69, 39}, {19.9f, 0, 0}}) {
        CHECK(PitchDsp::NearestMidiNote(hertz).note == note);
        CHECK(PitchDsp::NearestMidiNote(hertz).cents == cents);
    }
    CHECK(PitchDsp::GetNoteName(60, true, true) == "C 4");
    CHECK(PitchDsp::GetNoteName(61, false, false) == "Db");
    CHECK(PitchDsp::GetNoteName(22, true, true) == "A# 0");
    // The names cover the piano, notes 21 to 108, and these two lie just outside.
    CHECK_FALSE(PitchDsp::GetNoteName(20, true, true));
    CHECK_FALSE(PitchDsp::GetNoteName(109, true, true));

    // The usable notes end a little inside the limits: note 32 would be 51.9 Hz, above the 50 Hz
    // given, and yet yields 0.
    const PitchDsp dsp(rate, 50, 1600, 0.01f);
    CHECK(dsp.MinNote() == 33);
    CHECK(dsp.MaxNote() == 89);
    CHECK(dsp.MidiNoteToPitch(69) == Approx(440));
    CHECK(dsp.MidiNoteToPitch(32) == 0);
    CHECK(dsp.MidiNoteToPitch(92) == 0);
}

TEST_CASE("the tracker finds pure tones over its whole range, at any usual rate") {
    for (int sampleRate : {16000, 44100, 48000})
        for (double hertz : {55., 82.41, 110., 245., 255., 440., 1000., 1500.}) {
            CAPTURE(sampleRate);
            CAPTURE(hertz);
            Ear ear(sampleRate);
            ear.ProcessBuffer(sine(hertz, 0.5f, 0.3, sampleRate));
            // Looks at the last record only. If it had no pitch, its 0 would give an infinite
            // distance and fail too.
            CHECK(std::abs(centsBetween(ear.CurrentPitchRecord().Pitch, hertz)) < 1);
        }
}

TEST_CASE("a pitch record tells note, cents, level and time") {
    Ear ear;
    ear.ProcessBuffer(sine(1000), *engine::DateTime::parse("2024-05-01T08:30:05.25Z"));
    const PitchRecord record = ear.CurrentPitchRecord();
    // 1000 Hz lies 21 cents above B 5, which is note 83 at 987.8 Hz; 83 % 12 gives the key 11.
    // Amplitude 0.5 is -6.02 dB.
    CHECK(record.MidiNote == 83);
    CHECK(record.MidiCents == -21);
    CHECK(record.ChromaKey() == 11);
    CHECK(record.EstimatedRawVolume == Approx(-6.02).epsilon(0.001));
    // 0.3 s is 13230 samples and gives blocks 0 to 30, so the text opens with 30. The time is the
    // one handed in with the buffer.
    CHECK(record.ToString().starts_with("30 08:30:05 .250 Note: B 5 Midi: 83 Pitch: "));
    CHECK(std::abs(Ear(sine(440)).CurrentPitchRecord().Pitch - 440) < 0.1);

    // Amplitude 0 has no finite level in dB, so the volume is minus infinity.
    const PitchRecord silent = Ear(sine(440, 0)).CurrentPitchRecord();
    CHECK(silent.EstimatedRawVolume == -INFINITY);
    CHECK(silent.ChromaKey() == -1);
    CHECK(silent.ToString().ends_with(" Note: Invalid"));
}

TEST_CASE("there is no pitch in silence, noise, claps and what is too faint") {
    std::vector<float> white(rate);
    std::mt19937 chance;
    // Even noise from -0.3 to 0.3 in steps of 0.001. The generator has its default seed, so each
    // run hears the same.
    for (float& sample : white) sample = float(chance() % 601) / 1000 - 0.3f;
    // The second sine is a clean tone at -46 dB, refused only for being below the usual threshold
    // of -40 dB.
    const std::vector<float> sounds[] = {
        sine(440, 0),
        sine(440, 0.005f),
        white,
        MadeSound().rest(2).withNoise(-40).samples,
        MadeSound(2).rest(2).withNoise(-20).samples,
        MadeSound().clap(0.5, -3).clap(0.5, -10).inLivingRoom().withNoise(-55).samples};
    for (const auto& sound : sounds) {
        CAPTURE(&sound - sounds);
        // One record with a pitch is enough to fail.
        CHECK(Kelvaro::peakOf(Ear(sound).pitches()) == 0);
    }

    Ear keen;
    // Even with the threshold at 0 a floor remains: -86 dB still gives no note, while the -46 dB
    // refused above is now heard.
    keen.SetDetectLevelThreshold(0);
    keen.ProcessBuffer(sine(440, 0.00005f));
    CHECK(keen.CurrentPitchRecord().MidiNote == 0);
    keen.ProcessBuffer(sine(440, 0.005f));
    CHECK(keen.CurrentPitchRecord().MidiNote == 69);
}

TEST_CASE("a block whose two windows disagree has no pitch") {
    auto leap = sine(441, 0.5f, 0.2);
    const auto higher = sine(661.5, 0.5f, 0.2);
    leap.insert(leap.end(), higher.begin(), higher.end());
    std::vector<int> notes;
    for (const PitchRecord& record : Ear(leap).records)
        if (notes.empty() ? record.MidiNote != 0 : notes.back() != record.MidiNote)
            notes.push_back(record.MidiNote);
    // The 0 in the middle is the point: blocks that hold some of both tones report neither of
    // them, nor a note in between.
    CHECK(notes == std::vector{69, 0, 76});
}

TEST_CASE("records come every 368 samples, however the sound is cut into buffers, and cost no memory") {
    const auto song = MadeSound().tune(Source::Singing, 60, 72, 3, -10).samples;
    const Ear whole(song);
    CHECK(std::ssize(whole.records) == (std::ssize(song) - blockLength) / blockStep + 1);

    Ear piecemeal;
    // Room for all records up front, since the growth of this list would be counted as well. Three
    // notes with rests last at most 2.5 s, fewer than 300 records.
    piecemeal.records.reserve(1000);
    piecemeal.SetRecordPitchRecords(true);
    piecemeal.SetPitchRecordHistorySize(3);
    const long allocations = allocationCount();
    std::span rest(song);
    piecemeal.ProcessBuffer(rest.first(blockLength - 1));
    // Kept in a variable and checked later, so that the work of the check itself stays out of the
    // counted stretch.
    const bool waitedForBlock = piecemeal.records.empty();
    // 97 shares no factor with the step of 368, so the cuts fall at ever different places within
    // the blocks.
    for (rest = rest.subspan(blockLength - 1); !rest.empty();
         rest = rest.subspan(std::min(rest.size(), 97uL)))
        piecemeal.ProcessBuffer(rest.first(std::min(rest.size(), 97uL)));
    CHECK(allocationCount() == allocations);
    CHECK(waitedForBlock);

    // Must hold before the loop, which reads both lists by the same index.
    REQUIRE(piecemeal.records.size() == whole.records.size());
    for (std::size_t i = 0; i < whole.records.size(); ++i)
        CHECK(piecemeal.records[i].Pitch == Approx(whole.records[i].Pitch).epsilon(0.001));
    REQUIRE(piecemeal.PitchRecords().size() == 3);
    // The history keeps the newest three, oldest first.
    CHECK(piecemeal.PitchRecords().front().RecordIndex == std::ssize(whole.records) - 3);
}

TEST_CASE("the tracker can be set anew and reset while it listens") {
    Ear ear(sine(440, 0.5f, 1));
    ear.SetPitchRecordsPerSecond(500);
    CHECK(ear.SamplesPerPitchBlock() == 441);
    // A new record rate must not stop the tracking: 220 Hz is note 57, an octave below the 69
    // heard before.
    ear.ProcessBuffer(sine(220));
    CHECK(ear.CurrentPitchRecord().MidiNote == 57);

    ear.Reset();
    // `Reset` restarts the numbering, but this list belongs to `Ear` and must be emptied by hand.
    ear.records.clear();
    ear.ProcessBuffer(sine(330));
    CHECK(ear.records.front().RecordIndex == 0);
    CHECK(ear.records.back().MidiNote == 64);

    // This is a sample rate of 0, with which the tracker must stay quiet instead of failing.
    Ear deaf(0);
    deaf.ProcessBuffer(sine(440));
    CHECK(deaf.records.empty());
}

TEST_CASE("steady notes are heard within 10 cents, loud or soft, in a living room with its noise") {
    const struct {
        Source source;
        // Some notes lie between the keys, such as 55.5, so a tracker that snapped to the nearest
        // note would be up to 50 cents off.
        std::vector<double> notes;
        double softest = -26;  // dB
    } players[] = {{Source::SteadyVoice, {55.5, 59, 62.3, 67, 74}},
                   {Source::Humming, {55.5, 60, 64.7, 69}},
                   {Source::Recorder, {72, 76.4, 81, 86}},
                   {Source::Piano, {48, 55, 60, 69, 79}, -20}};  // it fades; below -40 dB nothing counts
    for (const auto& [source, notes, softest] : players)
        for (double peak : {-6., -14., softest}) {
            MadeSound sound(std::uint32_t(-peak));
            // Each note takes 0.6 s with its rest, which places note i at 0.6 i in the windows
            // below.
            for (double note : notes) sound.play(source, note, 0.5, peak).rest(0.1);
            const Ear ear(sound.inLivingRoom().withNoise(-60).samples);
            for (std::size_t i = 0; i < notes.size(); ++i) {
                INFO("source ", int(source), ", note ", notes[i], ", peak ", peak);
                // Leaves out the attack and the echo of the note before, and ends where the
                // release of 0.02 s begins.
                const auto pitches = ear.pitchesWithin(0.6 * double(i) + 0.15, 0.6 * double(i) + 0.48);
                // The window of the first note holds 35 blocks, of which at least 30 must be near.
                CHECK(shareNear(pitches, hertzOf(notes[i]), 10) >= 0.85);
            }
        }
}

TEST_CASE("a child's singing is heard in the right octave on every vowel") {
    for (double note : {56, 60, 65, 69, 74}) {
        MadeSound sound{std::uint32_t(note)};
        // A fresh sound starts at the first vowel, so the loop meets each of the five once, from
        // -6 down to -22 dB.
        for (int vowel = 0; vowel < 5; ++vowel)
            sound.play(Source::Singing, note, 0.4, -6 - 4 * vowel).rest(0.1);
        const Ear ear(sound.inLivingRoom().withNoise(-55).samples);
        for (int vowel = 0; vowel < 5; ++vowel) {
            INFO("note ", note, ", vowel ", vowel);
            // Skips the start, where the slide is strongest; after 0.08 s at most 14 of its up to
            // 100 cents are left.
            const auto pitches = ear.pitchesWithin(0.5 * vowel + 0.08, 0.5 * vowel + 0.38);
            // Measured against the plain note and not the sung course, so 50 cents must leave room
            // for vibrato and drift. An octave error, 1200 cents off, is still far outside.
            CHECK(shareNear(pitches, hertzOf(note), 50) >= 0.8);
        }
    }
}
