/*
 * Switches objects on and off, moves one and sets a text, by the shape of the screen and the kind
 * of user. All of it is worked out anew from the fields at creation and then about every 0.2
 * seconds, so a change of either shows up without any signal. What runs in updateView must
 * therefore bear being repeated.
 */
#include "spare/ShowOnPhoneOrPad.h"

#include "app/localization/KelvaroLocalizedText.h"
#include "app/screen/ScreenShape.h"
#include "engine/core/Contains.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"
#include "engine/text/TextElement.h"

namespace Kelvaro {

REGISTER(ShowOnPhoneOrPad);

namespace {

// Lets a field stay empty when there is nothing to switch.
void setShown(const engine::Ref<engine::SceneObject>& object, bool isShown) {
    if (object) object->setActive(isShown);
}

}  // namespace

void ShowOnPhoneOrPad::onCreate() {
    const bool dependsOnUser = !showForFamily.empty() || !showForStudent.empty() || !showForTeacher.empty();
    // Only the lists start this search. With texts alone and no manager given, `defaultUserType`
    // decides.
    if (dependsOnUser && !onboardingQuorvan) onboardingQuorvan = engine::world().find<IOnboarding>();
    updateView();
}

void ShowOnPhoneOrPad::onFrame() {
    constexpr double secondsBetweenUpdates = 0.2;
    // updateView notes the time itself, so a call from elsewhere also puts off the next update.
    if (engine::Time::now - lastUpdateView > secondsBetweenUpdates) updateView();
}

void ShowOnPhoneOrPad::updateView() {
    lastUpdateView = engine::Time::now;
    showForDevice();
    const KelvaroUserType user = onboardingQuorvan ? onboardingQuorvan->userType() : defaultUserType;
    showForUser(user);
    switch (user) {
        case KelvaroUserType::family:
            return changeText(familyText, familyTextKey);
        case KelvaroUserType::teacher:
            return changeText(teacherText, teacherTextKey);
        case KelvaroUserType::student:
            return changeText(studentText, studentTextKey);
    }
}

void ShowOnPhoneOrPad::showForDevice() {
    // A screen of 4:3 (1.33) counts as a pad and one of 16:9 (1.78) as a phone; exactly 3:2 is
    // still a pad.
    const bool isPad = cameraAspect() <= 1.5f;
    setShown(showOnPad, isPad);
    setShown(showOnPhone, !isPad);
    const engine::Vec3 place = isPad ? padPosition : phonePosition;
    if (goToPosition && place != engine::Vec3(0)) goToPosition->transform.setLocalPosition(place);
}

/// What is in several lists is shown for each of them, and never switched off in between.
void ShowOnPhoneOrPad::showForUser(KelvaroUserType user) {
    const Objects& own = user == KelvaroUserType::family    ? showForFamily
                         : user == KelvaroUserType::teacher ? showForTeacher
                                                            : showForStudent;
    for (const Objects* list : {&showForFamily, &showForTeacher, &showForStudent})
        for (auto& object : *list) setShown(object, engine::contains(own, object));
}

void ShowOnPhoneOrPad::changeText(const std::string& text, const std::string& key) {
    if (!textToChange) return;
    // The plain text goes in first, so it is what stays when there is no key.
    textToChange->setText(text);
    if (key.empty()) return;
    // A cast to a reference throws if the text element isn't a component too.
    auto& label = dynamic_cast<engine::Component&>(*textToChange);
    // Being called again and again, this has to find the component added the first time instead of
    // adding another.
    auto& localized = label.object().getOrAdd<KelvaroLocalizedText>();
    localized.translationKey = key;
    localized.updateText(false);
}

}  // namespace Kelvaro
