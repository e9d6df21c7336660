#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/midi/MidiFile.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "tests/Stage.h"

/// Two bars of 4/4 at 120, four seconds: on track 1 an organ plays the white keys from middle C up,
/// a quarter each, and from the second on they are sung: "one two three. / four five six seven".
engine::MidiFile scaleSong();

/// A song player, and all that it tells and sends. Nothing is drawn, so that time is cheap.
struct Bandstand : Stage {
    /// `settings` are the player's fields, `beside` further components of its object.
    explicit Bandstand(const std::string& settings = "", const std::string& beside = "");

    /// And waits for its instruments.
    void load(const engine::MidiFile& song);
    /// `frameLength` gives the seconds of each frame; the last is cut to fit.
    void pass(
        double duration, const std::function<double()>& frameLength = [] { return 1 / 60.; });

    /// The events since the last call, such as "tempo 120, play".
    std::string told();
    /// The notes that have begun since the last call.
    std::vector<int> notes() { return std::exchange(notes_, {}); }

    Kelvaro::MidiSeqKaraokeScript& player;
    /// Called from inside each event, with its name.
    std::function<void(const std::string&)> inside;
    /// Keys that went down and neither up nor were silenced.
    std::vector<int> held;

    ~Bandstand() { engine.world.closeScene(*engine.world.scenes().front()); }  // its last words come here

private:
    template <class Event>
    void listenTo(Event& event, const std::string& name);
    void take(const engine::ShortMessage& message);

    std::vector<std::string> told_;
    std::vector<int> notes_;
};
