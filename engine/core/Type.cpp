/*
 * Turns Json into values and back, and relinks references in copied values, for whatever class a
 * `Type` describes. Plain values are converted directly; records, lists, arrays and tables are
 * walked by untyped address, and their parts go back through their own `Type`, so nested data runs
 * as a recursion between these functions and the templates in the header. On the way down,
 * `Reader::Place` extends the path that `Reader::fail` puts into its error. A failure throws at
 * once, so what was read before it has already changed the target.
 */
#include "engine/core/Type.h"

#include <charconv>

#include <fmt/format.h>

namespace engine {

void Reader::refuseFile(const std::string& path) const { fail("there is no file " + path); }

// Gives a message such as "a.json: objects[2].word: a list is wanted"; at the top level, where the
// place is empty, its colon goes too. File and place also travel as separate members for whoever
// catches the error.
void Reader::fail(const std::string& message) const {
    ReadError error(fmt::format("{}: {}{}{}", file_, place_, place_.empty() ? "" : ": ", message));
    error.file = file_;
    error.place = place_;
    throw error;
}

// A plain reader knows no objects, so it refuses each reference; one that does know them overrides
// this.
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
    // Reading goes through `readArray`, which insists on the exact count: [1, 2, 3] is refused for
    // a `Vec2`.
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
    // The narrowed number must widen back to the same one. 3000000000 would come back as
    // -1294967296 and is refused, as are numbers too far below zero.
    if (wide != std::int64_t(int(wide))) reader.fail(from.dump() + " is too large");
    to = int(wide);
}

void readField(const Json& from, std::int64_t& to, Reader& reader) {
    // It goes by how the number is written: 2 passes, 2.0 is refused.
    if (!from.is_number_integer()) reader.fail("a whole number is wanted, not " + from.dump());
    readNumber(from, to, reader);
}

void readField(const Json& from, float& to, Reader& reader) { readNumber(from, to, reader); }
void readField(const Json& from, double& to, Reader& reader) { readNumber(from, to, reader); }

