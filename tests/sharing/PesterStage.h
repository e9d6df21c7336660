#pragma once

#include <cstdint>
#include <functional>

/// Tells a band's stage what peers would, twisted or garbled, while its loop runs, for as long as `goesOn`
/// says. Gives how many messages that were.
///
/// Throws where one that can't be read changes the stage, where it is left with something that can't be
/// saved, and where an exception was logged.
long pesterStage(std::uint64_t seed, const std::function<bool(long sent)>& goesOn);
