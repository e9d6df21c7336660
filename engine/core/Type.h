#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include <nlohmann/json.hpp>

#include "engine/core/EnumNames.h"
#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

namespace engine {

/// Members keep the order in which they were written.
using Json = nlohmann::ordered_json;

class Reader;
class Copier;

/// Has a list of fields made with `FIELDS`.
template <class T>
concept Described = requires(T& value) {
    T::eachField(value, [](std::string_view, auto&) {});
};

/// A picture, sound or other packaged file that is loaded once and shared by all who name it.
template <class T>
concept Media = requires(const std::string& path) {
    { T::load(path) } -> std::same_as<std::shared_ptr<T>>;
};

// How each kind of field is read, written and copied. A new kind of field is a new set of these three.

void readField(const Json& from, bool& to, Reader& reader);
void readField(const Json& from, int& to, Reader& reader);
void readField(const Json& from, std::int64_t& to, Reader& reader);
void readField(const Json& from, float& to, Reader& reader);
void readField(const Json& from, double& to, Reader& reader);
void readField(const Json& from, std::string& to, Reader& reader);
void readField(const Json& from, Vec2& to, Reader& reader);
void readField(const Json& from, Vec3& to, Reader& reader);
void readField(const Json& from, Color& to, Reader& reader);
void readField(const Json& from, Rect& to, Reader& reader);
void readField(const Json& from, Json& to, Reader& reader);

template <class T>
concept Plain = std::is_arithmetic_v<T> || std::is_same_v<T, std::string> || std::is_same_v<T, Json>;

template <Plain T>
void writeField(const T& from, Json& to) {
    to = from;
}
void writeField(const Vec2& from, Json& to);
void writeField(const Vec3& from, Json& to);
void writeField(const Color& from, Json& to);
void writeField(const Rect& from, Json& to);

/// Where a scene, template or content file is being read: finds what texts refer to, and names
/// the file and the place when something is wrong with it.
class Reader {
public:
    /// A strict reader refuses members that the record does not have; any other skips them.
    enum class Unknown { Refused, Skipped };

    explicit Reader(std::string file, Unknown unknown = Unknown::Refused)
        : file_(std::move(file)), unknown_(unknown) {}
    virtual ~Reader() = default;

    /// Throws a `ReadError`.
    [[noreturn]] void fail(const std::string& message) const;
    bool refusesUnknown() const { return unknown_ == Unknown::Refused; }

    /// Once all objects of the file exist, offers what `reference` names to `accept`: the object,
    /// then its components, until one is taken.
    virtual void resolve(const std::string& reference, std::function<bool(Object*)> accept);

    /// Names the place for the errors that happen while it lives.
    class Place {
    public:
        Place(Reader& reader, std::string_view name) : reader_(reader), length_(reader.place_.size()) {
            if (length_ && !name.starts_with('[')) reader.place_ += '.';
            reader.place_ += name;
        }
        ~Place() { reader_.place_.resize(length_); }
        Place(const Place&) = delete;

    private:
        Reader& reader_;
        std::size_t length_;
    };

