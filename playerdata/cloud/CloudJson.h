#pragma once

#include "engine/files/Records.h"

namespace Kelvaro {

/// Lets a table of records go through what reads and writes a record.
template <class T>
struct Enclosed {
    T value;

    FIELDS(value)
};

/// Fills a record, or a table of them. What doesn't fit is skipped.
template <class T>
engine::Reading readRecordText(const std::string& text, T& value) {
    Enclosed<T> enclosed{std::move(value)};
    engine::Reading reading = engine::RecordReader::read(R"({"value":)" + text + '}', enclosed);
    value = std::move(enclosed.value);
    return reading;
}

/// What a node holds; a node that isn't there gives an empty one.
template <class T>
T fromCloud(const engine::Json& node) {
    T value{};
    readRecordText(engine::jsonText(node), value);
    return value;
}

template <class T>
engine::Json toCloud(const T& value) {
    engine::Json json;
    engine::writeField(value, json);
    return json;
}

}  // namespace Kelvaro
