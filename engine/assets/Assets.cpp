#include "engine/assets/Assets.h"

#include <fmt/format.h>

#include "engine/core/Describe.h"
#include "engine/core/ReadFile.h"

namespace engine {

namespace {

/// Content refers to other content by path.
class ContentReader : public Reader {
public:
    using Reader::Reader;
    void resolve(const std::string& reference, std::function<bool(Object*)> accept) override {
        if (!accept(&assets().content(reference))) fail(reference + " is of another class");
    }
};

}  // namespace

std::optional<std::filesystem::path> Assets::find(const std::string& path) const {
    const auto relative = std::filesystem::path(path).lexically_normal();
    if (path.empty() || relative.is_absolute() || *relative.begin() == "..") return std::nullopt;
    auto full = folder_ / relative;
    std::error_code error;
    if (!std::filesystem::is_regular_file(full, error)) return std::nullopt;
    return full;
}

std::optional<std::string> Assets::text(const std::string& path) const {
    const auto file = find(path);
    return file ? readFile(*file) : std::nullopt;
}

Json parseJson(const std::string& text, const std::string& file) {
    try {
        return Json::parse(text, nullptr, true, /*ignore_comments=*/true);
    } catch (const Json::parse_error& error) {
        const auto upTo = text.begin() + std::ptrdiff_t(std::min(error.byte, text.size()));
        const auto line = 1 + std::count(text.begin(), upTo, '\n');
        throw ReadError(fmt::format("{}: line {}: {}", file, line, error.what()));
    }
}

Json Assets::json(const std::string& path) const {
    const auto content = text(path);
    if (!content) throw ReadError(fmt::format("{}: there is no such file", path));
    return parseJson(*content, path);
}

void Assets::purge() {
    // What only purged media held on to may go as well.
    while (std::erase_if(media_, [](auto& entry) { return entry.second.use_count() <= 1; }) > 0) {
    }
}

ContentAsset& Assets::content(const std::string& path) {
    if (auto found = content_.find(path); found != content_.end()) return *found->second;

    const Json file = json(path);
    ContentReader reader(path);
    if (!file.is_object() || file.size() != 1) reader.fail("one class with its fields is wanted");
    const std::string className = file.begin().key();
    const ClassInfo* info = ClassInfo::find(className);
    auto made = info && info->create ? info->create() : nullptr;
    auto* asset = dynamic_cast<ContentAsset*>(made.get());
    if (!asset) reader.fail("there is no class of content named " + className);
    made.release();
    // Known before it is read, since content may refer to itself in a circle.
    content_[path].reset(asset);
    asset->path_ = path;
    asset->name_ = std::filesystem::path(path).stem();
    try {
        Reader::Place place(reader, className);
        readMembers(file.begin().value(), *asset, *info, reader);
    } catch (...) {
        content_.erase(path);
        throw;
    }
    asset->onLoaded();
    return *asset;
}

}  // namespace engine
