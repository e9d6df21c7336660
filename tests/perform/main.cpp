/*
 * Builds the list of all performances, and either prints their names or plays the one that was
 * named and judges it. everything() joins what performances() and songs() make for each level;
 * both change a single Performance step by step and copy it into the list, so a field set for one
 * group stays set until it is put back. The name is the only link between the list and a later
 * call, which builds the same list again to find it. The exit code is 0 for a fair result, 1 for
 * an unfair one and 2 for an unknown name.
 */
#include <fmt/format.h>

#include <iostream>

#include "tests/Help.h"
#include "tests/perform/Course.h"
#include "tests/perform/Performance.h"

// Every level of playing, clapping and singing × way in × manner × frame rate, each by a made-up child that
// goes by what is seen and heard. `./test perform` takes the names that "--list" gives, and starts a program
// for each. A name may be followed by FOLDER WIDTH HEIGHT, for pictures.

using Keys = PianoChild::Keys;
using Manner = PianoChild::Manner;
using Slip = PianoChild::Slip;
using Hands = PianoChild::Hands;

namespace {

// Played early or late by this much, a level must still give three stars, as isFair() asks of
// everyone who plays right.
constexpr double halfAWindow = 0.375;  // in beats

/// Where the song waits for the right key, or the child plays at its own pace, any key is found at last.
bool keepsTime(const std::string& level) {
    constexpr std::string_view inTime[]{"Piano6", "Piano7", "Piano9",   "Piano10",  "Clap3",
                                        "Clap4",  "Clap5",  "Karaoke1", "Karaoke2", "Karaoke3"};
    // The levels come with their folder, as in "Piano/Piano6", so only the end is compared.
    return std::ranges::any_of(inTime, [&](auto name) { return level.ends_with(name); });
}

/// A microphone also hears the loudspeaker, that many seconds late; one child wears headphones.
Room::Echo echoAt(int framesPerSecond) {
    // The frame rate picks the echo, so all three are tried without multiplying the list: 30 gives
    // a short delay, 60 a long one, and 120 none.
    return framesPerSecond == 30   ? Room::Echo{0.03, 0.5f}
           : framesPerSecond == 60 ? Room::Echo{0.15, 0.5f}
                                   : Room::Echo{};
}

/// What befalls those who play well. At one's own pace no slip can be left as it is.
std::vector<Slip> slipsOf(const Performance& one) {
    // Songs have no keys to slip on, so addSlips() adds nothing for them here.
    if (one.isSung()) return {};
    if (one.isClapped()) return {Slip::KeyTwice};
    std::vector slips{Slip::KeyTwice, Slip::PutRight};
    if (keepsTime(one.level)) slips.push_back(Slip::Left);
    // An instrument heard by microphone can be disturbed by talk; on the screen or by MIDI it is a
    // second key instead.
    slips.push_back(one.keys == Keys::OwnInstrument ? Slip::Talk : Slip::TwoKeys);
    return slips;
}

std::vector<Hands> handsAt(const Performance& one) {
    if (one.keys == Keys::OwnInstrument) return {};
    if (one.keys == Keys::OnScreen && one.isClapped()) return {Hands::Bouncing, Hands::Resting, Hands::Heard};
    if (one.keys == Keys::OnScreen) return {Hands::Bouncing, Hands::Resting};
    // Only MIDI is left here, for claps and piano alike.
    return {Hands::Bouncing, Hands::InOctaves, Hands::Heard};
}

// Takes its own copy, so nothing changed here reaches the caller. For Piano6 on the screen it adds
// four slips at three timings, 12 in all, and two ways of holding the hands.
void addSlips(std::vector<Performance>& all, Performance one) {
    for (const double lateness : {-halfAWindow, 0., halfAWindow})
        for (const Slip slip : slipsOf(one)) {
            one.lateness = lateness;
            one.slip = slip;
            all.push_back(one);
        }
    // The loops leave the last lateness and slip behind; without this the hands would be tested
    // with both as well.
    one.lateness = 0;
    one.slip = Slip::None;
    for (const Hands hands : handsAt(one)) {
        one.hands = hands;
        all.push_back(one);
    }
    one.hands = Hands::Sure;
    for (const int octave : {-12, 12}) {
        one.echo = octave < 0 ? Room::Echo{} : echoAt(30);  // a band in the same depth drowns it
        // Zero means that another octave can't be played or makes no sense here, and then nothing
        // is added.
        one.transposition = one.keys == Keys::OnScreen || one.isClapped() || one.isSung() ? 0 : octave;
        if (one.transposition) all.push_back(one);
    }
    one.transposition = 0;
    one.echo = echoAt(30);
    // Only where a microphone listens to a song or to claps; 0 leaves the soft one out.
    one.softness = one.isSung() ? 14 : one.isClapped() && one.keys == Keys::OwnInstrument ? 14 : 0;
    if (one.softness > 0) all.push_back(one);
}

/// Beside all timings: softly, hummed, low, in keys of one's own, and what is no singing at all.
std::vector<Performance> songs(const std::string& level) {
    std::vector<Performance> all;
    Performance one{.level = level, .keys = Keys::OwnInstrument, .echo = echoAt(30)};
    // None of these is a whole octave off, so isInOwnKey() holds for each and isFair() wants no
    // stars at all.
    for (const int key : {-5, -3, 2, 4, 6}) {
        one.transposition = key;
        all.push_back(one);
    }
    for (one.take = 1; one.take <= 4; ++one.take)
        for (const bool isLow : {false, true}) {
            one.isHummed = true;
            // An octave lower is still the song's key, since -12 % 12 is 0, so the low hummers
            // must reach three stars like the others.
            one.transposition = isLow ? -12 : 0;
            one.softness = 10;
            all.push_back(one);
        }
    // Back to an ordinary voice before the talkers, who would otherwise hum, softly and an octave
    // low.
    one.isHummed = false;
    one.transposition = 0;
    one.softness = 0;
    one.manner = Manner::Talk;
    for (const int frames : {30, 60, 120})
        for (one.take = 1; one.take <= 4; ++one.take) {
            one.framesPerSecond = frames;
            one.echo = echoAt(frames);
            all.push_back(one);
        }
    // The loop has left take at 5. Manner, frame rate and echo stay as they were last: talk, 120
    // and no echo.
    one.take = 1;
    for (const char* book : {"the-big-cake", "pig-in-a-hat", "cat-and-the-moon", "frog-on-the-bus"}) {
        one.television = book;
        all.push_back(one);
    }
    return all;
}

// Nine timings come first, then the slips, then the manners that must not win. Piano6 on the
// screen gives 9 + 14 + 4 = 27.
std::vector<Performance> performances(const std::string& level, Keys keys) {
    std::vector<Performance> all;
    Performance one{.level = level, .keys = keys};
    for (const int frames : {30, 60, 120})
        for (const double lateness : {-halfAWindow, 0., halfAWindow}) {
            one.framesPerSecond = frames;
            one.echo = echoAt(frames);
            one.lateness = lateness;
            all.push_back(one);
        }
    // The loops end at 120 frames and late; all that follows is compared at 30 and on time.
    one.framesPerSecond = 30;
    one.echo = echoAt(30);
    one.lateness = 0;
    addSlips(all, one);
    // Such a level waits for the right key, so a child who sits still would never reach its end.
    // Set after addSlips(), it shortens only the manners below.
    if (!keepsTime(level)) one.longest = 40;
    std::vector manners{Manner::Still};
    // A clap has no wrong key and a song no key at all, so both are left out here.
    if (!one.isClapped() && !one.isSung()) manners.push_back(Manner::Wrong);
    if (keepsTime(level) && !one.isSung()) manners.push_back(Manner::Restless);
    if (keepsTime(level) && !one.isSung() && !one.isClapped()) manners.push_back(Manner::Scale);
    if (keys == Keys::OwnInstrument && !one.isSung()) manners.push_back(Manner::Talk);
    for (const Manner manner : manners) {
        one.manner = manner;
        all.push_back(one);
    }
    return all;
}

std::vector<Performance> everything() {
    std::vector<Performance> all;
    const auto add = [&](const std::string& level, Keys keys) {
        std::ranges::copy(performances(level, keys), std::back_inserter(all));
    };
    // Songs aren't in this loop, as they can only be sung into a microphone.
    for (const Keys keys : {Keys::OnScreen, Keys::Midi, Keys::OwnInstrument}) {
        for (int nr = 1; nr <= 10; ++nr) add(fmt::format("Piano/Piano{}", nr), keys);
        for (int nr = 1; nr <= 5; ++nr) add(fmt::format("Singing/Clap{}", nr), keys);
    }
    for (int nr = 1; nr <= 3; ++nr) {
        add(fmt::format("Singing/Karaoke{}", nr), Keys::OwnInstrument);
        std::ranges::copy(songs(fmt::format("Singing/Karaoke{}", nr)), std::back_inserter(all));
    }
    return all;
}

bool isFair(const Performance& how, const Performance::Outcome& outcome) {
    // An error in the log outweighs any number of stars.
    if (!outcome.errors.empty()) return false;
    // A song is no gate: whoever gets to its end goes on.
    if (how.isSung() && !(outcome.hasEnded && outcome.goesOn)) return false;
    // Has to come before the next rule: who sings in another key does so with the manner Right,
    // and would be asked for three stars.
    if (how.isInOwnKey()) return outcome.stars == 0;
    if (how.manner == Manner::Right) return outcome.hasEnded && outcome.stars == 3;
    // Restless playing may by chance earn one star, but all other wrong manners none.
    return outcome.stars < (how.manner == Manner::Restless ? 2 : 1);
}

int play(const Performance& how) {
    const Performance::Outcome outcome = how.play();
    const bool fair = isFair(how, outcome);
    fmt::print("{} {:<54}{} stars, {}{}\n", fair ? "fair  " : "UNFAIR", how.name(), outcome.stars,
               how.isSung() ? fmt::format("{:.0f} %", 100 * outcome.sung)
                            : fmt::format("{} right, {} wrong, {} missed, {} too many", outcome.right,
                                          outcome.wrong, outcome.missed, outcome.stray),
               outcome.hasEnded ? "" : ", not ended");
    for (const std::string& error : outcome.errors) fmt::print("       {}\n", error);
    return fair ? 0 : 1;
}

int playWholeCourse(const std::string& name) {
    try {
        // The id is the last word: "whole course Piano" gives "Piano".
        playCourse(name.substr(name.rfind(' ') + 1));
    } catch (const Play::Refused& why) {
        fmt::print("UNFAIR {}: {}\n", name, why.what());
        return 1;
    }
    fmt::print("fair   {}\n", name);
    return 0;
}

}  // namespace

