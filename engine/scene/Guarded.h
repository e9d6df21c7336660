#pragma once

#include <exception>

#include "engine/core/Log.h"
#include "engine/scene/Component.h"

namespace engine {

/// Runs one hook; an error from it is logged with the component's class and place.
template <class Call>
void guarded(Component& component, const char* hook, Call&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        logException(fmt::format("{}.{} on {}", component.classInfo().name, hook, component.object().path()),
                     error);
    }
}

}  // namespace engine
