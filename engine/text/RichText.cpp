/*
 * Splits marked-up text into the text shown and the spans that style it, in one pass. At each '<'
 * the part up to the next '>' is offered to MarkupReader as a tag; what it refuses is copied as
 * text. A span begins and ends at the length of the text gathered so far, so it counts bytes of
 * the shown text, not of the mark-up. The reader keeps views into the mark-up, which must outlive
 * it.
 */
#include "engine/text/RichText.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <string_view>

namespace engine {

namespace {

bool readColor(std::string_view text, Color& color) {
    static const std::map<std::string_view, std::string_view> names = {
        {"black", "#000000"}, {"blue", "#0000FF"},   {"green", "#008000"}, {"orange", "#FF8000"},
        {"red", "#FF0000"},   {"purple", "#A020F0"}, {"white", "#FFFFFF"}, {"yellow", "#FFEB04"}};
    const auto name = names.find(text);
    return Color::parse(name == names.end() ? text : name->second, color);
}

bool readSize(std::string_view text, RichText::Span& span) {
    const bool isShare = text.ends_with('%');
    if (isShare) text.remove_suffix(1);
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The end must be reached, which refuses "60px", and the negated comparison also refuses NaN.
    // The limit holds for the number as written: "150%" is checked as 150 and kept as 1.5.
    if (error != std::errc() || end != text.data() + text.size() || !(number > 0) || number > 10000)
        return false;
    (isShare ? span.scale : span.size) = isShare ? number / 100 : number;
    return true;
}

/// False when the tag says nothing that is known.
bool readTag(std::string_view name, std::string_view value, RichText::Span& span) {
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        value = value.substr(1, value.size() - 2);
    // Takes no value: <b=1> is refused and shown as text.
    if (name == "b") return span.isBold = value.empty();
    // A color is put in place even if parsing fails; takeTag then throws the whole span away.
    if (name == "color") return readColor(value, span.color.emplace());
    if (name == "size") return readSize(value, span);
    if (name == "link") span.link = value;
    return name == "link";
}

/// Builds a text from its mark-up, piece by piece.
class MarkupReader {
public:
    RichText result;

    /// False when it is no tag, or closes what isn't open.
    bool takeTag(std::string_view tag) {
        if (tag.starts_with('/')) return close(tag.substr(1));
        // Without '=' the whole tag is the name and the value is empty. In "size=60" the name ends
        // at 4 and the value starts at 5.
        const std::size_t equals = std::min(tag.find('='), tag.size());
        const std::string_view name = tag.substr(0, equals);
        RichText::Span span{.begin = int(result.text.size())};
        if (!readTag(name, tag.substr(std::min(equals + 1, tag.size())), span)) return false;
        open_.push_back({name, result.spans.size()});
        result.spans.push_back(std::move(span));
        return true;
    }

    /// What nobody closed reaches to the end.
    void finish() {
        while (!open_.empty()) close(open_.back().name);
    }

private:
    // Holds the span's index and not its address, since `spans` moves as it grows.
    struct Open {
        std::string_view name;
        std::size_t span;
    };

    // Searches from the back, so the innermost tag of that name is closed. Tags may overlap: in
    // <b><color=red></b></color> each ends its own span.
    bool close(std::string_view name) {
        const auto last =
            std::find_if(open_.rbegin(), open_.rend(), [&](const Open& tag) { return tag.name == name; });
        if (last == open_.rend()) return false;
        result.spans[last->span].end = int(result.text.size());
        // A reverse iterator's base lies one element further on; the step by next makes it point
        // at the tag that was found.
        open_.erase(std::next(last).base());
        return true;
    }

    std::vector<Open> open_;
};

}  // namespace

RichText RichText::read(const std::string& markup) {
    MarkupReader reader;
    const std::string_view all = markup;
    for (std::size_t at = 0; at < all.size();) {
        // Only one byte is copied after a refusal, so a tag further on is still found: in "1 < 2
        // <b>" the part " 2 <b" is refused, and <b> is read later.
        const std::size_t end = all[at] == '<' ? all.find('>', at) : all.npos;
        if (end != all.npos && reader.takeTag(all.substr(at + 1, end - at - 1)))
            at = end + 1;
        else
            reader.result.text += all[at++];
    }
    reader.finish();
    return std::move(reader.result);
}

}  // namespace engine
