#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "engine/assets/ContentAsset.h"
#include "engine/core/Service.h"
#include "engine/core/Type.h"

namespace engine {

/// The files that are packaged with the app, named by their path below one folder, such as
/// "pictures/animals/cow.svg".
class Assets : public Service<Assets> {
public:
    explicit Assets(std::filesystem::path folder) : folder_(std::move(folder)) {}

    const std::filesystem::path& folder() const { return folder_; }
    /// None for a path that leads out of the folder or to nothing.
    std::optional<std::filesystem::path> find(const std::string& path) const;
    /// The whole file, or none.
    std::optional<std::string> text(const std::string& path) const;
    /// Throws a `ReadError` that names the file and the line.
    Json json(const std::string& path) const;

    /// What `load` makes of a file the first time, shared by all who name it until nobody does and
    /// `purge` is called. For the `load` operations of media classes.
    template <class T>
    std::shared_ptr<T> shared(const std::string& path, const std::function<std::shared_ptr<T>()>& load) {
        auto& entry = media_[{typeid(T), path}];
        if (!entry) entry = load();
        return std::static_pointer_cast<T>(entry);
    }
    /// Sounds that are only named, and haven't been heard since the last time, let go of their samples.
    void purge();

    /// Loads it when it is first asked for. Throws a `ReadError` when there is something wrong with it.
    ContentAsset& content(const std::string& path);
    template <class T>
    T* content(const std::string& path) {
        return dynamic_cast<T*>(&content(path));
    }
    /// Has `asset` stand for that file from now on.
    ContentAsset& keep(const std::string& path, std::unique_ptr<ContentAsset> asset);

private:
    std::filesystem::path folder_;
    std::map<std::pair<std::type_index, std::string>, std::shared_ptr<void>> media_;
    std::unordered_map<std::string, std::unique_ptr<ContentAsset>> content_;
};

inline Assets& assets() { return Assets::current(); }

/// Reads the text of a JSON file. An error names `file` and the place in it.
Json parseJson(const std::string& text, const std::string& file);

}  // namespace engine
