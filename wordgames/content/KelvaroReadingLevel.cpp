#include "wordgames/content/KelvaroReadingLevel.h"

namespace Kelvaro {

REGISTER(KelvaroReadingLevel);

}  // namespace Kelvaro
