#pragma once

#include <memory>
#include <string>

#include "engine/core/Describe.h"
#include "engine/graphics/Painter.h"

namespace engine {

/// How a surface takes its colour. One is shared by all who name its file, such as
/// "materials/black-white.json": {"isGrey": true}.
class Material {
public:
    Color color;          // multiplies that of whoever wears it
    bool isGrey = false;  // pictures lose their own colours and take on that one
    bool glows = false;   // adds its light to what is behind it

    /// None, and a line in the log, where there is no such file.
    static std::shared_ptr<Material> load(const std::string& path);

    std::string name;
    const std::string& path() const { return path_; }
    PictureLook look(const Color& tint) const;

    FIELDS(color, isGrey, glows)

private:
    std::string path_;
};

}  // namespace engine
