/*
 * Keeps either the path of a packaged text, which is fetched through the assets at each call of
 * `text`, or a text handed over in memory.
 */
#include "shared/TextAsset.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"

namespace Kelvaro {

std::shared_ptr<TextAsset> TextAsset::load(const std::string& path) {
    if (!engine::assets().find(path)) {
        engine::logError("There is no text {0}", path);
        return nullptr;
    }
    auto asset = std::make_shared<TextAsset>();
    asset->path_ = path;
    return asset;
}

std::shared_ptr<TextAsset> TextAsset::of(std::string name, std::string text) {
    auto asset = std::make_shared<TextAsset>();
    asset->path_ = std::move(name);
    asset->madeText_ = std::move(text);
    return asset;
}

std::string TextAsset::text() const {
    // A made text counts even when it is empty, since the optional tells it from a file. A file
    // that can't be read gives an empty text.
    return madeText_ ? *madeText_ : engine::assets().text(path_).value_or("");
}

}  // namespace Kelvaro
