#pragma once

#include <memory>
#include <string>
#include <vector>

namespace engine {

/// A choice among the app's fonts, kept in a small file: {"families": ["Noto Sans CJK SC"]}.
/// What they lack comes from the app's other fonts.
class Font {
public:
    /// None where there is no such file.
    static std::shared_ptr<Font> load(const std::string& path);

    const std::string& path() const { return path_; }
    /// The first is preferred.
    const std::vector<std::string>& families() const { return families_; }
    /// The characters of `text` that none of the families has, each once, in order. Blanks and
    /// what only steers the line count as there.
    std::vector<char32_t> missingCharacters(const std::string& text) const;

private:
    std::string path_;
    std::vector<std::string> families_;
};

}  // namespace engine
