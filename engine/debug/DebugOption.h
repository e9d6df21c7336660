#pragma once

#include <functional>
#include <string>
#include <utility>

namespace engine {

/// One field of the debug console. It keeps nothing: what it shows is asked for in each frame.
struct DebugOption {
    std::string name;
    std::function<void()> act{};          // none: it only shows something
    std::function<bool()> isOn{};         // lights it up
    std::function<std::string()> text{};  // stands behind the name
    int columns = 1;

    static DebugOption toggle(std::string name, std::function<bool()> read, std::function<void(bool)> write) {
        return {std::move(name), [read, write] { write(!read()); }, read};
    }
    /// `flag` has to outlive the console.
    static DebugOption toggle(std::string name, bool& flag) {
        return {std::move(name), [&flag] { flag = !flag; }, [&flag] { return flag; }};
    }
    static DebugOption value(std::string name, std::function<std::string()> read, int columns = 1) {
        return {.name = std::move(name), .text = std::move(read), .columns = columns};
    }
};

}  // namespace engine
