#pragma once

#include <string>
#include <vector>

#include "shared/Narrator.h"

namespace Kelvaro {

/// What a map tells the child, through the narrator beside it. Phrases go by their name in
/// tools/speech/map.txt.
class MapGuide : public engine::Component {
public:
    float patience = 6;  // seconds that a child who has won stars before is left to find the way alone
    // Phrases for what the map's open and locked nodes look like, and for where to go when all is done.
    std::string start = "start", locked = "locked", finished = "finished";

    /// At once. What is being said already isn't begun again.
    void say(const std::string& phrase);
    /// Tells what to do next, once a visit, unless something else is said or done first.
    void hint(const std::string& phrase);
    void hush();

    FIELDS(patience, start, locked, finished)
    OPERATIONS(say, hush)

private:
    Narrator& voice() const { return *get<Narrator>(); }
    engine::Routine hintAfter(std::string phrase, float delay);

    std::vector<std::string> givenHints_;
};

}  // namespace Kelvaro
