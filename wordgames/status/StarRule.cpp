/*
 * Judges one played level and weighs the result against an older one. judgeLevel turns a play into
 * stars and the figures behind them; mergeToBestProgress then goes through these pairs of star and
 * figure one at a time.
 */
#include "wordgames/status/StarRule.h"

#include <functional>

namespace Kelvaro {

JLevelProgress judgeLevel(const LevelPlay& play) {
    constexpr float shareForStar = 60;  // per cent
    JLevelProgress result;
    // At -1 second per round, 3 rounds make a target of -3, which no playing time stays below: an
    // untimed level doesn't earn this star.
    result.star1 = play.seconds < float(play.secondsPerRound * play.rounds);
    result.star2 = play.correctPercentage > shareForStar;
    result.star3 = play.hintPercentage > shareForStar;
    result.time = play.seconds;
    result.faults = int(play.correctPercentage);
    result.rereads = int(play.hintPercentage);
    return result;
}

JLevelProgress mergeToBestProgress(JLevelProgress newProgress, const JLevelProgress* oldProgress) {
    if (!oldProgress) return newProgress;
    const auto keepBetter = [&](auto star, auto figure, auto isBetter) {
        const bool had = oldProgress->*star > 0, has = newProgress.*star > 0;
        // Where only one side has the star, the figures don't count: an old 50 s with the star
        // stays against a new 45 s without it.
        if (had == has ? isBetter(oldProgress->*figure, newProgress.*figure) : had) {
            newProgress.*star = oldProgress->*star;
            newProgress.*figure = oldProgress->*figure;
        }
    };
    keepBetter(&JLevelProgress::star1, &JLevelProgress::time, std::less());
    keepBetter(&JLevelProgress::star2, &JLevelProgress::faults, std::greater());
    keepBetter(&JLevelProgress::star3, &JLevelProgress::rereads, std::greater());
    return newProgress;
}

}  // namespace Kelvaro
