#pragma once

#include <string>

#include "engine/input/Collider.h"
#include "notation/addons/NodeText.h"
#include "notation/addons/NoteHider.h"
#include "notation/addons/NoteHighlighter.h"
#include "notation/addons/NoteLength.h"
#include "notation/nodes/ITimeNode.h"
#include "notation/nodes/NodeBase.h"
#include "shared/IPauseAfter.h"
#include "shared/IPauseBefore.h"

namespace Kelvaro::Notation {

/// A note or a rest: when it is, and the add-ons that it shows.
class NoteBase : public NodeBase,
                 public ITimeNode,
                 public SharedInterfaces::IPauseBefore,
                 public SharedInterfaces::IPauseAfter {
public:
    static constexpr Color ORANGE_COLOR{1, 128 / 255.f, 0, 1};

    // Linking sets these. Times are milliseconds at 120 quarter notes a minute.
    int timeOn = -1, timeOff = -1;
    Ticks ticksOn = 0, ticksOff = 0;
    int adjTimeOn = 0, adjTimeOff = 0;  // the page's times, and the length of the measures before
    // As the page has them.
    double qstamp_on = 0, qstamp_off = 0;  // quarter notes
    int rawTimeOn = -1, rawTimeOff = -1;

    bool autoCreateBoundsCollider = false;
    bool changeScaleOnHighlight = false;
    float customScale = 1;

    void SetNode(const Node& node) override;

    int duration() const { return timeOff - timeOn; }
    float absoluteTime() const override { return float(timeOn); }
    Ticks absoluteTicks() const override { return ticksOn; }
    Node* node() const override { return NodeBase::node(); }

    bool pauseBefore() const override { return pauseBefore_; }
    void setPauseBefore(bool pauses) override { pauseBefore_ = pauses; }
    bool pauseAfter() const override { return pauseAfter_; }
    void setPauseAfter(bool pauses) override { pauseAfter_ = pauses; }

    // Against the controller's position.

    int getCurrentTime() const;
    double getCurrentTicks() const;
    /// The song plays or pauses.
    bool isPlaying() const;
    bool isDonePlaying() const { return getCurrentTime() >= timeOff; }
    bool isPendingPlaying() const { return getCurrentTime() < timeOn; }
    int msToPlaying() const { return timeOn - getCurrentTime(); }
    bool isCurrentlyPlaying() const { return !isPendingPlaying() && !isDonePlaying() && isPlaying(); }
    bool isSelected() const { return isSelected_; }
    void setSelected(bool isOn) { isSelected_ = isOn; }
    virtual Color getNoteColor() = 0;
    Color getRenderColor() override { return invisible ? InvisibleColor : getNoteColor(); }

    // Add-ons: each is a child object, there only while it is switched on.

    bool highlight() const { return bool(highlighter_); }
    void setHighlight(bool isOn);
    NoteHighlighter* highlighter() const { return highlighter_.get(); }
    const Color& highlightColor() const { return highlightColor_; }
    void setHighlightColor(const Color& tint);

    bool hide() const { return bool(hider_); }
    void setHide(bool isOn);
    NoteHider& hider();

    bool showLength() const { return bool(noteLength_); }
    void setShowLength(bool isOn);
    NoteLength& noteLength();

    bool showText() const { return bool(nodeText_); }
    void setShowText(bool isOn);
    NodeText& nodeText();
    /// Shown in place of the note's name, unless it is empty.
    const std::string& customNodeText() const { return customNodeText_; }
    void setCustomNodeText(const std::string& text);

    // Size.

    engine::BoxCollider* boundsCollider();
    engine::BoxCollider& CreateBoundsCollider();
    /// Of its collider; zero without one.
    Bounds worldBounds() const { return boundsCollider_ ? boundsCollider_->worldBounds() : Bounds(); }
    /// About its head.
    void ChangeScale(float scale);
    void ResetScale() { ChangeScale(1); }

    MORE_FIELDS(NodeBase, timeOn, timeOff, ticksOn, ticksOff, qstamp_on, qstamp_off, autoCreateBoundsCollider,
                changeScaleOnHighlight, customScale)

protected:
    bool isSelected_ = false;

private:
    bool pauseBefore_ = false, pauseAfter_ = false;
    Color highlightColor_;
    std::string customNodeText_;
    Ref<NoteHighlighter> highlighter_;
    Ref<NoteHider> hider_;
    Ref<NoteLength> noteLength_;
    Ref<NodeText> nodeText_;
    Ref<engine::BoxCollider> boundsCollider_;
};

}  // namespace Kelvaro::Notation
