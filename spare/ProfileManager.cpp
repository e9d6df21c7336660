/*
 * Steps through a list of pictures in either direction and puts the chosen one on a sprite
 * renderer.
 */
#include "engine/graphics/SpriteRenderer.h"

namespace Kelvaro {

using namespace engine;

/// Leafs through faces, round and round.
class ProfileManager : public Component {
public:
    Ref<SpriteRenderer> profileImg;
    std::vector<std::shared_ptr<Picture>> profileSprites;
    int charIndex = 0;

    void ChangeImage(bool fw) {
        const int count = int(profileSprites.size());
        if (count == 0) return;
        // Adding count - 1 steps back without a negative remainder: with 4 pictures, 0 goes to (0
        // + 3) % 4 = 3.
        charIndex = (charIndex + (fw ? 1 : count - 1)) % count;
        profileImg->picture = profileSprites[charIndex];
    }

    FIELDS(profileImg, profileSprites)
    OPERATIONS(ChangeImage)
};
REGISTER(ProfileManager);

}  // namespace Kelvaro
