#include "app/localization/KelvaroLocalizedText.h"
#include "engine/cloud/Cloud.h"

namespace Kelvaro {

/// What a label says where accounts are kept on this device alone.
class WithoutServer : public engine::Component {
public:
    engine::Ref<engine::Label> label;  // none: the one beside it
    std::string text, translationKey;

    void onEnable() override {
        if (engine::cloud().isOnlyHere())
            KelvaroLocalizedText::write(label ? *label : *get<engine::Label>(), text, translationKey);
    }

    FIELDS(label, text, translationKey)
};
REGISTER(WithoutServer);

}  // namespace Kelvaro
