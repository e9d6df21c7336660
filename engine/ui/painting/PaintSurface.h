#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "engine/graphics/Picture.h"
#include "engine/input/ForEachFinger.h"
#include "engine/ui/Graphic.h"

namespace engine {

struct Brush {
    float size = 24;  // across, in pixels of the surface
    Color color = Color::black();

    FIELDS(size, color)
};

/// White paper that fills its box, on which fingers paint. Each finger's line is a step of its own, and can
/// be undone once the finger has lifted; what the others are still painting stays.
class PaintSurface : public Graphic, public ForEachFinger {
public:
    Vec2 resolution{1920, 1080};  // in pixels; set before it is created
    Brush brush;
    Event<> onStrokeBegan;
    Event<> onStepFinished;  // something was painted, undone or cleared

    /// Lines to colour in: they stay above the paint. What is there already may have been kept with them, and
    /// loses them.
    void setOutline(const Picture& lines);
    /// Goes on from an earlier picture, which is fitted into the middle. That can't be undone.
    void beginWith(const Picture& earlier);

    /// A new sheet. One step, like any other, which takes along what is still being painted.
    void clear();
    bool isBlank();
    /// Whether anything was done to it, which may be undone by now.
    bool isTouched() const { return isTouched_ || !lines_.empty(); }

    bool canUndo() const { return !history_.empty(); }
    void undo();
    /// All that is painted, without the outline.
    Bitmap paint() { return paintIn(whole()); }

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
    /// What a finger is painting, on a transparent sheet of its own. The brush is the one that it began with.
    struct Line {
        Vec2 end{0};
        Brush brush;
        Region region;
        Bitmap paint;  // none before it has painted
    };
    /// What was there before a step. Paint is flat, so this takes a small part of the room that pixels do,
    /// and undo reaches far back.
    struct Patch {
        struct Run {
            std::uint32_t pixel, length;
        };

        Region region;
        std::vector<Run> runs;  // row by row

        Patch(const Bitmap& from, const Region& part);
        void paste(Bitmap& onto) const;
    };

    static Bitmap cut(const Bitmap& from, const Region& region);

    void paintOverOutline();
    Region whole() const { return {0, 0, paint_.width, paint_.height}; }
    Vec2 pixelUnder(const PointerEvent& event, Vec2 place) const;
    void paintOn(Line& line, Vec2 to);
    void finish(Line& line);
    Bitmap paintIn(const Region& region);
    void remember(const Region& region);
    void noteStep(const Region& region);
    void upload();

    Bitmap paint_;               // all that is finished
    std::map<int, Line> lines_;  // what isn't lies above it, by its pointer
    Bitmap outline_;
    Region unshown_;
    std::deque<Patch> history_;
    bool isTouched_ = false;
    std::shared_ptr<Texture> texture_;
    std::shared_ptr<Picture> picture_;
};

}  // namespace engine
