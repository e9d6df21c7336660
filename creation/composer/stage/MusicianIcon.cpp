#include "creation/composer/stage/Kelvaromal.h"

namespace Kelvaro {

/// Shows on its object's image who stands on a position.
class MusicianIcon : public engine::Component {
public:
    engine::Ref<Kelvaromal> kelvaromal;
    int position = 0;
    std::vector<std::shared_ptr<engine::Picture>> faces;  // by type; the image's own is for nobody

    void onFrame() override {
        const CharacterScript* character = kelvaromal->characterAt(position);
        get<engine::Image>()->overridePicture = character ? faces[character->charNr] : nullptr;
    }

    FIELDS(kelvaromal, position, faces)
};

REGISTER(MusicianIcon);

}  // namespace Kelvaro
