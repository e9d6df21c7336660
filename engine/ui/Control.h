#pragma once

#include "engine/ui/Graphic.h"

namespace engine {

struct KeyStroke;

/// The colours of a control's states. They multiply the colour of its picture.
struct ColorBlock {
    Color normal;
    Color highlighted{0.96f, 0.96f, 0.96f};  // a mouse is over it
    Color pressed{0.9f, 0.9f, 0.9f};
    Color selected;  // the keyboard has come to it
    Color disabled{0.78f, 0.78f, 0.78f, 0.5f};
    float colorMultiplier = 1;
    float fadeDuration = 0.1f;  // seconds

    FIELDS(normal, highlighted, pressed, selected, disabled, colorMultiplier, fadeDuration)
};

/// Something that a person operates, with a finger, a mouse or the keyboard: what buttons, toggles,
/// sliders and text fields have in common. It shows its state in colours, and gives way a little
/// under the finger.
class Control : public Component {
public:
    enum class State { Normal, Highlighted, Pressed, Selected, Disabled };

    bool interactable = true;
    ColorBlock colors;
    /// What takes the colours; none: the graphic on the same object.
    Ref<Graphic> face;
    /// How far it gives way under a finger; 0 for things that stay where they are.
    float squash = 0.07f;
    /// As on a drum, each finger that comes down presses it anew, whatever rests on it.
    bool takesEachFinger = false;
    /// The tab key stops here.
    bool takesFocus = true;

    /// Interactable, and so are the canvas groups above it.
    bool canBeUsed() const;
    State state() const;
    bool isPressed() const { return pressedBy_ >= 0; }
    bool hasFocus() const;

    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void onClick(PointerEvent& event) override;
    void onHover(bool isOver) override;
    void onLateFrame() override;
    void onDisable() override;

    FIELDS(interactable, colors, face, squash, takesEachFinger, takesFocus)

protected:
    friend class Focus;

    // What the several kinds of control do. All are called only while it can be used.

    virtual void pressed(PointerEvent&) {}
    /// Also when the finger was taken away; then no tap follows.
    virtual void released(PointerEvent&) {}
    /// Tapped, or return or space pressed while it has the keyboard.
    virtual void activated() {}
    /// The keyboard can do something with it.
    virtual bool takesKeys() const { return takesFocus; }
    /// For what the next tap would undo: who double-clicks means it once.
    bool isActivatedAgain();
    virtual void focusChanged(bool /*hasFocus*/) {}
    /// While it has the keyboard. Return and space are a tap, unless the person points.
    virtual void keyPressed(const KeyStroke& stroke);
    /// It has something open that escape closes; the dialog around it stays.
    virtual bool usesEscape() const { return false; }
    virtual void textTyped(const std::string& /*typed*/) {}
    /// It is typed to although it is no field: text comes from the first key on.
    virtual bool takesText() const { return false; }
    /// What an input method is still at, and where its cursor is, in characters.
    virtual void textComposed(const std::string& /*composed*/, int /*cursor*/) {}
    /// Brings its looks to a new state. Override it for looks of your own.
    virtual void showState(State state, bool atOnce);

    Graphic* findFace() const;

private:
    void fade();
    void spring();

    int pressedBy_ = -1;                             // that pointer
    int tappedBy_ = -1;                              // that one's press may turn out to be a tap
    double activatedAt_ = -1e9, disabledAt_ = -1e9;  // seconds of real time; the latest
    bool isHovered_ = false;
    State shown_ = State::Normal;
    bool hasShown_ = false;
    Color fadeFrom_, fadeTo_;
    float fadeTime_ = 0, fadeLength_ = 0;  // seconds
    float depth_ = 0, speed_ = 0;          // how far it is pressed in, from 0 to 1
};

}  // namespace engine
