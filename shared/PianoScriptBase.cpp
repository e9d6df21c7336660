/*
 * Registers the component and makes each piano query throw std::logic_error, so that a piano
 * without its own version fails loudly instead of giving a made-up answer.
 */
#include "shared/PianoScriptBase.h"

namespace Kelvaro::SharedInterfaces {

REGISTER(PianoScriptBase);

IPianoKeyScript* PianoScriptBase::GetIPianoKeyScriptByPitch(int) {
    throw std::logic_error("GetIPianoKeyScriptByPitch is not implemented");
}

bool PianoScriptBase::IsClapGame() { throw std::logic_error("IsClapGame is not implemented"); }
bool PianoScriptBase::IsKaraokeGame() { throw std::logic_error("IsKaraokeGame is not implemented"); }

}  // namespace Kelvaro::SharedInterfaces
