#pragma once

#include <memory>
#include <optional>
#include <string>

namespace Kelvaro {

/// An engraved page or a score: packaged, such as "songs/lullaby.mid.svg.txt", or made while the app runs.
class TextAsset {
public:
    /// None, and a line in the log, where there is no such file.
    static std::shared_ptr<TextAsset> load(const std::string& path);
    /// `name` is what errors call it.
    static std::shared_ptr<TextAsset> of(std::string name, std::string text);

    const std::string& path() const { return path_; }
    /// A file is read when it is asked for: a course names many pages, and shows few.
    std::string text() const;

private:
    std::string path_;
    std::optional<std::string> madeText_;
};

}  // namespace Kelvaro
