/*
 * Turns a level's children into playable challenges: the asset gives the task, the scene gives its
 * targets and results, and both are copied into a new `JChallenge` on the same child.
 */
#include "challenges/steps/JChallengesNew.h"

#include "engine/core/Log.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JChallengeNew);
REGISTER(JChallengesNew);

std::vector<Ref<JChallenge>> JChallengesNew::populateChallenges() {
    std::vector<Ref<JChallenge>> challenges;
    for (const auto& child : object().children()) {
        const auto* entry = child->get<JChallengeNew>();
        if (!entry || entry->jChallengeSO->skipThisChallenge) continue;
        auto& challenge = child->add<JChallenge>();
        // Assigns just the shared base, so later changes to these lists leave the asset as it was.
        static_cast<JChallengeFields&>(challenge) = *entry->jChallengeSO;
        challenge.correctSteps = entry->correctSteps;
        challenge.results = entry->results;
        logInfo("Challenge {0} converted", challenges.size());
        challenges.push_back(&challenge);
    }
    return challenges;
}

}  // namespace Kelvaro
