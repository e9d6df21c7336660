#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/DateTime.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/TextOrNone.h"

namespace engine {

/// For people to read, or as short as it can be.
enum class JsonForm { Indented, Compact };

/// Turns a record into JSON text as it goes through its fields.
class RecordWriter {
public:
    explicit RecordWriter(JsonForm form) : form_(form) {}
    std::string takeText() { return std::move(text_); }

    void write(bool flag) { text_ += flag ? "true" : "false"; }
    void write(int number);
    /// JSON has no word for what isn't finite; that is written as null.
    void write(float number);
    /// Bytes that are no UTF-8 become the replacement character.
    void write(const std::string& text);
    void write(const TextOrNone& text);
    void write(const DateTime& date) { quote(date.shortText()); }

    template <class T>
    requires std::is_enum_v<T>
    void write(T choice) { write(int(choice)); }

    template <class T>
    void write(const std::optional<T>& value) {
        if (value)
            write(*value);
        else
            text_ += "null";
    }

    template <class T>
    void write(const std::vector<T>& list) {
        open('[');
        for (const T& element : list) {
            beginElement();
            write(element);
        }
        close(']');
    }

    template <class T>
    void write(const OrderedMap<T>& table) {
        open('{');
        for (auto& [name, value] : table) {
            beginElement();
            write(name);
            colon();
            write(value);
        }
        close('}');
    }

    template <Described T>
    void write(const T& record) {
        open('{');
        T::eachField(record, [this](std::string_view name, const auto& field) {
            beginElement();
            quote(name);
            colon();
            write(field);
        });
        close('}');
    }

private:
    /// Of a text in which nothing has to be escaped.
    void quote(std::string_view plain);
    void colon();
    void open(char bracket);
    void beginElement();
    void close(char bracket);
    void newLine();

    const JsonForm form_;
    std::string text_;
    std::size_t depth_ = 0;
    bool isEmpty_ = true;  // the innermost open bracket holds nothing yet
};

}  // namespace engine
