#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/Template.h"
#include "engine/ui/Control.h"

namespace engine {

class Label;
class OptionList;

/// One choice out of several that a list shows when it is tapped.
class DropDown : public Control {
public:
    std::vector<std::string> options;
    /// Set it at any time; the event tells only of what a person does. -1 is none.
    int selectedIndex = 0;
    Event<DropDown*> onValueChanged;

    Ref<Label> label;                // shows the choice
    std::shared_ptr<Template> list;  // has an `OptionList`

    std::string selectedText() const;
    void clearOptions();
    void addOption(const std::string& option) { options.push_back(option); }

    bool isOpen() const { return bool(open_); }
    void open();
    void close();

    void onLateFrame() override;
    void onDisable() override;

    MORE_FIELDS(Control, options, selectedIndex, onValueChanged, label, list)
    OPERATIONS(open, close)

protected:
    void activated() override { open(); }
    void focusChanged(bool hasFocus) override;
    void keyPressed(const KeyStroke& stroke) override;
    bool usesEscape() const override { return isOpen(); }
    void textTyped(const std::string& typed) override;
    bool takesText() const override { return isOpen(); }

private:
    friend class OptionList;
    void choose(int index);

    Ref<OptionList> open_;
};

}  // namespace engine
