#include <memory>

#include "engine/ui/Image.h"

namespace Kelvaro {

using namespace engine;

/// A section of the customise screen, and its tab.
struct CustomizeSection {
    Ref<SceneObject> content;
    Ref<Image> button;
    std::shared_ptr<Picture> sprite, selectedSprite;

    void show(bool isShown) const {
        if (content) content->setActive(isShown);
        if (button) button->picture = isShown ? selectedSprite : sprite;
    }

    FIELDS(content, button, sprite, selectedSprite)
};

/// The tabs of the customise screen. A scene names only the sections that it has.
class CustomizeManagerScript : public Component {
public:
    Ref<SceneObject> characters;  // the musicians, who belong to the first two sections
    CustomizeSection customizeCharacters, customizeInstruments, customizeMonsters, customizeDJ, customizePerc;

    void selectCustomizeCharacters() { select(customizeCharacters); }
    void selectCustomizeInstruments() { select(customizeInstruments); }
    void selectCustomizeMonsters() { select(customizeMonsters); }
    void selectcustomizeDJ() { select(customizeDJ); }
    void selectCustomizePerc() { select(customizePerc); }
    void hideAll() { select({}); }

    FIELDS(characters, customizeCharacters, customizeInstruments, customizeMonsters, customizeDJ,
           customizePerc)
    OPERATIONS(selectCustomizeCharacters, selectCustomizeInstruments, selectCustomizeMonsters,
               selectcustomizeDJ, selectCustomizePerc, hideAll)

private:
    void select(const CustomizeSection& chosen) {
        characters->setActive(&chosen == &customizeCharacters || &chosen == &customizeInstruments);
        customizeCharacters.show(false);
        customizeInstruments.show(false);
        chosen.show(true);
    }
};
REGISTER(CustomizeManagerScript);

}  // namespace Kelvaro
