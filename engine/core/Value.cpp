/*
 * Takes the wanted type out of a Value and throws ValueMismatch when it holds another one; the
 * only leniency is that flags and numbers stand in for each other and that an empty Value is a
 * null object.
 */
#include "engine/core/Value.h"

namespace engine {

double valueAsNumber(const Value& value) {
    if (auto* flag = std::get_if<bool>(&value)) return *flag ? 1 : 0;
    if (auto* number = std::get_if<double>(&value)) return *number;
    throw ValueMismatch("a number is wanted");
}

bool valueAsFlag(const Value& value) { return valueAsNumber(value) != 0; }

// The reference points into the argument, so it lasts no longer than that Value does.
const std::string& valueAsText(const Value& value) {
    if (auto* text = std::get_if<std::string>(&value)) return *text;
    throw ValueMismatch("a text is wanted");
}

Vec3 valueAsVector(const Value& value) {
    if (auto* vector = std::get_if<Vec3>(&value)) return *vector;
    throw ValueMismatch("a vector is wanted");
}

Object* valueAsObject(const Value& value) {
    if (std::holds_alternative<std::monostate>(value)) return nullptr;
    if (auto* object = std::get_if<Ref<Object>>(&value)) return object->get();
    throw ValueMismatch("an object is wanted");
}

}  // namespace engine
