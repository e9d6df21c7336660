#pragma once

#include <cstdint>
#include <memory>
#include <random>
#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"

/// What a microphone in a child's room might hear, made from a seed, with the truth about its pitch.
/// Each call adds to the end, or changes all that is there. Levels are in dB below full scale.
///
///     MadeSound song(7);
///     song.rest(1).play(Source::Singing, 67, 0.4, -12).rest(0.5).inLivingRoom().withNoise(-55);
class MadeSound {
public:
    static constexpr int rate = 44100;

    enum class Source {
        Singing,      // a child: each note on the next vowel, slid into, with vibrato, unrest and breath
        SteadyVoice,  // the same throat, holding its pitch
        Humming,
        Recorder,
        Piano,
    };

    explicit MadeSound(std::uint32_t seed = 1) : chance_(seed) {}

    MadeSound& rest(double seconds);
    /// `note` is a MIDI note, and may lie between two.
    MadeSound& play(Source source, double note, double seconds, double peak);
    /// Steps and leaps between those notes, of different lengths, some bound and some apart.
    MadeSound& tune(Source source, int lowest, int highest, int noteCount, double peak);
    /// A child's syllables, louder and softer.
    MadeSound& talk(double seconds, double peak);
    /// The clap, and silence for the rest of the time.
    MadeSound& clap(double seconds, double peak);

    /// Echoes that die away in 0.45 s; at arm's length they are 6 dB weaker than what comes straight.
    MadeSound& inLivingRoom(double echoLevel = -6);
    /// Rumble and hiss of that mean power.
    MadeSound& withNoise(double level);

    std::shared_ptr<engine::AudioClip> clip(const std::string& name) const;
    double seconds() const { return double(samples.size()) / rate; }

    std::vector<float> samples;
    std::vector<float> pitches;  // for each sample, in Hz; 0 where nothing is sung or played

private:
    using Wave = std::vector<float>;
    struct Vowel;

    /// From -1 to 1; the same with every standard library.
    double random() { return double(chance_()) / std::mt19937::max() * 2 - 1; }
    const Vowel& nextVowel();
    Wave sungPitches(double hertz, double seconds);
    Wave voice(const Wave& course, const Vowel& vowel, double jitter);
    Wave recorder(const Wave& course);
    Wave piano(const Wave& course);
    void append(const Wave& wave, const Wave& course, double peak, double attackSeconds);

    std::mt19937 chance_;
    std::size_t vowelCount_ = 0;
};

double hertzOf(double note);
/// How far `pitch` lies above `truth`.
double centsBetween(double pitch, double truth);
