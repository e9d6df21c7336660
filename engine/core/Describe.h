#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Macros.h"
#include "engine/core/Type.h"
#include "engine/core/Value.h"

// A class describes itself once, beside its members:
//
//     class HideAndUnhideNextGO : public Component {
//     public:
//         std::vector<Ref<SceneObject>> gos;
//         int showGONr = 0;
//
//         void showNextGO();
//
//         FIELDS(gos, showGONr)
//         OPERATIONS(showNextGO)
//     };
//
// and its .cpp file says REGISTER(HideAndUnhideNextGO). From then on scene and content files,
// records, copies, animations, button bindings and messages all know it.

#define ENGINE_VISIT_FIELD(field) visit(#field, self.field);
#define ENGINE_VISIT_OPERATION(operation) visit(#operation, &Self::operation);

/// Lists the fields that files may set, in the order in which records are written.
#define FIELDS(...)                                              \
    template <class Self, class Visit>                           \
    static constexpr void eachField(Self& self, Visit&& visit) { \
        (void)self, (void)visit;                                 \
        ENGINE_FOR_EACH(ENGINE_VISIT_FIELD, __VA_ARGS__)         \
    }

/// The same for a class derived from one that has a list already.
#define MORE_FIELDS(Base, ...)                           \
    template <class Self, class Visit>                   \
    static void eachField(Self& self, Visit&& visit) {   \
        Base::eachField(self, visit);                    \
        ENGINE_FOR_EACH(ENGINE_VISIT_FIELD, __VA_ARGS__) \
    }

/// Lists the operations that files and messages may call by name. Each takes one
/// argument or none.
#define OPERATIONS(...)                                      \
    template <class Self, class Visit>                       \
    static void eachOperation(Visit&& visit) {               \
        (void)visit;                                         \
        ENGINE_FOR_EACH(ENGINE_VISIT_OPERATION, __VA_ARGS__) \
    }

/// Makes the class known by its name. Stands in the class's .cpp file.
#define REGISTER(Class) \
    static const ::engine::Registration<Class> registrationOf##Class { #Class }

namespace engine {

/// What an operation takes, so that a file can write its argument as a text.
enum class Parameter { None, Flag, Number, Text, Vector, Object, Any };

struct OperationInfo {
    std::string_view name;
    Parameter parameter = Parameter::None;
    /// Throws a `ValueMismatch` when the operation can't take the value.
    void call(Object& object, const Value& value) const { invoke(*this, object, value); }

    void (*invoke)(const OperationInfo& self, Object& object, const Value& value) = nullptr;
    std::array<std::byte, 16> function{};  // the pointer to the member function that `invoke` calls
};

/// Which steps and which touches a component class takes part in.
struct Hooks {
    bool frame = false, lateFrame = false, fixedStep = false, beforeDraw = false;
    bool press = false, click = false, enter = false, hover = false;
    bool drag = false, drop = false, scroll = false;
    bool draws = false, arranges = false;
};

class ClassInfo {
public:
    const std::string name;
    const std::type_info& type;
    int order = 0;  // components of lower order are started and stepped first
    Hooks hooks;
    std::unique_ptr<Object> (*create)() = nullptr;  // none: it can't be made by name

    ClassInfo(std::string className, const std::type_info& id) : name(std::move(className)), type(id) {}

    const std::vector<FieldInfo>& fields() const { return fields_.all(); }
    const FieldInfo* field(std::string_view fieldName) const { return fields_.find(fieldName); }
    const OperationInfo* operation(std::string_view operationName) const;

    /// None where no class of that name is registered.
    static const ClassInfo* find(std::string_view className);
    static const ClassInfo& of(const std::type_info& type);

private:
    template <class T>
    friend class Registration;

    friend void readMembers(const Json&, Object&, const ClassInfo&, Reader&);

    void addOperation(const OperationInfo& operation);

