/*
 * Parses JSON under limits on depth, width and number of values, and writes JSON back as text. The
 * parser reports each piece to `JsonBuilder`, where a callback that returns false ends the parse.
 * `open_` is the stack of brackets not yet closed: an opening one is pushed, values go into the
 * topmost through `place`, and a closed one is popped and placed in the one around it.
 */
#include "engine/core/JsonText.h"

#include <algorithm>
#include <string_view>

namespace engine {

namespace {

using Members = std::vector<std::pair<std::string, Json>>;

/// Of two members with one key the later counts, at the place of the earlier.
void dropRepeated(Members& members) {
    // The views point into the keys of `members`, so only values may move until the loop is done.
    // Pairs sort by key and then by place, which puts repeated keys side by side in the order they
    // were read.
    std::vector<std::pair<std::string_view, std::size_t>> places;
    for (auto& [key, value] : members) places.emplace_back(key, places.size());
    std::ranges::sort(places);
    std::vector<bool> isRepeated(members.size());
    // For a:1, b:2, a:3 the sorted places are a0, a2, b1. The second "a" hands its 3 to place 0
    // and is marked, which leaves a:3, b:2.
    for (std::size_t i = 0, first = 0; i < places.size(); ++i) {
        if (places[i].first != places[first].first) first = i;
        isRepeated[places[i].second] = i != first;
        if (i != first) members[places[first].second].second = std::move(members[places[i].second].second);
    }
    std::size_t place = 0;
    // `place` is captured by reference, so the count goes on even if the algorithm copies the
    // predicate.
    std::erase_if(members, [&](auto&) { return isRepeated[place++]; });
}

/// Takes a value as its pieces are read, and stops where it is too much. The library's own way looks for each
/// key among all before it.
class JsonBuilder : public Json::json_sax_t {
public:
    JsonBuilder(std::size_t deepest, std::size_t widest, std::size_t mostValues)
        : deepest_(deepest), widest_(widest), valuesLeft_(mostValues) {}

    Json result;

    bool null() override { return take(nullptr); }
    bool boolean(bool value) override { return take(value); }
    bool number_integer(number_integer_t value) override { return take(value); }
    bool number_unsigned(number_unsigned_t value) override { return take(value); }
    bool number_float(number_float_t value, const string_t&) override { return take(value); }
    bool string(string_t& value) override { return take(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return open(true); }
    bool start_array(std::size_t) override { return open(false); }
    bool key(string_t& key) override {
        // The null holds the place until `place` puts the member's value there. Repeated keys
        // count towards `widest_`, since they are dropped only at the closing bracket.
        open_.back().members.emplace_back(std::move(key), nullptr);
        return open_.back().members.size() <= widest_;
    }
    bool end_object() override {
        Members members = std::move(open_.back().members);
        dropRepeated(members);
        // The bracket must be popped before `place` runs, or the object would be put into itself
        // instead of the one around it.
        open_.pop_back();
        place(Json::object_t(std::move_iterator(members.begin()), std::move_iterator(members.end())));
        return true;
    }
    bool end_array() override {
        Json::array_t items = std::move(open_.back().items);
        open_.pop_back();
        place(std::move(items));
        return true;
    }
    bool parse_error(std::size_t, const std::string&, const Json::exception&) override { return false; }

private:
    struct Bracket {
        bool isObject;
        Members members;
        Json::array_t items;
    };

    // With `deepest_` at 0 a lone value or an empty array passes, but nothing inside a bracket
    // does. Brackets count as values, keys don't. At 0 the count wraps around, but the false
    // returned then ends the parse, so it is not asked again.
    bool mayHaveOneMore() { return open_.size() <= deepest_ && valuesLeft_-- > 0; }
    bool open(bool isObject) {
        if (!mayHaveOneMore()) return false;
        open_.push_back({isObject, {}, {}});
        return true;
    }
    bool take(Json value) {
        if (!mayHaveOneMore()) return false;
        place(std::move(value));
        return true;
    }
    void place(Json value) {
        if (open_.empty())
            result = std::move(value);
        else if (open_.back().isObject)
            open_.back().members.back().second = std::move(value);
        else
            open_.back().items.push_back(std::move(value));
    }

    const std::size_t deepest_, widest_;
    std::size_t valuesLeft_;
    std::vector<Bracket> open_;
};

}  // namespace

std::optional<Json> parseUntrustedJson(const std::string& text, std::size_t deepest, std::size_t widest,
                                       std::size_t mostValues) {
    JsonBuilder builder(deepest, widest, mostValues);
    // Text left over after the first complete value also makes this fail.
    if (!Json::sax_parse(text, &builder)) return std::nullopt;
    return std::make_optional(std::move(builder.result));
}

std::string jsonText(const Json& value, int indent) {
    return value.dump(indent, ' ', false, Json::error_handler_t::replace);
}

// On a JSON value that is no object, `find` gives `end()`, so the result is empty there too.
std::string textIn(const Json& object, const char* member) {
    const auto found = object.find(member);
    return found != object.end() && found->is_string() ? found->get<std::string>() : "";
}

}  // namespace engine
