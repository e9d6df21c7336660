#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// A regular expression for UTF-8 text, with Unicode classes (PCRE2).
class Pattern {
public:
    /// Throws a `std::invalid_argument` that says what is wrong with the expression. Options stand
    /// in it: "(?i)" ignores case, "(?s)" lets the point stand for line breaks too.
    explicit Pattern(const std::string& expression);

    struct Match {
        std::size_t position = 0, length = 0;  // in bytes
        std::vector<std::string> groups;       // the first is the whole match

        const std::string& operator[](std::size_t group) const { return groups.at(group); }
    };

    /// The first one at or after `from`.
    std::optional<Match> find(std::string_view text, std::size_t from = 0) const;
    std::vector<Match> findAll(std::string_view text) const;
    bool isFoundIn(std::string_view text) const { return find(text).has_value(); }
    std::string replaceAll(std::string_view text,
                           const std::function<std::string(const Match&)>& replacement) const;

private:
    std::shared_ptr<void> code_;
};

}  // namespace engine
