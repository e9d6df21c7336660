#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "engine/text/Label.h"

namespace Kelvaro {

class LocalizationManager;

/// Shows the text of a key, in the chosen language, on the label of its object. The reading
/// product has one language: there the label keeps the text that the scene gave it.
class KelvaroLocalizedText : public engine::Component {
public:
    std::string translationKey;
    bool manuallyUpdateOnly = false;  // only when someone asks for just this text

    /// Gives a label a text, and the key that it is translated by if it has this component.
    static void write(engine::Label& label, const std::string& text, const std::string& key);

    void updateText(bool manualUpdate);
    void updateText(LocalizationManager& manager, bool manualUpdate);
    /// The same in products of several languages.
    void translate(const LocalizationManager& manager, bool manualUpdate);

    void onEnable() override { updateText(false); }
    void onStart() override { updateText(false); }

    FIELDS(translationKey, manuallyUpdateOnly)

private:
    std::optional<std::shared_ptr<engine::Font>> _font;  // the label's own, once it may have had another
};

}  // namespace Kelvaro
