#include "app/localization/NoteNames.h"

#include "app/localization/LocalizationManager.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

bool areNotesSung() {
    const auto& user = UserManagerScript::instance;
    return user && user->udata().useDoReMi;
}

std::string withNoteNames(const std::string& text) {
    const auto& texts = LocalizationManager::instance;
    return texts ? texts->NameNotes(text, areNotesSung()) : text;
}

/// Puts the names of notes into the text of its object's label.
class NoteNameText : public engine::Component {
public:
    void onCreate() override {
        auto& label = *get<engine::TextElement>();
        label.text = withNoteNames(label.text);
    }
};

REGISTER(NoteNameText);

}  // namespace Kelvaro
