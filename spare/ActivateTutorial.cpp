/*
 * Shows the tutorial that a caller picks by its place in a list.
 */
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Shows one of several tutorials.
class ActivateTutorial : public engine::Component {
public:
    std::vector<engine::Ref<engine::SceneObject>> tutorials;

    // Counts from 0; at() throws for a number outside the list, and for a negative one, which the
    // cast makes huge.
    void activateTutorial(int number) { tutorials.at(std::size_t(number))->show(); }

    FIELDS(tutorials)
    OPERATIONS(activateTutorial)
};
REGISTER(ActivateTutorial);

}  // namespace Kelvaro
