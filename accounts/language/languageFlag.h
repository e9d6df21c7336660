#pragma once

#include <string>

#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// One button of the `KelvaroLanguageSelection` above it.
class languageFlag : public engine::Component {
public:
    std::string languageId;  // the name of its dictionary
    engine::Ref<engine::Image> flag;
    engine::Ref<engine::Label> languageName;
    bool setLanguageNameManually = false;  // else the label shows the id

    /// Marks it, and chooses its language.
    void updateFlagSelection();
    void updateFlagName();

    void onCreate() override { updateFlagName(); }

    FIELDS(languageId, flag, languageName, setLanguageNameManually)
    OPERATIONS(updateFlagSelection)
};

}  // namespace Kelvaro
