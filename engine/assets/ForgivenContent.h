#pragma once

#include <concepts>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"

namespace engine {

/// Content that people edit by hand, such as a set of words. A slip in its file doesn't pull down all that
/// refers to it: they get an empty one that tells what is wrong.
class ForgivenContent : public ContentAsset {
public:
    std::string fault;  // names file and line; empty where the file was read
};

inline std::string firstFault(std::initializer_list<const ForgivenContent*> contents) {
    for (const ForgivenContent* content : contents)
        if (content && !content->fault.empty()) return content->fault;
    return {};
}

template <std::derived_from<ForgivenContent> T>
void readField(const Json& from, Ref<T>& to, Reader& reader) {
    to = nullptr;
    if (isNone(from)) return;
    std::string path;
    readField(from, path, reader);
    try {
        to = assets().content<T>(path);
    } catch (const ReadError& error) {
        logError("{0}", error.what());
        to = &static_cast<T&>(assets().keep(path, std::make_unique<T>()));
        to->fault = error.what();
    }
    if (!to) reader.fail(path + " is of another class");
}

}  // namespace engine
