/*
 * Sets a text in lines with Pango at one fixed size, then scales the result into glyphs, lines and
 * boxes within an area whose y runs up. The constructor does this in a strict order: places are
 * counted, the text is shaped, the font size is settled, lines are wrapped, and only then are
 * lines read, placed and turned into glyphs. Pango's layout is kept, and the queries for carets,
 * points and selections go back to it, converting with `origin_` and the ratio of `fontSize_` to
 * `unitsPerEm`. Pango speaks in bytes; `characterAt` leads from bytes to characters and `places_`
 * back.
 */
#include "engine/text/TextLayout.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/text/Characters.h"
#include "engine/text/Fonts.h"

namespace engine {

namespace {

// Every text is set at this size and then scaled, so Pango opens each font once. Without hinting
// letters stand alike at all sizes.
constexpr float em = 64;
// 64 * 1024 = 65536 of Pango's units to an em. Dividing by it gives ems, and times `fontSize_` the
// units of the area.
constexpr float unitsPerEm = em * PANGO_SCALE;

// Fonts leave more room above their capitals than below the baseline. Without that much of it a
// line looks centred, and lines stand close enough to be read as one text.
constexpr float slackAbove = 0.13f;  // ems
// Andika's own measures, the least for other fonts too: so a label's baseline is the same in every script.
constexpr float usualAscent = 1.22f, usualDescent = 0.39f;
constexpr float usualSpacing = 0.92f;

constexpr const char* ownFamilies = "Andika,Noto Sans";
constexpr const char* greekFamily = "Noto Sans";  // Andika has only some of these letters

// Unicode's blocks Greek and Coptic, and Greek Extended; the upper bounds are excluded.
bool isGreek(char32_t character) {
    return (character >= 0x370 && character < 0x400) || (character >= 0x1F00 && character < 0x2000);
}

// Pango tries the families from left to right, so the style's own come first and `ownFamilies`
// fill in what they lack.
std::string familiesOf(const TextStyle& style) {
    std::string families;
    if (style.font)
        for (auto& family : style.font->families()) families += family + ',';
    return families + ownFamilies;
}

// `begin` and `end` are bytes in the text without mark-up, `end` excluded. The list takes over the
// attribute, so nobody else may free it.
void add(PangoAttrList* list, PangoAttribute* attribute, int begin, int end) {
    attribute->start_index = guint(begin);
    attribute->end_index = guint(end);
    pango_attr_list_insert(list, attribute);
}

void addSpan(PangoAttrList* list, const RichText::Span& span, float fontSize) {
    if (span.isBold) add(list, pango_attr_weight_new(PANGO_WEIGHT_BOLD), span.begin, span.end);
    // Sizes in the mark-up are kept relative to the style's size, as everything is set at `em`: 36
    // in a text of 24 becomes 1.5 ems, or 98304 units. So they shrink and grow along when the size
    // is fitted to a box.
    if (span.size)
        add(list, pango_attr_size_new_absolute(int(*span.size / fontSize * unitsPerEm)), span.begin,
            span.end);
    if (span.scale) add(list, pango_attr_scale_new(*span.scale), span.begin, span.end);
}

/// What was measured once may come out a trifle larger the next time.
constexpr float withSlack = 1.001f;

// For lengths that were computed in two ways: a room of 200 still takes 200.2.
bool isWithin(float length, float room) { return length <= room * withSlack; }

/// Calls with each line, its baseline and its area, in Pango's units, y down.
template <class Visit>
void eachLine(PangoLayout* layout, Visit&& visit) {
    PangoLayoutIter* iter = pango_layout_get_iter(layout);
    do {
        PangoLayoutLine* line = pango_layout_iter_get_line_readonly(iter);
        const int baseline = pango_layout_iter_get_baseline(iter);
        PangoRectangle upright, across;  // only the second knows how the line is aligned
        pango_layout_line_get_extents(line, nullptr, &upright);
        pango_layout_iter_get_line_extents(iter, nullptr, &across);
        // An ordinary line gets 1.22 - 0.13 = 1.09 ems above its baseline and 0.39 below, 1.48 in
        // all. Taller fonts or larger spans extend this, smaller ones never reduce it.
        const float ascent = std::max(float(-upright.y), usualAscent * unitsPerEm) - slackAbove * unitsPerEm;
        const float descent = std::max(float(upright.height + upright.y), usualDescent * unitsPerEm);
        visit(line, baseline,
              {{float(across.x), float(baseline) - ascent}, {float(across.width), ascent + descent}});
    } while (pango_layout_iter_next_line(iter));
    pango_layout_iter_free(iter);
}

}  // namespace

// Gives back the one reference that `pango_layout_new` handed to `shape`.
void TextLayout::Release::operator()(PangoLayout* layout) const { g_object_unref(layout); }

TextLayout::TextLayout(const TextStyle& style, const Rect& area) {
    const std::string text = validText(style.text);
    // From here on places count bytes of `rich_.text`, not of the text with its mark-up.
    rich_ = style.isRich ? RichText::read(text) : RichText{text, {}};
    for (std::size_t place = 0; place < rich_.text.size(); nextCharacter(rich_.text, place))
        places_.push_back(int(place));
    // The end counts as a place too, so there is one more than there are characters: "aé" gives 0,
    // 1, 3, and an empty text just 0. `shape` already relies on `back()`.
    places_.push_back(int(rich_.text.size()));

    shape(style);
    fontSize_ = style.fitsBox ? fittingSize(style, area.size) : std::max(style.fontSize, 0.01f);
    // Needed even after `fittingSize`, which leaves the layout wrapped for the last size it tried.
    wrapAt(style.wraps ? area.size.x / fontSize_ : 0);
    // Only a word that is wider than the whole area is broken.
    if (style.wraps && !isWithin(measure().x * fontSize_, area.size.x)) {
        pango_layout_set_wrap(layout_.get(), PANGO_WRAP_WORD_CHAR);
        wrapAt(area.size.x * withSlack / fontSize_);
    }
    readLines();
    placeIn(style, area);
    readGlyphs();
}

TextLayout::~TextLayout() = default;

void TextLayout::shape(const TextStyle& style) {
    // The layout starts without a width, so until `wrapAt` is called lines end only at the breaks
    // in the text. `fittingSize` measures it like that when the style doesn't wrap.
    PangoLayout* layout = pango_layout_new(fonts().context(style.isRightToLeft));
    layout_.reset(layout);
    PangoFontDescription* font = pango_font_description_new();
    pango_font_description_set_family(font, familiesOf(style).c_str());
    pango_font_description_set_absolute_size(font, unitsPerEm);
    if (style.isBold) pango_font_description_set_weight(font, PANGO_WEIGHT_BOLD);
    pango_layout_set_font_description(layout, font);
    pango_font_description_free(font);
    pango_layout_set_text(layout, rich_.text.c_str(), int(rich_.text.size()));
    pango_layout_set_line_spacing(layout, style.lineSpacing * usualSpacing);

    PangoAttrList* attributes = pango_attr_list_new();
    // "fi" drawn as one would be hard to read for beginners, and can't be coloured letter by letter.
    add(attributes, pango_attr_font_features_new("liga=0, clig=0"), 0, places_.back());
    for (auto& span : rich_.spans) addSpan(attributes, span, style.fontSize);
    if (style.characterSpacing != 0)
        add(attributes, pango_attr_letter_spacing_new(int(style.characterSpacing / 100 * unitsPerEm)), 0,
            places_.back());
    // Applies only if the style brings no font, since a chosen font is to be used for Greek as
    // well. `place` is a copy because `nextCharacter` moves it on.
    for (std::size_t i = 0; i + 1 < places_.size() && !style.font; ++i) {
        std::size_t place = std::size_t(places_[i]);
        if (isGreek(nextCharacter(rich_.text, place)))
            add(attributes, pango_attr_family_new(greekFamily), places_[i], places_[i + 1]);
    }
    pango_layout_set_attributes(layout, attributes);
    // The layout holds its own reference to the list.
    pango_attr_list_unref(attributes);

    // By itself Pango turns a paragraph as its first letters ask, and its alignment with it.
    pango_layout_set_auto_dir(layout, !style.isRightToLeft);
    // In a right-to-left style the sides are exchanged: `Right` then stays with Pango's default,
    // the left edge, and what is neither `Center` nor `Right` goes to the right one.
    if (style.horizontal == HorizontalAlign::Center)
        pango_layout_set_alignment(layout, PANGO_ALIGN_CENTER);
    else if ((style.horizontal == HorizontalAlign::Right) != style.isRightToLeft)
        pango_layout_set_alignment(layout, PANGO_ALIGN_RIGHT);
}

/// In ems; 0 leaves lines as long as they are.
void TextLayout::wrapAt(float width) {
    // The cap keeps the product within an int: 1e4 ems are 655,360,000 units. Pango takes -1 as no
    // width at all.
    pango_layout_set_width(layout_.get(), width > 0 ? int(std::min(width, 1e4f) * unitsPerEm) : -1);
}

/// The whole block in ems.
Vec2 TextLayout::measure() const {
    float width = 0, bottom = 0;
    std::optional<float> top;
    eachLine(layout_.get(), [&](PangoLayoutLine*, int, const Rect& area) {
        width = std::max(width, area.size.x);
        if (!top) top = area.min.y;
        bottom = area.max().y;
    });
    return Vec2(width, bottom - *top) / unitsPerEm;
}

// Gives a size between the style's smallest and largest. If even the smallest is too large for the
// room it is returned all the same, and the text overflows.
float TextLayout::fittingSize(const TextStyle& style, Vec2 room) {
    const float least = std::max(style.smallestSize, 0.01f), most = std::max(style.largestSize, least);
    if (!style.wraps) {
        // Without wrapping the block only scales, so one division is enough: 10 by 1.48 ems in a
        // room of 200 by 50 give min(20, 33.8) = 20. The lower limit avoids dividing by the zero
        // width of an empty text.
        const Vec2 size = glm::max(measure(), Vec2(1e-3f));
        return std::clamp(std::min(room.x / size.x, room.y / size.y), least, most);
    }
    // Wrapping changes with the size, so each size has to be tried. Words aren't broken yet at
    // this point, so one that is too wide makes the size fail; the constructor breaks words only
    // if the settled size still leaves one too wide.
    auto fits = [&](float size) {
        wrapAt(room.x / size);
        const Vec2 block = measure() * size;
        return isWithin(block.x, room.x) && isWithin(block.y, room.y);
    };
    if (fits(most)) return most;
    // Halves the range until it is within a hundredth of `most`: from 10 to 40 takes seven steps.
    // `fitting` is either `least` or a size that has passed, so the result never comes from a
    // failed try.
    float fitting = least, tooLarge = most;
    while (tooLarge - fitting > 0.01f * most) {
        const float middle = (fitting + tooLarge) / 2;
        (fits(middle) ? fitting : tooLarge) = middle;
    }
    return fitting;
}

void TextLayout::readLines() {
    eachLine(layout_.get(), [&](PangoLayoutLine* line, int baseline, const Rect& area) {
        const int begin = line->start_index, end = begin + line->length, first = characterAt(begin);
        // Still in Pango's units and y down; `placeIn` moves them.
        lines_.push_back({first, characterAt(end) - first, begin, end, area, float(baseline)});
    });
}

/// Which lines are shown, and where the block stands.
void TextLayout::placeIn(const TextStyle& style, const Rect& area) {
    // Area units for each of Pango's units. The lines are still in the latter until the loop
    // below, so heights are divided by it to compare and multiplied to place.
    const float unit = fontSize_ / unitsPerEm;
    shownTo_ = int(lines_.size());
    if (style.page > 0) turnPage(style.page, area.size.y / unit);

    // Pango gives one line even for an empty text, and each page holds at least one, so both
    // indices exist.
    const float top = lines_[shownFrom_].area.min.y, bottom = lines_[shownTo_ - 1].area.max().y;
    // Negative if the block is taller than the area: it then sticks out below, on both sides or
    // above, depending on the alignment.
    const float spare = area.size.y - (bottom - top) * unit;
    const float above = style.vertical == VerticalAlign::Top      ? 0
                        : style.vertical == VerticalAlign::Middle ? spare / 2
                                                                  : spare;
    // Puts the top of the first shown line `above` below the area's upper edge, whatever pages
    // come before it. `indent` has to be called before the loop, as it expects widths in Pango's
    // units.
    origin_ = {area.min.x + indent(area.size.x), area.max().y - above + top * unit};

    // Lines of other pages are converted too, since carets and selections ask for them; they come
    // to lie above or below the shown ones.
    for (Line& line : lines_) {
        line.baseline = origin_.y - line.baseline * unit;
        const Vec2 size = line.area.size * unit;
        line.area = {{origin_.x + line.area.min.x * unit, origin_.y - line.area.min.y * unit - size.y}, size};
    }
    bounds_ = lines_[shownFrom_].area;
    for (int i = shownFrom_ + 1; i < shownTo_; ++i) {
        const Rect& line = lines_[i].area;
        const Vec2 low = glm::min(bounds_.min, line.min), high = glm::max(bounds_.max(), line.max());
        bounds_ = {low, high - low};
    }
}

/// Pango aligns within the width it was given; without one the block itself has to be aligned.
float TextLayout::indent(float room) const {
    PangoLayout* layout = layout_.get();
    if (pango_layout_get_width(layout) >= 0) return 0;
    float width = 0;
    for (const Line& line : lines_) width = std::max(width, line.area.size.x);
    const float spare = room - width * fontSize_ / unitsPerEm;
    const PangoAlignment alignment = pango_layout_get_alignment(layout);
    if (alignment == PANGO_ALIGN_CENTER) return spare / 2;
    // With automatic direction Pango exchanges left and right for a text that begins right to
    // left, so the block has to follow.
    const bool isTurned =
        pango_layout_get_auto_dir(layout) && pango_layout_get_direction(layout, 0) == PANGO_DIRECTION_RTL;
    return (alignment == PANGO_ALIGN_RIGHT) != isTurned ? spare : 0;
}

void TextLayout::turnPage(int page, float height) {
    // A line higher than the page still gets one to itself, because a page is only ended after its
    // first line.
    std::vector<int> starts{0};
    for (int i = 0; i < int(lines_.size()); ++i)
        if (i > starts.back() && lines_[i].area.max().y - lines_[starts.back()].area.min.y > height)
            starts.push_back(i);
    pageCount_ = int(starts.size());
    // Closes the last page, so that `starts[page]` exists for it; added after counting, as it is
    // no page.
    starts.push_back(int(lines_.size()));
    page = std::min(page, pageCount_);
    shownFrom_ = starts[page - 1];
    shownTo_ = starts[page];
}

void TextLayout::readGlyphs() {
    const float unit = fontSize_ / unitsPerEm;
    int lineNumber = 0;
    // Visits the lines in the same order as `readLines`, so the number fits `lines_`. Glyphs are
    // read for the shown page alone.
    eachLine(layout_.get(), [&](PangoLayoutLine* line, int, const Rect&) {
        const int number = lineNumber++;
        if (number < shownFrom_ || number >= shownTo_) return;
        float x = lines_[number].area.min.x;
        for (GSList* node = line->runs; node; node = node->next) {
            const auto* run = static_cast<PangoLayoutRun*>(node->data);
            x = readRun(*run, {x, lines_[number].baseline}, unit);
        }
    });
}

/// Gives where the next run begins.
float TextLayout::readRun(const PangoGlyphItem& run, Vec2 start, float unit) {
    PangoFont* font = run.item->analysis.font;
    PangoFontDescription* description = pango_font_describe_with_absolute_size(font);
    // Asked of the font itself, since spans may have changed it: 98304 units in a text of 24 give
    // 36.
    const float size = float(pango_font_description_get_size(description)) * unit;
    pango_font_description_free(description);
    for (int i = 0; i < run.glyphs->num_glyphs; ++i) {
        const PangoGlyphInfo& info = run.glyphs->glyphs[i];
        // Pango's empty glyphs and its marks for missing characters aren't drawn, but their width
        // below still moves what follows.
        if (info.glyph != PANGO_GLYPH_EMPTY && !(info.glyph & PANGO_GLYPH_UNKNOWN_FLAG)) {
            const Vec2 at = start + Vec2(info.geometry.x_offset, -info.geometry.y_offset) * unit;
            PangoRectangle ink;
            pango_font_get_glyph_extents(font, info.glyph, &ink, nullptr);
            // Pango's `ink.y` is the upper edge, y down. An ink from -40 with a height of 50
            // reaches 10 below the baseline, so the lower corner is at -10.
            const Rect box{at + Vec2(ink.x, -ink.y - ink.height) * unit, Vec2(ink.width, ink.height) * unit};
            glyphs_.push_back({fonts().faceOf(font), info.glyph, size, at, box,
                               characterAt(run.item->offset + run.glyphs->log_clusters[i])});
        }
        start.x += float(info.geometry.width) * unit;
    }
    return start.x;
}

// A place inside a character counts as the next one: with places 0, 1, 3 both 2 and 3 give 2, the
// end.
int TextLayout::characterAt(int place) const {
    return int(std::lower_bound(places_.begin(), places_.end(), place) - places_.begin());
}

std::vector<TextLayout::Character> TextLayout::characters() const {
    std::vector<Character> characters(places_.size() - 1);
    for (int number = 0; number < int(lines_.size()); ++number) {
        const Line& line = lines_[number];
        for (int i = line.firstCharacter; i < line.firstCharacter + line.characterCount; ++i)
            characters[i] = {places_[i], number, false, {{0, line.baseline}, {0, 0}}};
    }
    // Only shown lines have glyphs, so characters on other pages stay invisible. A character drawn
    // with several glyphs gets a box around them all.
    for (const Glyph& glyph : glyphs_) {
        if (glyph.ink.size.x <= 0) continue;
        Character& character = characters[glyph.character];
        const Vec2 low = glyph.ink.min, high = glyph.ink.max();
        const Rect box = character.box;
        // The first glyph replaces the empty box at x = 0; merging with it would stretch the box
        // to there.
        const bool isFirst = !std::exchange(character.isVisible, true);
        const Vec2 min = isFirst ? low : glm::min(low, box.min),
                   max = isFirst ? high : glm::max(high, box.max());
        character.box = {min, max - min};
    }
    return characters;
}

std::vector<TextLayout::Link> TextLayout::links() const {
    std::vector<Link> links;
    for (auto& span : rich_.spans)
        if (span.link) {
            const int first = characterAt(span.begin);
            links.push_back({*span.link, first, characterAt(span.end) - first});
        }
    return links;
}

std::vector<std::optional<Color>> TextLayout::colors() const {
    std::vector<std::optional<Color>> colors(places_.size() - 1);
    // Where spans overlap, the later one in the list wins.
    for (auto& span : rich_.spans)
        if (span.color)
            std::fill(colors.begin() + characterAt(span.begin), colors.begin() + characterAt(span.end),
                      span.color);
    return colors;
}

Rect TextLayout::caret(int place) const {
    PangoRectangle strong;
    pango_layout_get_cursor_pos(layout_.get(), place, &strong, nullptr);
    // The height comes from the text's size, not from the letters there: at 20 the caret reaches
    // from 5.4 below the baseline to 18.6 above.
    const float x = origin_.x + float(strong.x) * fontSize_ / unitsPerEm;
    return {{x, lineOf(place).baseline - 0.27f * fontSize_}, {0, 1.2f * fontSize_}};
}

int TextLayout::placeAt(Vec2 point) const {
    // Undoes `placeIn`: back to Pango's units, with y turned down again.
    const Vec2 at = (point - origin_) * (unitsPerEm / fontSize_);
    int place = 0, trailing = 0;
    pango_layout_xy_to_index(layout_.get(), int(at.x), int(-at.y), &place, &trailing);
    // `trailing` is 0 on the leading half of a letter, otherwise the number of characters to pass.
    // On the far half of the é in "aé" place 1 becomes 3.
    return places_[std::min(characterAt(place) + trailing, int(places_.size()) - 1)];
}

std::vector<Rect> TextLayout::selection(int begin, int end) const {
    const float unit = fontSize_ / unitsPerEm;
    std::vector<Rect> areas;
    std::size_t number = 0;
    eachLine(layout_.get(), [&](PangoLayoutLine* line, int, const Rect&) {
        const Line& own = lines_[number++];
        // Cut to the line, as Pango would otherwise extend the range to the edge of the layout.
        const int from = std::max(begin, own.begin), to = std::min(end, own.end);
        if (from >= to) return;
        int* ranges = nullptr;
        int count = 0;
        // Where scripts of both directions meet, one stretch of text may give several ranges, each
        // a pair of left and right. The array belongs to the caller.
        pango_layout_line_get_x_ranges(line, from, to, &ranges, &count);
        for (int i = 0; i < count; ++i)
            areas.push_back({{origin_.x + float(ranges[2 * i]) * unit, own.area.min.y},
                             {float(ranges[2 * i + 1] - ranges[2 * i]) * unit, own.area.size.y}});
        g_free(ranges);
    });
    return areas;
}

int TextLayout::step(int place, int direction) const {
    int next = 0, trailing = 0;
    pango_layout_move_cursor_visually(layout_.get(), true, place, 0, direction, &next, &trailing);
    // Pango reports -1 before the start and the largest int behind the end.
    if (next < 0 || next > places_.back()) return place;  // off either end
    return places_[std::min(characterAt(next) + trailing, int(places_.size()) - 1)];
}

// Pango has one attribute for each character and one for the end, so its indices match `places_`.
// The search stops at either end of the text even if nothing wanted is there.
int TextLayout::seek(int place, int direction,
                     const std::function<bool(const PangoLogAttr&)>& isWanted) const {
    int count = 0;
    const PangoLogAttr* attributes = pango_layout_get_log_attrs_readonly(layout_.get(), &count);
    int character = characterAt(place) + direction;
    while (character > 0 && character < count - 1 && !isWanted(attributes[character])) character += direction;
    return places_[std::clamp(character, 0, count - 1)];
}

int TextLayout::next(int place) const {
    // Skips the inside of what is read as one letter: from 0, an "e" with a separate combining
    // accent leads to 3, not to 1.
    return seek(place, 1, [](auto& at) { return at.is_cursor_position; });
}
int TextLayout::previous(int place) const {
    return seek(place, -1, [](auto& at) { return at.is_cursor_position; });
}

// Searches from the end, so a place where one line ends and the next begins belongs to the later
// line.
const TextLayout::Line& TextLayout::lineOf(int place) const {
    for (std::size_t i = lines_.size(); i-- > 1;)
        if (lines_[i].begin <= place) return lines_[i];
    return lines_.front();
}

int TextLayout::lineStart(int place) const { return lineOf(place).begin; }

int TextLayout::lineEnd(int place) const {
    const Line& line = lineOf(place);
    const bool isWrapped = &line != &lines_.back() && (&line)[1].begin == line.end;
    return isWrapped ? previous(line.end) : line.end;  // behind its last blank is the next line
}

}  // namespace engine
