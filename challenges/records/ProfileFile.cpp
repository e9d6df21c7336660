/*
 * Converts profiles to a graph of objects and back. The `eachMember` overloads hold the names and
 * order of the members for both directions: `GraphOfProfiles` visits them to describe classes and
 * collect values, `ProfilesOfGraph` to look up each member in the file by its name. The concepts
 * `Number`, `Array` and `Instance` choose how a field is treated, recursively from the list down
 * to single numbers. When reading, the whole file is parsed first, then copied into a
 * `ProfileList`, which is finally cut to its stated size.
 */
#include "challenges/records/ProfileFile.h"

#include <algorithm>
#include <type_traits>

namespace Kelvaro {

using namespace engine;

namespace {

using Nrbf::BinaryType;
using Nrbf::Node;

const std::string profileLibrary = "Kelvaro, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
// Reading compares just this beginning of the list's class name, so the library named after it may
// differ.
const std::string listOfProfiles = "System.Collections.Generic.List`1[[JUser, ";

struct ProfileList {
    std::vector<JUser> items;  // may have unused places at its end
    int size = 0, version = 0;
};

// Each class of the file: its name, and its members in order.

std::string className(const ProfileList&) { return listOfProfiles + profileLibrary + "]]"; }
std::string className(const JUser&) { return "JUser"; }
std::string className(const JUserCollectedStars&) { return "JUserCollectedStars"; }
std::string className(const JUserVariable&) { return "JUserVariable"; }

// These names are the keys in existing files: a renamed member would no longer be found and would
// keep its initial value. The order matters for writing alone.
void eachMember(ProfileList& list, auto&& visit) {
    visit("_items", list.items);
    visit("_size", list.size);
    visit("_version", list.version);
}
void eachMember(JUser& user, auto&& visit) {
    visit("userID", user.userID);
    visit("userName", user.userName);
    visit("userProfileNr", user.userProfileNr);
    visit("skinSelection", user.skinSelection);
    visit("hairColor", user.hairColor);
    visit("totalStarCount", user.totalStarCount);
    visit("starsCollected", user.starsCollected);
    visit("jUserVariables", user.jUserVariables);
    visit("jUserVariablesLevelType2", user.jUserVariablesLevelType2);
    visit("jUserVariablesLevelType3", user.jUserVariablesLevelType3);
}
void eachMember(JUserCollectedStars& stars, auto&& visit) {
    visit("gameMode1Stars", stars.gameMode1Stars);
    visit("gameMode2Stars", stars.gameMode2Stars);
    visit("gameMode3Stars", stars.gameMode3Stars);
}
void eachMember(JUserVariable& statistics, auto&& visit) {
    visit("timeInLevel", statistics.timeInLevel);
    visit("faultsInLevel", statistics.faultsInLevel);
    visit("reReadsInLevel", statistics.reReadsInLevel);
}

template <class T>
concept Number = std::is_arithmetic_v<T>;
template <class T>
concept Instance = requires(const T& value) {
    className(value);
};
// A text has a `value_type` as well. Unless it is ruled out, `describeMember` would call it an
// array of primitives.
template <class T>
concept Array = requires {
    typename T::value_type;
}
&&!std::is_same_v<T, std::string>;

// A `std::array<float, 4>` becomes a primitive array of `Single`, a vector of `JUserVariable` a
// class member named "JUserVariable[]". What is neither number nor array is taken for a text, so a
// class held directly, outside an array, would need a branch of its own.
template <class T>
Nrbf::Member describeMember(const char* name) {
    if constexpr (Number<T>)
        return {name, BinaryType::Primitive,
                std::is_same_v<T, float> ? Nrbf::Primitive::Single : Nrbf::Primitive::Int32};
    else if constexpr (!Array<T>)
        return {name, BinaryType::String};
    else if constexpr (Number<typename T::value_type>)
        return {name, BinaryType::PrimitiveArray, describeMember<typename T::value_type>(name).primitive};
    else
        return {name, BinaryType::Class, {}, className(typename T::value_type()) + "[]"};
}

class GraphOfProfiles {
public:
    Nrbf::Graph graph;

    // A number is its own value; texts, arrays and instances become nodes and are represented by a
    // reference.
    Nrbf::Value add(Number auto number) { return number; }
    Nrbf::Value add(std::string& text) { return addNode({.kind = Node::Kind::Text, .text = text}); }
    Nrbf::Value add(Array auto& elements) {
        Node node{.kind = Node::Kind::Array};
        for (auto& element : elements) node.values.push_back(add(element));
        return addNode(std::move(node));
    }
    // Members are added before the instance itself, so the root gets the highest id.
    Nrbf::Value add(Instance auto& instance) {
        Node node{.kind = Node::Kind::Instance, .type = classOf(instance)};
        eachMember(instance, [&](const char*, auto& member) { node.values.push_back(this->add(member)); });
        return addNode(std::move(node));
    }

private:
    // Makes one description per class name and shares it among the instances; `GraphWriter` relies
    // on that to describe each class once.
    std::shared_ptr<const Nrbf::Class> classOf(auto& instance) {
        auto& known = classes_[className(instance)];
        if (known) return known;
        Nrbf::Class type{className(instance)};
        eachMember(instance,
                   [&]<class T>(const char* name, T&) { type.members.push_back(describeMember<T>(name)); });
        return known = std::make_shared<Nrbf::Class>(std::move(type));
    }

