#include "engine/core/Type.h"

#include <fmt/format.h>

namespace engine {

void Reader::fail(const std::string& message) const {
    throw ReadError(fmt::format("{}: {}{}{}", file_, place_, place_.empty() ? "" : ": ", message));
}

void Reader::resolve(const std::string& reference, std::function<bool(Object*)>) {
    fail("nothing can be referred to here, not even \"" + reference + "\"");
}

namespace {

template <class T>
void readNumber(const Json& from, T& to, Reader& reader) {
    if (!from.is_number()) reader.fail("a number is wanted, not " + from.dump());
    to = from.get<T>();
}

/// Vectors, rectangles and the like: a list of that many numbers.
template <int count>
std::array<float, count> readNumbers(const Json& from, Reader& reader) {
    std::array<float, count> numbers{};
    readField(from, numbers, reader);
    return numbers;
}

}  // namespace

void readField(const Json& from, bool& to, Reader& reader) {
    if (!from.is_boolean()) reader.fail("true or false is wanted, not " + from.dump());
    to = from.get<bool>();
}

void readField(const Json& from, int& to, Reader& reader) {
    std::int64_t wide = 0;
    readField(from, wide, reader);
    if (wide != std::int64_t(int(wide))) reader.fail(from.dump() + " is too large");
    to = int(wide);
}

void readField(const Json& from, std::int64_t& to, Reader& reader) {
    if (!from.is_number_integer()) reader.fail("a whole number is wanted, not " + from.dump());
    readNumber(from, to, reader);
}

void readField(const Json& from, float& to, Reader& reader) { readNumber(from, to, reader); }
void readField(const Json& from, double& to, Reader& reader) { readNumber(from, to, reader); }

void readField(const Json& from, std::string& to, Reader& reader) {
    if (from.is_null())
        to.clear();
    else if (from.is_string())
        to = from.get_ref<const std::string&>();
    else
        reader.fail("a text is wanted, not " + from.dump());
}

void readField(const Json& from, Vec2& to, Reader& reader) {
    auto [x, y] = readNumbers<2>(from, reader);
    to = {x, y};
}

void readField(const Json& from, Vec3& to, Reader& reader) {
    if (from.is_array() && from.size() == 2) {
        to = Vec3(from[0].get<float>(), from[1].get<float>(), to.z);
        return;
    }
    auto [x, y, z] = readNumbers<3>(from, reader);
    to = {x, y, z};
}

void readField(const Json& from, Color& to, Reader& reader) {
    if (!from.is_string() || !Color::parse(from.get_ref<const std::string&>(), to))
        reader.fail("a colour such as \"#FFC928\" is wanted, not " + from.dump());
}

void readField(const Json& from, Rect& to, Reader& reader) {
    auto [x, y, width, height] = readNumbers<4>(from, reader);
    to = {{x, y}, {width, height}};
}

void readField(const Json& from, Json& to, Reader&) { to = from; }

void writeField(const Vec2& from, Json& to) { to = Json::array({from.x, from.y}); }
void writeField(const Vec3& from, Json& to) { to = Json::array({from.x, from.y, from.z}); }
void writeField(const Color& from, Json& to) { to = from.text(); }
void writeField(const Rect& from, Json& to) {
    to = Json::array({from.min.x, from.min.y, from.size.x, from.size.y});
}

}  // namespace engine
