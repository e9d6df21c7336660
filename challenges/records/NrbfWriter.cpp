/*
 * Writes a graph as one message, in the layout that `GraphReader` takes. After the header and the
 * library, a queue starts with the root; each object written appends the objects that its values
 * refer to, until none is waiting. A node doesn't know the element type of its array, so the
 * member that refers to it travels along in the queue. The graph must be a tree whose root is an
 * instance: a node with two holders would be written twice under one id.
 */
#include <deque>

#include "challenges/records/Nrbf.h"

namespace Kelvaro::Nrbf {

namespace {

/// Writes a tree, level by level. Texts stand where they are used, all else is referred to.
class GraphWriter {
public:
    // One above the highest node id, so that the library's id can't clash with an object's. The
    // graph must have at least one node.
    explicit GraphWriter(const Graph& graph) : graph_(graph), libraryId_(graph.nodes.rbegin()->first + 1) {}

    std::string write(const std::string& library) {
        put(Record::Header, graph_.root.id, -1, 1, 0);
        put(Record::Library, libraryId_, library);
        for (waiting_.push_back({graph_.root.id}); !waiting_.empty(); waiting_.pop_front()) {
            const auto [id, holder] = waiting_.front();
            const Node& node = graph_.nodes.at(id);
            if (node.kind == Node::Kind::Array)
                beginArray(id, node, *holder);
            else
                beginInstance(id, *node.type);
            // Elements of an array get no holder, so an array directly inside an array can't be
            // written.
            for (std::size_t i = 0; i < node.values.size(); ++i)
                putValue(node.values[i], node.type ? &node.type->members[i] : nullptr);
        }
        put(Record::MessageEnd);
        return std::move(bytes_);
    }

private:
    struct Waiting {
        std::int32_t id;
        const Member* holder = nullptr;  // tells an array's type
    };

    // A number takes as many bytes as its type has, so the types of the arguments to `put` are
    // part of the format: a plain 1 gives four bytes, `std::uint8_t(0)` gives one.
    template <class Number>
    void putOne(Number number) {
        bytes_.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
    void putOne(const std::string& text) {
        std::size_t length = text.size();
        // For 300 the loop writes 0xAC, the low seven bits with the top bit set, and leaves 2 for
        // the last byte.
        for (; length >= 0x80; length >>= 7) bytes_ += char(length | 0x80);
        bytes_ += char(length);
        bytes_ += text;
    }
    void put(const auto&... parts) { (putOne(parts), ...); }

    void beginArray(std::int32_t id, const Node& node, const Member& holder) {
        const auto length = std::int32_t(node.values.size());
        if (holder.type == BinaryType::PrimitiveArray)
            return put(Record::ArraySinglePrimitive, id, length, holder.primitive);
        // The holder names the array, the record wants its element: "JUserVariable[]" becomes
        // "JUserVariable".
        const std::string element = holder.className.substr(0, holder.className.find("[]"));
        put(Record::BinaryArray, id, std::uint8_t(0), 1, length, BinaryType::Class, element, libraryId_);
    }

    void beginInstance(std::int32_t id, const Class& type) {
        // The key is the address of the description, so instances have to share one `Class` to be
        // described once. Later ones give the id of the first.
        const auto [first, isNew] = described_.emplace(&type, id);
        if (!isNew) return put(Record::ClassWithId, id, first->second);
        const bool isSystems = id == graph_.root.id;
        put(isSystems ? Record::SystemClassWithMembersAndTypes : Record::ClassWithMembersAndTypes, id,
            type.name, std::int32_t(type.members.size()));
        for (const Member& member : type.members) put(member.name);
        for (const Member& member : type.members) put(member.type);
        for (const Member& member : type.members) {
            if (member.primitive != Primitive::None) put(member.primitive);
            if (member.type == BinaryType::Class) put(member.className, libraryId_);
        }
        if (!isSystems) put(libraryId_);
    }

    void putValue(const Value& value, const Member* holder) {
        if (const auto* whole = std::get_if<std::int32_t>(&value)) return put(*whole);
        if (const auto* real = std::get_if<float>(&value)) return put(*real);
        const auto* reference = std::get_if<Reference>(&value);
        // An empty place gets a record of its own; runs aren't merged.
        if (!reference) return put(Record::Null);
        const Node& node = graph_.nodes.at(reference->id);
        if (node.kind == Node::Kind::Text) return put(Record::String, reference->id, node.text);
        put(Record::MemberReference, reference->id);
        waiting_.push_back({reference->id, holder});
    }

    const Graph& graph_;
    const std::int32_t libraryId_;
    std::deque<Waiting> waiting_;
    std::map<const Class*, std::int32_t> described_;  // by the id of its first instance
    std::string bytes_;
};

}  // namespace

std::string write(const Graph& graph, const std::string& library) {
    return GraphWriter(graph).write(library);
}

}  // namespace Kelvaro::Nrbf