    Nrbf::Reference addNode(Node node) {
        // Ids run from 1 without gaps. They stay unique because nodes are never removed.
        const auto id = std::int32_t(graph.nodes.size() + 1);
        graph.nodes.emplace(id, std::move(node));
        return {id};
    }

    std::map<std::string, std::shared_ptr<const Nrbf::Class>> classes_;
};

/// Follows the classes above and never the file, so a graph with circles ends as well.
class ProfilesOfGraph {
public:
    /// `fileSize`: in bytes.
    ProfilesOfGraph(const Nrbf::Graph& graph, std::size_t fileSize)
        : graph_(graph), bytesLeft_(4'000'000 + 2 * fileSize) {}

    template <Number T>
    void fill(T& number, const Nrbf::Value& from) {
        // Nothing is converted: a whole number where a `float` is expected is refused, and so is
        // an empty place.
        if (!std::holds_alternative<T>(from)) throw Nrbf::Error("a number is of another type");
        number = std::get<T>(from);
    }
    void fill(std::string& text, const Nrbf::Value& from) {
        const Node* node = find(from, Node::Kind::Text);
        spend(node ? node->text.size() : 0);
        text = node ? node->text : "";
    }
    template <Array T>
    void fill(T& elements, const Nrbf::Value& from) {
        const Node* node = find(from, Node::Kind::Array);
        if (!node) return;
        // Paid before the vector grows, so that an excessive size is refused before memory is
        // taken for it.
        spend(node->values.size() * sizeof(typename T::value_type));
        // A vector takes the length from the file; a `std::array` keeps its own. Five numbers for
        // `hairColor` fill its four places and the fifth is dropped; two leave the rest as they
        // were.
        if constexpr (requires { elements.resize(0); }) elements.resize(node->values.size());
        for (std::size_t i = 0; i < std::min(elements.size(), node->values.size()); ++i)
            fill(elements[i], node->values[i]);
    }
    template <Instance T>
    void fill(T& instance, const Nrbf::Value& from) {
        const Node* node = find(from, Node::Kind::Instance);
        if (!node) return;
        const Nrbf::Class& type = *node->type;
        if (std::is_same_v<T, ProfileList> ? !type.name.starts_with(listOfProfiles)
                                           : type.name != className(instance))
            throw Nrbf::Error("it holds an object of another class");
        // Looks members up by name, so their order in the file doesn't matter. Unknown ones are
        // ignored, and missing ones keep the value they have.
        eachMember(instance, [&](const char* name, auto& member) {
            const auto found = std::ranges::find(type.members, name, &Nrbf::Member::name);
            if (found != type.members.end()) this->fill(member, node->values[found - type.members.begin()]);
        });
    }

private:
    /// None for an empty place.
    const Node* find(const Nrbf::Value& value, Node::Kind kind) const {
        // An empty place is allowed and gives null. A number instead of a reference, an id without
        // a node and a node of another kind all throw.
        if (std::holds_alternative<std::monostate>(value)) return nullptr;
        const auto* reference = std::get_if<Nrbf::Reference>(&value);
        const auto found = reference ? graph_.nodes.find(reference->id) : graph_.nodes.end();
        if (found == graph_.nodes.end() || found->second.kind != kind)
            throw Nrbf::Error("a reference leads astray");
        return &found->second;
    }

    /// A small file could refer to one large object again and again.
    void spend(std::size_t bytes) {
        // The budget is 4,000,000 bytes plus twice the size of the file: 100,000 bytes of file
        // allow 4,200,000 in memory.
        if (bytes > bytesLeft_) throw Nrbf::Error("it holds more than a device's profiles can");
        bytesLeft_ -= bytes;
    }

    const Nrbf::Graph& graph_;
    std::size_t bytesLeft_;  // a profile takes less than it does in the file
};

}  // namespace

std::string writeProfiles(const std::vector<JUser>& users) {
    // The list holds a copy, as `eachMember` hands out references that aren't const.
    ProfileList list{users, int(users.size()), int(users.size())};
    GraphOfProfiles made;
    made.graph.root = std::get<Nrbf::Reference>(made.add(list));
    return Nrbf::write(made.graph, profileLibrary);
}

std::vector<JUser> readProfiles(std::string_view bytes) {
    const Nrbf::Graph graph = Nrbf::read(bytes);
    // Starts at -1, so that a file without a "_size" is refused instead of passing for an empty
    // list.
    ProfileList list{.size = -1};
    ProfilesOfGraph(graph, bytes.size()).fill(list, graph.root);
    if (list.size < 0 || std::size_t(list.size) > list.items.size())
        throw Nrbf::Error("its list has a wrong length");
    // Drops unused places: an array of 4 with a size of 3 has a last element that is no profile.
    list.items.resize(std::size_t(list.size));
    return std::move(list.items);
}

}  // namespace Kelvaro
