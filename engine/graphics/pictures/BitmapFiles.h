#pragma once

#include <span>
#include <string>

#include "engine/graphics/Texture.h"

namespace engine {

// PNG and JPEG. Reading throws a std::runtime_error that says what is wrong with the data.

Bitmap readBitmapFile(const std::string& path);
Bitmap decodeBitmap(std::span<const std::uint8_t> file);

/// With or without its alpha.
std::vector<std::uint8_t> encodePng(const Bitmap& bitmap, bool withAlpha = false);
/// Writes the picture without its alpha; false when the file can't be written.
bool writePng(const Bitmap& bitmap, const std::string& path);

/// Another size of it, smoothly.
Bitmap resized(const Bitmap& bitmap, int width, int height);

}  // namespace engine
