#include "engine/cloud/CloudValues.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/core/JsonText.h"
#include "engine/core/Secure.h"

namespace engine {

namespace {

/// Goes through a text without building anything, and stops where it is too much.
class ShapeCheck : public Json::json_sax_t {
public:
    bool null() override { return count(); }
    bool boolean(bool) override { return count(); }
    bool number_integer(number_integer_t) override { return count(); }
    bool number_unsigned(number_unsigned_t) override { return count(); }
    bool number_float(number_float_t, const string_t&) override { return count(); }
    bool string(string_t&) override { return count(); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return open(); }
    bool start_array(std::size_t) override { return open(); }
    bool end_object() override { return close(); }
    bool end_array() override { return close(); }
    bool key(string_t&) override { return ++keys_.back() <= widest; }
    bool parse_error(std::size_t, const std::string&, const Json::exception&) override { return false; }

private:
    // Each key of an object is compared with all before it.
    static constexpr std::size_t deepest = 64, widest = 5'000, mostValues = 200'000;

    bool count() { return ++values_ <= mostValues; }
    bool open() {
        keys_.push_back(0);
        return count() && keys_.size() <= deepest;
    }
    bool close() {
        keys_.pop_back();
        return true;
    }

    std::vector<std::size_t> keys_;  // in each bracket that is open
    std::size_t values_ = 0;
};

}  // namespace

bool isWithin(const CloudPath& path, const CloudPath& node) {
    return path.size() >= node.size() && std::equal(node.begin(), node.end(), path.begin());
}

std::string fingerprintOf(const Json& value) { return sha256(jsonText(value)); }

std::optional<Json> parseCloudJson(const std::string& text) {
    ShapeCheck check;
    if (!Json::sax_parse(text, &check)) return std::nullopt;
    return std::make_optional(Json::parse(text));
}

}  // namespace engine
