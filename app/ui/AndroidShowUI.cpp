#include "engine/device/Device.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// On Android another object takes the place of this one.
class AndroidShowUI : public engine::Component {
public:
    engine::Ref<engine::SceneObject> objectToShowInsteadOnAndroid;

    void onStart() override {
        if (engine::device().system != "Android") return;
        object().hide();
        if (objectToShowInsteadOnAndroid) objectToShowInsteadOnAndroid->show();
    }

    FIELDS(objectToShowInsteadOnAndroid)
};
REGISTER(AndroidShowUI);

}  // namespace Kelvaro
