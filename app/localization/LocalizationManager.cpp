/*
 * Loads the dictionary of one language over an English fallback and answers lookups by key from
 * it. Init runs once and loads English first, because translated fills gaps from it; then
 * LoadLocalizedText sets font, writing direction, note naming and texts together, all from the
 * language's name. Lookups read that shared state, so their answers change with the next load,
 * while labels change only when they are updated. Notes take an extra step: in languages that use
 * do, re, mi their letter keys are exchanged for sung ones, both as plain keys and inside
 * templates.
 */
#include "app/localization/LocalizationManager.h"

#include <algorithm>

#include "app/localization/KelvaroLocalizedText.h"
#include "engine/assets/Assets.h"
#include "engine/core/Contains.h"
#include "engine/core/Log.h"
#include "engine/core/Pattern.h"
#include "engine/device/Device.h"
#include "engine/scene/World.h"
#include "engine/text/Fonts.h"

namespace Kelvaro {

using engine::logError;
using engine::logInfo;
using engine::logWarning;

REGISTER(LocalizationManager);

// Unknown has no entry, so findCorrectLanguageFile falls back to English for it. Several languages
// may share a name: Basque and Catalan both lead to "Spanish". The name becomes the file name as
// it stands.
const std::vector<std::pair<SystemLanguage, std::string>> LocalizationManager::allowedLanguages = {
    {SystemLanguage::Basque, "Spanish"},
    {SystemLanguage::Belarusian, "Russian"},
    {SystemLanguage::Catalan, "Spanish"},
    {SystemLanguage::Chinese, "ChineseSimplified"},
    {SystemLanguage::ChineseSimplified, "ChineseSimplified"},
    {SystemLanguage::ChineseTraditional, "ChineseSimplified"},
    {SystemLanguage::Czech, "Czech"},
    {SystemLanguage::Danish, "Danish"},
    {SystemLanguage::Dutch, "Dutch"},
    {SystemLanguage::English, "American English"},
    {SystemLanguage::Finnish, "Finnish"},
    {SystemLanguage::French, "French"},
    {SystemLanguage::German, "German"},
    {SystemLanguage::Greek, "Greek"},
    {SystemLanguage::Hungarian, "Hungarian"},
    {SystemLanguage::Icelandic, "Icelandic"},
    {SystemLanguage::Indonesian, "Indonesian"},
    {SystemLanguage::Italian, "Italic"},
    {SystemLanguage::Japanese, "Japanese"},
    {SystemLanguage::Korean, "Korean"},
    {SystemLanguage::Norwegian, "Norwegian"},
    {SystemLanguage::Polish, "Polish"},
    {SystemLanguage::Portuguese, "Portuguese"},
    {SystemLanguage::Romanian, "Romanian"},
    {SystemLanguage::Russian, "Russian"},
    {SystemLanguage::SerboCroatian, "Croatian"},
    {SystemLanguage::Slovak, "Slovak"},
    {SystemLanguage::Spanish, "Spanish"},
    {SystemLanguage::Swedish, "Swedish"},
    {SystemLanguage::Turkish, "Turkish"},
    {SystemLanguage::Hebrew, "Hebrew"},
    {SystemLanguage::Ukrainian, "Ukraninan"},
};

// Stored settings hold the names as they are spelled here and above.
const std::vector<std::string> LocalizationManager::doReMiLanguages = {
    "French",   "Greek",   "Hindi",   "Italian", "Japanase", "Brazil",  "Portuguese", "Polish",
    "Romanian", "Russian", "Ukraian", "Spanish", "Thai",     "Turkish", "Vietnamese"};

const LocalizationManager::Keys LocalizationManager::alternativeKey = {
    {"piano_note_c", "piano_note_do"},           {"piano_note_d", "piano_note_re"},
    {"piano_note_e", "piano_note_mi"},           {"piano_note_f", "piano_note_fa"},
    {"piano_note_g", "piano_note_so"},           {"piano_note_a", "piano_note_la"},
    {"piano_note_b", "piano_note_ti"},           {"piano_note_c_sharp", "piano_note_do_sharp"},
    {"piano_note_d_flat", "piano_note_re_flat"}, {"piano_note_d_sharp", "piano_note_re_sharp"},
    {"piano_note_e_flat", "piano_note_mi_flat"}, {"piano_note_f_sharp", "piano_note_fa_sharp"},
    {"piano_note_g_flat", "piano_note_so_flat"}, {"piano_note_g_sharp", "piano_note_so_sharp"},
    {"piano_note_a_flat", "piano_note_la_flat"}, {"piano_note_a_sharp", "piano_note_la_sharp"},
    {"piano_note_b_flat", "piano_note_ti_flat"},
};

// The notes are given by their letter keys, since GetEndingIfRequired exchanges them through
// alternativeKey: "learning_card_find_d" leads to "piano_note_d" and then to "piano_note_re".
const LocalizationManager::Keys LocalizationManager::addEnding = {
    {"learning_card_find_c", "piano_note_c"}, {"learning_card_find_d", "piano_note_d"},
    {"learning_card_find_e", "piano_note_e"}, {"learning_card_find_f", "piano_note_f"},
    {"learning_card_find_g", "piano_note_g"}, {"learning_card_find_a", "piano_note_a"},
    {"learning_card_find_b", "piano_note_b"},
};

namespace {

const std::string dictionaryFolder = "languageDictionaries/";

// Takes any key, not just those of notes: what alternativeKey doesn't list comes back as it was.
std::string keyOfNote(const std::string& key, bool isSung) {
    const auto sung = LocalizationManager::alternativeKey.find(key);
    return isSung && sung != LocalizationManager::alternativeKey.end() ? sung->second : key;
}

/// Some characters have another shape in each of these languages.
std::string languageTagOf(const std::string& name) {
    static const std::unordered_map<std::string, std::string> tags = {
        {"Chinese", "zh-cn"},
        {"ChineseSimplified", "zh-cn"},
        {"ChineseTraditional", "zh-tw"},
        {"Japanese", "ja"},
        {"Japanase", "ja"},
        {"Korean", "ko"},
        {"Romanian", "ro"},
        {"Turkish", "tr"},
    };
    const auto tag = tags.find(name);
    return tag == tags.end() ? "en" : tag->second;
}

}  // namespace

// The first manager stays for the run. A later one has its whole object destroyed and returns
// before it can replace instance or be kept.
void LocalizationManager::onCreate() {
    if (instance) {
        engine::world().destroy(object());
        return;
    }
    instance = this;
    engine::world().keep(object());
    // Looked for on the same object; without one, Start_ passes an empty setting and the device's
    // language is used.
    gameManager = get<SharedInterfaces::ILocaleSettingsGetSet>();
}

void LocalizationManager::onDestroy() {
    // A duplicate that onCreate turned away isn't the instance, so its end doesn't make Init load
    // again.
    if (instance == this) HasStarted = false;  // the run ends with it
}

void LocalizationManager::Init() {
    if (!HasStarted) Start_();
}

void LocalizationManager::Start_() {
    // Set before loading, so that an Init called meanwhile returns at once.
    HasStarted = true;
    logInfo("LocalizationManager. HasStarted");
    LoadDefaultLocalizedText();
    LoadLocaleSetting(gameManager ? gameManager->getLocaleSetting() : "");
}

void LocalizationManager::LoadLocaleSetting(const std::string& setting) {
    const bool followsDevice = setting.empty() || setting == "Automatic";
    // Not saved: a setting of "Automatic" stays stored as such and is worked out anew at the next
    // start.
    LoadLocalizedText(followsDevice ? findCorrectLanguageFile() : setting, ".json", false);
}

void LocalizationManager::LoadDefaultLocalizedText() {
    const std::string path = dictionaryFolder + "English.json";
    auto texts = std::make_shared<Texts>();
    LocalizationData data;
    if (LocalizationDataFromJsonFile(path, data)) {
        texts->reserve(data.items.size());
        // emplace keeps the first of several entries with the same key. The count logged below
        // still includes the others, and those without a key.
        for (auto& item : data.items)
            if (!item.key.empty()) texts->emplace(item.key, item.value);
        logInfo(
            "LocalizationManager.LoadDefaultLocalizedText - Default data loaded, dictionary contains {0} "
            "entries",
            data.items.size());
    } else {
        logInfo("LocalizationManager.LoadDefaultLocalizedText - Cannot find file! " + path);
    }
    // Set even when the file couldn't be read, then as an empty dictionary, because translated and
    // NameNotes dereference it without a further check.
    defaultLocalizedText = texts;
    isReady = true;
}

void LocalizationManager::LoadLocalizedText(const std::string& name, const std::string& ending, bool save,
                                            const std::function<void()>& onLoaded) {
    // Comes before loading, so the choice is kept even if its file can't be read.
    if (save && gameManager) gameManager->setLocaleSetting(name);
    // A load may come before Start_, and translated needs the English texts.
    if (!defaultLocalizedText) {
        logWarning("LocalizationManager.LoadLocalizedText - DefaultLocalizedText not set");
        LoadDefaultLocalizedText();
    }
    _useRTL = name == "Hebrew";
    _useDoReMi = DoesLanguageUseDoReMi(name);
    const std::string fileName = name + ending;
    // Null for a language without a font of its own, which gives labels their own font back at
    // their next update.
    languageOverwrite = getCorrectFont(fileName);
    engine::fonts().setLanguage(languageTagOf(name));

    const std::string path = dictionaryFolder + fileName;
    DebugLog("LocalizationManager.LoadLocalizedText - Localization: Language file: " + path);
    LocalizationData data;
    // If the file can't be read, the English dictionary itself is shared, without "_missing"
    // marks, so localizedText isn't null after a load.
    localizedText = LocalizationDataFromJsonFile(path, data) ? translated(data) : defaultLocalizedText;
    isReady = true;
    if (onLoaded) onLoaded();
}

/// What has no translation yet is shown in English, and marked as such.
std::shared_ptr<const LocalizationManager::Texts> LocalizationManager::translated(
    const LocalizationData& data) const {
    // Walks the language's own entries only: an English key that the file lacks altogether isn't
    // added, and lookups find no text for it. An empty "play" with "Play" in English yields "play"
    // and "play_missing", both "Play". Without an English entry the empty text stays, unmarked.
    auto texts = std::make_shared<Texts>();
    texts->reserve(defaultLocalizedText->size());
    for (auto& [key, value] : data.items) {
        if (key.empty() || texts->contains(key)) continue;
        const auto english = defaultLocalizedText->find(key);
        if (value.empty() && english != defaultLocalizedText->end()) {
            texts->emplace(key, english->second);
            texts->emplace(key + "_missing", english->second);
            DebugLog("LocalizationManager.LoadLocalizedText - Missing translation for --->>> " + key);
        } else {
            texts->emplace(key, value);
        }
    }
    DebugLog("LocalizationManager.LoadLocalizedText - Language data loaded, dictionary contain " +
             std::to_string(data.items.size()) + " entries");
    return texts;
}

void LocalizationManager::LoadLocalizedTextAsync(const std::string& name, const std::string& ending,
                                                 bool save, const std::function<void()>& onLoaded) {
    // Runs to its end before returning, onLoaded included.
    LoadLocalizedText(name, ending, save, onLoaded);
}

void LocalizationManager::findAllAndUpdateText() {
    // Not a manual update, so texts with manuallyUpdateOnly keep what they show.
    for (auto* text : engine::world().findAll<KelvaroLocalizedText>()) text->updateText(false);
}

// The pointer leads into localizedText and is good only until a load replaces that dictionary; the
// callers here copy or test it at once. Null means that there is no such key, whereas an empty
// text still gives a pointer.
const std::string* LocalizationManager::find(const std::string& key) const {
    if (!localizedText) return nullptr;
    const auto text = localizedText->find(key);
    return text == localizedText->end() ? nullptr : &text->second;
}

std::string LocalizationManager::GetLocalizedValue(const std::string& key) const {
    if (!localizedText) return missingTextString;
    // A brace makes the key itself the text to fill. Other keys are looked up in their sung form
    // where that applies, but the ending goes by the original key, as addEnding lists it.
    if (key.find('{') != key.npos) return FormatFromDictionary(key, *localizedText);
    const std::string* text = find(getCorrectKey(key));
    return text ? *text + getEndingIfRequired(key) : missingTextString;
}

std::string LocalizationManager::FormatFromDictionary(const std::string& text,
                                                      const Texts& dictionary) const {
    return fill(text, dictionary, _useDoReMi);
}

// Uses the English dictionary whatever language is loaded, and the caller's choice instead of
// _useDoReMi. It may have to load that dictionary first, and so can't be const.
std::string LocalizationManager::NameNotes(const std::string& text, bool areSung) {
    if (!defaultLocalizedText) LoadDefaultLocalizedText();
    return fill(text, *defaultLocalizedText, areSung);
}

// With sung notes, "Play {piano_note_c}" is filled from "piano_note_do"; a key that the dictionary
// lacks becomes "-". A placeholder needs a lower-case letter and at least one character more, so
// "{0}" isn't one and stays.
std::string LocalizationManager::fill(const std::string& text, const Texts& dictionary, bool areNotesSung) {
    static const engine::Pattern placeholder("\\{([a-z][a-z_0-9]+)\\}");
    return placeholder.replaceAll(text, [&](const engine::Pattern::Match& match) -> std::string {
        const std::string key = keyOfNote(match[1], areNotesSung);
        if (const auto found = dictionary.find(key); found != dictionary.end()) return found->second;
        logWarning("LocalizationManager.FormatFromDictionary - Missing translation for word with key -> " +
                   key);
        return "-";
    });
}

std::string LocalizationManager::getCorrectKey(const std::string& key) const {
    return keyOfNote(key, _useDoReMi);
}

// For "learning_card_find_c" in a do-re-mi language the name under "piano_note_do" is looked up;
// if that is "Do", the ending is " (Do)". In other cases the ending is left empty, and false tells
// that there is nothing to add.
bool LocalizationManager::GetEndingIfRequired(const std::string& key, std::string& ending) const {
    ending.clear();
    const auto note = addEnding.find(key);
    if (!_useDoReMi || note == addEnding.end()) return false;
    const std::string* name = find(getCorrectKey(note->second));
    if (name) ending = " (" + *name + ")";
    return name;
}

std::string LocalizationManager::getEndingIfRequired(const std::string& key) const {
    std::string ending;
    GetEndingIfRequired(key, ending);
    return ending;
}

bool LocalizationManager::checkIfValueIsEmptyForKey(const std::string& key) const {
    // Only the presence of the mark that translated leaves counts, not its text.
    // KelvaroLocalizedText asks this to keep borrowed English from being set right to left.
    return find(key + "_missing");
}

// A device language without an entry goes through the second search, which finds "American
// English". lastLanguage still records what the device reported, not the fallback. The font and
// direction cleared here are set again when LoadLocalizedText gets the name.
std::string LocalizationManager::findCorrectLanguageFile() {
    languageOverwrite = nullptr;
    _useRTL = false;
    const SystemLanguage language = systemLanguageOf(engine::device().language);
    std::string name;
    if (FindSystemLanguageFile(language, name) || FindSystemLanguageFile(FindReleaseDefaultLanguage(), name))
        lastLanguage = language;
    logInfo("LocalizationManager.findCorrectLanguageFile - Language detected: " + name);
    return name;
}

bool LocalizationManager::FindSystemLanguageFile(SystemLanguage language, std::string& name) {
    // Cleared first, so that an empty name means no entry. Were a language listed twice, its last
    // entry would count.
    name.clear();
    for (auto& [device, file] : allowedLanguages)
        if (device == language) name = file;
    return !name.empty();
}

std::vector<SystemLanguage> LocalizationManager::GetAllowedLanguages() {
    std::vector<SystemLanguage> languages;
    for (auto& [device, file] : allowedLanguages) languages.push_back(device);
    return languages;
}

bool LocalizationManager::DoesLanguageUseDoReMi(const std::string& name) {
    return engine::contains(doReMiLanguages, name);
}

std::shared_ptr<engine::Font> LocalizationManager::getCorrectFont(const std::string& fileName) const {
    static const std::string chinese = "CustomFonts/chineseSDF.asset",
                             cyrillic = "CustomFonts/cyrillicSDF.asset";
    // The keys include the ending, so a name loaded with an ending other than ".json" gets no font
    // from here.
    static const std::unordered_map<std::string, std::string> addresses = {
        {"Chinese.json", chinese},
        {"ChineseSimplified.json", chinese},
        {"ChineseTraditional.json", chinese},
        {"Japanese.json", chinese},
        {"Korean.json", chinese},
        {"Hindi.json", "CustomFonts/siddhantaSDF.asset"},
        {"Czech.json", cyrillic},
        {"Slovak.json", cyrillic},
        {"Polish.json", cyrillic},
        {"Croatian.json", cyrillic},
        {"Russian.json", cyrillic},
        {"Ukrainian.json", cyrillic},
        {"Romanian.json", cyrillic},
        {"Turkish.json", "CustomFonts/TurkishSDF.asset"},
        {"Greek.json", "CustomFonts/GreekSDF.asset"},
    };
    const auto address = addresses.find(fileName);
    return address == addresses.end() ? nullptr : engine::Font::load(address->second);
}

std::optional<std::vector<char32_t>> LocalizationManager::FindMissingLocalizedCharacters(
    const engine::Font* font) const {
    // No answer at all differs from an answer that says which characters are missing.
    if (!font || !localizedText) return std::nullopt;
    std::string all;
    // Goes through GetLocalizedValue instead of using the stored text, so that filled templates,
    // sung names and endings are checked as they are shown.
    for (auto& [key, text] : *localizedText) all += GetLocalizedValue(key);
    return font->missingCharacters(all);
}

// False covers both a file that isn't there and one that can't be parsed or read into data. Either
// is logged, and the callers then make do with the English texts or an empty dictionary.
bool LocalizationManager::LocalizationDataFromJsonFile(const std::string& path, LocalizationData& data) {
    const auto text = engine::assets().text(path);
    if (!text) {
        logError("LocalizationManager.LocalizationDataFromJsonFile - Unable to find file" + path);
        return false;
    }
    try {
        // Fields that LocalizationData doesn't know are passed over instead of failing the whole
        // file.
        engine::Reader reader(path, engine::Reader::Unknown::Skipped);
        readField(engine::parseJson(*text, path), data, reader);
        return true;
    } catch (const engine::ReadError& error) {
        engine::logException("LocalizationManager.LocalizationDataFromJsonFile", error);
        return false;
    }
}

void LocalizationManager::DebugLog(const std::string& message) {
    if (useDebugLog) logInfo(message);
}

}  // namespace Kelvaro
