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

// Writing fills an empty value; what has nothing to say leaves it empty.

void writeField(const bool& from, Json& to);
void writeField(const int& from, Json& to);
void writeField(const std::int64_t& from, Json& to);
void writeField(const float& from, Json& to);
void writeField(const double& from, Json& to);
void writeField(const std::string& from, Json& to);
void writeField(const Json& from, Json& to);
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
    /// The same for a picture, sound or other file that can't be had.
    [[noreturn]] virtual void refuseFile(const std::string& path) const;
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

    std::string file, place;  // of a value that doesn't fit, such as "objects[2].word"
};

/// While a tree of objects is copied: references to objects inside the tree turn to their copies.
class Copier {
public:
    virtual ~Copier() = default;
    virtual Object* copyOf(Object* original) { return original; }
};

/// What a field's class can do, without knowing the class. All that reads and writes works through
/// this, so that describing a class adds next to no code.
struct Type {
    const std::type_info& id;
    void* (*create)();
    void (*destroy)(void* value);
    void (*read)(const Json& from, void* to, Reader& reader);
    void (*write)(const void* from, Json& to);
    void (*assign)(const void* from, void* to);
    void (*relink)(void* value, Copier& copier);

    /// A value of its own.
    std::shared_ptr<void> make() const { return {create(), destroy}; }
    void copy(const void* from, void* to, Copier& copier) const {
        assign(from, to);
        relink(to, copier);
    }
};

template <class T>
const Type& typeOf();

struct FieldInfo {
    std::string_view name;
    std::ptrdiff_t offset;  // from the start of the record, or of the `Object`
    const Type* type;

    void* in(void* record) const { return static_cast<char*>(record) + offset; }
    const void* in(const void* record) const { return static_cast<const char*>(record) + offset; }
    void* in(Object& object) const { return in(static_cast<void*>(&object)); }
    const void* in(const Object& object) const { return in(static_cast<const void*>(&object)); }
};

class FieldList {
public:
    void add(std::string_view name, std::ptrdiff_t offset, const Type& type);
    const std::vector<FieldInfo>& all() const { return fields_; }
    const FieldInfo* find(std::string_view name) const;

private:
    std::vector<FieldInfo> fields_;
};

/// `start` is where the offsets count from.
template <Described T>
void listFields(T& sample, void* start, FieldList& list) {
    T::eachField(sample, [&]<class Field>(std::string_view name, Field& field) {
        list.add(name, reinterpret_cast<char*>(&field) - static_cast<char*>(start), typeOf<Field>());
    });
}

template <Described T>
const FieldList& fieldsOf() {
    static const FieldList fields = [] {
        FieldList list;
        T sample;
        listFields(sample, &sample, list);
        return list;
    }();
    return fields;
}

/// How a list or table of whatever it holds is handled.
struct ListType {
    const Type& element;
    void (*reset)(void* list, std::size_t count);
    std::size_t (*count)(const void* list);
    void* (*at)(void* list, std::size_t index);
};
struct TableType {
    const Type& element;
    void (*clear)(void* table);
    void* (*add)(void* table, const std::string& name);
    void (*write)(const void* table, Json& to);
    void (*relink)(void* table, Copier& copier);
};

bool isNone(const Json& from);
/// Its index among `names`, which stand for whole numbers from `first` on.
int readChoice(const Json& from, const std::string_view* names, int count, int first, Reader& reader);
void readReference(const Json& from, std::function<bool(Object*)> accept, Reader& reader);
void readRecord(const Json& from, void* to, const FieldList& fields, Reader& reader);
void writeRecord(const void* from, const FieldList& fields, Json& to);
void relinkRecord(void* record, const FieldList& fields, Copier& copier);
void readList(const Json& from, void* to, const ListType& type, Reader& reader);
void writeList(const void* from, const ListType& type, Json& to);
void relinkList(void* list, const ListType& type, Copier& copier);
/// Of just so many elements that lie side by side.
void readArray(const Json& from, void* first, std::size_t count, std::size_t size, const Type& type,
               Reader& reader);
void writeArray(const void* first, std::size_t count, std::size_t size, const Type& type, Json& to);
void readTable(const Json& from, void* to, const TableType& type, Reader& reader);
void writeTable(const void* from, const TableType& type, Json& to);
/// Added where the table doesn't have it yet.
Json& member(Json& table, const std::string& name);

/// Turns the references in a field that was just copied.
template <class T>
void relinkField(T&, Copier&) {}

// Enumerations: by name or number in files that people write, as numbers in records.

template <class T>
requires std::is_enum_v<T>
void readField(const Json& from, T& to, Reader& reader) {
    using Names = EnumNames<T>;
    to = T(readChoice(from, Names::names.data(), int(Names::names.size()), Names::first, reader));
}

template <class T>
requires std::is_enum_v<T>
void writeField(const T& from, Json& to) { writeField(int(from), to); }

// References: a path or name in the file; see `SceneReader`.

template <class T>
void readField(const Json& from, Ref<T>& to, Reader& reader) {
    to = nullptr;
    if (isNone(from)) return;
    readReference(
        from,
        [&to](Object* found) {
            to = dynamic_cast<T*>(found);
            return bool(to);
        },
        reader);
}

