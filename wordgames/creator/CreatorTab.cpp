#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// One of a row of buttons of which one is chosen; that one shows its child "chosen", and its page if it has
/// one.
class CreatorTab : public engine::Component {
public:
    engine::Ref<engine::SceneObject> page;
    engine::Event<> onChosen;

    void choose() {
        for (CreatorTab* tab : object().parent()->getAll<CreatorTab>()) {
            tab->object().child("chosen")->setActive(tab == this);
            if (tab->page) tab->page->setActive(tab == this);
        }
        onChosen();
    }

    /// What is chosen from the beginning counts as if it had been tapped.
    void onStart() override {
        if (object().child("chosen")->isActive()) onChosen();
    }

    FIELDS(page, onChosen)
    OPERATIONS(choose)
};
REGISTER(CreatorTab);

}  // namespace Kelvaro
