#pragma once

#include "app/startup/KelvaroManagerHelper.h"
#include "app/startup/KelvaroRunSettingsSO.h"
#include "engine/scene/Component.h"
#include "shared/Product.h"

namespace Kelvaro {

/// Starts the app before its first scene, and says which of the products this is.
class KelvaroManager : public engine::Component {
public:
    // The product: exactly one of the first three is true.
    static constexpr bool InAppFablink = Product::isReading;
    static constexpr bool InAppMusic = false;
    static constexpr bool InAppTovikKaraoke = false;
    static constexpr bool InGameTovikKaraoke = false;
    static constexpr bool IsMultiLanguageSupported = false;  // profile screens offer a choice of language

    static constexpr auto _BuildTarget = KelvaroManagerHelper::GetBuildTarget();
    static constexpr bool IsTargetWebGL = KelvaroManagerHelper::IsWebGL(_BuildTarget);

    // Settled by the check of the outside services.
    static inline bool EnableFirebaseAnalyticsModule = true;
    static inline bool EnableFirebaseMessagingModule = false;

    /// Runs once, before the first scene. Throws where there are no run settings.
    static void OnRuntimeMethodLoad();
    /// Its first step: everything is as if there had been no run before.
    static void InitializeOnEnterPlayModeGameMethod();
    static void InstantiateKelvaro(const KelvaroRunSettingsSO* runSettings);
    static void SetDefaultFrameRate();
    /// Whether the screen shows 120 pictures a second or more.
    static bool CanSupport120Fps(bool debug);
    static bool Allow120Fps(bool /*debug*/) { return true; }
    /// The object outlives its scene.
    static void DontDestroyOnLoad(engine::SceneObject& target);

    // As a component of a scene: the first one stays, any other goes at once.

    static inline engine::Ref<KelvaroManager> instance;
    bool earlyDestroy = false;

    void onCreate() override;
};

}  // namespace Kelvaro
