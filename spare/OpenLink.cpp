#include "app/road/SceneHelper.h"

namespace Kelvaro {

/// For a button that leads to the privacy page without the gate.
class OpenLink : public engine::Component {
public:
    void openPrivacyPolicy() { object().getOrAdd<SceneHelper>().viewPrivacyPolicy(); }

    OPERATIONS(openPrivacyPolicy)
};
REGISTER(OpenLink);

}  // namespace Kelvaro
