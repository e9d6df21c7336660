#include "notation/nodes/Use.h"

#include "engine/graphics/shapes/MeshRenderer.h"
#include "engine/input/Collider.h"
#include "notation/building/MusicSymbols.h"

namespace Kelvaro::Notation {

REGISTER(Use);

void Use::initUse() {
    object().name = href;
    std::erase(object().name, '#');
    object().getOrAdd<engine::MeshRenderer>().setMesh(MusicSymbols::find(object().name));
    // It tells where a note begins, and must not take the touches of what lies behind.
    object().getOrAdd<engine::BoxCollider>().setEnabled(false);
    initUsePosition();
}

void Use::initUsePosition() {
    transform().setLocalPosition({x, -y, 0});
    transform().setLocalScale({width, height, height});
}

}  // namespace Kelvaro::Notation
