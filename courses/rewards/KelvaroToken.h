#pragma once

#include "courses/content/LevelReward.h"
#include "courses/rewards/KelvaroTokensUIButton.h"

namespace Kelvaro {

/// A coin on a canvas that jumps up, flies to the counter and is counted there. It only shows what has
/// been paid already, so nothing is lost if it never arrives.
class KelvaroToken : public engine::Component {
public:
    static constexpr int worth = LevelReward::tokenWorth;  // tokens

    /// It is destroyed at the end of its flight. The counter may be none.
    void animateKelvaroToken(const engine::SceneObject& fromGO, engine::SceneObject& toGO,
                             engine::Ref<KelvaroTokensUIButton> kelvaroTokensUIButton);

    void onStart() override;

private:
    engine::Routine fly(engine::Ref<engine::SceneObject> goal, engine::Ref<KelvaroTokensUIButton> counter);
};

}  // namespace Kelvaro
