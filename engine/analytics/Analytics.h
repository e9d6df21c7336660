#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/core/Service.h"
#include "engine/core/Type.h"

namespace engine {

/// Takes what the app reports about its use. It stays on this device.
class Analytics : public Service<Analytics> {
public:
    struct Entry {
        std::string name;
        Json values;  // by name; null where there are none
    };

    std::string userId;
    std::map<std::string, Json> userProperties;

    void log(std::string name, Json values = {});
    /// The newest few hundred, the latest last.
    const std::deque<Entry>& entries() const { return entries_; }

private:
    std::deque<Entry> entries_;
};

inline Analytics& analytics() { return Analytics::current(); }

}  // namespace engine
