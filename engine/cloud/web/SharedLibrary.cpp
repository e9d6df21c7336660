/*
 * Loads a library at run time and looks up its functions by name. A failed load or lookup throws,
 * so callers never get a null function.
 */
#include "engine/cloud/web/SharedLibrary.h"

#include <dlfcn.h>

#include "engine/cloud/CloudError.h"

namespace engine {

SharedLibrary::SharedLibrary(const char* file) : handle_(dlopen(file, RTLD_NOW)) {
    if (!handle_) throw CloudError(CloudError::Code::Failure, std::string(file) + " can't be loaded");
}

void* SharedLibrary::find(const char* name) const {
    void* function = dlsym(handle_, name);
    if (!function) throw CloudError(CloudError::Code::Failure, std::string("a library lacks ") + name);
    return function;
}

}  // namespace engine
