/*
 * Sets each node's state and stars on start, puts the music box at the current level and brings
 * the view to it. The first tap on a node is final: it sends the box off, stores the new level and
 * leaves a routine to open it after a wait. The map and its guide are both reached through the
 * music box.
 */
#include <algorithm>

#include "app/GameManagerScript.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "courses/map/ScrollViewKelvaroScript.h"
#include "courses/map/worlds/MusicBoxScript.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Focus.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

/// The older kind of map, without an avatar: every node is open, and a tap sends the music box there and
/// opens the level.
class LevelLocationOverviewScript : public Component {
public:
    Ref<MusicBoxScript> musicBox;
    Ref<ScrollViewKelvaroScript> scrollView;  // follows the box

    void onStart() override {
        using enum LevelLocationScript::State;
        for (const auto& node : map().nodes()) {
            const LevelStars stars = userManager().pdata().GetLevelStars(map().mapName(), node->levelNr);
            node->setState(stars.any() ? Played : Playable);
            node->showStars(stars);
            node->onChosen.connect(*this, [this, node] { newLevelSelected(*node); });
        }
        musicBox->startAtLocation(currentLevel());
        // The box must be in its place by now, as the view jumps to where it stands.
        scrollView->scrollToProfileImage(/*instant=*/true);
        guide().hint(nextStep());
    }
    void remind() {
        // Once a level is chosen, the guide isn't asked to speak again.
        if (!isLeaving_) guide().say(nextStep());
    }

    FIELDS(musicBox, scrollView)
    OPERATIONS(remind)

private:
    MapManagerScript& map() const { return *musicBox->mapManagerScript; }
    MapGuide& guide() const { return *map().playerIcon->guide; }

    std::string nextStep() const { return map().nextToPlay() ? guide().start : guide().finished; }

    int currentLevel() const {
        // Brings a stored number back onto the map: with 12 nodes, 15 becomes 11 and a negative
        // one 0.
        return std::clamp(userManager().pdata().GetCurrentLevelNr(map().mapName()), 0,
                          int(map().nodes().size()) - 1);
    }

    void newLevelSelected(const LevelLocationScript& node) {
        // The exchange returns the old value, so later taps end here.
        if (std::exchange(isLeaving_, true)) return;
        guide().hush();
        // currentLevel() reads the stored number, so the box must be sent off before the new one
        // is stored.
        musicBox->moveFromNodeToNode(currentLevel(), node.levelNr);
        musicBox->get<AudioSource>()->play();
        scrollView->followPlayerIcon();
        userManager().pdata().SetCurrentLevelNr(map().mapName(), node.levelNr);
        node.handOver();
        run(openLevel());
    }

    Routine openLevel() {
        co_await seconds(5);
        // Whatever the child has opened meanwhile comes first.
        co_await until([] { return !focus().isWithinArea(); });
        GameManagerScript::instance->goToSelectedLevel();
    }

    bool isLeaving_ = false;
};
REGISTER(LevelLocationOverviewScript);

}  // namespace Kelvaro
