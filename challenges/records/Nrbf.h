#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

/// MS-NRBF, the published binary format for graphs of objects, as far as profiles need it: texts,
/// 32-bit numbers, plain arrays and class records. Reading gives data; nothing is made by its name.
namespace Kelvaro::Nrbf {

enum class Record : std::uint8_t {
    Header = 0,
    ClassWithId = 1,
    SystemClassWithMembersAndTypes = 4,
    ClassWithMembersAndTypes = 5,
    String = 6,
    BinaryArray = 7,
    MemberReference = 9,
    Null = 10,
    MessageEnd = 11,
    Library = 12,
    NullMultiple256 = 13,
    NullMultiple = 14,
    ArraySinglePrimitive = 15,
    ArraySingleObject = 16,
};
enum class BinaryType : std::uint8_t {
    Primitive,
    String,
    Object,
    SystemClass,
    Class,
    ObjectArray,
    StringArray,
    PrimitiveArray
};
enum class Primitive : std::uint8_t { None = 0, Int32 = 8, Single = 11 };

/// It never quotes the data, so it is fit for the log.
struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Member {
    std::string name;
    BinaryType type = BinaryType::Object;
    Primitive primitive = Primitive::None;  // of a primitive, or of an array of them
    std::string className;                  // of a class
};

struct Class {
    std::string name;
    std::vector<Member> members;
};

struct Reference {
    std::int32_t id = 0;
};
using Value = std::variant<std::monostate, std::int32_t, float, Reference>;

struct Node {
    enum class Kind { Text, Array, Instance } kind = Kind::Instance;
    std::string text;
    std::shared_ptr<const Class> type;  // of an instance
    std::vector<Value> values;          // its members in order, or the elements
};

struct Graph {
    Reference root;
    std::map<std::int32_t, Node> nodes;
};

/// Takes any bytes, in bounded time and memory. Throws an `Error`.
Graph read(std::string_view bytes);
/// The root has to be a class of the system's own; all other classes are noted under `library`.
std::string write(const Graph& graph, const std::string& library);

}  // namespace Kelvaro::Nrbf