void readField(const Json& from, std::string& to, Reader& reader) {
    // Null reads as empty, which is also how an empty `TextOrNone` is written.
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
    // Two numbers leave the depth alone: [3, 4] read into {0, 0, 5} gives {3, 4, 5}.
    if (from.is_array() && from.size() == 2) {
        auto [x, y] = readNumbers<2>(from, reader);
        to = {x, y, to.z};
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

namespace {

/// The shortest number that reads as the same one: 0.1, not 0.10000000149011612.
double shortest(float number) {
    char digits[32];
    // For a `float`, `to_chars` picks the fewest digits that still give that `float` back. Read
    // again as a `double`, those digits yield the one nearest to 0.1, which Json then prints
    // briefly.
    const auto written = std::to_chars(digits, std::end(digits), number);
    double result = number;
    std::from_chars(digits, written.ptr, result);
    return result;
}

}  // namespace

void writeField(const Vec2& from, Json& to) { to = Json::array({shortest(from.x), shortest(from.y)}); }
void writeField(const Vec3& from, Json& to) {
    to = Json::array({shortest(from.x), shortest(from.y), shortest(from.z)});
}
void writeField(const Color& from, Json& to) { to = from.text(); }
void writeField(const Rect& from, Json& to) {
    to = Json::array(
        {shortest(from.min.x), shortest(from.min.y), shortest(from.size.x), shortest(from.size.y)});
}

void writeField(const bool& from, Json& to) { to = from; }
void writeField(const int& from, Json& to) { to = from; }
void writeField(const std::int64_t& from, Json& to) { to = from; }
void writeField(const float& from, Json& to) { to = shortest(from); }
void writeField(const double& from, Json& to) { to = from; }
void writeField(const std::string& from, Json& to) { to = from; }
void writeField(const Json& from, Json& to) { to = from; }

// The list keeps a view of the name and a pointer to the type, so both must outlive it.
void FieldList::add(std::string_view name, std::ptrdiff_t offset, const Type& type) {
    fields_.push_back({name, offset, &type});
}

const FieldInfo* FieldList::find(std::string_view name) const {
    for (const FieldInfo& field : fields_)
        if (field.name == name) return &field;
    return nullptr;
}

bool isNone(const Json& from) { return from.is_null(); }

// A number is returned as it is. A name gives `first` plus its index: with `first` 1, the third
// name gives 3. An empty text is refused even if `names` has an empty entry.
int readChoice(const Json& from, const std::string_view* names, int count, int first, Reader& reader) {
    int number = 0;
    if (!from.is_string()) {
        readField(from, number, reader);
        return number;
    }
    const std::string& wanted = from.get_ref<const std::string&>();
    for (int i = 0; i < count; ++i)
        if (!wanted.empty() && names[i] == wanted) return first + i;
    reader.fail("there is no choice named " + from.dump());
}

// The reader may call `accept` only after the whole file is read, so the field that `accept` fills
// must not move until then.
void readReference(const Json& from, std::function<bool(Object*)> accept, Reader& reader) {
    std::string reference;
    readField(from, reference, reader);
    reader.resolve(reference, std::move(accept));
}

// Goes by the members of the text, not by the fields, so a missing member causes no error. Null is
// refused here, unlike in lists and tables.
void readRecord(const Json& from, void* to, const FieldList& fields, Reader& reader) {
    if (!from.is_object()) reader.fail("a list of fields in braces is wanted");
    for (auto& [name, value] : from.items()) {
        if (const FieldInfo* field = fields.find(name)) {
            Reader::Place place(reader, name);
            field->type->read(value, field->in(to), reader);
        } else if (reader.refusesUnknown()) {
            // The `Place` is confined to the branch above, so this error names the record and not
            // the unknown member.
            reader.fail("there is no field \"" + name + "\"");
        }
    }
}

void writeRecord(const void* from, const FieldList& fields, Json& to) {
    Json::object_t members;
    members.reserve(fields.all().size());  // growing copies all there is, however deep
    // Members follow the order of the field list. A field whose writer does nothing, such as a
    // `Ref`, still appears, as null.
    for (const FieldInfo& field : fields.all())
        field.type->write(field.in(from), members.emplace_back(std::string(field.name), Json()).second);
    to = std::move(members);
}

void relinkRecord(void* record, const FieldList& fields, Copier& copier) {
    for (const FieldInfo& field : fields.all()) field.type->relink(field.in(record), copier);
}

namespace {

void readElement(const Json& from, std::size_t index, void* to, const Type& type, Reader& reader) {
    // An index joins the path without a dot, as in "objects[2]".
    Reader::Place place(reader, "[" + std::to_string(index) + "]");
    type.read(from[index], to, reader);
}

}  // namespace

void readList(const Json& from, void* to, const ListType& type, Reader& reader) {
    if (!from.is_null() && !from.is_array()) reader.fail("a list is wanted");
    // Null has size 0 and so gives an empty list. The full size is set before the first element is
    // read, because references inside the elements keep their addresses.
    type.reset(to, from.size());
    for (std::size_t i = 0; i < from.size(); ++i) readElement(from, i, type.at(to, i), type.element, reader);
}

void writeList(const void* from, const ListType& type, Json& to) {
    // Set first, so that an empty list is written as [] and not as null.
    to = Json::array();
    for (std::size_t i = 0; i < type.count(from); ++i)
        type.element.write(type.at(const_cast<void*>(from), i), to.emplace_back());
}

void relinkList(void* list, const ListType& type, Copier& copier) {
    for (std::size_t i = 0; i < type.count(list); ++i) type.element.relink(type.at(list, i), copier);
}

// `std::vector<bool>` packs its flags into bits that have no address, so it can't go through
// `ListType::at`; each flag is read into a local one first.
void readField(const Json& from, std::vector<bool>& to, Reader& reader) {
    if (!from.is_null() && !from.is_array()) reader.fail("a list is wanted");
    to.assign(from.size(), false);
    for (std::size_t i = 0; i < from.size(); ++i) {
        bool flag = false;
        readElement(from, i, &flag, typeOf<bool>(), reader);
        to[i] = flag;
    }
}

void writeField(const std::vector<bool>& from, Json& to) {
    to = Json::array();
    for (const bool flag : from) to.push_back(flag);
}

// The length is fixed, so null and any other count are refused. Element `i` starts `i * size`
// bytes after the first: with a `size` of 4, the third is at byte 8.
void readArray(const Json& from, void* first, std::size_t count, std::size_t size, const Type& type,
               Reader& reader) {
    if (!from.is_array() || from.size() != count) reader.fail(fmt::format("a list of {} is wanted", count));
    for (std::size_t i = 0; i < count; ++i)
        readElement(from, i, static_cast<char*>(first) + i * size, type, reader);
}

void writeArray(const void* first, std::size_t count, std::size_t size, const Type& type, Json& to) {
    to = Json::array();
    for (std::size_t i = 0; i < count; ++i)
        type.write(static_cast<const char*>(first) + i * size, to.emplace_back());
}

// The old content goes first, so unlike in a record, names that the text lacks disappear. Null
// gives an empty table. `add` returns an address inside a `std::map`, which stays valid while
// further names are added.
void readTable(const Json& from, void* to, const TableType& type, Reader& reader) {
    if (!from.is_null() && !from.is_object()) reader.fail("a table is wanted");
    type.clear(to);
    for (auto& [name, value] : from.items()) {
        Reader::Place place(reader, name);
        type.element.read(value, type.add(to, name), reader);
    }
}

void writeTable(const void* from, const TableType& type, Json& to) {
    // An empty table becomes {} rather than null, as `type.write` adds nothing then.
    to = Json::object();
    type.write(from, to);
}

Json& member(Json& table, const std::string& name) { return table[name]; }

}  // namespace engine