int main(int count, char** words) {
    if (isAskedForHelp(count, words,
                       "kelvaro_perform --list [WORDS]\nkelvaro_perform NAME [FOLDER WIDTH HEIGHT]\n"))
        return 0;
    const std::string wanted = count > 1 ? words[1] : "";
    if (wanted == "--list") {
        std::vector<std::string> names{"whole course Piano", "whole course Singing"};
        for (const Performance& each : everything()) names.push_back(each.name());
        // The words after --list are looked for anywhere in a name; without them every name is
        // printed.
        for (const std::string& name : names)
            if (count < 3 || name.find(words[2]) != std::string::npos) std::cout << name << '\n';
        return 0;
    }
    // Whole courses are listed but aren't in everything(), so they have to be caught before the
    // search.
    if (wanted.starts_with("whole course ")) return playWholeCourse(wanted);
    const auto all = everything();
    // Each name is made anew for the comparison, and the first that is equal is taken.
    const auto found = std::ranges::find(all, wanted, &Performance::name);
    if (found == all.end()) return std::cerr << "there is no \"" << wanted << "\"; see --list\n", 2;
    Performance performance = *found;
    // Pictures need all three words; with fewer the level is played without them, at its usual
    // size.
    if (count > 4) {
        performance.pictures = words[2];
        performance.width = std::stoi(words[3]);
        performance.height = std::stoi(words[4]);
    }
    return play(performance);
}
