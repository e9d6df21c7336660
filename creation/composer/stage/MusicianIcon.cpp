#include "creation/composer/stage/Kelvaromal.h"
#include "engine/scene/World.h"

namespace Kelvaro {

/// Shows on its object's image who stands on a position.
class MusicianIcon : public engine::Component {
public:
    int position = 0;
    std::vector<std::shared_ptr<engine::Picture>> faces;  // by type; the image's own is for nobody

    void onStart() override { stage_ = engine::world().find<Kelvaromal>(); }
    void onFrame() override {
        const CharacterScript* character = stage_->characterAt(position);
        get<engine::Image>()->overridePicture = character ? faces[character->charNr] : nullptr;
    }

    FIELDS(position, faces)

private:
    engine::Ref<Kelvaromal> stage_;
};

REGISTER(MusicianIcon);

}  // namespace Kelvaro
