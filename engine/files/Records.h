#pragma once

#include <string>

#include "engine/core/JsonText.h"
#include "engine/core/Outcome.h"
#include "engine/files/RecordReader.h"

// A record is a struct with `FIELDS` that holds flags, numbers, texts, dates, choices, other records,
// and lists, tables (`OrderedMap`) and optional values of these.

namespace engine {

/// For people to read, or as short as it can be.
enum class JsonForm { Indented, Compact };

/// The record's fields under their names, in the order in which it lists them. What is absent is
/// null, enumerations are numbers.
template <Described T>
std::string toJson(const T& record, JsonForm form = JsonForm::Indented) {
    constexpr int indent = 2, onOneLine = -1;
    Json json;
    writeField(record, json);
    return jsonText(json, form == JsonForm::Indented ? indent : onOneLine);
}

/// Members that the record doesn't know are skipped, those that the text lacks keep their value.
/// A text that can't be understood leaves the record as it was.
template <Described T>
Outcome fromJson(const std::string& text, T& record) {
    T read = record;
    const Reading reading = RecordReader::read(text, read);
    if (!reading.error.empty()) return {reading.error};
    if (!reading.firstWrong.empty()) return {reading.firstWrong + " holds a value of another kind"};
    record = std::move(read);
    return {};
}

}  // namespace engine
