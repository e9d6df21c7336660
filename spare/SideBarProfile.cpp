#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

/// Something in a side bar that accounts of several players have.
class SideBarProfile : public engine::Component {
public:
    bool isTeacherProfile = false;
    engine::Ref<engine::SceneObject> shown;  // a hidden object doesn't start, so it can't be its own

    void onStart() override {
        if (isTeacherProfile && userManager().UseMultiuser()) shown->show();
    }

    FIELDS(isTeacherProfile, shown)
};
REGISTER(SideBarProfile);

}  // namespace Kelvaro
