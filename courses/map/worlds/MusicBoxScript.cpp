/*
 * Moves the box by tweening one number, its way along the map's path, and placing it at the path's
 * point for that way. Node numbers become ways through the map manager, so that reference must be
 * set before a call.
 */
#include "courses/map/worlds/MusicBoxScript.h"

#include "courses/map/LevelLocationScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MusicBoxScript);

float MusicBoxScript::wayTo(int nodeNr) const { return mapManagerScript->nodes().at(nodeNr)->way; }

void MusicBoxScript::standAt(float way) {
    transform().setLocalPosition({mapManagerScript->path().pointAt(way), 0});
}

void MusicBoxScript::travel(int fromNodeNr, int toNodeNr, float duration) {
    // The former travel has to end first, or two tweens would both set the position.
    travel_.stop();
    travel_ = tween(*this)
                  .value(wayTo(fromNodeNr), wayTo(toNodeNr), duration, [this](float way) { standAt(way); })
                  .ease(Ease::InOutSine);
}

void MusicBoxScript::moveFromNodeToNode(int fromNodeNr, int toNodeNr) {
    // The shrinking waits for the travel: it begins after 3.1 seconds, or after 0.1 where the box
    // is already at its node.
    const float duration = fromNodeNr == toNodeNr ? 0 : 3;
    travel(fromNodeNr, toNodeNr, duration);
    tween(*this).scaleTo(0, 1.9f).delay(duration + 0.1f);
}

void MusicBoxScript::startMovingAlongPath() { travel(0, int(mapManagerScript->nodes().size()) - 1, 5); }

void MusicBoxScript::onFrame() {
    if (moving() && std::exchange(stopMovingCall, false)) travel_.stop();
}

}  // namespace Kelvaro
