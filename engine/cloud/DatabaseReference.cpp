/*
 * Turns calls on a node into calls on the CloudDatabase, to which it adds the path. A reference
 * holds just a pointer and that path, so copies are cheap but the database has to outlive them.
 * set(), setRawJson() and update() all end in a single write of CloudChanges.
 */
#include "engine/cloud/DatabaseReference.h"

#include <fmt/ranges.h>

#include "engine/cloud/CloudDatabase.h"
#include "engine/cloud/CloudValues.h"

namespace engine {

DatabaseReference DatabaseReference::child(const std::string& key) const {
    DatabaseReference below = *this;
    below.path_.push_back(key);
    return below;
}

std::string DatabaseReference::location() const { return fmt::to_string(fmt::join(path_, "/")); }

Task<DataSnapshot> DatabaseReference::get() const { return database_->read(path_); }

Task<void> DatabaseReference::set(Json value) const {
    return database_->write(CloudChanges{{path_, std::move(value)}});
}

Task<void> DatabaseReference::setRawJson(std::string json) const {
    if (auto value = parseCloudJson(json)) return set(std::move(*value));
    // The refusal travels in the task, so a caller handles it in the same place as a failed write.
    const Task<void> refused;
    refused.settle(
        [] { throw CloudError(CloudError::Code::InvalidRequest, "the text is no JSON that can be stored"); });
    return refused;
}

Task<void> DatabaseReference::update(const Json& children) const {
    CloudChanges changes;
    // Each key becomes one level through child(), so "a/b" isn't split in two. The changes are
    // collected first, to reach the database as one write.
    for (auto& [key, value] : children.items()) changes.emplace_back(child(key).path_, value);
    return database_->write(std::move(changes));
}

Task<DataSnapshot> DatabaseReference::transact(Change change) const {
    return database_->transact(path_, std::move(change));
}

int DatabaseReference::listen(const Object& owner, Listener listener) const {
    return database_->watch(path_, &owner, std::move(listener));
}

// The number alone says which listening ends; the path of this reference plays no part.
void DatabaseReference::stopListening(int listening) const { database_->unwatch(listening); }

void DatabaseReference::keepSynced(bool isKept) const { database_->keepSynced(path_, isKept); }

}  // namespace engine
