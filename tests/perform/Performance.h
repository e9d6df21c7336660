#pragma once

#include <string>
#include <vector>

#include "tests/piano/PianoChild.h"

/// One level of the courses of playing, clapping and singing, and how a made-up child takes it.
struct Performance {
    std::string level;  // "Piano/Piano6"
    PianoChild::Keys keys = PianoChild::Keys::OnScreen;
    PianoChild::Manner manner = PianoChild::Manner::Right;
    PianoChild::Slip slip = PianoChild::Slip::None;
    PianoChild::Hands hands = PianoChild::Hands::Sure;
    int transposition = 0;   // semitones
    double softness = 0;     // dB, before a microphone
    bool isHummed = false;   // in place of singing
    int take = 1;            // each of a talking or humming child is another one
    std::string television;  // a book that somebody reads aloud all the while
    double lateness = 0;     // in beats; half a window is 0.375
    int framesPerSecond = 30;
    /// A frame of 200 ms, and later the focus is lost for a moment.
    bool isDisturbed = true;
    Room::Echo echo;       // only heard through a microphone
    double longest = 120;  // seconds until it is given up
    /// For looking at: every other second is a picture of that size there.
    std::filesystem::path pictures;
    int width = 640, height = 360;

    struct Outcome {
        bool hasEnded = false;
        bool goesOn = false;  // to the next level
        int stars = 0, right = 0, wrong = 0, missed = 0, stray = 0;
        float sung = 0;                   // the share of a song
        std::vector<std::string> errors;  // from the log
    };

    Outcome play() const;
    /// The level that is open. The room has a microphone, for whoever sings or has an instrument of its own.
    Outcome playOn(Play& play, Room* room) const;

    bool hasMicrophone() const {
        return keys == PianoChild::Keys::OwnInstrument || hands == PianoChild::Hands::Heard || isSung();
    }
    bool isSung() const { return level.find("Karaoke") != std::string::npos; }
    /// Not the song's, nor an octave of it.
    bool isInOwnKey() const { return isSung() && transposition % 12 != 0; }
    bool isClapped() const { return level.find("Clap") != std::string::npos; }
    std::string name() const;

private:
    std::string timing() const;
};
