// Compiles an expression once with PCRE2 and runs it over text by byte offsets. `find` does the
// matching; `findAll` calls it again from the end of each match, and `replaceAll` joins the text
// between those matches with the replacements. The code unit width has to be defined before
// `pcre2.h` is included, as it selects the 8-bit functions.
#define PCRE2_CODE_UNIT_WIDTH 8
#include "engine/core/Pattern.h"

#include <pcre2.h>

#include <stdexcept>

namespace engine {

namespace {
const pcre2_code* codeOf(const std::shared_ptr<void>& code) { return static_cast<pcre2_code*>(code.get()); }
}  // namespace

Pattern::Pattern(const std::string& expression) {
    int error = 0;
    PCRE2_SIZE place = 0;
    auto* code = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(expression.data()), expression.size(),
                               PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF, &error, &place, nullptr);
    if (!code) {
        char message[256];
        pcre2_get_error_message(error, reinterpret_cast<PCRE2_UCHAR*>(message), sizeof message);
        throw std::invalid_argument("\"" + expression + "\" at " + std::to_string(place) + ": " + message);
    }
    // Copies of a `Pattern` share the compiled code, and the last one frees it.
    code_ = std::shared_ptr<void>(code, [](void* old) { pcre2_code_free(static_cast<pcre2_code*>(old)); });
}

std::optional<Pattern::Match> Pattern::find(std::string_view text, std::size_t from) const {
    const std::unique_ptr<pcre2_match_data, void (*)(pcre2_match_data*)> data(
        pcre2_match_data_create_from_pattern(codeOf(code_), nullptr), pcre2_match_data_free);
    const int count = pcre2_match(codeOf(code_), reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), from,
                                  0, data.get(), nullptr);
    // No match and a failed match are both negative, and both end as none.
    if (count <= 0) return std::nullopt;
    const PCRE2_SIZE* ends = pcre2_get_ovector_pointer(data.get());
    Match match{ends[0], ends[1] - ends[0], std::vector<std::string>(pcre2_get_ovector_count(data.get()))};
    // `count` reaches only to the last group that took part. For "(a)|(b)|(c)" on "b" it is 3:
    // group 1 is unset, group 3 lies beyond, and both stay empty texts.
    for (int i = 0; i < count; ++i)
        if (ends[2 * i] != PCRE2_UNSET)
            match.groups[i] = text.substr(ends[2 * i], ends[2 * i + 1] - ends[2 * i]);
    return match;
}

std::vector<Pattern::Match> Pattern::findAll(std::string_view text) const {
    std::vector<Match> matches;
    std::size_t from = 0;
    // The end itself is still tried, since an empty match can stand there.
    while (from <= text.size()) {
        auto match = find(text, from);
        if (!match) break;
        from = match->position + match->length;
        // Past an empty match by one character, not by one byte of it.
        if (match->length == 0)
            for (++from; from < text.size() && (text[from] & 0xC0) == 0x80;) ++from;
        matches.push_back(std::move(*match));
    }
    return matches;
}

std::string Pattern::replaceAll(std::string_view text,
                                const std::function<std::string(const Match&)>& replacement) const {
    std::string result;
    std::size_t taken = 0;
    for (const Match& match : findAll(text)) {
        result += text.substr(taken, match.position - taken);
        result += replacement(match);
        taken = match.position + match.length;
    }
    return result + std::string(text.substr(taken));
}

}  // namespace engine
