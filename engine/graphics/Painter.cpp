/*
 * Records triangles and hands them to OpenGL in as few calls as the order allows. `begin` sets the
 * view, `triangles` and `quad` add to batches that share one list of vertices, and `end` uploads
 * it all, paints into the bound framebuffer and empties the recording. Given `Changes`, `end`
 * paints only the areas whose marks differ from the last frame. Colours are multiplied by their
 * alpha from `packed` on, and the blending counts on that. The view has to be without perspective,
 * as nothing here divides by w.
 */
#include "engine/graphics/Painter.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <stdexcept>
#include <string>

namespace engine {

namespace {

// Positions arrive in world space, so one view serves every batch. The locations 0 to 2 must match
// the `attribute` calls in the constructor.
constexpr const char* vertexShader = R"(#version 300 es
uniform mat4 view;
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
out vec2 vertexUv;
out vec4 vertexColor;
void main() {
    gl_Position = view * vec4(position, 1.0);
    vertexUv = uv;
    vertexColor = color;
})";

constexpr const char* plainShader = R"(#version 300 es
precision highp float;
uniform sampler2D picture;
in vec2 vertexUv;
in vec4 vertexColor;
out vec4 color;
void main() {
    color = texture(picture, vertexUv) * vertexColor;
})";

// `outside` is the distance in pixels to the edge of a rounded rectangle, negative within. With
// half sizes 50 and 30 and radius 10, the point (50, 0) gives `beyond` = (10, -20) and a distance
// of 10 - 10 = 0, so it is half seen; a pixel further out it is gone. The y of `point` is turned
// over because the rows of a picture run downwards.
constexpr const char* clippedShader = R"(#version 300 es
precision highp float;
uniform sampler2D picture;
uniform sampler2D shapePicture;
uniform mat3x2 toShape;
uniform vec4 shape;    // half the size, the radius of the corners, whether there is a picture
uniform vec4 shapeUv;  // upper left corner and size
in vec2 vertexUv;
in vec4 vertexColor;
out vec4 color;
void main() {
    vec2 point = toShape * vec3(gl_FragCoord.xy, 1.0);
    vec2 beyond = abs(point) - shape.xy + shape.z;
    float outside = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - shape.z;
    float seen = clamp(0.5 - outside, 0.0, 1.0);
    if (shape.w > 0.0) {
        vec2 share = clamp(vec2(point.x, -point.y) / shape.xy * 0.5 + 0.5, 0.0, 1.0);
        seen *= texture(shapePicture, shapeUv.xy + share * shapeUv.zw).a;
    }
    color = texture(picture, vertexUv) * vertexColor * seen;
})";

GLuint compile(GLenum kind, const char* source) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint works = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &works);
    if (!works) {
        char text[1024] = {};
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        throw std::runtime_error(std::string("a shader doesn't compile: ") + text);
    }
    return shader;
}

void scissor(Vec2 low, Vec2 high) {
    low = glm::floor(low + 0.5f);
    const Vec2 size = glm::max(glm::floor(high + 0.5f) - low, Vec2(0));
    glScissor(GLint(low.x), GLint(low.y), GLsizei(size.x), GLsizei(size.y));
}

// Starts from the texture's revision, so a shape that was redrawn in place counts as a change too.
Changes::Mark markOf(const Clip& clip) {
    Changes::Mark mark = clip.picture.texture ? clip.picture.texture->revision() : clip.hasShape;
    const auto add = [&](const auto&... values) {
        ((mark = Changes::mix(mark, &values, sizeof values)), ...);
    };
    add(clip.area, clip.toShape, clip.halfSize, clip.cornerRadius, clip.picture.uv);
    return mark;
}

}  // namespace

// Red is in the lowest byte, so in little-endian memory the bytes lie as r, g, b, a, which is how
// the vertex attribute reads them. Half-transparent red has about the same value in red and alpha.
std::uint32_t packed(const Color& color) {
    auto byte = [](float share) { return std::uint32_t(colorByte(share)); };
    return byte(color.r * color.a) | byte(color.g * color.a) << 8 | byte(color.b * color.a) << 16 |
           byte(color.a) << 24;
}

