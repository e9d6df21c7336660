#include "engine/ui/CanvasGroup.h"

namespace engine {

REGISTER(CanvasGroup);

}  // namespace engine
