#pragma once

#include <memory>
#include <string>

#include "engine/core/Type.h"

namespace engine {

class SceneObject;

/// A packaged tree of objects to make copies of. Components name one in a field
/// (`std::shared_ptr<Template> card;`), scene files with "template".
class Template {
public:
    static std::shared_ptr<Template> load(const std::string& path);

    const std::string& path() const { return path_; }
    /// A copy below `parent`, or as a root of the active scene. It has been created and enabled
    /// when this returns; set its fields before its first frame, when it starts.
    SceneObject& make(SceneObject* parent = nullptr) const;

private:
    std::string path_;
    Json file_;
};

}  // namespace engine
