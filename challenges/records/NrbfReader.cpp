/*
 * Turns the bytes of one message into a `Graph` in a single forward pass. A view of the unread
 * bytes shrinks with every `take`, so the order of those calls is the layout of the format. Each
 * record starts with a byte for its kind; an object nested in another is read by recursion, stored
 * under its own id and replaced by a `Reference` in its holder's values. References aren't
 * followed here: one may name an object that comes later or doesn't exist, so whoever walks the
 * graph has to check. Limits on depth, members and array elements bound the work for any input.
 */
#include <bit>
#include <cstring>
#include <utility>

#include "challenges/records/Nrbf.h"

namespace Kelvaro::Nrbf {

namespace {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in the file");

class GraphReader {
public:
    explicit GraphReader(std::string_view bytes) : rest_(bytes) {}

    Graph read() {
        if (take<Record>() != Record::Header) throw Error("it has no header");
        graph_.root = {take<std::int32_t>()};
        take<std::int32_t>();  // the id of a message's headers
        // Major version, then minor version. `||` evaluates from left to right, which keeps the
        // two reads in file order.
        if (take<std::int32_t>() != 1 || take<std::int32_t>() != 0) throw Error("it is of another version");
        // Objects that others merely refer to follow one another here, each at depth 0. Bytes
        // after the end record are ignored.
        for (Record record = nextRecord(); record != Record::MessageEnd; record = nextRecord())
            readObject(record, 0);
        // A member isn't moved from by itself, so without `std::move` the whole graph would be
        // copied. It leaves the reader empty, good for one call.
        return std::move(graph_);
    }

private:
    static constexpr int deepest = 16;
    static constexpr std::size_t mostMembers = 64;

    // The length is checked before anything is cut. With 10 bytes left and a count of 4, the first
    // 4 are returned and 6 stay in `rest_`. The result points into the caller's bytes.
    std::string_view takeBytes(std::size_t count) {
        if (count > rest_.size()) throw Error("it ends too early");
        return std::exchange(rest_, rest_.substr(count)).substr(0, count);
    }

    // Copies instead of casting the pointer, as numbers may lie at any offset. An enum accepts any
    // byte this way, so whoever uses it has to refuse values that have no name.
    template <class T>
    T take() {
        T value;
        std::memcpy(&value, takeBytes(sizeof value).data(), sizeof value);
        return value;
    }

    /// Its length comes first, seven bits a byte.
    std::string takeText() {
        // The lowest seven bits come first, and a set top bit says that another byte follows: 0xAC
        // 0x02 gives 44 + (2 << 7) = 300. More than five bytes are refused.
        std::size_t length = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            const auto byte = take<std::uint8_t>();
            length |= std::size_t(byte & 0x7F) << shift;
            if (byte < 0x80) return std::string(takeBytes(length));
        }
        throw Error("the length of a text has no end");
    }

    /// Five bytes may claim any number of empty places, so the bytes that are left set no bound.
    std::size_t takeCount(std::size_t& budget) {
        // The count is paid from the caller's budget, so calls with the same budget share one
        // limit: with 2,000,000 left, an array of 1,500,000 leaves 500,000 for those that follow.
        const auto count = take<std::int32_t>();
        if (count < 0 || std::size_t(count) > budget) throw Error("a count is out of bounds");
        budget -= std::size_t(count);
        return std::size_t(count);
    }

    // Types are checked when a value is read, not when they are described. An empty array of
    // another number type therefore passes.
    Value takePrimitive(Primitive type) {
        if (type == Primitive::Int32) return take<std::int32_t>();
        if (type == Primitive::Single) return take<float>();
        throw Error("it holds a number of an unknown type");
    }

    // Libraries may stand before any record. They are skipped, since classes are told apart by
    // name alone.
    Record nextRecord() {
        Record record = take<Record>();
        for (; record == Record::Library; record = take<Record>()) {
            take<std::int32_t>();
            takeText();
        }
        return record;
    }

    void readTypeDetails(Member& member) {
        if (member.type > BinaryType::PrimitiveArray) throw Error("a member is of an unknown type");
        if (member.type == BinaryType::Primitive || member.type == BinaryType::PrimitiveArray)
            member.primitive = take<Primitive>();
        if (member.type == BinaryType::SystemClass || member.type == BinaryType::Class)
            member.className = takeText();
        if (member.type == BinaryType::Class) take<std::int32_t>();  // its library
    }

