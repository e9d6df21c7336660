/*
 * Registers the list of courses and gates with the engine.
 */
#include "courses/content/KelvaroCourseList.h"

namespace Kelvaro {

REGISTER(KelvaroCourseList);

}  // namespace Kelvaro
