#include "courses/KelvaroCourseSO.h"

namespace Kelvaro {

REGISTER(KelvaroCourseSO);

}  // namespace Kelvaro