void Painter::Program::build(const char* fragmentShader) {
    id = glCreateProgram();
    for (GLuint shader :
         {compile(GL_VERTEX_SHADER, vertexShader), compile(GL_FRAGMENT_SHADER, fragmentShader)}) {
        glAttachShader(id, shader);
        // Only marks the shader for deletion: it lives on as long as the program it is attached
        // to.
        glDeleteShader(shader);
    }
    glLinkProgram(id);
    // The plain shader has none of the three shape uniforms, so their locations are -1 there.
    // `use` sets them for the clipped one alone.
    view = glGetUniformLocation(id, "view");
    toShape = glGetUniformLocation(id, "toShape");
    shape = glGetUniformLocation(id, "shape");
    shapeUv = glGetUniformLocation(id, "shapeUv");
    glUseProgram(id);
    // The shape is read from texture unit 1. `picture` is never set and so stays at unit 0, where
    // `paint` binds.
    glUniform1i(glGetUniformLocation(id, "shapePicture"), 1);
}

Painter::Painter(TextureAtlas& atlas) : corners_(atlas) {
    plain_.build(plainShader);
    clipped_.build(clippedShader);

    glGenVertexArrays(1, &vertexArray_);
    // The vertex array remembers the attributes and the index buffer bound below, so `upload` only
    // has to bind it again.
    glBindVertexArray(vertexArray_);
    glGenBuffers(1, &vertexBuffer_);
    glGenBuffers(1, &indexBuffer_);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
    // Colours come as bytes and are scaled to 0 to 1; the floats are taken as they are.
    auto attribute = [](GLuint index, GLint size, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, offsetof(Vertex, position));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));

    // Stands in where there is no picture: white times the vertex colour is that colour, so plain
    // areas need no shader of their own.
    Bitmap white(1, 1);
    white.pixels = {255, 255, 255, 255};
    white_ = std::make_shared<Texture>(white);
    // Goes to whichever texture is bound, and so counts on `Texture` leaving the new one bound.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);  // cheaper on large areas
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

Painter::~Painter() {
    glDeleteBuffers(1, &vertexBuffer_);
    glDeleteBuffers(1, &indexBuffer_);
    glDeleteVertexArrays(1, &vertexArray_);
    glDeleteProgram(plain_.id);
    glDeleteProgram(clipped_.id);
}

void Painter::begin(const Mat4& viewProjection, Vec2 pixels, Vec2 corner) {
    view_ = viewProjection;
    viewPixels_ = pixels;
    viewCorner_ = corner;
    // glm stores columns, so the matrix is turned to get at the rows for x and y. The view is 2
    // wide, hence the half: if 10 units fill 800 pixels, the row holds 0.2, and 0.2 * 800 * 0.5
    // makes 80 pixels per unit.
    const Mat4 rows = glm::transpose(viewProjection);
    pixelsX_ = Vec3(rows[0]) * pixels.x * 0.5f;
    pixelsY_ = Vec3(rows[1]) * pixels.y * 0.5f;
    originPixel_ = (Vec2(viewProjection[3]) + 1.f) * pixels * 0.5f;
    // Comes last, because the first clip is made from the new corner and size.
    restart();
}

void Painter::restart() {
    // The batches stay for the room in their lists, but let go of their textures, which would
    // otherwise be kept alive.
    for (std::size_t i = 0; i < batchCount_; ++i) batches_[i].texture = nullptr;
    batchCount_ = 0;
    vertices_.clear();
    missing_.clear();
    // Clip 0 is the whole view, which is what `setClip(nullptr)` returns to.
    clips_.assign(1, {{viewCorner_, viewPixels_}});
    clip_ = 0;
}

