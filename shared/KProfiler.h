#pragma once

#include <string_view>

namespace engine {
class Object;
}

namespace Kelvaro::SharedUtil {

/// Marks a section of code for a profiler to hook into; by itself it does nothing.
class KProfiler {
public:
    static void BeginSample(std::string_view /*name*/) {}
    static void BeginSample(std::string_view /*name*/, const engine::Object& /*target*/) {}
    static void EndSample() {}
};

}  // namespace Kelvaro::SharedUtil
