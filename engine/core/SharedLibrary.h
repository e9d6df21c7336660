#pragma once

namespace engine {

/// A library that is loaded only when it is needed, and then stays. Until then it costs the app neither
/// time nor memory. Throws a `std::runtime_error` for what isn't there.
class SharedLibrary {
public:
    explicit SharedLibrary(const char* file);

protected:
    void* find(const char* name) const;

private:
    void* handle_;
};

/// In a class derived from that: a member that stands for the library's function of this name.
#define LIBRARY_FUNCTION(name) decltype(&::name) const name = reinterpret_cast<decltype(&::name)>(find(#name))

}  // namespace engine
