/*
 * Swaps the type of each level below a map's object for its partner in a table, and greys the
 * level's inner image while the other form is on.
 */
#include <utility>

#include "courses/map/LevelLocationScript.h"

namespace Kelvaro {

/// Bound to a toggle: turns the levels of a map into their other form, for this run, and back.
class ToggleInvertLevels : public engine::Component {
public:
    engine::Ref<engine::SceneObject> levelLocations;

    void invert(bool isOn) {
        using enum SharedUtil::LevelTypeEnum;
        constexpr std::pair<SharedUtil::LevelTypeEnum, SharedUtil::LevelTypeEnum> forms[] = {
            {typeInstrument, typeInstrumentFind},
            {typeMelody, typeMelodyFind},
            {typeRhythm, typeRhythmFind},
            {typePiano, typePianoLS}};
        for (auto& child : levelLocations->children()) {
            auto* node = child->get<LevelLocationScript>();
            if (!node || !node->kelvaroLevel) continue;
            if (node->innerImage)
                node->innerImage->color = isOn ? engine::Color{0.5f, 0.5f, 0.5f, 1} : engine::Color::white();
            // A reference, so the change is made in the level itself.
            auto& type = node->kelvaroLevel->levelType;
            // Either form matches, so repeating a call does no harm: with `isOn`, typeMelody and
            // typeMelodyFind both end as typeMelodyFind. Types outside the table stay as they are.
            for (const auto& [plain, inverted] : forms)
                if (type == plain || type == inverted) type = isOn ? inverted : plain;
        }
    }

    FIELDS(levelLocations)
    OPERATIONS(invert)
};
REGISTER(ToggleInvertLevels);

}  // namespace Kelvaro
