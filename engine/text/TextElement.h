#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/graphics/Painter.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextStyle.h"

namespace engine {

/// Of a rectangle: lower left, upper left, upper right, lower right.
using CornerColors = std::array<Color, 4>;

/// A character as it stands, and what may be changed of it until the text changes.
struct TextCharacter {
    int place;  // the bytes before it in the text without mark-up
    int line;
    bool isVisible;                      // blanks aren't; set it to hide a letter
    Rect box;                            // around what is drawn of it, in the text's own space
    std::optional<CornerColors> colors;  // in place of the text's own colour

    /// Lower left, upper left, upper right, lower right.
    std::array<Vec2, 4> corners() const;
};

/// How a text looks beside its letters. Lengths are in hundredths of an em, so that they grow
/// with the letters.
struct TextLook {
    Color outlineColor = Color::white();
    float outlineWidth = 0;
    Color shadowColor = {0, 0, 0, 0};  // clear: there is none
    Vec2 shadowOffset{0, -5};
    float shadowBlur = 8;
    /// Multiplies the colour, for each letter anew.
    std::optional<CornerColors> gradient;

    bool operator==(const TextLook&) const = default;

    FIELDS(outlineColor, outlineWidth, shadowColor, shadowOffset, shadowBlur, gradient)
};

/// What labels on canvases and in the world have in common: `get<TextElement>()` finds either.
/// Change any field at any time; the text is set anew when next it is needed, if it has to be.
class TextElement : public TextStyle, public TextLook {
public:
    virtual ~TextElement() = default;

    void setText(const std::string& newText) { text = newText; }
    /// In its own units, as it would stand with that much room beside; 0: in lines as they are.
    Vec2 preferredSize(float width = 0) const;

    // As the text stands now.

    const TextLayout& layout();
    /// Their colours and visibility may be changed every frame; a new text begins afresh.
    std::vector<TextCharacter>& characters();
    int pageCount() { return layout().pageCount(); }
    /// The number of the link there in `layout().links()`, or -1.
    int linkAt(Vec2 point);

    template <class Self, class Visit>
    static void eachField(Self& self, Visit&& visit) {
        TextStyle::eachField(self, visit);
        TextLook::eachField(self, visit);
    }

protected:
    /// Where the text stands, in the object's own space.
    virtual Rect textArea() const = 0;
    /// `place` takes the object's space to the world.
    void drawText(Painter& painter, const Mat4& place, const Color& color);

private:
    /// All that decides about the vertices.
    struct Appearance {
        Mat4 place{0};
        Vec2 pixel{0};            // where the object's origin is on the screen
        float pixelsPerUnit = 0;  // at which its letters are drawn
        Color color;
        TextLook look;
        int generation = 0;  // of the letters
        bool operator==(const Appearance&) const = default;
    };
    enum class Layer { Shadow, Outline, Letters };
    /// Letters that lie on one texture.
    struct Batch {
        TexturePart texture;
        std::size_t first, count;  // in `vertices_`
    };

    void moveCharacters(const TextLayout& before);
    void build(Layer layer);
    void addGlyph(const TextLayout::Glyph& glyph, Layer layer, const CornerColors& colors);
    CornerColors colorsOf(int character, Layer layer) const;

    std::unique_ptr<TextLayout> layout_;
    TextStyle laidOutStyle_;
    Rect laidOutArea_;
    std::vector<TextCharacter> characters_;           // empty until someone asks
    std::vector<std::optional<Color>> markupColors_;  // empty for a text without mark-up

    Appearance shown_;
    Vec2 nudge_{0};  // puts letters at rest on whole pixels
    std::vector<Batch> batches_;
    std::vector<Vertex> vertices_;
    bool isStale_ = true;  // the batches are
};

}  // namespace engine
