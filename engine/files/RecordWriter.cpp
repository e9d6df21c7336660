/*
 * Appends JSON to one string, piece by piece, while the templates in the header walk through a
 * record. Lists, tables and records call open, then beginElement before each element, then close;
 * depth_ and isEmpty_ carry the indentation and the commas between these calls.
 */
#include "engine/files/RecordWriter.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/core/JsonText.h"

namespace engine {

void RecordWriter::write(int number) {
    const fmt::format_int digits(number);
    text_.append(digits.data(), digits.size());
}

void RecordWriter::write(float number) {
    const std::string digits = std::isfinite(number) ? fmt::to_string(number) : "null";
    text_ += digits;
    // A whole number gets a fraction, so 3 becomes 3.0; 1e+20 and null contain letters and stay as
    // they are.
    if (digits.find_first_not_of("-0123456789") == digits.npos) text_ += ".0";
}

void RecordWriter::write(const std::string& text) {
    auto isPlain = [](char c) { return c >= ' ' && c <= '~' && c != '"' && c != '\\'; };
    if (std::all_of(text.begin(), text.end(), isPlain))
        quote(text);
    else
        text_ += jsonText(text);
}

// The cast picks the overload for strings; without it this one would call itself.
void RecordWriter::write(const TextOrNone& text) {
    if (text.empty())
        text_ += "null";
    else
        write(static_cast<const std::string&>(text));
}

void RecordWriter::quote(std::string_view plain) {
    text_ += '"';
    text_ += plain;
    text_ += '"';
}

void RecordWriter::colon() {
    text_ += ':';
    if (form_ == JsonForm::Indented) text_ += ' ';
}

void RecordWriter::open(char bracket) {
    text_ += bracket;
    ++depth_;
    isEmpty_ = true;
}

void RecordWriter::beginElement() {
    if (!std::exchange(isEmpty_, false)) text_ += ',';
    newLine();
}

void RecordWriter::close(char bracket) {
    --depth_;
    // The false left behind is right for the bracket around this one, which now holds an element:
    // in [[],[]] the second inner list gets its comma.
    if (!std::exchange(isEmpty_, false)) newLine();
    text_ += bracket;
}

void RecordWriter::newLine() {
    if (form_ == JsonForm::Compact) return;
    text_ += '\n';
    text_.append(2 * depth_, ' ');
}

}  // namespace engine
