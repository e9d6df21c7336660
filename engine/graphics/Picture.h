#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/graphics/Painter.h"

namespace engine {

/// A packaged picture, drawn sharp at whatever size it is shown: "pictures/animals/cow.svg", or
/// one named group of a drawing, "pictures/mascots/wobbin.svg#armLeft".
class Picture {
public:
    /// None where there is no such file.
    static std::shared_ptr<Picture> load(const std::string& path);

    const std::string& path() const { return path_; }
    /// The file's name without folder and ending.
    std::string name() const;
    /// In the units of the drawing.
    Vec2 size() const { return size_; }
    /// The picture for an area of that many pixels on the screen.
    TexturePart at(Vec2 pixels);

private:
    std::string path_;
    Vec2 size_{0};
    std::map<std::pair<int, int>, TexturePart> drawn_;
};

}  // namespace engine
