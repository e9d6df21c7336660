#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/debug/DebugOption.h"
#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"

namespace engine {

/// Options for developers, over every scene. Pinned categories stand in the lower left corner, the first
/// one lowest; a tap on a heading opens or closes the panel, which has them all. A profiler and the log
/// can be docked at the top. While nothing of this shows, it has no objects.
class DebugConsole : public Component {
public:
    bool isProfilerDocked = false, isLogDocked = false;

    void addCategory(std::string name, std::vector<DebugOption> options);
    void pin(const std::string& category, bool isPinned = true);
    void unpinAll();
    const std::vector<std::string>& pinned() const { return pinned_; }
    void showPanel(bool isVisible);
    float scale() const { return scale_; }
    /// Only as far as the way to undo it stays on the screen.
    void setScale(float scale);

    void onFrame() override;

private:
    struct Category {
        std::string name;
        std::vector<DebugOption> options;
    };
    struct Field {
        DebugOption option;
        Ref<RoundedBox> face;
        Ref<Label> label;
    };

    void build();
    /// Returns how many rows it takes.
    int addRows(const Category& category, int lowestRow);
    void addField(const DebugOption& option, const Rect& place);
    void dock(Ref<SceneObject>& window, bool isDocked, const std::string& name, const Rect& place);
    void updateProfiler();
    void updateLog();

    std::vector<Category> categories_;
    std::vector<std::string> pinned_;
    bool isPanelVisible_ = false, isStale_ = false;
    float scale_ = 1;

    Ref<SceneObject> options_, profiler_, log_;
    std::vector<Field> fields_;
    std::deque<float> frameTimes_;
    std::deque<std::string> logLines_;
};

}  // namespace engine
