#include "engine/outside/MessageLog.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace engine {

MessageLog::MessageLog(const Json& node) {
    try {
        for (const Json& batch : node.at("batches"))
            batches.push_back({batch.at("id"), batch.at("texts").get<std::vector<std::string>>()});
        count = std::clamp<std::int64_t>(node.at("count"), std::ssize(batches), std::int64_t(1) << 50);
    } catch (const Json::exception&) {
        batches.clear();
    }
}

Json MessageLog::with(const Batch& added) {
    if (std::ranges::count(batches, added.id, &Batch::id) == 0) {
        batches.push_back(added);
        ++count;
    }
    std::size_t bytes = 0, kept = 0;
    for (; kept < std::min(batches.size(), longest) && bytes <= mostBytes; ++kept)
        for (const std::string& text : batches[batches.size() - 1 - kept].texts) bytes += text.size();
    batches.erase(batches.begin(), batches.end() - std::ptrdiff_t(kept));
    Json node{{"count", count}};
    for (const Batch& batch : batches) node["batches"].push_back({{"id", batch.id}, {"texts", batch.texts}});
    return node;
}

std::vector<std::string> MessageLog::textsSince(std::int64_t heard) const {
    std::vector<std::string> texts;
    const std::int64_t first = count - std::ssize(batches);
    for (std::int64_t number = std::max(first, heard); number < count; ++number) {
        const Batch& batch = batches[std::size_t(number - first)];
        texts.insert(texts.end(), batch.texts.begin(), batch.texts.end());
    }
    return texts;
}

}  // namespace engine
