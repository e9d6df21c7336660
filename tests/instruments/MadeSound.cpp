/*
 * Builds test sounds sample by sample and keeps the true pitch of each sample beside it. A
 * sounding method first lays out a course, one pitch per sample, has a wave made from it where the
 * sound has a pitch, and hands both to `append`, which scales, fades and stores them. Rests
 * lengthen both vectors with zeros, so `samples` and `pitches` stay equally long. The room and the
 * noise rework all the samples made so far but not the pitches, so they belong after the sounds
 * they should cover. One seeded generator and one vowel counter serve all calls, so adding or
 * reordering calls changes what follows.
 */
#include "tests/instruments/MadeSound.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <numbers>
#include <numeric>

#include "instruments/listening/Level.h"

namespace {

using std::numbers::pi;
// A double, unlike the int in the header, so that a quotient with two whole numbers still keeps
// its fraction.
constexpr double rate = MadeSound::rate;

// Rounds to the nearest sample, so a product that falls a hair below a whole number does not lose
// one: 0.08 s gives 3528.
std::size_t samplesIn(double seconds) { return std::size_t(std::lround(seconds * rate)); }
// For amplitudes: -6 dB gives about 0.5. Callers who want a factor of power pass twice the
// decibels, since 10^(2x/20) is 10^(x/10).
double factorOf(double decibels) { return std::pow(10, decibels / 20); }
// The wave must not be empty, as the sum is divided by its length. The start value `0.` makes the
// sum run in double.
double meanPower(const std::vector<float>& wave) {
    return std::inner_product(wave.begin(), wave.end(), wave.begin(), 0.) / double(wave.size());
}

/// Adds `wave` to `sum` at that mean power.
void mixIn(std::vector<float>& sum, const std::vector<float>& wave, double power) {
    // Power grows with the square of the gain, hence the root. `wave` must be as long as `sum` and
    // must not be silent.
    const double gain = std::sqrt(power / meanPower(wave));
    for (std::size_t i = 0; i < sum.size(); ++i) sum[i] = float(std::clamp(sum[i] + gain * wave[i], -1., 1.));
}

/// A hollow that rings: a mouth, or two cupped hands.
class Resonance {
public:
    // `width` is the bandwidth in Hz and sets how fast the ringing dies: 130 Hz gives a radius of
    // about 0.991. Any positive width keeps the radius below 1, without which the output would
    // grow without end.
    Resonance(double hertz, double width) {
        const double radius = std::exp(-pi * width / rate);
        first_ = 2 * radius * std::cos(2 * pi * hertz / rate);
        second_ = -radius * radius;
    }
    double operator()(double in) {
        // The factor on `in` makes a constant input come out unchanged, so resonances can be
        // chained without shifting the level of the lowest frequencies.
        const double out = (1 - first_ - second_) * in + first_ * last_ + second_ * beforeLast_;
        beforeLast_ = last_;
        return last_ = out;
    }

private:
    double first_, second_, last_ = 0, beforeLast_ = 0;
};

/// The air between the vocal folds in one cycle, from 0 to 1: they open slowly, close fast, stay shut.
double airFlow(double phase) {
    // Shares of a cycle. Phase 0.225 gives 0.5, 0.45 gives 1, 0.55 gives about 0.71, and from 0.65
    // on the flow is 0. The cosine reaches that 0 at full slope, and this sharp corner is what
    // makes the strong overtones.
    constexpr double opening = 0.45, closing = 0.2;
    if (phase < opening) return (1 - std::cos(pi * phase / opening)) / 2;
    return phase < opening + closing ? std::cos(pi / 2 * (phase - opening) / closing) : 0;
}

}  // namespace

// Twelve notes double the frequency: 69 gives 440 Hz, 57 gives 220 Hz, and fractions fall in
// between.
double hertzOf(double note) { return 440 * std::exp2((note - 69) / 12); }
double centsBetween(double pitch, double truth) { return 1200 * std::log2(pitch / truth); }

