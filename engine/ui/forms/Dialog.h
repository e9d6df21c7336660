#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {

class Button;
class Control;

/// A question on top of everything else, with a button to agree and one to leave it. Show its object
/// to ask; it hides itself when it has been answered, unless it `staysOpen` for a listener to hide. The tab
/// key stays within it, and escape leaves. With a button to agree alone it is a notice, which return and
/// escape put away.
class Dialog : public Component {
public:
    Ref<Button> confirm, cancel;
    bool staysOpen = false;
    bool isChoice = false;                     // both buttons do something: escape leaves without either
    Event<> onConfirmed, onCancelled, onLeft;  // the last by escape from a choice

    void onCreate() override;
    void onEnable() override;
    void onFrame() override;
    void onDisable() override;

    FIELDS(confirm, cancel, staysOpen, isChoice, onConfirmed, onCancelled, onLeft)

private:
    Ref<Control> before_;  // had the keyboard
};

}  // namespace engine
