#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "shared/IOnboarding.h"

namespace engine {
class TextElement;
}

namespace Kelvaro {

/// Chooses what is shown, and where, by the shape of the device and by who is using the app.
class ShowOnPhoneOrPad : public engine::Component {
public:
    using KelvaroUserType = IOnboarding::KelvaroUserType;
    using Objects = std::vector<engine::Ref<engine::SceneObject>>;

    engine::Ref<engine::SceneObject> showOnPad, showOnPhone;
    engine::Ref<engine::SceneObject> goToPosition;  // what moves to one of the next two
    engine::Vec3 padPosition{0}, phonePosition{0};  // within its parent; zero leaves it where it is
    Objects showForFamily, showForStudent, showForTeacher;
    KelvaroUserType defaultUserType = KelvaroUserType::family;  // without an onboarding manager
    engine::Ref<IOnboarding> onboardingQuorvan;                 // the first one in the scene if none is given
    engine::Ref<engine::TextElement> textToChange;
    std::string familyText, teacherText, studentText;
    std::string familyTextKey, teacherTextKey, studentTextKey;

    void updateView();

    void onCreate() override;
    void onFrame() override;

    FIELDS(showOnPad, showOnPhone, goToPosition, padPosition, phonePosition, showForFamily, showForStudent,
           showForTeacher, defaultUserType, onboardingQuorvan, textToChange, familyText, teacherText,
           studentText, familyTextKey, teacherTextKey, studentTextKey)
    OPERATIONS(updateView)

private:
    void showForDevice();
    void showForUser(KelvaroUserType user);
    void changeText(const std::string& text, const std::string& key);

    double lastUpdateView = -10;  // game time
};

}  // namespace Kelvaro
