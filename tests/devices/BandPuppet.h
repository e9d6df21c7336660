#pragma once

#include "creation/composer/sharing/PerformGallery.h"
#include "tests/play.h"

/// What a `RunningApp` does at the band composer. Notes go by numbers, of which each is another key or time,
/// and so do the boxes of the drum board.
class BandPuppet {
public:
    explicit BandPuppet(Play& play) : play_(play) {}

    /// {"band", what, number}
    engine::Json carryOut(const engine::Json& order);

private:
    using Scene = Kelvaro::KelvaroUserPerformScene;
    using Numbers = std::vector<int>;

    static Kelvaro::Kelvaromal& stage();
    static Kelvaro::TogetherPanel& together();
    static Kelvaro::PerformGallery& gallery();

    void open();
    void wait(int frames);
    static engine::Json add(int number);
    static engine::Json addDrum();
    static void erase();
    static void clear();
    static Numbers goneBy(void (*taking)());
    void press(const std::string& what);
    void publish();
    static Numbers numbersIn(const Scene& scene);
    static engine::Json report();

    Play& play_;
};
