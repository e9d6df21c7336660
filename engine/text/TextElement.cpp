/*
 * Turns laid-out text into textured triangles and keeps them until something changes. layout makes
 * the lines anew when style or area differ. drawText settles scale and position in shown_ and
 * nudge_, then has build, colorsOf and addGlyph fill the batches, which read those two, and passes
 * the batches to the painter. Whoever asks for characters() may change single letters, so that
 * marks the triangles as stale.
 */
#include "engine/text/TextElement.h"

#include <algorithm>
#include <cmath>

#include "engine/text/Fonts.h"

namespace engine {

namespace {

// Keeps indices within 16 bits, as 4096 * 4 vertices end at 16383. addGlyph starts a new batch at
// this count, so quadIndices is not asked for more than it has.
constexpr std::size_t quadsAtOnce = 4096;

/// Two triangles for each four vertices.
std::span<const std::uint16_t> quadIndices(std::size_t quads) {
    // Made once and shared by all texts: 0 1 2 0 2 3, then 4 5 6 4 6 7, and so on.
    static const std::vector<std::uint16_t> indices = [] {
        std::vector<std::uint16_t> made;
        for (std::size_t quad = 0; quad < quadsAtOnce; ++quad)
            for (int corner : {0, 1, 2, 0, 2, 3}) made.push_back(std::uint16_t(quad * 4 + corner));
        return made;
    }();
    return {indices.data(), quads * 6};
}

/// What puts the object's origin on a whole pixel, in its own units; nothing where it is turned.
Vec2 nudgeToPixel(const Painter& painter, const Mat4& place, Vec2 pixel) {
    constexpr float roundingError = 1e-3f;
    const Vec2 right = painter.toPixels(Vec3(place[0])), up = painter.toPixels(Vec3(place[1]));
    // Only an upright, unmirrored text can be moved onto the pixel grid.
    if (right.x <= 0 || up.y <= 0 || std::abs(right.y) > roundingError || std::abs(up.x) > roundingError)
        return Vec2(0);
    // The way to the nearest pixel, divided by pixels per unit: from 10.3 at 2 pixels a unit it is
    // -0.15.
    return (glm::round(pixel) - pixel) / Vec2(right.x, up.y);
}

}  // namespace

// From lower left by way of the upper corners to lower right, the order in which addGlyph takes
// its colors.
std::array<Vec2, 4> TextCharacter::corners() const {
    const Vec2 low = box.min, high = box.max();
    return {low, {low.x, high.y}, high, {high.x, low.y}};
}

const TextLayout& TextElement::layout() {
    const Rect area = textArea();
    const TextStyle& style = *this;
    if (!layout_ || area != laidOutArea_ || style != laidOutStyle_) {
        // The old layout is kept until moveCharacters has compared it with the new one.
        const auto before = std::exchange(layout_, std::make_unique<TextLayout>(style, area));
        // Changes are kept by the letters' index, which means nothing in another text.
        if (text != laidOutStyle_.text || isRich != laidOutStyle_.isRich) characters_.clear();
        // Letters exist only after an earlier layout, so `before` isn't null here.
        if (!characters_.empty()) moveCharacters(*before);
        laidOutStyle_ = style;
        laidOutArea_ = area;
        markupColors_ = isRich ? layout_->colors() : std::vector<std::optional<Color>>();
        isStale_ = true;
    }
    return *layout_;
}

std::vector<TextCharacter>& TextElement::characters() {
    layout();
    if (characters_.empty())
        for (auto& character : layout_->characters())
            characters_.push_back({character.place, character.line, character.isVisible, character.box, {}});
    // Set at each call, since the caller may write to the letters. Ask again for each change: one
    // made through a reference kept beyond the next draw would not be noticed.
    isStale_ = true;
    return characters_;
}

/// In another size or place the same text keeps what was changed of its letters.
void TextElement::moveCharacters(const TextLayout& before) {
    const auto old = before.characters(), placed = layout_->characters();
    for (std::size_t i = 0; i < placed.size(); ++i) {
        TextCharacter& character = characters_[i];
        // A letter that the old layout showed but that is hidden now was hidden by someone, and
        // stays so. One that the layout itself hid follows the new layout.
        const bool wasHidden = old[i].isVisible && !character.isVisible;
        character = {placed[i].place, placed[i].line, placed[i].isVisible && !wasHidden, placed[i].box,
                     character.colors};
    }
}

int TextElement::linkAt(Vec2 point) {
    const auto links = layout().links();
    const auto characters = layout().characters();
    for (std::size_t i = 0; i < links.size(); ++i) {
        const int begin = characters[links[i].firstCharacter].place;
        const std::size_t after = std::size_t(links[i].firstCharacter + links[i].characterCount);
        // A link ends where the next character begins, or with the text if none follows:
        // characters 3 to 5 end at the place of character 6.
        const int end = after < characters.size() ? characters[after].place : int(layout_->text().size());
        for (const Rect& area : layout_->selection(begin, end))
            if (area.contains(point)) return int(i);
    }
    return -1;
}

// Measures with a layout of its own, so the one that is shown stays as it is. Without a width
// nothing wraps.
Vec2 TextElement::preferredSize(float width) const {
    TextStyle style = *this;
    style.wraps = wraps && width > 0;
    return TextLayout(style, {{0, 0}, {width, 0}}).size();
}

void TextElement::drawText(Painter& painter, const Mat4& place, const Color& color) {
    const TextLayout& lines = layout();
    const Vec2 reach(lines.fontSize());  // of outlines, shadows and long tails
    const Rect area{lines.bounds().min - reach, lines.size() + 2.f * reach};
    // A rehearsal goes on even out of sight, so that the letters' pictures are made beforehand.
    // Leaving here keeps isStale_ for the next draw.
    if (lines.glyphs().empty() || (!painter.isRehearsal && !painter.sees(place, area))) return;

    Appearance now{.place = place,
                   .pixel = painter.pixelAt(Vec3(place[3])),
                   .pixelsPerUnit = glm::length(painter.toPixels(Vec3(place[1]))),
                   .color = color,
                   .look = *this,
                   .generation = fonts().glyphs.generation()};
    constexpr float largestEm = 512;  // pixels; still larger letters are stretched
    // At a font size of 64 and 10 pixels a unit an em would take 640 pixels, so the scale falls to
    // 512 / 64 = 8.
    now.pixelsPerUnit = std::min(now.pixelsPerUnit, largestEm / lines.fontSize());
    // A scale of zero stands for a text that wasn't drawn yet.
    const bool isFirst = shown_.pixelsPerUnit == 0;
    // shown_ takes on each new place, so the second draw in the same place is the first at rest.
    const bool isAtRest = isFirst || (now.pixel == shown_.pixel && now.place == shown_.place);
    // While a text grows or shrinks its letters are stretched; they are drawn anew once it rests.
    const float stretch = isFirst ? 1 : now.pixelsPerUnit / shown_.pixelsPerUnit;
    // From a scale of 2 to 2.6 the stretch is 1.3 and the old pictures serve on; at 3.2 it is 1.6
    // and they are made anew even in motion.
    if (!isAtRest && stretch > 0.5f && stretch < 1.5f) now.pixelsPerUnit = shown_.pixelsPerUnit;
    // In motion the nudge would make the text hop from pixel to pixel.
    const Vec2 nudge = isAtRest ? nudgeToPixel(painter, place, now.pixel) : Vec2(0);

    // `now` holds the generation from before the building. If the glyph store empties itself
    // meanwhile, the next draw sees another number and builds again.
    if (isStale_ || now != shown_ || nudge != nudge_) {
        shown_ = now;
        nudge_ = nudge;
        batches_.clear();
        vertices_.clear();
        // Later layers cover earlier ones, so the letters come last.
        if (shadowColor.a > 0) build(Layer::Shadow);
        if (outlineWidth > 0) build(Layer::Outline);
        build(Layer::Letters);
        isStale_ = false;
    }
    for (const Batch& batch : batches_)
        painter.triangles(batch.texture, {&vertices_[batch.first], batch.count},
                          quadIndices(batch.count / 4));
}

// As long as nobody has asked for the characters there are none to look at, and all glyphs are
// shown.
void TextElement::build(Layer layer) {
    for (const TextLayout::Glyph& glyph : layout_->glyphs())
        if (characters_.empty() || characters_[glyph.character].isVisible)
            addGlyph(glyph, layer, colorsOf(glyph.character, layer));
}

// The alpha of the whole text multiplies every choice, so all layers fade together: at 0.5 an
// outline of 0.8 is drawn with 0.4. A letter's own colors replace both mark-up and gradient.
CornerColors TextElement::colorsOf(int character, Layer layer) const {
    const float alpha = shown_.color.a;
    auto all = [](Color color) { return CornerColors{color, color, color, color}; };
    if (layer == Layer::Shadow) return all(shadowColor.withAlpha(shadowColor.a * alpha));
    if (layer == Layer::Outline) return all(outlineColor.withAlpha(outlineColor.a * alpha));
    CornerColors colors = all(shown_.color);
    if (!characters_.empty() && characters_[character].colors) {
        colors = *characters_[character].colors;
        for (Color& color : colors) color.a *= alpha;
    } else {
        if (!markupColors_.empty() && markupColors_[character])
            colors = all(markupColors_[character]->withAlpha(markupColors_[character]->a * alpha));
        // The gradient tints whichever color was chosen above, corner by corner.
        if (gradient)
            for (int i = 0; i < 4; ++i) colors[i] = colors[i] * (*gradient)[i];
    }
    return colors;
}

void TextElement::addGlyph(const TextLayout::Glyph& glyph, Layer layer, const CornerColors& colors) {
    // Outline, shadow offset and blur are given in hundredths of the letter's size: at size 50 and
    // scale 2 one hundredth is one pixel.
    const float scale = shown_.pixelsPerUnit, hundredth = glyph.size * scale / 100;
    Vec2 at = glyph.position * scale;
    if (layer == Layer::Shadow) at += shadowOffset * hundredth;
    // On a quarter of a pixel across, and on a whole one upright.
    constexpr float steps = 4;
    // Rounding leaves four shifts for each letter, so the store needs few pictures. 10.3 becomes
    // 10.25, which is pixel 10 and shift 0.25; -0.3 becomes pixel -1 and shift 0.75.
    const float x = std::round(at.x * steps) / steps;
    at = {std::floor(x), std::round(at.y)};

    const float outline = std::round(outlineWidth * hundredth * steps) / steps;
    GlyphKey key{.face = glyph.face, .glyph = glyph.number, .size = glyph.size * scale, .shift = x - at.x};
    // The shadow is as thick as the outlined letter that casts it.
    if (layer != Layer::Letters) key.outline = outline;
    if (layer == Layer::Shadow) key.blur = std::round(shadowBlur * hundredth);
    const GlyphPicture& picture = fonts().glyphs.at(key);
    if (!picture.part.texture) return;

    // A batch has one texture and a limited size. Only the last one is extended, which keeps the
    // drawing order.
    if (batches_.empty() || batches_.back().texture.texture != picture.part.texture ||
        batches_.back().count == quadsAtOnce * 4)
        batches_.push_back({picture.part, vertices_.size(), 0});
    batches_.back().count += 4;
    // The picture counts y downwards and the text upwards, hence the minus: a corner at -20 lies
    // 20 pixels above the line.
    const Vec2 left = at + Vec2(picture.corner.x, -picture.corner.y);
    const Vec2 low = Vec2(left.x, left.y - picture.size.y) / scale;
    const Vec2 high = Vec2(left.x + picture.size.x, left.y) / scale;
    const Vec2 top = picture.part.uv.min, bottom = picture.part.uv.max();
    auto corner = [&](float cornerX, float cornerY, float u, float v, const Color& color) {
        // The vertices already contain the place, so a moved text has to be built again.
        const Vec3 point(shown_.place * glm::vec4(Vec2(cornerX, cornerY) + nudge_, 0, 1));
        vertices_.push_back({point, {u, v}, packed(color)});
    };
    // The picture's top has the smaller v, so the lower corners take bottom.y.
    corner(low.x, low.y, top.x, bottom.y, colors[0]);
    corner(low.x, high.y, top.x, top.y, colors[1]);
    corner(high.x, high.y, bottom.x, top.y, colors[2]);
    corner(high.x, low.y, bottom.x, bottom.y, colors[3]);
}

}  // namespace engine
