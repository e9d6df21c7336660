#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>

#include "engine/core/Event.h"
#include "engine/graphics/Picture.h"
#include "engine/ui/Graphic.h"

namespace engine {

struct Brush {
    float size = 24;  // across, in pixels of the surface
    Color color = Color::black();

    FIELDS(size, color)
};

/// White paper that fills its box, on which fingers paint. All that is painted until one of them lifts is one
/// step to undo, whatever the others do.
class PaintSurface : public Graphic {
public:
    Vec2 resolution{1920, 1080};  // in pixels; set before it is created
    Brush brush;
    Event<> onStrokeBegan;
    Event<> onStepFinished;  // something was painted, undone or cleared

    /// Lines to colour in: they stay above the paint.
    void setOutline(const Picture& lines);
    /// Goes on from an earlier picture, which is fitted into the middle. That can't be undone.
    void beginWith(const Picture& earlier);
    /// A new sheet, from which the first `undo` leads back to that picture.
    void beginAfter(const Picture& earlier);

    /// A new sheet. One step, like any other.
    void clear();
    bool isBlank() const;
    /// By the child, since it was created.
    bool isChanged() const { return isChanged_ || !stepRegion_.isEmpty(); }

    bool canUndo() const { return !history_.empty(); }
    void undo();
    /// Without the outline.
    const Bitmap& paint() const { return paint_; }

    void onCreate() override;
    void onPointerDown(PointerEvent& event) override;
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void draw(Painter& painter) override;

    MORE_FIELDS(Graphic, resolution, brush, onStrokeBegan, onStepFinished)

private:
    /// Whole pixels from the upper left corner; `right` and `bottom` are outside.
    struct Region {
        int left = 0, top = 0, right = 0, bottom = 0;

        bool isEmpty() const { return left >= right || top >= bottom; }
        void enclose(const Region& other);
    };
    /// What was there before a step.
    struct Patch {
        Region region;
        Bitmap pixels;
    };

    static Bitmap cut(const Bitmap& from, const Region& region);
    static void paste(const Bitmap& part, const Region& region, Bitmap& onto);

    Region whole() const { return {0, 0, paint_.width, paint_.height}; }
    Vec2 pixelUnder(const PointerEvent& event) const;
    void paintLine(Vec2 from, Vec2 to);
    void finishStep();
    void upload();

    Bitmap paint_, settled_;  // now, and before the step that is under way
    Bitmap outline_;
    bool isChanged_ = false;
    std::map<int, Vec2> fingers_;  // where each was last
    Region stepRegion_, unshown_;
    std::deque<Patch> history_;
    std::shared_ptr<Texture> texture_;
    std::shared_ptr<Picture> picture_;
};

}  // namespace engine
