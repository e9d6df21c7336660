#pragma once

#include "courses/map/MapManagerScript.h"
#include "engine/animation/Tween.h"

namespace Kelvaro {

/// The music box of an overview map. It travels from node to node, and sinks into the last one.
class MusicBoxScript : public engine::Component {
public:
    engine::Ref<MapManagerScript> mapManagerScript;
    bool stopMovingCall = false;  // asks it to stop where it is

    void startAtLocation(int nodeNr) { standAt(wayTo(nodeNr)); }
    void moveFromNodeToNode(int fromNodeNr, int toNodeNr);
    /// From the first node to the last.
    void startMovingAlongPath();
    bool moving() const { return travel_.isRunning(); }

    void onFrame() override;

    FIELDS(mapManagerScript, stopMovingCall)
    OPERATIONS(startMovingAlongPath)

private:
    float wayTo(int nodeNr) const;
    void standAt(float way);
    void travel(int fromNodeNr, int toNodeNr, float duration);

    engine::Tween travel_;
};

}  // namespace Kelvaro
