#pragma once

#include <functional>
#include <string>

#include "engine/core/Outcome.h"
#include "engine/core/Type.h"

namespace engine {

/// For people to read, or as short as it can be.
enum class JsonForm { Indented, Compact };

namespace detail {
std::string writeJson(const Json& json, JsonForm form);
Outcome readJson(const std::string& text, const std::function<void(const Json&, Reader&)>& read);
}  // namespace detail

/// The record's fields under their names, in the order in which it lists them. What is absent is
/// null, enumerations are numbers.
template <Described T>
std::string toJson(const T& record, JsonForm form = JsonForm::Indented) {
    Json json;
    writeField(record, json);
    return detail::writeJson(json, form);
}

/// Members that the record doesn't know are skipped, those that the text lacks keep their value.
/// A text that can't be understood leaves the record as it was.
template <Described T>
Outcome fromJson(const std::string& text, T& record) {
    T read = record;
    Outcome outcome =
        detail::readJson(text, [&](const Json& json, Reader& reader) { readField(json, read, reader); });
    if (outcome) record = std::move(read);
    return outcome;
}

}  // namespace engine
