#include "engine/analytics/Analytics.h"

namespace engine {

void Analytics::log(std::string name, Json values) {
    constexpr std::size_t entriesKept = 500;
    entries_.push_back({std::move(name), std::move(values)});
    if (entries_.size() > entriesKept) entries_.pop_front();
}

}  // namespace engine