    FieldList fields_;
    std::vector<OperationInfo> operations_;
    void (*describe_)(ClassInfo&) = nullptr;

    const ClassInfo& described() const;
    static ClassInfo& add(const char* className, const std::type_info& type, void (*describe)(ClassInfo&));
};

namespace detail {

template <class T>
constexpr Parameter parameterFor() {
    using P = std::remove_cvref_t<T>;
    if constexpr (std::is_same_v<P, Value>)
        return Parameter::Any;
    else if constexpr (std::is_same_v<P, bool>)
        return Parameter::Flag;
    else if constexpr (std::is_arithmetic_v<P> || std::is_enum_v<P>)
        return Parameter::Number;
    else if constexpr (std::is_same_v<P, std::string> || std::is_same_v<P, std::string_view>)
        return Parameter::Text;
    else if constexpr (std::is_same_v<P, Vec2> || std::is_same_v<P, Vec3>)
        return Parameter::Vector;
    else
        return Parameter::Object;
}

template <class T>
struct RefTarget {
    using type = std::remove_pointer_t<T>;
};
template <class T>
struct RefTarget<Ref<T>> {
    using type = T;
};

template <class T>
std::remove_cvref_t<T> argument(const Value& value) {
    using P = std::remove_cvref_t<T>;
    constexpr Parameter kind = parameterFor<P>();
    if constexpr (kind == Parameter::Any)
        return value;
    else if constexpr (kind == Parameter::Flag)
        return valueAsFlag(value);
    else if constexpr (kind == Parameter::Number)
        return P(valueAsNumber(value));
    else if constexpr (kind == Parameter::Text)
        return P(valueAsText(value));
    else if constexpr (kind == Parameter::Vector)
        return P(valueAsVector(value));
    else
        return P(dynamic_cast<typename RefTarget<P>::type*>(valueAsObject(value)));
}

template <class T, class Owner, class Result, class... Arguments>
OperationInfo operationInfo(std::string_view name, Result (Owner::*operation)(Arguments...)) {
    static_assert(sizeof...(Arguments) <= 1, "an operation called by name takes one argument or none");
    using Function = decltype(operation);
    OperationInfo info{.name = name};
    static_assert(sizeof(Function) == sizeof info.function);
    std::memcpy(info.function.data(), &operation, sizeof operation);
    info.invoke = [](const OperationInfo& self, Object& object, const Value& value) {
        Function function;
        std::memcpy(&function, self.function.data(), sizeof function);
        if constexpr (sizeof...(Arguments) == 0)
            (static_cast<T&>(object).*function)();
        else
            (static_cast<T&>(object).*function)(argument<Arguments...>(value));
        (void)value;
    };
    if constexpr (sizeof...(Arguments) == 1) info.parameter = parameterFor<Arguments...>();
    return info;
}

}  // namespace detail

template <class T>
class Registration {
public:
    explicit Registration(const char* name) { ClassInfo::add(name, typeid(T), &describe); }

private:
    static void describe(ClassInfo& info) {
        if constexpr (requires { T::ORDER_EXECUTION; }) info.order = T::ORDER_EXECUTION;
        if constexpr (std::is_default_constructible_v<T>)
            info.create = []() -> std::unique_ptr<Object> { return std::make_unique<T>(); };
        if constexpr (Described<T>) {
            T sample;
            listFields(sample, static_cast<Object*>(&sample), info.fields_);
        }
        if constexpr (requires { T::template eachOperation<T>([](std::string_view, auto) {}); })
            T::template eachOperation<T>([&](std::string_view name, auto operation) {
                info.addOperation(detail::operationInfo<T>(name, operation));
            });
        if constexpr (requires { T::template hooksOf<T>(); }) info.hooks = T::template hooksOf<T>();
    }
};

/// Sets the object's fields from the members of `from`. An unknown member is an error.
void readMembers(const Json& from, Object& object, const ClassInfo& info, Reader& reader);

}  // namespace engine
