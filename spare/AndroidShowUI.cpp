#include "engine/scene/Component.h"
#include "spare/KelvaroDeviceHelper.h"

namespace Kelvaro {

/// On Android another object takes the place of this one.
class AndroidShowUI : public engine::Component {
public:
    engine::Ref<engine::SceneObject> objectToShowInsteadOnAndroid;

    void onStart() override {
        if (!Util::DeviceHelper::KelvaroDeviceHelper::IsAndroid()) return;
        object().hide();
        if (objectToShowInsteadOnAndroid) objectToShowInsteadOnAndroid->show();
    }

    FIELDS(objectToShowInsteadOnAndroid)
};
REGISTER(AndroidShowUI);

}  // namespace Kelvaro
