#include "engine/text/RichText.h"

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
    if (error != std::errc() || end != text.data() + text.size() || !(number > 0) || number > 10000)
        return false;
    (isShare ? span.scale : span.size) = isShare ? number / 100 : number;
    return true;
}

/// False when the tag says nothing that is known.
bool readTag(std::string_view name, std::string_view value, RichText::Span& span) {
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        value = value.substr(1, value.size() - 2);
    if (name == "b") return span.isBold = value.empty();
    if (name == "color") return readColor(value, span.color.emplace());
    if (name == "size") return readSize(value, span);
    if (name == "link") span.link = value;
    return name == "link";
}

}  // namespace

RichText RichText::read(const std::string& markup) {
    RichText result;
    struct Open {
        std::string_view name;
        std::size_t span;
    };
    std::vector<Open> open;
    auto close = [&](std::string_view name) {
        for (std::size_t i = open.size(); i-- > 0;)
            if (open[i].name == name) {
                result.spans[open[i].span].end = int(result.text.size());
                open.erase(open.begin() + std::ptrdiff_t(i));
                return true;
            }
        return false;
    };
    const std::string_view rest = markup;
    for (std::size_t at = 0; at < rest.size();) {
        const std::size_t end = rest[at] == '<' ? rest.find('>', at) : rest.npos;
        if (end != rest.npos) {
            const std::string_view tag = rest.substr(at + 1, end - at - 1);
            const std::size_t equals = std::min(tag.find('='), tag.size());
            const std::string_view name = tag.substr(0, equals);
            Span span{.begin = int(result.text.size())};
            const bool isClosing = tag.starts_with('/') && close(tag.substr(1));
            if (!isClosing && readTag(name, tag.substr(std::min(equals + 1, tag.size())), span)) {
                open.push_back({name, result.spans.size()});
                result.spans.push_back(std::move(span));
            } else if (!isClosing) {
                result.text += rest[at++];
                continue;
            }
            at = end + 1;
        } else {
            result.text += rest[at++];
        }
    }
    while (!open.empty()) close(open.back().name);  // what nobody closed reaches to the end
    return result;
}

}  // namespace engine
