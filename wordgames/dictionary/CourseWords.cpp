#include "wordgames/dictionary/CourseWords.h"

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

using namespace engine;

namespace {

std::set<std::string> namesInFolder(const std::string& folder) {
    std::set<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(assets().folder() / folder))
        names.insert(entry.path().filename().string());
    return names;
}

/// None for the quizzes and banks of speech that lie beside the sets; those aren't even loaded.
const GameplayObjects* wordSetIn(const std::string& file) {
    try {
        if (file.ends_with(".json") && assets().json(file).contains("GameplayObjects"))
            return assets().content<GameplayObjects>(file);
    } catch (const ReadError& error) {
        logError("The dictionary leaves a set out: {0}", error.what());
    }
    return nullptr;
}

}  // namespace

std::vector<std::string> coursesWithWords() {
    std::vector<std::string> ids;
    for (const std::string& id : namesInFolder("words"))
        if (assets().find("courses/" + id + ".json")) ids.push_back(id);
    return ids;
}

std::vector<GameplayObject> picturedWordsOf(const std::string& courseId) {
    const std::string folder = "words/" + courseId + "/";
    std::map<std::string, GameplayObject> sorted;
    for (const std::string& name : namesInFolder(folder))
        if (const GameplayObjects* set = wordSetIn(folder + name))
            for (const GameplayObject& word : set->objects)
                if (word.displayImage) sorted.emplace(lowerCase(word.word), word);
    std::vector<GameplayObject> words;
    for (auto& [key, word] : sorted) words.push_back(std::move(word));
    return words;
}

}  // namespace Kelvaro
