#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/DateTime.h"
#include "engine/core/OrderedMap.h"

namespace simdjson::dom {
class element;
}

namespace engine {

/// What came of reading a text. It names places and never quotes values, so it is fit for the log.
struct Reading {
    std::string error;         // why nothing was read; empty when the text is a record
    std::string firstUnknown;  // the place of a member that the record doesn't have
    std::string firstWrong;    // and of one that holds something else than its field does
};

/// Fills a record from JSON text that may come from anywhere. What it can't use it skips: that field
/// keeps its value. It takes time in proportion to the text, and goes no deeper than the record does.
class RecordReader {
public:
    template <Described T>
    static Reading read(const std::string& text, T& record) {
        return parse(text, [&](const RecordReader& whole) { whole.into(record); });
    }

private:
    using Visit = std::function<void(const RecordReader&)>;

    RecordReader(const simdjson::dom::element& value, Reading& reading, const RecordReader* parent,
                 std::string_view name)
        : value_(value), reading_(reading), parent_(parent), name_(name) {}

    static Reading parse(const std::string& text, const Visit& visit);

    /// Whether the field was filled. Null fills nothing, and is no fault.
    template <class T>
    bool into(T& field) const {
        if (isNone()) return false;
        if (take(field)) return true;
        note(reading_.firstWrong);
        return false;
    }
    template <class T>
    bool into(std::optional<T>& field) const {
        if (isNone()) field.reset();
        T value{};
        if (!into(value)) return false;
        field = std::move(value);
        return true;
    }

    // Each is false where the value is of another kind.

    bool take(bool& flag) const;
    bool take(int& number) const;
    bool take(float& number) const;
    bool take(std::string& text) const;
    bool take(DateTime& date) const;

    template <class T>
    requires std::is_enum_v<T>
    bool take(T& choice) const {
        int number = 0;
        if (!take(number)) return false;
        choice = T(number);
        return true;
    }

    /// An element that is skipped keeps its place, so that the others keep theirs.
    template <class T>
    bool take(std::vector<T>& list) const {
        if (!isList()) return false;
        list.clear();
        eachElement([&](const RecordReader& element) {
            T value{};
            element.into(value);
            list.push_back(std::move(value));
        });
        return true;
    }

    /// An entry that is null or skipped isn't there.
    template <class T>
    bool take(OrderedMap<T>& table) const {
        if (!isTable()) return false;
        table.clear();
        table.reserve(memberCount());
        eachEntry([&](const RecordReader& entry) {
            T value{};
            if (entry.into(value)) table.emplace_back(entry.name_, std::move(value));
        });
        return true;
    }

    template <Described T>
    bool take(T& record) const {
        if (!isTable()) return false;
        eachMember([&](const RecordReader& member) {
            bool isKnown = false;
            T::eachField(record, [&](std::string_view name, auto& field) {
                if (name != member.name_) return;
                isKnown = true;
                member.into(field);
            });
            if (!isKnown) member.note(reading_.firstUnknown);
        });
        return true;
    }

    bool isNone() const;
    bool isList() const;
    bool isTable() const;
    std::size_t memberCount() const;
    void eachElement(const Visit& visit) const;
    void eachMember(const Visit& visit) const;
    /// Of members with the same name only the first.
    void eachEntry(const Visit& visit) const;
    /// Writes the place of this value there, unless it holds an earlier one.
    void note(std::string& first) const;

    const simdjson::dom::element& value_;
    Reading& reading_;
    const RecordReader* parent_;
    std::string_view name_;
};

}  // namespace engine
