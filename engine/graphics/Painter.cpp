#include "engine/graphics/Painter.h"

#include <GLES3/gl3.h>

#include <stdexcept>
#include <string>

namespace engine {

namespace {

constexpr std::size_t mostVertices = 65536;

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

constexpr const char* fragmentShader = R"(#version 300 es
precision mediump float;
uniform sampler2D picture;
in vec2 vertexUv;
in vec4 vertexColor;
out vec4 color;
void main() {
    color = texture(picture, vertexUv) * vertexColor;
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

}  // namespace

std::uint32_t packed(const Color& color) {
    auto byte = [](float share) { return std::uint32_t(glm::clamp(share, 0.f, 1.f) * 255 + 0.5f); };
    return byte(color.r * color.a) | byte(color.g * color.a) << 8 | byte(color.b * color.a) << 16 |
           byte(color.a) << 24;
}

Painter::Painter() {
    program_ = glCreateProgram();
    for (GLuint shader :
         {compile(GL_VERTEX_SHADER, vertexShader), compile(GL_FRAGMENT_SHADER, fragmentShader)}) {
        glAttachShader(program_, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program_);
    viewUniform_ = glGetUniformLocation(program_, "view");

    glGenVertexArrays(1, &vertexArray_);
    glBindVertexArray(vertexArray_);
    glGenBuffers(1, &vertexBuffer_);
    glGenBuffers(1, &indexBuffer_);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
    auto attribute = [](GLuint index, GLint size, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, offsetof(Vertex, position));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));

    Bitmap white(1, 1);
    white.pixels = {255, 255, 255, 255};
    white_ = std::make_shared<Texture>(white);
}

Painter::~Painter() {
    glDeleteBuffers(1, &vertexBuffer_);
    glDeleteBuffers(1, &indexBuffer_);
    glDeleteVertexArrays(1, &vertexArray_);
    glDeleteProgram(program_);
}

void Painter::begin(const Mat4& viewProjection) {
    calls_ = 0;
    glUseProgram(program_);
    glUniformMatrix4fv(viewUniform_, 1, GL_FALSE, &viewProjection[0][0]);
    glBindVertexArray(vertexArray_);
    glEnable(GL_BLEND);
}

void Painter::end() {
    flush();
    texture_ = nullptr;
    callsLastFrame_ = calls_;
}

void Painter::triangles(const TexturePart& texture, std::span<const Vertex> vertices,
                        std::span<const std::uint16_t> indices, Blend blend) {
    const auto& wanted = texture.texture ? texture.texture : white_;
    if (wanted != texture_ || blend != blend_ || vertices_.size() + vertices.size() > mostVertices) {
        flush();
        texture_ = wanted;
        blend_ = blend;
    }
    const auto first = std::uint16_t(vertices_.size());
    vertices_.insert(vertices_.end(), vertices.begin(), vertices.end());
    for (std::uint16_t index : indices) indices_.push_back(std::uint16_t(first + index));
}

void Painter::quad(const TexturePart& texture, const Mat4& place, const Rect& area, const Color& color,
                   Blend blend) {
    const std::uint32_t tint = packed(color);
    const Vec2 low = area.min, high = area.max();
    const Vec2 top = texture.uv.min, bottom = texture.uv.max();
    auto corner = [&](float x, float y, float u, float v) {
        return Vertex{Vec3(place * glm::vec4(x, y, 0, 1)), {u, v}, tint};
    };
    const Vertex corners[] = {corner(low.x, low.y, top.x, bottom.y), corner(low.x, high.y, top.x, top.y),
                              corner(high.x, high.y, bottom.x, top.y),
                              corner(high.x, low.y, bottom.x, bottom.y)};
    static constexpr std::uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    triangles(texture, corners, indices, blend);
}

void Painter::flush() {
    if (indices_.empty()) return;
    glBindTexture(GL_TEXTURE_2D, texture_->id());
    glBlendFunc(GL_ONE, blend_ == Blend::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices_.size() * sizeof(Vertex)), vertices_.data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices_.size() * sizeof(indices_[0])), indices_.data(),
                 GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, GLsizei(indices_.size()), GL_UNSIGNED_SHORT, nullptr);
    vertices_.clear();
    indices_.clear();
    ++calls_;
}

}  // namespace engine
