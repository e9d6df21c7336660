#include "courses/KelvaroLevelSO.h"

namespace Kelvaro {

REGISTER(KelvaroLevelSO);

}  // namespace Kelvaro
