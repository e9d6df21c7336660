/*
 * Splits links into two maps of members and holds them until somebody listens. Both opening and
 * listening end in the same deferred delivery, so either may come first.
 */
#include "engine/outside/Links.h"

#include <glib.h>

#include "engine/tasks/Task.h"

namespace engine {

DeepLink DeepLink::parse(const std::string& url) {
    // The query stays escaped here, so that "%26" within a value isn't taken for the "&" between
    // members; g_uri_parse_params unescapes it after splitting.
    g_autoptr(GUri) uri = g_uri_parse(url.c_str(), G_URI_FLAGS_ENCODED_QUERY, nullptr);
    if (!uri) return {.error = "it is no link"};
    const char* query = g_uri_get_query(uri);
    g_autoptr(GHashTable) members =
        g_uri_parse_params(query ? query : "", -1, "&", G_URI_PARAMS_NONE, nullptr);
    if (!members) return {.error = "its members can't be read"};

    DeepLink link;
    GHashTableIter each;
    g_hash_table_iter_init(&each, members);
    for (gpointer key, value; g_hash_table_iter_next(&each, &key, &value);) {
        const std::string name = static_cast<const char*>(key), text = static_cast<const char*>(value);
        if (name.starts_with('~'))
            link.properties[name.substr(1)] = text;
        else
            link.metadata[name] = text;
    }
    return link;
}

void Links::open(const std::string& url) {
    waiting_.push_back(DeepLink::parse(url));
    deliverLater();
}

void Links::listen(const Object& owner, Event<const DeepLink&>::Listener listener) {
    opened_.connect(owner, std::move(listener));
    deliverLater();
}

void Links::deliverLater() {
    Task<void>::of().then([this](const auto&) {
        if (!opened_.hasListeners()) return;
        // The list is emptied before the first call: a link opened by a listener waits for the
        // next delivery, and a second delivery repeats nothing.
        for (const DeepLink& link : std::exchange(waiting_, {})) opened_(link);
    });
}

}  // namespace engine
