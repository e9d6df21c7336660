#pragma once

#include "challenges/steps/JChallenge.h"

namespace Kelvaro {

/// Gives a challenge from a file its targets and results in this scene.
class JChallengeNew : public engine::Component {
public:
    engine::Ref<JChallengeSO> jChallengeSO;
    JChallenge::Objects correctSteps, results;

    FIELDS(jChallengeSO, correctSteps, results)
};

/// A level's challenges: a `JChallengeNew` on each of its children.
class JChallengesNew : public engine::Component {
public:
    bool useNewChallenges = true;

    /// Makes those that aren't skipped, each beside its `JChallengeNew`.
    std::vector<engine::Ref<JChallenge>> populateChallenges();

    FIELDS(useNewChallenges)
};

}  // namespace Kelvaro
