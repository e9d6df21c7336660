#include <memory>

#include "courses/musicians/ItemScript.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

using namespace engine;

/// A bubble with an instrument in it.
class KelvaroInstrumentBubble : public Component {
public:
    Ref<Image> instrumentImage;

    FIELDS(instrumentImage)
};
REGISTER(KelvaroInstrumentBubble);

/// Makes a bubble below itself for each instrument of a slider. No scene that ships has it.
class KelvaroCircleInstrumentSelection : public Component {
public:
    std::shared_ptr<Template> bubbleTemplate;
    Ref<SceneObject> instrumentSlider;

    void setupCircle() {
        for (const auto* item : instrumentSlider->getAll<ItemScript>(/*inactiveToo=*/true)) {
            SceneObject& bubble = bubbleTemplate->make(&object());
            bubble.add<ItemScript>().instrumentNr = item->instrumentNr;
            bubble.get<KelvaroInstrumentBubble>()->instrumentImage->picture = item->sprite;
        }
    }

    FIELDS(bubbleTemplate, instrumentSlider)
    OPERATIONS(setupCircle)
};
REGISTER(KelvaroCircleInstrumentSelection);

}  // namespace Kelvaro
