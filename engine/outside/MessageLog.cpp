/*
 * Reads a log of batches from a database node, adds one to it and works out which texts a reader
 * has yet to hear. Readers name their place by the id of the last batch they heard. The total
 * count outlives dropped batches, which shows a reader without such an id that some are gone.
 */
#include "engine/outside/MessageLog.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace engine {

namespace {

std::vector<std::string> textsOf(const Json& batch) {
    auto texts = batch.at("texts").get<std::vector<std::string>>();
    std::size_t bytes = 0;
    for (const std::string& text : texts) bytes += text.size();
    // A batch that is too long loses its texts but keeps its id, so readers can still find their
    // place by it.
    return bytes > MessageLog::longestBatch ? std::vector<std::string>() : texts;
}

}  // namespace

MessageLog::MessageLog(const Json& node) {
    try {
        const Json& kept = node.at("batches");
        // Keeps the newest: of 15 batches it starts at index 3 and reads 12.
        for (std::size_t i = kept.size() - std::min(kept.size(), longest); i < kept.size(); ++i)
            batches.push_back({kept[i].at("id"), textsOf(kept[i])});
        count = std::max(node.at("count").get<std::int64_t>(), std::int64_t(batches.size()));
        // Far below the type's limit, so that counting up in with() can't overflow.
        if (count >= std::int64_t(1) << 50) count = std::int64_t(batches.size());
    } catch (const Json::exception&) {
        batches.clear();
    }
}

Json MessageLog::with(const Batch& added) {
    // A batch sent again under an id that is still kept is neither added nor counted twice.
    if (std::ranges::count(batches, added.id, &Batch::id) == 0) {
        batches.push_back(added);
        ++count;
    }
    if (batches.size() > longest) batches.pop_front();
    Json node{{"count", count}};
    for (const Batch& batch : batches) node["batches"].push_back({{"id", batch.id}, {"texts", batch.texts}});
    return node;
}

std::vector<std::string> MessageLog::textsSince(const std::string& heard) const {
    std::vector<std::string> texts;
    const auto known = std::ranges::find(batches, heard, &Batch::id);
    // Where the id is empty or no longer kept, all batches that are left count as new.
    for (auto batch = known == batches.end() ? batches.begin() : known + 1; batch != batches.end(); ++batch)
        texts.insert(texts.end(), batch->texts.begin(), batch->texts.end());
    return texts;
}

bool MessageLog::hasLostSome(const std::string& heard) const {
    return heard.empty() ? count > std::ssize(batches) : std::ranges::count(batches, heard, &Batch::id) == 0;
}

}  // namespace engine
