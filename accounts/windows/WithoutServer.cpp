#include "app/localization/KelvaroLocalizedText.h"
#include "engine/cloud/Cloud.h"

namespace Kelvaro {

/// What the label beside it says where accounts are kept on this device alone.
class WithoutServer : public engine::Component {
public:
    std::string text, translationKey;

    void onEnable() override {
        if (engine::cloud().functionsAddress().empty())
            KelvaroLocalizedText::write(*get<engine::Label>(), text, translationKey);
    }

    FIELDS(text, translationKey)
};
REGISTER(WithoutServer);

}  // namespace Kelvaro
