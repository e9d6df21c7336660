#pragma once

#include "engine/scene/Component.h"
#include "shared/IPianoScript.h"

namespace Kelvaro::SharedInterfaces {

/// What a piano component is derived from, so that others find it without knowing its class. Each
/// operation throws until the piano has its own.
class PianoScriptBase : public engine::Component, public IPianoScript {
public:
    IPianoKeyScript* GetIPianoKeyScriptByPitch(int pitch) override;
    bool IsClapGame() override;
    bool IsKaraokeGame() override;
};

}  // namespace Kelvaro::SharedInterfaces
