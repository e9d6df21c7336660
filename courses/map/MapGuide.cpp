/*
 * Speaks a map's phrases through the narrator, at once or as a hint that waits for a delay and
 * then for silence. Saying, hinting and hushing each stop a hint still waiting.
 */
#include "courses/map/MapGuide.h"

#include "engine/core/Contains.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MapGuide);

void MapGuide::say(const std::string& phrase) {
    const auto clip = AudioClip::load("speech/map/" + phrase + ".ogg");
    if (!clip || voice().isSaying(clip)) return;
    stopRoutines();
    voice().say(clip);
}

void MapGuide::hint(const std::string& phrase) {
    constexpr float breath = 0.7f;  // seconds
    stopRoutines();
    if (contains(givenHints_, phrase)) return;
    const bool isNewcomer = UserManagerScript::instance->pdata().CalculateTotalStars() == 0;
    run(hintAfter(phrase, isNewcomer ? breath : patience));
}

Routine MapGuide::hintAfter(std::string phrase, float delay) {
    co_await seconds(delay);
    co_await until([this] { return voice().isSilent(); });
    // Noted only when its turn has come, so that a hint stopped while waiting can be given later.
    givenHints_.push_back(phrase);
    say(phrase);
}

void MapGuide::hush() {
    stopRoutines();
    voice().hush();
}

}  // namespace Kelvaro
