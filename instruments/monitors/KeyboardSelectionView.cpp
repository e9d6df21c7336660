#include "engine/midi/MidiIn.h"
#include "engine/scene/Template.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// Says which MIDI keyboards are plugged in, or that none was found. Beside it is the port that looks for
/// them.
class KeyboardSelectionView : public engine::Component {
public:
    engine::Ref<engine::SceneObject> screenNoneFound, screenSelect;
    engine::Ref<engine::SceneObject> inputParent;   // has a child for each keyboard
    std::shared_ptr<engine::Template> inputPrefab;  // a label

    void RefreshInputs() {
        screenNoneFound->setActive(inputParent->childCount() == 0);
        screenSelect->setActive(inputParent->childCount() > 0);
    }

    void onFrame() override {
        const auto* port = get<engine::MidiIn>();
        const auto names = port ? port->keyboardNames() : names_;
        if (std::exchange(names_, names) == names) return RefreshInputs();
        inputParent->clear();
        // "Piano:Piano MIDI 1 20:0"
        for (const std::string& name : names_)
            inputPrefab->make(inputParent.get()).get<engine::Label>()->text = name.substr(0, name.find(':'));
    }

    FIELDS(screenNoneFound, screenSelect, inputParent, inputPrefab)
    OPERATIONS(RefreshInputs)

private:
    std::vector<std::string> names_;
};

REGISTER(KeyboardSelectionView);

}  // namespace Kelvaro
