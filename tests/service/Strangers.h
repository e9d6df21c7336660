#pragma once

#include <string>

/// What a stranger with one address and one account might do to a server, each for its share of the seconds,
/// while a family saves. Prints how long the slowest save took and how much memory the server had; false
/// where that is more than a second or 400 MB. With a name only the attacks that hold it.
bool bearsStrangers(double seconds, const std::string& name);
