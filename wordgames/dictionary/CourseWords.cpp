/*
 * Gathers the words that have a picture from the sets in the folders under "words". Words go into
 * a map by their lower-case name, which drops repeats and sets the order, and the map is then
 * turned into a list. A single course leaves out the sets of pairs, while the list of all words
 * takes them in.
 */
#include "wordgames/dictionary/CourseWords.h"

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/core/Contains.h"
#include "engine/core/Log.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

using namespace engine;

namespace {

// A directory is read in no particular order. The sorted set makes the order the same on each run,
// and with it which set provides a word that several hold.
std::set<std::string> namesInFolder(const std::string& folder) {
    std::set<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(assets().folder() / folder))
        names.insert(entry.path().filename().string());
    return names;
}

/// None for the quizzes and banks of speech that lie beside the sets; those aren't even loaded.
const GameplayObjects* wordSetIn(const std::string& file) {
    // A set that fails with a ReadError is logged and skipped, so the other sets still provide
    // their words.
    try {
        if (file.ends_with(".json") && assets().json(file).contains("GameplayObjects"))
            return assets().content<GameplayObjects>(file);
    } catch (const ReadError& error) {
        logError("The dictionary leaves a set out: {0}", error.what());
    }
    return nullptr;
}

using WordsByName = std::map<std::string, GameplayObject>;

/// Their partners come from anywhere: a pear rhymes with a bear.
bool holdsPairs(const GameplayObjects& set) {
    return !set.catagoryObjects.empty() && set.catagory2Names.empty();
}

/// A heading only shows an example: the elephant isn't called "big".
bool isHeading(const GameplayObjects& set, const std::string& word) {
    return contains(set.catagoryNames, word) || contains(set.catagory2Names, word);
}

void addWords(const std::string& courseId, bool withPairs, WordsByName& words) {
    const std::string folder = "words/" + courseId + "/";
    for (const std::string& name : namesInFolder(folder)) {
        const GameplayObjects* set = wordSetIn(folder + name);
        if (!set || (!withPairs && holdsPairs(*set))) continue;
        // emplace leaves an entry that is already there, so of "Bear" and "bear" the one met first
        // is kept.
        for (const GameplayObject& word : set->objects)
            if (word.displayImage && !isHeading(*set, word.word)) words.emplace(lowerCase(word.word), word);
    }
}

std::vector<GameplayObject> inOrder(WordsByName words) {
    std::vector<GameplayObject> list;
    for (auto& [key, word] : words) list.push_back(std::move(word));
    return list;
}

}  // namespace

std::vector<std::string> coursesWithWords() {
    std::vector<std::string> ids;
    // A folder counts only when a course file has the same name: "words/x" needs "courses/x.json",
    // which the dictionary reads for the title and icon.
    for (const std::string& id : namesInFolder("words"))
        if (assets().find("courses/" + id + ".json")) ids.push_back(id);
    return ids;
}

std::vector<GameplayObject> picturedWordsOf(const std::string& courseId) {
    WordsByName words;
    addWords(courseId, /*withPairs=*/false, words);
    return inOrder(std::move(words));
}

std::vector<GameplayObject> allPicturedWords() {
    WordsByName words;
    for (const std::string& id : coursesWithWords()) addWords(id, /*withPairs=*/true, words);
    return inOrder(std::move(words));
}

}  // namespace Kelvaro
