/*
 * Keeps the registry of classes, found by name or by C++ type. Registration only stores a class
 * with its describe function; the first lookup runs that function to fill in fields and
 * operations. Both lookups therefore go through described().
 */
#include "engine/core/Describe.h"

#include <deque>
#include <typeindex>

namespace engine {

namespace {

struct Classes {
    // A deque, because growing it at the end leaves elements in place: both maps point at them,
    // and the name keys view their texts.
    std::deque<ClassInfo> all;
    std::unordered_map<std::string_view, ClassInfo*> byName;
    std::unordered_map<std::type_index, ClassInfo*> byType;
};

// Made on first use, since registrations are static objects in several .cpp files, whose order of
// construction isn't fixed.
Classes& classes() {
    static Classes known;
    return known;
}

}  // namespace

ClassInfo& ClassInfo::add(const char* className, const std::type_info& type, void (*describe)(ClassInfo&)) {
    Classes& known = classes();
    ClassInfo& info = known.all.emplace_back(className, type);
    info.describe_ = describe;
    if (!known.byName.emplace(info.name, &info).second)
        throw std::logic_error("two classes are registered as " + info.name);
    known.byType.emplace(type, &info);
    return info;
}

const ClassInfo& ClassInfo::described() const {
    auto& self = const_cast<ClassInfo&>(*this);
    // The pointer is cleared before the call, so a lookup of the same class while it is being
    // described doesn't start over.
    if (auto describe = std::exchange(self.describe_, nullptr)) describe(self);
    return *this;
}

const ClassInfo* ClassInfo::find(std::string_view className) {
    auto found = classes().byName.find(className);
    return found == classes().byName.end() ? nullptr : &found->second->described();
}

const ClassInfo& ClassInfo::of(const std::type_info& type) {
    auto found = classes().byType.find(type);
    if (found == classes().byType.end())
        throw std::logic_error(std::string("no class is registered for ") + type.name());
    return found->second->described();
}

void ClassInfo::addOperation(const OperationInfo& operation) { operations_.push_back(operation); }

const OperationInfo* ClassInfo::operation(std::string_view operationName) const {
    for (const OperationInfo& info : operations_)
        if (info.name == operationName) return &info;
    return nullptr;
}

void readMembers(const Json& from, Object& object, const ClassInfo& info, Reader& reader) {
    readRecord(from, &object, info.fields_, reader);
}

}  // namespace engine
