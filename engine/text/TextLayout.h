#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/text/RichText.h"
#include "engine/text/TextStyle.h"

typedef struct _PangoLayout PangoLayout;
typedef struct _PangoGlyphItem PangoGlyphItem;
typedef struct _PangoLogAttr PangoLogAttr;
typedef struct _cairo_font_face cairo_font_face_t;

namespace engine {

/// A text set in lines within an area, in the space of that area, y up.
///
/// A place in the text is the number of bytes before it in `text()`, the text without mark-up;
/// lines and links count characters.
class TextLayout {
public:
    struct Glyph {
        cairo_font_face_t* face;
        unsigned number;  // in the font
        float size;       // of an em
        Vec2 position;    // on the baseline
        Rect ink;
        int character;
    };
    struct Character {
        int place;
        int line;
        bool isVisible;  // blanks aren't
        Rect box;        // around what is drawn of it
    };
    struct Line {
        int firstCharacter, characterCount;
        int begin, end;  // places, without the break that ends the line
        Rect area;
        float baseline;
    };
    struct Link {
        std::string id;
        int firstCharacter, characterCount;
    };

    TextLayout(const TextStyle& style, const Rect& area);
    ~TextLayout();
    TextLayout(const TextLayout&) = delete;

    const std::string& text() const { return rich_.text; }
    /// As chosen, where the style leaves it open.
    float fontSize() const { return fontSize_; }
    /// Of the block of lines. Never cut: it may be larger than the area.
    Vec2 size() const { return bounds_.size; }
    const Rect& bounds() const { return bounds_; }
    int pageCount() const { return pageCount_; }

    const std::vector<Line>& lines() const { return lines_; }
    const std::vector<Glyph>& glyphs() const { return glyphs_; }
    std::vector<Character> characters() const;
    std::vector<Link> links() const;
    /// Of the mark-up, one for each character; none where the text's own colour counts.
    std::vector<std::optional<Color>> colors() const;

    // For whoever edits the text.

    /// The line that marks a place; without width.
    Rect caret(int place) const;
    /// The nearest place.
    int placeAt(Vec2 point) const;
    /// What lies between two places, a rectangle for each stretch on a line.
    std::vector<Rect> selection(int begin, int end) const;
    /// Where the next or previous character ends, in the order in which the text is read.
    int next(int place) const;
    int previous(int place) const;
    /// One step on the screen, whichever way the text is read.
    int toTheLeft(int place) const { return step(place, -1); }
    int toTheRight(int place) const { return step(place, 1); }
    int lineStart(int place) const;
    int lineEnd(int place) const;

private:
    struct Release {
        void operator()(PangoLayout* layout) const;
    };

    void shape(const TextStyle& style);
    void wrapAt(float width);
    Vec2 measure() const;
    float fittingSize(const TextStyle& style, Vec2 room);
    void readLines();
    void placeIn(const TextStyle& style, const Rect& area);
    float indent(float room) const;
    void turnPage(int page, float height);
    void readGlyphs();
    float readRun(const PangoGlyphItem& run, Vec2 start, float unit);
    int characterAt(int place) const;
    int step(int place, int direction) const;
    int seek(int place, int direction, const std::function<bool(const PangoLogAttr&)>& isWanted) const;
    const Line& lineOf(int place) const;

    RichText rich_;
    std::unique_ptr<PangoLayout, Release> layout_;
    std::vector<int> places_;  // of each character, and the end
    std::vector<Line> lines_;
    std::vector<Glyph> glyphs_;
    float fontSize_ = 0;
    Rect bounds_;
    Vec2 origin_{0};                   // of Pango's layout, whose y runs down
    int shownFrom_ = 0, shownTo_ = 0;  // lines
    int pageCount_ = 1;
};

}  // namespace engine
