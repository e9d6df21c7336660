/*
 * Finds packaged files below one folder, reads them as text or JSON, and builds content objects
 * from them. A request for content goes through find(), text() and json() to a ContentReader,
 * which asks for further content by path as it meets references, so one request may load a whole
 * web of files. Loaded content stays in content_, while shared media stay until purge() finds no
 * other owner. Errors travel as ReadError, with the line worked out from the text.
 */
#include "engine/assets/Assets.h"

#include <fmt/format.h>
#include <malloc.h>

#include <sstream>

#include "engine/audio/AudioClip.h"
#include "engine/core/Describe.h"
#include "engine/core/ReadFile.h"
#include "engine/tasks/Tasks.h"

namespace engine {

namespace {

/// Content refers to other content by path.
class ContentReader : public Reader {
public:
    using Reader::Reader;
    void resolve(const std::string& reference, std::function<bool(Object*)> accept) override {
        if (!accept(&assets().content(reference))) fail(reference + " is of another class");
    }
    // Chooses the message: a file that exists but was refused must be unreadable, while the base
    // class speaks for the rest. Whatever follows a '#' is no part of the file's name, so it is
    // cut off before looking.
    void refuseFile(const std::string& path) const override {
        if (assets().find(path.substr(0, path.find('#'))))
            fail(path + " is damaged, or of a kind that can't be read here");
        Reader::refuseFile(path);
    }
};

/// In which a place of a well-formed text begins, as a `Reader` names it. Else the first line.
long lineOf(const std::string& wanted, const std::string& text) {
    // Follows the parser through the text and names each place as it comes by. In {"A": {"b": [1,
    // 2]}} the places are "A", "A.b", "A.b[0]" and "A.b[1]"; a key at the top gets no dot before
    // it.
    struct Level {
        std::string place;
        int elements = 0;  // so far; -1 in a table
    };
    using Event = Json::parse_event_t;
    std::istringstream stream(text);
    std::vector<Level> levels;
    std::string place;
    std::streamoff found = 0;
    const auto follow = [&](int, Event event, Json& parsed) {
        if (event == Event::object_end || event == Event::array_end) return levels.pop_back(), true;
        if (event == Event::key)
            place = levels.back().place + (levels.size() > 1 ? "." : "") + parsed.get<std::string>();
        else if (!levels.empty() && levels.back().elements >= 0)
            place = fmt::format("{}[{}]", levels.back().place, levels.back().elements++);
        // The stream stands just behind what the parser has read, so its position tells where the
        // place is. Only the first match counts.
        if (!found && place == wanted) found = std::streamoff(stream.tellg()) - 1;
        if (event == Event::object_start || event == Event::array_start)
            levels.push_back({place, event == Event::array_start ? 0 : -1});
        return true;
    };
    // Parsing serves the callback alone, and its result is dropped.
    std::ignore = Json::parse(stream, follow, /*allow_exceptions=*/false, /*ignore_comments=*/true);
    // With two line breaks before the place, the answer is 3. A failed tellg() gives a negative
    // position, which is raised to 0 and so means the first line.
    return 1 + std::count(text.begin(), text.begin() + std::max<std::streamoff>(found, 0), '\n');
}

}  // namespace

std::optional<std::filesystem::path> Assets::find(const std::string& path) const {
    const auto relative = std::filesystem::path(path).lexically_normal();
    // Normalizing comes first, so that "a/../../b" shows itself as "../b" and is refused, while
    // "a/../b" is simply "b". The empty path is tested before begin() is looked at, as it has no
    // first part.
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
        // The parser counts bytes from 1 and reports an unexpected end as one beyond the last,
        // hence the limit.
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

// Dropping one entry may free the last other hold on a second one, so passes repeat until one
// removes nothing. Entries whose load gave null have a count of 0 and go too, which leaves no null
// clip for the loop that follows.
void Assets::purge() {
    // What only purged media held on to may go as well.
    while (std::erase_if(media_, [](auto& entry) { return entry.second.use_count() <= 1; }) > 0) {
    }
    for (auto& [key, media] : media_)
        if (key.first == typeid(AudioClip)) static_cast<const AudioClip*>(media.get())->rest();
    inBackground([] { malloc_trim(0); });  // else the system doesn't get that room back
}

// An asset kept under the same path before is destroyed by this, and references to it end. The
// name of "words/farm.json" becomes "farm".
ContentAsset& Assets::keep(const std::string& path, std::unique_ptr<ContentAsset> asset) {
    asset->path_ = path;
    asset->name_ = std::filesystem::path(path).stem();
    return *(content_[path] = std::move(asset));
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
    // The cast has succeeded, so ownership passes from the general pointer to the typed one made
    // next.
    made.release();
    // Known before it is read, since content may refer to itself in a circle.
    keep(path, std::unique_ptr<ContentAsset>(asset));
    try {
        Reader::Place place(reader, className);
        readMembers(file.begin().value(), *asset, *info, reader);
    } catch (const ReadError& error) {
        // A half-read asset must not be found later; the next request reads the file anew.
        content_.erase(path);
        // An error from a file that this one refers to already names its own place and passes
        // unchanged.
        if (error.file != path) throw;
        // The message begins with the path. That part is cut off so that the line number can be
        // put between the path and the reason.
        const std::string_view why = error.what() + path.size();
        throw ReadError(
            fmt::format("{}: line {}{}", path, lineOf(error.place, text(path).value_or("")), why));
    }
    asset->onLoaded();
    return *asset;
}

}  // namespace engine
