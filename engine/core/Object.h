#pragma once

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <type_traits>

namespace engine {

namespace detail {
/// For each slot the id of the object that lives in it, or 0.
extern std::uint32_t* livingIds;
}  // namespace detail

/// Says which object a reference means. An id is never given twice while the app runs.
struct ObjectHandle {
    std::uint32_t slot = 0;
    std::uint32_t id = 0;

    bool isAlive() const { return id != 0 && detail::livingIds[slot] == id; }
    bool operator==(const ObjectHandle&) const = default;
};

/// What a `Ref` can point at: scene objects, components and content assets.
/// Made and destroyed on the main thread.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    int id() const { return int(handle_.id); }
    ObjectHandle handle() const { return handle_; }

private:
    ObjectHandle handle_;
};

/// Thrown where a reference that reads as none is used all the same.
struct NoneReference : std::logic_error {
    explicit NoneReference(const char* type);
};

/// Points at something it does not own, and reads as none once that is destroyed.
/// `T` is an `Object`, or an interface that the object's class implements.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : target_(target), handle_(handleOf(target)) {}
    template <class U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}

    T* get() const { return handle_.isAlive() ? target_ : nullptr; }
    explicit operator bool() const { return handle_.isAlive(); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!handle_.isAlive()) throw NoneReference(typeid(T).name());
        return *target_;
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    static ObjectHandle handleOf(const T* target) {
        if (!target) return {};
        if constexpr (std::derived_from<T, Object>)
            return static_cast<const Object*>(target)->handle();  // a field of `T` may have that name
        else
            return dynamic_cast<const Object&>(*target).handle();
    }

    T* target_ = nullptr;
    ObjectHandle handle_;
};

}  // namespace engine