struct MadeSound::Vowel {
    double first, second, third;  // formants, in Hz
};

const MadeSound::Vowel& MadeSound::nextVowel() {
    // Children's means for the vowels of "hod", "head", "heed", "hawed" and "who'd".
    static constexpr Vowel vowels[] = {
        {1030, 1370, 3170}, {690, 2610, 3570}, {370, 3200, 3730}, {680, 1060, 3180}, {430, 1170, 3260}};
    // The counter runs on through singing, steady voice and talk alike and wraps after five.
    // Humming, recorder and piano do not advance it.
    return vowels[vowelCount_++ % std::size(vowels)];
}

MadeSound& MadeSound::rest(double seconds) {
    samples.resize(samples.size() + samplesIn(seconds));
    // Takes its length from `samples` instead of adding the same count, so the two cannot drift
    // apart. The added zeros mean silence in one and no pitch in the other.
    pitches.resize(samples.size());
    return *this;
}

MadeSound& MadeSound::play(Source source, double note, double seconds, double peak) {
    constexpr Vowel closedMouth{280, 1300, 2500};
    // Singing stores its bent course as the truth, with slide and vibrato in it; the other sources
    // store one constant pitch.
    const Wave course = source == Source::Singing ? sungPitches(hertzOf(note), seconds)
                                                  : Wave(samplesIn(seconds), float(hertzOf(note)));
    switch (source) {
        case Source::Singing:
            append(voice(course, nextVowel(), 0.008), course, peak, 0.03);
            break;
        case Source::SteadyVoice:
            append(voice(course, nextVowel(), 0.002), course, peak, 0.03);
            break;
        case Source::Humming:
            append(voice(course, closedMouth, 0.002), course, peak, 0.04);
            break;
        case Source::Recorder:
            append(recorder(course), course, peak, 0.02);
            break;
        case Source::Piano:
            // A struck string starts almost at once, so its attack is far shorter than those of
            // voice and recorder.
            append(piano(course), course, peak, 0.002);
            break;
    }
    return *this;
}

MadeSound& MadeSound::tune(Source source, int lowest, int highest, int noteCount, double peak) {
    int note = (lowest + highest) / 2;
    for (int i = 0; i < noteCount; ++i) {
        note += int(std::lround(7 * random()));
        // Steps reach 7 notes at most, and a note past an end is mirrored back: with 60 as the
        // lowest, 58 becomes 62. One mirroring is enough while the range spans at least 7 notes.
        note = note < lowest ? 2 * lowest - note : note > highest ? 2 * highest - note : note;
        const double seconds = 0.5 + 0.25 * random();
        play(source, note, seconds, peak - 3 * std::abs(random()));
        if (random() > 0) rest(0.08);
    }
    return *this;
}

MadeSound& MadeSound::talk(double seconds, double peak) {
    // Measured on the whole sound, pauses included. The last syllable and its pause may run past
    // the end, by less than 0.6 s. `this->` is needed because the parameter hides the method.
    for (const double end = this->seconds() + seconds; this->seconds() < end;) {
        Wave course(samplesIn(0.17 + 0.07 * random()));
        const double from = 290 + 60 * random(), to = 290 + 60 * random();
        for (std::size_t i = 0; i < course.size(); ++i)
            course[i] = float(std::lerp(from, to, double(i) / double(course.size())));
        const Wave syllable = voice(course, nextVowel(), 0.01);
        append(syllable, course, peak - 8 * std::abs(random()), 0.015);
        // About one pause in four is a long one, as between phrases.
        rest(random() > 0.5 ? 0.35 : 0.05);
    }
    return *this;
}