    const std::string& place() const { return place_; }
    const std::string& file() const { return file_; }

private:
    std::string file_;
    std::string place_;
    Unknown unknown_;
};

struct ReadError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// While a tree of objects is copied: references to objects inside the tree turn to their copies.
class Copier {
public:
    virtual ~Copier() = default;
    virtual Object* copyOf(Object* original) { return original; }
};

/// Turns the references in a field that was just copied.
template <class T>
void relinkField(T&, Copier&) {}

// Enumerations: by name or number in files that people write, as numbers in records.

template <class T>
requires std::is_enum_v<T>
void readField(const Json& from, T& to, Reader& reader) {
    if (from.is_string()) {
        if (auto value = EnumNames<T>::find(from.template get_ref<const std::string&>()))
            to = *value;
        else
            reader.fail("there is no choice named " + from.dump());
    } else {
        int number = 0;
        readField(from, number, reader);
        to = T(number);
    }
}

template <class T>
requires std::is_enum_v<T>
void writeField(const T& from, Json& to) { to = int(from); }

// References: a path or name in the file; see `SceneLoader`.

template <class T>
void readField(const Json& from, Ref<T>& to, Reader& reader) {
    if (from.is_null()) {
        to = nullptr;
        return;
    }
    std::string reference;
    readField(from, reference, reader);
    reader.resolve(reference, [&to](Object* found) {
        to = dynamic_cast<T*>(found);
        return bool(to);
    });
}

template <class T>
void writeField(const Ref<T>&, Json& to) {
    to = nullptr;
}

template <class T>
void relinkField(Ref<T>& field, Copier& copier) {
    if (field) field = dynamic_cast<T*>(copier.copyOf(dynamic_cast<Object*>(field.get())));
}

// Media: the path below the folder of packaged files.

template <Media T>
void readField(const Json& from, std::shared_ptr<T>& to, Reader& reader) {
    if (from.is_null()) {
        to = nullptr;
        return;
    }
    std::string path;
    readField(from, path, reader);
    to = T::load(path);
    if (!to) reader.fail("there is no file " + path);
}

template <Media T>
void writeField(const std::shared_ptr<T>& from, Json& to) {
    to = from ? Json(from->path()) : Json();
}

// Lists, maps and records.

template <class T>
void readField(const Json& from, std::vector<T>& to, Reader& reader);
template <class T, std::size_t n>
void readField(const Json& from, std::array<T, n>& to, Reader& reader);
template <class T>
void readField(const Json& from, std::map<std::string, T>& to, Reader& reader);
template <class T>
void readField(const Json& from, std::optional<T>& to, Reader& reader);
template <Described T>
void readField(const Json& from, T& to, Reader& reader);

template <class T>
void writeField(const std::vector<T>& from, Json& to);
template <class T, std::size_t n>
void writeField(const std::array<T, n>& from, Json& to);
template <class T>
void writeField(const std::map<std::string, T>& from, Json& to);
template <class T>
void writeField(const std::optional<T>& from, Json& to);
template <Described T>
void writeField(const T& from, Json& to);

template <class T>
void relinkField(std::vector<T>& field, Copier& copier);
template <Described T>
void relinkField(T& field, Copier& copier);

template <class T>
void readField(const Json& from, std::vector<T>& to, Reader& reader) {
    if (from.is_null()) {
        to.clear();
        return;
    }
    if (!from.is_array()) reader.fail("a list is wanted");
    // References are filled in later, so the elements have to stay where they are from now on.
    std::vector<T>(from.size()).swap(to);
    for (std::size_t i = 0; i < from.size(); ++i) {
        Reader::Place place(reader, "[" + std::to_string(i) + "]");
        if constexpr (std::is_same_v<T, bool>) {
            bool flag = false;
            readField(from[i], flag, reader);
            to[i] = flag;
        } else {
            readField(from[i], to[i], reader);
        }
    }
}

template <class T, std::size_t n>
void readField(const Json& from, std::array<T, n>& to, Reader& reader) {
    if (!from.is_array() || from.size() != n) reader.fail("a list of " + std::to_string(n) + " is wanted");
    for (std::size_t i = 0; i < n; ++i) {
        Reader::Place place(reader, "[" + std::to_string(i) + "]");
        readField(from[i], to[i], reader);
    }
}

template <class T>
void readField(const Json& from, std::map<std::string, T>& to, Reader& reader) {
    to.clear();
    if (from.is_null()) return;
    if (!from.is_object()) reader.fail("a table is wanted");
    for (auto& [name, value] : from.items()) {
        Reader::Place place(reader, name);
        readField(value, to[name], reader);
    }
}

template <class T>
void readField(const Json& from, std::optional<T>& to, Reader& reader) {
    if (from.is_null())
        to.reset();
    else
        readField(from, to.emplace(), reader);
}

/// Members that the text lacks keep the value that the record had.
template <Described T>
void readField(const Json& from, T& to, Reader& reader) {
    if (!from.is_object()) reader.fail("a record is wanted");
    std::size_t known = 0;
    T::eachField(to, [&](std::string_view name, auto& field) {
        auto member = from.find(name);
        if (member == from.end()) return;
        ++known;
        Reader::Place place(reader, name);
        readField(*member, field, reader);
    });
    if (known == from.size() || !reader.refusesUnknown()) return;
    for (auto& member : from.items()) {
        bool found = false;
        T::eachField(to, [&](std::string_view name, auto&) { found |= name == member.key(); });
        if (!found) reader.fail("there is no field \"" + member.key() + "\"");
    }
}

template <class T>
void writeField(const std::vector<T>& from, Json& to) {
    to = Json::array();
    for (const T& item : from) writeField(item, to.emplace_back());
}

template <class T, std::size_t n>
void writeField(const std::array<T, n>& from, Json& to) {
    to = Json::array();
    for (const T& item : from) writeField(item, to.emplace_back());
}

template <class T>
void writeField(const std::map<std::string, T>& from, Json& to) {
    to = Json::object();
    for (auto& [name, value] : from) writeField(value, to[name]);
}

template <class T>
void writeField(const std::optional<T>& from, Json& to) {
    if (from)
        writeField(*from, to);
    else
        to = nullptr;
}

template <Described T>
void writeField(const T& from, Json& to) {
    to = Json::object();
    T::eachField(from, [&](std::string_view name, auto& field) { writeField(field, to[std::string(name)]); });
}

template <class T>
void relinkField(std::vector<T>& field, Copier& copier) {
    if constexpr (!std::is_same_v<T, bool>)
        for (T& item : field) relinkField(item, copier);
}

template <Described T>
void relinkField(T& field, Copier& copier) {
    T::eachField(field, [&](std::string_view, auto& member) { relinkField(member, copier); });
}

/// What a field's class can do, without knowing the class.
struct Type {
    const std::type_info& id;
    std::shared_ptr<void> (*make)();  // a value of its own
    void (*read)(const Json& from, void* to, Reader& reader);
    void (*write)(const void* from, Json& to);
    void (*copy)(const void* from, void* to, Copier& copier);
};

template <class T>
const Type& typeOf() {
    static const Type type{
        typeid(T), []() -> std::shared_ptr<void> { return std::make_shared<T>(); },
        [](const Json& from, void* to, Reader& reader) { readField(from, *static_cast<T*>(to), reader); },
        [](const void* from, Json& to) { writeField(*static_cast<const T*>(from), to); },
        [](const void* from, void* to, Copier& copier) {
            *static_cast<T*>(to) = *static_cast<const T*>(from);
            relinkField(*static_cast<T*>(to), copier);
        }};
    return type;
}

}  // namespace engine
