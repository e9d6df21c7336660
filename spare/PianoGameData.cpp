#include "spare/PianoGameData.h"

namespace Kelvaro {

REGISTER(PianoGameData);

}  // namespace Kelvaro
