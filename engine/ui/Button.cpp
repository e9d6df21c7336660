#include "engine/ui/Button.h"

namespace engine {

REGISTER(Button);

void Button::click() {
    if (canBeUsed()) activated();
}

}  // namespace engine
