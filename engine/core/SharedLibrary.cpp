/*
 * Opens a library at run time with all its symbols bound at once, and turns a missing library or
 * function into an exception.
 */
#include "engine/core/SharedLibrary.h"

#include <dlfcn.h>

#include <stdexcept>
#include <string>

namespace engine {

SharedLibrary::SharedLibrary(const char* file) : handle_(dlopen(file, RTLD_NOW)) {
    if (!handle_) throw std::runtime_error(std::string(file) + " can't be loaded");
}

void* SharedLibrary::find(const char* name) const {
    void* function = dlsym(handle_, name);
    if (!function) throw std::runtime_error(std::string("a library lacks ") + name);
    return function;
}

}  // namespace engine
