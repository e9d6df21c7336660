#pragma once

#include <string>

#include "engine/core/Object.h"

namespace engine {

/// Content that people write: a course, a level, a set of words. A file holds one, as
/// {"KelvaroCourseSO": {"title": …}}; it is loaded when first referred to, once, and stays.
/// Compared by identity, and known in saved data by its name.
class ContentAsset : public Object {
public:
    /// The file's name without its ending.
    const std::string& name() const { return name_; }
    /// Below the folder of packaged files.
    const std::string& path() const { return path_; }

    /// When its fields have been read. Assets that it refers to may still be waiting for theirs.
    virtual void onLoaded() {}

private:
    friend class Assets;
    std::string name_, path_;
};

}  // namespace engine