void Painter::setClip(const Clip* clip) {
    if (!clip) {
        clip_ = 0;
        return;
    }
    // Equal clips share one index, so drawables under different masks of the same shape can still
    // share a batch. If there is none yet, the index is already that of the one added next.
    const auto known = std::find(clips_.begin(), clips_.end(), *clip);
    clip_ = int(known - clips_.begin());
    if (known == clips_.end()) clips_.push_back(*clip);
}

// Batches

Painter::Extent Painter::extentOf(Vec3 low, Vec3 high) const {
    // Takes the centre through the view and adds up how far each half side reaches, signs dropped.
    // That gives the box around all eight corners without visiting them.
    const Vec3 center = (low + high) * 0.5f, half = (high - low) * 0.5f;
    const Vec2 middle(view_ * glm::vec4(center, 1));
    const Vec2 reach = glm::abs(Vec2(view_[0])) * half.x + glm::abs(Vec2(view_[1])) * half.y +
                       glm::abs(Vec2(view_[2])) * half.z;
    return {middle - reach, middle + reach};
}

bool Painter::Batch::isUnder(const Extent& extent) const {
    if (!whole.touches(extent)) return false;
    constexpr std::size_t mostLookedAt = 200;
    // With more than 200 parts it says yes without looking. That may cost an extra batch or draw
    // call, but never puts anything in the wrong order.
    return parts.size() > mostLookedAt ||
           std::any_of(parts.begin(), parts.end(), [&](auto& part) { return part.touches(extent); });
}

/// An earlier batch will do if nothing was drawn over that place since.
Painter::Batch& Painter::batchFor(const TexturePart& texture, Blend blend, const Extent& extent) {
    const auto& wanted = texture.texture ? texture.texture : white_;
    constexpr std::size_t mostLookedAt = 12;
    Batch* found = nullptr;
    // Goes back from the newest batch and stops at the first that covers the place, since joining
    // one before it would put the new triangles underneath. A picture may thus join batch A past
    // batch B as long as it doesn't touch B.
    for (std::size_t back = 1; !found && back <= std::min(batchCount_, mostLookedAt); ++back) {
        Batch& batch = batches_[batchCount_ - back];
        if (batch.texture.get() == wanted.get() && batch.blend == blend && batch.clip == clip_)
            found = &batch;
        else if (batch.isUnder(extent))
            break;
    }
    if (!found) {
        // Slots from earlier frames are used again before the list grows. The reference handed
        // back holds only until the next batch is added.
        if (batchCount_ == batches_.size()) batches_.emplace_back();
        found = &batches_[batchCount_++];
        found->texture = wanted;
        found->blend = blend;
        found->clip = clip_;
        found->indices.clear();
        found->parts.clear();
        found->marks.clear();
        found->whole = {};
    }
    found->parts.push_back(extent);
    found->whole.enclose(extent);
    return *found;
}

void Painter::triangles(const TexturePart& texture, std::span<const Vertex> vertices,
                        std::span<const std::uint16_t> indices, Blend blend) {
    if (isRehearsal || vertices.empty()) return;
    Vec3 low = vertices[0].position, high = low;
    for (const Vertex& vertex : vertices) {
        low = glm::min(low, vertex.position);
        high = glm::max(high, vertex.position);
    }
    const Extent extent = extentOf(low, high);
    // What lies wholly outside the view, -1 to 1 each way, isn't recorded.
    if (!extent.touches({Vec2(-1), Vec2(1)})) return;
    Batch& batch = batchFor(texture, blend, extent);
    const Changes::Mark shape = Changes::mix(0, indices.data(), indices.size_bytes());
    // `batchFor` has just added the matching part. Both lists must stay equally long, as
    // `findChanges` pairs them by index.
    batch.marks.push_back(Changes::mix(shape, vertices.data(), vertices.size_bytes()));
    const auto first = std::uint32_t(vertices_.size());
    vertices_.insert(vertices_.end(), vertices.begin(), vertices.end());
    // The caller counts from its own first vertex: after 100 recorded vertices its index 2 becomes
    // 102. The sum needs 32 bits, as a frame may hold more than 65536.
    for (std::uint16_t index : indices) batch.indices.push_back(first + index);
}