    // A `ClassWithId` record names an earlier object of the same class and shares its description;
    // the other kinds bring their own.
    std::shared_ptr<const Class> readClass(Record record, std::int32_t id) {
        if (record == Record::ClassWithId) {
            const auto known = classes_.find(take<std::int32_t>());
            if (known == classes_.end()) throw Error("an object is of a class that wasn't described");
            return known->second;
        }
        Class type{takeText()};
        std::size_t budget = mostMembers;
        type.members.resize(takeCount(budget));
        // All names come first, then all types, then all details, so these three loops can't be
        // merged.
        for (Member& member : type.members) member.name = takeText();
        for (Member& member : type.members) member.type = take<BinaryType>();
        for (Member& member : type.members) readTypeDetails(member);
        if (record == Record::ClassWithMembersAndTypes) take<std::int32_t>();  // its library
        // Stored before the values of the instance are read, so that an object nested in it can
        // already refer to this description.
        return classes_[id] = std::make_shared<Class>(std::move(type));
    }

    Value readValue(Record record, int depth) {
        if (record == Record::Null) return {};
        if (record == Record::MemberReference) return Reference{take<std::int32_t>()};
        return readObject(record, depth + 1);
    }

    // Primitive members stand bare, without a record byte; all others start with a record. Values
    // keep the order of the members, so one index serves both.
    Node readInstance(std::shared_ptr<const Class> type, int depth) {
        Node node{.kind = Node::Kind::Instance, .type = std::move(type)};
        for (const Member& member : node.type->members)
            node.values.push_back(member.type == BinaryType::Primitive ? takePrimitive(member.primitive)
                                                                       : readValue(nextRecord(), depth));
        return node;
    }

    Node readArray(Record record, int depth) {
        if (record == Record::BinaryArray && (take<std::uint8_t>() != 0 || take<std::int32_t>() != 1))
            throw Error("an array is no plain one");
        const std::size_t length = takeCount(elementsLeft_);
        Member element;
        // This kind has a fixed element type and stores just the number type. `ArraySingleObject`
        // stores neither and keeps the default, `Object`.
        if (record == Record::ArraySinglePrimitive) element.type = BinaryType::Primitive;
        if (record == Record::BinaryArray) element.type = take<BinaryType>();
        readTypeDetails(element);

        Node node{.kind = Node::Kind::Array};
        // Counts places and not records, as one record may fill many. A run of 0 adds nothing but
        // uses up bytes, so the loop still ends.
        while (node.values.size() < length) {
            if (element.type == BinaryType::Primitive)
                node.values.push_back(takePrimitive(element.primitive));
            else
                readElements(node.values, length - node.values.size(), depth);
        }
        return node;
    }

    /// One, or a run of empty places.
    void readElements(std::vector<Value>& values, std::size_t room, int depth) {
        const Record record = nextRecord();
        if (record != Record::NullMultiple && record != Record::NullMultiple256)
            return values.push_back(readValue(record, depth));
        const std::size_t count =
            record == Record::NullMultiple ? take<std::uint32_t>() : take<std::uint8_t>();
        // With 5 places of which 3 are filled, a run of 3 is refused before the vector grows.
        if (count > room) throw Error("an array is longer than it says");
        values.resize(values.size() + count);
    }

    Node readNode(Record record, std::int32_t id, int depth) {
        switch (record) {
            case Record::String:
                return {.kind = Node::Kind::Text, .text = takeText()};
            case Record::ClassWithId:
            case Record::SystemClassWithMembersAndTypes:
            case Record::ClassWithMembersAndTypes:
                return readInstance(readClass(record, id), depth);
            case Record::BinaryArray:
            case Record::ArraySinglePrimitive:
            case Record::ArraySingleObject:
                return readArray(record, depth);
            default:
                throw Error("it holds a record of an unknown kind");
        }
    }

    // The node is stored after its content was read, so nested objects enter the graph before
    // their holder.
    Reference readObject(Record record, int depth) {
        if (depth > deepest) throw Error("its objects lie too deep in each other");
        const auto id = take<std::int32_t>();
        Node node = readNode(record, id, depth);
        if (!graph_.nodes.emplace(id, std::move(node)).second) throw Error("two objects have one id");
        return {id};
    }

    std::string_view rest_;
    std::size_t elementsLeft_ = 2'000'000;  // of all arrays together; a profile has some 650
    std::map<std::int32_t, std::shared_ptr<const Class>> classes_;
    Graph graph_;
};

}  // namespace

Graph read(std::string_view bytes) { return GraphReader(bytes).read(); }

}  // namespace Kelvaro::Nrbf
