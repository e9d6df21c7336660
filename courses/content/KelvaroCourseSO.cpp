/*
 * Registers the course, which is also a gate, with the engine.
 */
#include "courses/content/KelvaroCourseSO.h"

namespace Kelvaro {

REGISTER(KelvaroCourseSO);

}  // namespace Kelvaro