void Painter::quad(const TexturePart& texture, const Mat4& place, const Rect& area, const Color& color,
                   Blend blend) {
    const std::uint32_t tint = packed(color);
    const Vec3 origin = Vec3(place[3]) + Vec3(place[0]) * area.min.x + Vec3(place[1]) * area.min.y;
    const Vec3 across = Vec3(place[0]) * area.size.x, up = Vec3(place[1]) * area.size.y;
    const Vec2 top = texture.uv.min, bottom = texture.uv.max();
    // From the lower left clockwise. The picture's v runs downwards, so the lower corners take the
    // bottom of `uv`.
    const Vertex corners[] = {{origin, {top.x, bottom.y}, tint},
                              {origin + up, top, tint},
                              {origin + across + up, {bottom.x, top.y}, tint},
                              {origin + across, bottom, tint}};
    static constexpr std::uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    triangles(texture, corners, indices, blend);
}

// The view

Vec2 Painter::sizeInPixels(const Mat4& place, Vec2 size) const {
    // Measured along the object's own axes, so a turned picture isn't taken for its larger
    // bounding box.
    return {glm::length(toPixels(Vec3(place[0]))) * std::abs(size.x),
            glm::length(toPixels(Vec3(place[1]))) * std::abs(size.y)};
}

bool Painter::sees(const Mat4& place, const Rect& area) const {
    const Vec2 half = area.size * 0.5f, center = area.center();
    const Vec2 x(view_ * place[0]), y(view_ * place[1]);
    const Vec2 middle = Vec2(view_ * place[3]) + x * center.x + y * center.y;
    const Vec2 reach = glm::abs(x * half.x) + glm::abs(y * half.y);
    // A middle at 1.2 with a reach of 0.3 begins at 0.9 and is seen; one that only touches the
    // edge isn't. A turned area counts with the box around it.
    return std::abs(middle.x) - reach.x < 1 && std::abs(middle.y) - reach.y < 1;
}

// To the graphics side

void Painter::upload() {
    // The batches lie one after the other in the order in which `paint` counts them.
    indices_.clear();
    for (std::size_t i = 0; i < batchCount_; ++i)
        indices_.insert(indices_.end(), batches_[i].indices.begin(), batches_[i].indices.end());
    // Has to be bound first, because the index buffer's binding belongs to the vertex array.
    glBindVertexArray(vertexArray_);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices_.size() * sizeof(Vertex)), vertices_.data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices_.size() * sizeof(indices_[0])), indices_.data(),
                 GL_STREAM_DRAW);
}

void Painter::use(const Clip& clip, const Rect& within) {
    // Only where the clip and the area being painted overlap; if they don't, the scissor is empty
    // and nothing appears.
    scissor(glm::max(clip.area.min, within.min), glm::min(clip.area.max(), within.max()));
    const Program& program = clip.hasShape ? clipped_ : plain_;
    glUseProgram(program.id);
    glUniformMatrix4fv(program.view, 1, GL_FALSE, &view_[0][0]);
    if (!clip.hasShape) return;
    const Rect& uv = clip.picture.uv;
    glUniformMatrix3x2fv(program.toShape, 1, GL_FALSE, &clip.toShape[0][0]);
    glUniform4f(program.shape, clip.halfSize.x, clip.halfSize.y, clip.cornerRadius,
                clip.picture.texture ? 1.f : 0.f);
    glUniform4f(program.shapeUv, uv.min.x, uv.min.y, uv.size.x, uv.size.y);
    if (!clip.picture.texture) return;
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, clip.picture.texture->id());
    // Back to unit 0, or `paint` would bind its pictures in place of the shape.
    glActiveTexture(GL_TEXTURE0);
}

