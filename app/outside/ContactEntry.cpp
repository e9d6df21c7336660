#include "app/outside/Contact.h"
#include "engine/scene/SceneObject.h"

namespace Kelvaro {

/// On what leads to a mail: it is there only if there is somebody to write to.
class ContactEntry : public engine::Component {
public:
    void onEnable() override {
        if (!Contact::isOffered()) object().hide();
    }
};
REGISTER(ContactEntry);

}  // namespace Kelvaro