template <class T>
void writeField(const Ref<T>&, Json&) {}

template <class T>
void relinkField(Ref<T>& field, Copier& copier) {
    if (field) field = dynamic_cast<T*>(copier.copyOf(dynamic_cast<Object*>(field.get())));
}

// Media: the path below the folder of packaged files.

template <Media T>
void readField(const Json& from, std::shared_ptr<T>& to, Reader& reader) {
    std::string path;
    readField(from, path, reader);
    to = path.empty() ? nullptr : T::load(path);
    if (!to && !path.empty()) reader.refuseFile(path);
}

template <Media T>
void writeField(const std::shared_ptr<T>& from, Json& to) {
    if (from) writeField(from->path(), to);
}

// Lists, tables and records.

template <class T>
const ListType& listTypeOf() {
    using List = std::vector<T>;
    static const ListType type{
        typeOf<T>(),
        // References are filled in later, so the elements have to stay where they are from now on.
        [](void* list, std::size_t count) { List(count).swap(*static_cast<List*>(list)); },
        [](const void* list) { return static_cast<const List*>(list)->size(); },
        [](void* list, std::size_t index) -> void* { return static_cast<List*>(list)->data() + index; }};
    return type;
}

template <class T>
const TableType& tableTypeOf() {
    using Table = std::map<std::string, T>;
    static const TableType type{
        typeOf<T>(), [](void* table) { static_cast<Table*>(table)->clear(); },
        [](void* table, const std::string& name) -> void* { return &(*static_cast<Table*>(table))[name]; },
        [](const void* table, Json& to) {
            for (auto& [name, value] : *static_cast<const Table*>(table))
                typeOf<T>().write(&value, member(to, name));
        },
        [](void* table, Copier& copier) {
            for (auto& [name, value] : *static_cast<Table*>(table)) typeOf<T>().relink(&value, copier);
        }};
    return type;
}

template <class T>
void readField(const Json& from, std::vector<T>& to, Reader& reader) {
    readList(from, &to, listTypeOf<T>(), reader);
}
template <class T>
void writeField(const std::vector<T>& from, Json& to) {
    writeList(&from, listTypeOf<T>(), to);
}
template <class T>
void relinkField(std::vector<T>& field, Copier& copier) {
    relinkList(&field, listTypeOf<T>(), copier);
}

void readField(const Json& from, std::vector<bool>& to, Reader& reader);
void writeField(const std::vector<bool>& from, Json& to);
inline void relinkField(std::vector<bool>&, Copier&) {}

template <class T, std::size_t n>
void readField(const Json& from, std::array<T, n>& to, Reader& reader) {
    readArray(from, to.data(), n, sizeof(T), typeOf<T>(), reader);
}
template <class T, std::size_t n>
void writeField(const std::array<T, n>& from, Json& to) {
    writeArray(from.data(), n, sizeof(T), typeOf<T>(), to);
}
template <class T, std::size_t n>
void relinkField(std::array<T, n>& field, Copier& copier) {
    for (T& element : field) typeOf<T>().relink(&element, copier);
}

template <class T>
void readField(const Json& from, std::map<std::string, T>& to, Reader& reader) {
    readTable(from, &to, tableTypeOf<T>(), reader);
}
template <class T>
void writeField(const std::map<std::string, T>& from, Json& to) {
    writeTable(&from, tableTypeOf<T>(), to);
}
template <class T>
void relinkField(std::map<std::string, T>& field, Copier& copier) {
    tableTypeOf<T>().relink(&field, copier);
}

template <class T>
void readField(const Json& from, std::optional<T>& to, Reader& reader) {
    to.reset();
    if (!isNone(from)) typeOf<T>().read(from, &to.emplace(), reader);
}
template <class T>
void writeField(const std::optional<T>& from, Json& to) {
    if (from) typeOf<T>().write(&*from, to);
}
template <class T>
void relinkField(std::optional<T>& field, Copier& copier) {
    if (field) typeOf<T>().relink(&*field, copier);
}

/// Members that the text lacks keep the value that the record had.
template <Described T>
void readField(const Json& from, T& to, Reader& reader) {
    readRecord(from, &to, fieldsOf<T>(), reader);
}
template <Described T>
void writeField(const T& from, Json& to) {
    writeRecord(&from, fieldsOf<T>(), to);
}
template <Described T>
void relinkField(T& field, Copier& copier) {
    relinkRecord(&field, fieldsOf<T>(), copier);
}

template <class T>
const Type& typeOf() {
    static const Type type{
        typeid(T),
        []() -> void* { return new T(); },
        [](void* value) { delete static_cast<T*>(value); },
        [](const Json& from, void* to, Reader& reader) { readField(from, *static_cast<T*>(to), reader); },
        [](const void* from, Json& to) { writeField(*static_cast<const T*>(from), to); },
        [](const void* from, void* to) { *static_cast<T*>(to) = *static_cast<const T*>(from); },
        [](void* value, Copier& copier) { relinkField(*static_cast<T*>(value), copier); }};
    return type;
}

}  // namespace engine
