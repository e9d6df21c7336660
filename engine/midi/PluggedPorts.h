#pragma once

#include <unistd.h>

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {

/// Keeps a port open to each MIDI device that is plugged in, and to those that come later. `Port` is one
/// of the library's; made with a number it is open to the device of that number, else it only looks.
template <class Port>
class PluggedPorts {
public:
    /// Each frame. Gives the devices that have gone since the last look.
    template <class... Owner>
    std::vector<std::string> follow(Owner&... owner) {
        constexpr double pause = 0.5;  // seconds; nobody puts a cable back sooner than that
        if (Time::realNow < nextLook_) return {};
        nextLook_ = Time::realNow + pause;
        if (!finder_ && Port::isPossible()) finder_ = make("The computer's MIDI");
        if (!finder_ || !*finder_) return {};

        auto before = std::exchange(ports_, {});
        for (unsigned number = 0, count = (*finder_)->getPortCount(); number < count; ++number) {
            const std::string name = (*finder_)->getPortName(number);
            // The system's own, and the app's: it would play each note again without end.
            if (name.empty() || name.starts_with("Midi Through") || name.starts_with("RtMidi")) continue;
            if (auto known = before.extract(name))
                ports_.insert(std::move(known));
            else
                ports_[name] = make("The MIDI device " + name, number, owner...);
        }
        std::vector<std::string> gone;
        for (const auto& [name, port] : before) gone.push_back(name);
        return gone;
    }

    void close() {
        ports_.clear();
        finder_.reset();
        nextLook_ = 0;
    }

    /// By name; none for a device that can't be opened.
    const std::map<std::string, std::unique_ptr<Port>>& all() const { return ports_; }

private:
    /// None where it fails, which is then said once.
    template <class... Arguments>
    static std::unique_ptr<Port> make(const std::string& what, Arguments&&... arguments) try {
        return std::make_unique<Port>(std::forward<Arguments>(arguments)...);
    } catch (const std::exception& error) {
        logWarning("{0} can't be used: {1}", what, error.what());
        return nullptr;
    }

    double nextLook_ = 0;  // in real time
    std::optional<std::unique_ptr<Port>> finder_;
    std::map<std::string, std::unique_ptr<Port>> ports_;
};

/// Whether two ports, in and out, are the same device's. The system ends their names with its number for
/// that, a colon and the port.
inline bool areOfOneDevice(const std::string& portName, const std::string& otherPortName) {
    const auto deviceOf = [](const std::string& name) {
        const std::size_t end = name.rfind(':'), start = name.rfind(' ', end);
        return end == name.npos || start == name.npos ? name : name.substr(start, end - start);
    };
    return deviceOf(portName) == deviceOf(otherPortName);
}

/// It may come while the app runs, as the first device is plugged in. To be asked first, since the
/// library writes to the terminal where there is none.
inline bool hasMidiSequencer() { return access("/dev/snd/seq", R_OK | W_OK) == 0; }

}  // namespace engine