const std::vector<Rect>& Painter::findChanges(Changes& changes, const Color& background) const {
    // Background and view concern every pixel, so they go into the mark of the whole frame, not
    // into those of the parts.
    changes.beginFrame(viewPixels_, Changes::mix(packed(background), &view_, sizeof view_));
    for (const Batch& batch : std::span(batches_).first(batchCount_)) {
        // What a batch has in common: its clip, the present content of its texture and how it
        // blends. Each part adds the mark of its own triangles.
        const Changes::Mark look =
            Changes::mix(Changes::mix(markOf(clips_[std::size_t(batch.clip)]), batch.texture->revision()),
                         Changes::Mark(batch.blend));
        for (std::size_t i = 0; i < batch.parts.size(); ++i) {
            const Extent& part = batch.parts[i];
            // From -1 to 1 into pixels: in a view 800 wide, -0.5 to 0.5 starts at 200 and is 400
            // wide.
            changes.add({(part.low + 1.f) * 0.5f * viewPixels_, (part.high - part.low) * 0.5f * viewPixels_},
                        Changes::mix(look, batch.marks[i]));
        }
    }
    return changes.endFrame();
}

void Painter::end(const std::optional<Color>& background, Changes* changes) {
    upload();
    glViewport(GLint(viewCorner_.x), GLint(viewCorner_.y), GLsizei(viewPixels_.x), GLsizei(viewPixels_.y));
    glEnable(GL_SCISSOR_TEST);
    // Without a background nothing is cleared, and see-through parts would pile up on the last
    // frame, so all is painted in one go.
    if (changes && background)
        for (const Rect& area : findChanges(*changes, *background)) paint(area, background);
    else
        paint({viewCorner_, viewPixels_}, background);
    glDisable(GL_SCISSOR_TEST);
    callsLastFrame_ = int(batchCount_);
    restart();
}

void Painter::paint(const Rect& area, const std::optional<Color>& background) {
    if (background) {
        const Color& c = *background;
        // Clearing heeds the scissor, so the rest of the target keeps its content.
        scissor(area.min, area.max());
        glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    const auto inView = [&](Vec2 pixel) { return (pixel - viewCorner_) / viewPixels_ * 2.f - 1.f; };
    // A pixel more on each side, so that rounding in `scissor` can't leave out a batch that
    // reaches just into the area.
    const Extent extent{inView(area.min - 1.f), inView(area.max() + 1.f)};
    int clip = -1;
    std::size_t next = 0;
    for (const Batch& batch : std::span(batches_).first(batchCount_)) {
        // Has to move on even for batches that are skipped, or the later ones would draw the wrong
        // indices.
        const std::size_t first = std::exchange(next, next + batch.indices.size());
        if (!batch.isUnder(extent)) continue;
        // `use` is called only when the clip changes; starting from -1 makes sure of it for the
        // first batch.
        if (batch.clip != clip) use(clips_[std::size_t(clip = batch.clip)], area);
        glBindTexture(GL_TEXTURE_2D, batch.texture->id());
        if (batch.blend == Blend::None) {
            glDisable(GL_BLEND);
        } else {
            glEnable(GL_BLEND);
            // The source counts in full because its colours already contain their alpha. Additive
            // leaves what is behind as it was and adds to it.
            glBlendFunc(GL_ONE, batch.blend == Blend::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
        }
        // The offset is in bytes: a batch that starts at index 600 begins at 2400.
        glDrawElements(GL_TRIANGLES, GLsizei(batch.indices.size()), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(first * sizeof(std::uint32_t)));
    }
}

// Whatever is left out here makes `setClip` take two different clips for one. Textures are
// compared by identity, not by content.
bool Clip::operator==(const Clip& o) const {
    return area == o.area && hasShape == o.hasShape && toShape == o.toShape && halfSize == o.halfSize &&
           cornerRadius == o.cornerRadius && picture.texture == o.picture.texture &&
           picture.uv == o.picture.uv;
}

}  // namespace engine