MadeSound& MadeSound::clap(double seconds, double peak) {
    Resonance hands(1600 + 600 * random(), 900);
    Wave wave(samplesIn(seconds));
    // A burst of noise that falls to 37 % every 6 ms, about 265 samples, so the rest of the time
    // is practically silent.
    for (std::size_t i = 0; i < wave.size(); ++i)
        wave[i] = float(hands(random() * std::exp(-double(i) / (0.006 * rate))));
    // The course is all zeros, since a clap has no true pitch.
    append(wave, Wave(wave.size()), peak, 0.0002);
    return *this;
}

MadeSound::Wave MadeSound::sungPitches(double hertz, double seconds) {
    // The slide lies between -100 and -20 cents, so each note is approached from below; the
    // vibrato swings 10 to 40 cents.
    const double slide = -60 + 40 * random(), vibrato = 25 + 15 * random();  // cents
    const double vibratoRate = 5.5 + random(), drift = 15 * random();
    Wave course(samplesIn(seconds));
    for (std::size_t i = 0; i < course.size(); ++i) {
        const double time = double(i) / rate;
        // After 0.04 s 37 % of the slide is left, after 0.2 s less than 1 %, just when the vibrato
        // has reached its full width.
        const double cents = slide * std::exp(-time / 0.04) + drift * time / seconds +
                             vibrato * std::min(time / 0.2, 1.) * std::sin(2 * pi * vibratoRate * time);
        course[i] = float(hertz * std::exp2(cents / 1200));
    }
    return course;
}

/// `jitter` is by how much one cycle may be longer or shorter than it should.
MadeSound::Wave MadeSound::voice(const Wave& course, const Vowel& vowel, double jitter) {
    Resonance first(vowel.first, 130), second(vowel.second, 180), third(vowel.third, 280);
    double phase = 0, haste = 1, strength = 1, lastFlow = 0;
    Wave wave;
    for (const float hertz : course) {
        // The share of a cycle that one sample covers: 441 Hz gives 0.01.
        const double step = hertz * haste / rate;
        if ((phase += step) >= 1) {
            // Keeps the remainder, so the rounding to samples does not add up to a wrong pitch.
            // Length and strength change only here, where the flow is near 0 and a new strength
            // makes no click.
            phase -= 1;
            haste = 1 + jitter * random();
            strength = 1 + 0.05 * random();
        }
        const double flow = strength * airFlow(phase), breath = (0.3 + flow) * random();
        // The change of the flow drives the resonances, and dividing by `step` makes it a slope
        // per cycle, so high notes are not driven harder than low ones.
        wave.push_back(float(third(second(first((flow - lastFlow) / step + 0.5 * breath)))));
        lastFlow = flow;
    }
    return wave;
}

MadeSound::Wave MadeSound::recorder(const Wave& course) {
    Resonance mouthpiece(2500, 3000);
    Wave wave;
    double angle = 0;
    for (const float hertz : course) {
        // The angle is summed up instead of computed from the time, so a course that changes pitch
        // would cause no jump in the wave.
        angle += 2 * pi * hertz / rate;
        wave.push_back(float(std::sin(angle) + 0.08 * std::sin(2 * angle) + 0.2 * std::sin(3 * angle) +
                             0.08 * mouthpiece(random())));
    }
    return wave;
}

/// A stiff string: its overtones lie a little high, and the higher ones fade sooner.
MadeSound::Wave MadeSound::piano(const Wave& course) {
    constexpr double stiffness = 0.0004;
    Wave wave(course.size());
    for (int partial = 1; partial <= 8; ++partial) {
        // Only the first pitch of the course counts, so it must not be empty. Partial 1 stays at
        // the true pitch, while partial 8 lies about 21 cents above eight times that.
        const double hertz = course[0] * partial * std::sqrt(1 + stiffness * (partial * partial - 1));
        // Each multiplication by `turn` moves one sample on and shrinks the swing a little:
        // partial 1 loses about 22 dB a second, partial 8 about 83 dB.
        const auto turn = std::polar(std::exp(-(1.5 + partial) / rate), 2 * pi * hertz / rate);
        auto swing = std::polar(std::sin(pi * partial / 8.5) / std::pow(partial, 1.6), pi * random());
        for (float& sample : wave) sample += float((swing *= turn).real());
    }
    return wave;
}

