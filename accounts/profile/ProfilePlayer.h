#pragma once

#include "engine/scene/Component.h"
#include "engine/text/Label.h"
#include "engine/ui/forms/InputField.h"
#include "playerdata/groups/PlayerGroup.h"

namespace Kelvaro {

/// The rows of the adult's screen that show and change the name and the age group of the player in use.
class ProfilePlayer : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    engine::Ref<engine::Label> childName, age;
    Part enterStudentName, enterStudentAge;  // prompts, seen while there is none
    Part enterStudentNameButton, enterStudentAgeButton;
    Part kelvaroStudentWindow, kelvaroStudentAgeWindow;
    engine::Ref<engine::InputField> studentNameInputField;

    void refresh();
    void openKelvaroStudentWindow();
    void openKelvaroStudentAgeWindow();
    /// Saves what the field holds.
    void setStudentName();
    /// From 1, "5-6", to 4, "11+".
    void selectStudentAgeCatagory(int ageCatagory);

    void onEnable() override { refresh(); }

    FIELDS(childName, age, enterStudentName, enterStudentAge, enterStudentNameButton, enterStudentAgeButton,
           kelvaroStudentWindow, kelvaroStudentAgeWindow, studentNameInputField)
    OPERATIONS(refresh, openKelvaroStudentWindow, openKelvaroStudentAgeWindow, setStudentName,
               selectStudentAgeCatagory)

private:
    /// That of the player in use; none without one.
    PlayerGroup* family() const;
    std::string objectionTo(const std::string& name) const;
    void nameInFamily(const std::string& name);
};

}  // namespace Kelvaro
