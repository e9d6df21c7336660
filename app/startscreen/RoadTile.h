#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// A picture on the start screen that says its name and then leads somewhere:
///
///     { "template": "templates/start/Tile.json", "name": "calendar", "RoadTile": { "title": "Calendar",
///       "picture": "pictures/menu/calendar.svg", "speech": "speech/menu/calendar.ogg", "call":
///       "startCalendar" } }
class RoadTile : public engine::Component {
public:
    std::string title;
    std::shared_ptr<engine::Picture> picture;
    Narrator::Clip speech;
    engine::Color color{0.62f, 0.85f, 1, 1};  // behind the picture

    // Where it leads: one of these.

    std::string scene;
    std::string call;  // an operation of the `ScreenManager`
    engine::Event<> onChosen;

    engine::Ref<engine::Image> image;
    engine::Ref<engine::Label> label;
    engine::Ref<engine::RoundedBox> ground;

    void choose();

    void onCreate() override;
    void onDisable() override { isChosen_ = false; }

    FIELDS(title, picture, speech, color, scene, call, onChosen, image, label, ground)
    OPERATIONS(choose)

private:
    void forget();
    engine::Routine speakAndGo();
    void go();

    bool isChosen_ = false;  // and says its name
};

}  // namespace Kelvaro