void MadeSound::append(const Wave& wave, const Wave& course, double peak, double attackSeconds) {
    constexpr double releaseSeconds = 0.02;
    // Worked out before the fades, so a wave whose highest point lies within the attack or release
    // ends below `peak`. The wave must not be silent.
    const double gain = factorOf(peak) / Kelvaro::peakOf(wave);
    for (std::size_t i = 0; i < wave.size(); ++i) {
        const double rise = double(i) / rate / attackSeconds;
        const double fall = double(wave.size() - i) / rate / releaseSeconds;
        // The smallest of the three wins, so in a short wave the fades may overlap. The first
        // sample is 0 and the last nearly so, which avoids clicks.
        samples.push_back(float(wave[i] * gain * std::min({rise, fall, 1.})));
    }
    pitches.insert(pitches.end(), course.begin(), course.end());
}

/// Eight ways from wall to wall, each of which feeds all.
MadeSound& MadeSound::inLivingRoom(double echoLevel) {
    // All are primes, so the echoes of different ways seldom fall together and build no tone of
    // their own.
    constexpr std::array<std::size_t, 8> lengths{331, 449, 587, 733, 907, 1087, 1301, 1559};  // samples
    constexpr double dyingSeconds = 0.45;
    std::array<Wave, lengths.size()> ways;
    std::array<float, lengths.size()> kept;
    for (std::size_t way = 0; way < ways.size(); ++way) {
        ways[way].resize(lengths[way]);
        // A longer way loses more per pass, about 4.7 dB for 1559 samples and 1 dB for 331, so all
        // ways lose 60 dB in the same 0.45 s.
        kept[way] = float(factorOf(-60 * double(lengths[way]) / rate / dyingSeconds));
    }
    Wave echoes(samples.size());
    for (std::size_t i = 0; i < samples.size(); ++i) {
        float all = 0;
        for (std::size_t way = 0; way < ways.size(); ++way) {
            // The slot holds what was put in one length ago. The weakened value stays there for
            // the second loop to add to, which must wait until `all` is complete.
            const float arriving = ways[way][i % lengths[way]] *= kept[way];
            all += arriving;
            echoes[i] += way % 2 ? arriving : -arriving;
        }
        // Spreads the sound without changing its energy: 1 arriving in one way leaves 0.75 there
        // and -0.25 in the other seven, whose squares again add up to 1. Only `kept` makes it die
        // away.
        for (std::size_t way = 0; way < ways.size(); ++way)
            ways[way][i % lengths[way]] += samples[i] - all * 2 / ways.size();
    }
    // The level is relative to the mean power of the sound, rests included. No samples are added,
    // so a rest at the end is needed for the last echo to be heard.
    mixIn(samples, echoes, meanPower(samples) * factorOf(2 * echoLevel));
    return *this;
}

MadeSound& MadeSound::withNoise(double level) {
    Wave noise(samples.size());
    double rumble = 0, rush = 0;
    for (float& sample : noise) {
        const double hiss = random();
        // Follows the hiss slowly and so keeps only what lies below about 70 Hz; `rush` follows
        // faster and reaches up to roughly 1 kHz.
        rumble += 0.01 * (hiss - rumble);
        rush += 0.15 * (hiss - rush);
        sample = float(12 * rumble + 2.5 * rush + 0.5 * hiss);
    }
    // Unlike the echoes, the noise is set against full scale and not against the sound.
    mixIn(samples, noise, factorOf(2 * level));
    return *this;
}

std::shared_ptr<engine::AudioClip> MadeSound::clip(const std::string& name) const {
    return std::make_shared<engine::AudioClip>(name, 1, rate, samples);
}
