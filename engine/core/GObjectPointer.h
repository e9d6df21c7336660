#pragma once

#include <glib-object.h>

#include <memory>

namespace engine {

struct GObjectUnref {
    void operator()(void* object) const { g_object_unref(object); }
};

/// Owns one reference to an object of the GLib family of libraries.
template <class T>
using GObjectPointer = std::unique_ptr<T, GObjectUnref>;

}  // namespace engine
