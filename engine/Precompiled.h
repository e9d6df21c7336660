#pragma once

// What nearly every file includes, read and instantiated once. A change to any of these rebuilds everything.

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <ranges>
#include <set>
#include <string>
#include <thread>
#include <unordered_map>
#include <variant>
#include <vector>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "engine/tasks/Task.h"

namespace engine::detail {

/// Never called. What it uses is instantiated here, and not again in every unit.
inline std::string useJson(Json& json, const Json& other, const std::string& name) {
    json = {{"text", name}, {"number", 1}, {"real", 1.}, {"flag", true}, {"list", Json::array()}};
    json["other"] = json[name] = other.at(0);
    json.push_back(Json::parse(name));
    if (json == other || json == 1 || json == name) json.erase(name);
    return other.value(name, json.get<std::string>()) + other.dump(json.get<int>() + json.get<bool>());
}

}  // namespace engine::detail
