#include "engine/text/Label.h"
#include "shared/AdultNotices.h"

namespace Kelvaro {

/// Shows what adults have to know, until they have put it away or it no longer holds.
class AdultNoticePlate : public engine::Component {
public:
    engine::Ref<engine::SceneObject> plate;
    engine::Ref<engine::Label> label;

    void putAway() { AdultNotices::find()->putAway(); }

    void onStart() override {
        auto* const notices = AdultNotices::find();
        if (!notices) return;
        notices->onChanged.connect(*this, [this] { refresh(); });
        refresh();
    }

    FIELDS(plate, label)
    OPERATIONS(putAway)

private:
    void refresh() {
        const std::string text = AdultNotices::find()->text();
        plate->setActive(!text.empty());
        label->setText(text);
    }
};
REGISTER(AdultNoticePlate);

}  // namespace Kelvaro
