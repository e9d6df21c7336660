/*
 * Gives each `Object` a slot in a shared table that holds its id while it lives, so a handle is
 * checked with one lookup. Freed slots are used again; the new tenant's higher id is what makes
 * handles of the former one read as dead.
 */
#include "engine/core/Object.h"

#include <cxxabi.h>

#include <cstdlib>
#include <string>
#include <vector>

namespace engine {

namespace {

/// Slot 0 stays empty: it stands for "none".
std::vector<std::uint32_t>& slotTable() {
    static std::vector<std::uint32_t> table{0};
    return table;
}

std::vector<std::uint32_t>& freeSlots() {
    static std::vector<std::uint32_t> slots;
    return slots;
}

std::uint32_t lastId = 0;

std::string readableName(const char* mangled) {
    int status = 0;
    char* name = abi::__cxa_demangle(mangled, nullptr, nullptr, &status);
    std::string result = name ? name : mangled;
    std::free(name);
    return result;
}

}  // namespace

std::uint32_t* detail::livingIds = slotTable().data();

Object::Object() {
    auto& table = slotTable();
    auto& slots = freeSlots();
    handle_.id = ++lastId;
    if (slots.empty()) {
        handle_.slot = std::uint32_t(table.size());
        table.push_back(handle_.id);
        // Growing may move the table, and `isAlive` reads through this pointer. Reusing a slot
        // moves nothing.
        detail::livingIds = table.data();
    } else {
        handle_.slot = slots.back();
        slots.pop_back();
        table[handle_.slot] = handle_.id;
    }
}

Object::~Object() {
    detail::livingIds[handle_.slot] = 0;
    freeSlots().push_back(handle_.slot);
}

NoneReference::NoneReference(const char* type)
    : std::logic_error("a reference to " + readableName(type) + " is none") {}

}  // namespace engine
