/*
 * Makes, fills and deletes the GL textures, and converts single pixels between plain colours and
 * the multiplied bytes of a Bitmap. Both constructors go through makeTexture.
 */
#include "engine/graphics/Texture.h"

#include <GLES3/gl3.h>

#include "engine/graphics/Graphics.h"

namespace engine {

namespace {

unsigned makeTexture(int width, int height, const void* pixels, GLint edge) {
    GLuint id = 0;
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    // Null pixels only reserve the room; what it holds is undefined until it is drawn to or
    // filled.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    // Only level 0 exists, and GL's default filter for shrinking would ask for mipmaps.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    return id;
}

}  // namespace

Color Bitmap::colorAt(int x, int y) const {
    const std::uint8_t* pixel = at(x, y);
    // Keeps the divisions below from dividing by zero. Bytes 64, 0, 0, 128 give a red of 0.5 and
    // an alpha of about 0.5.
    if (pixel[3] == 0) return Color::clear();
    const float alpha = pixel[3];
    return {pixel[0] / alpha, pixel[1] / alpha, pixel[2] / alpha, alpha / 255};
}

void Bitmap::setColor(int x, int y, const Color& color) {
    const std::uint32_t bytes = packed(color);
    for (int i = 0; i < 4; ++i) at(x, y)[i] = std::uint8_t(bytes >> (8 * i));
}

Texture::Texture(const Bitmap& bitmap, Edge edge)
    : width_(bitmap.width),
      height_(bitmap.height),
      id_(makeTexture(width_, height_, bitmap.pixels.data(),
                      edge == Edge::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE)) {}

Texture::Texture(int width, int height)
    : width_(width), height_(height), id_(makeTexture(width, height, nullptr, GL_CLAMP_TO_EDGE)) {}

Texture::~Texture() {
    // What outlives the window went with it.
    if (Graphics::exists()) glDeleteTextures(1, &id_);
}

void Texture::update(int x, int y, const Bitmap& part) {
    fill(x, y, part);
    noteChange();
}

void Texture::fill(int x, int y, const Bitmap& part) {
    // Rows of four-byte pixels meet GL's default row alignment at any width.
    glBindTexture(GL_TEXTURE_2D, id_);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    part.pixels.data());
}

}  // namespace engine
