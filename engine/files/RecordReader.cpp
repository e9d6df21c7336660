/*
 * Walks a parsed JSON document and offers each value to the field that the templates in the header
 * pair it with. parse makes the reader for the whole text; the each… methods make one for every
 * child, linked to its parent. The take overloads leave their field alone when they refuse a
 * value, and note follows the links upwards to name its place.
 */
#include "engine/files/RecordReader.h"

#include <simdjson.h>

#include <cmath>
#include <unordered_set>

namespace engine {

namespace dom = simdjson::dom;

Reading RecordReader::parse(const std::string& text, const Visit& visit) {
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";  // some editors put it in front
    const std::size_t start = text.starts_with(byteOrderMark) ? byteOrderMark.size() : 0;
    dom::parser parser;
    dom::element whole;
    if (const auto error = parser.parse(text.data() + start, text.size() - start).get(whole))
        return {.error = text.empty() ? "it is empty" : simdjson::error_message(error)};
    if (!whole.is_object()) return {.error = "it holds no record"};
    Reading reading;
    // Readers only refer to the document, which lives in `parser`, so none may be kept beyond this
    // call.
    visit(RecordReader(whole, reading, nullptr, {}));
    return reading;
}

// get gives an error code, which is zero on success.
bool RecordReader::take(bool& flag) const { return !value_.get(flag); }

bool RecordReader::take(int& number) const {
    std::int64_t wide = 0;
    // 3000000000 fits the wide number but not an int, so it is refused rather than cut.
    if (value_.get(wide) || !std::in_range<int>(wide)) return false;
    number = int(wide);
    return true;
}

bool RecordReader::take(float& number) const {
    double wide = 0;
    // 1e39 is a fine double but infinite as a float, so it is refused.
    if (value_.get(wide) || !std::isfinite(float(wide))) return false;
    number = float(wide);
    return true;
}

bool RecordReader::take(std::string& text) const {
    std::string_view found;
    if (value_.get(found)) return false;
    text = found;
    return true;
}

bool RecordReader::take(DateTime& date) const {
    std::string_view text;
    if (value_.get(text)) return false;
    const auto parsed = DateTime::parse(text);
    if (parsed) date = *parsed;
    return parsed.has_value();
}

bool RecordReader::isNone() const { return value_.is_null(); }
bool RecordReader::isList() const { return value_.is_array(); }
bool RecordReader::isTable() const { return value_.is_object(); }
std::size_t RecordReader::memberCount() const { return dom::object(value_).size(); }

void RecordReader::eachElement(const Visit& visit) const {
    // The conversion throws on another kind of value, so callers ask isList first, or isTable for
    // members.
    for (const dom::element element : dom::array(value_)) visit(RecordReader(element, reading_, this, "[]"));
}

void RecordReader::eachMember(const Visit& visit) const {
    for (const auto member : dom::object(value_))
        visit(RecordReader(member.value, reading_, this, member.key));
}

void RecordReader::eachEntry(const Visit& visit) const {
    std::unordered_set<std::string_view> names(memberCount());
    eachMember([&](const RecordReader& entry) {
        // Of {"a": 1, "a": 2} the 1 is kept, and the second is noted as wrong.
        if (names.insert(entry.name_).second)
            visit(entry);
        else
            entry.note(reading_.firstWrong);
    });
}

void RecordReader::note(std::string& first) const {
    if (!first.empty()) return;
    constexpr std::size_t longestName = 60;
    // Builds the path from its end, as in "/songs/[]/title". The outermost record has no parent
    // and adds nothing.
    for (auto* at = this; at->parent_; at = at->parent_)
        first.insert(0, "/" + std::string(at->name_.substr(0, longestName)));
    std::replace_if(
        first.begin(), first.end(), [](char c) { return c < ' ' || c > '~'; }, '?');
}

}  // namespace engine
