#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "app/localization/LocalizationData.h"
#include "app/localization/SystemLanguage.h"
#include "engine/scene/Component.h"
#include "engine/text/Font.h"
#include "shared/ILocaleSettingsGetSet.h"

namespace Kelvaro {

/// Turns keys into the texts of the chosen language. Stands beside the game manager, which keeps
/// the choice, and lives as long as the app runs.
///
/// A language is known by the name of its file in assets/languageDictionaries, without ending;
/// "Automatic" follows the device.
class LocalizationManager : public engine::Component {
public:
    using Texts = std::unordered_map<std::string, std::string>;  // by key
    using Keys = std::unordered_map<std::string, std::string>;

    static inline engine::Ref<LocalizationManager> instance;
    static inline bool HasStarted = false;
    static inline bool useDebugLog = false;
    static constexpr const char* missingTextString = "";

    /// What each language of the device leads to.
    static const std::vector<std::pair<SystemLanguage, std::string>> allowedLanguages;
    /// The languages that sing the notes instead of spelling them.
    static const std::vector<std::string> doReMiLanguages;
    /// From the letter of a note to its sung name.
    static const Keys alternativeKey;
    /// From a learning card to the note whose name is added to its text.
    static const Keys addEnding;

    std::shared_ptr<const Texts> defaultLocalizedText;      // English
    std::shared_ptr<const Texts> localizedText;             // may be the English ones themselves
    SystemLanguage lastLanguage = SystemLanguage::Unknown;  // of the device, when last asked
    std::shared_ptr<engine::Font> languageOverwrite;
    engine::Ref<SharedInterfaces::ILocaleSettingsGetSet> gameManager;

    void onCreate() override;
    void onDestroy() override;

    /// Loads the chosen language. Does so once in a run, however often it is called.
    void Init();
    void Start_();

    void LoadDefaultLocalizedText();
    /// The language of that name, or the device's for "Automatic" or none.
    void LoadLocaleSetting(const std::string& setting);
    /// Texts on screen keep the old language until `findAllAndUpdateText`. With `save` the name
    /// becomes the chosen language. `onLoaded` is called in every case.
    void LoadLocalizedText(const std::string& name, const std::string& ending, bool save,
                           const std::function<void()>& onLoaded = {});
    void LoadLocalizedTextAsync(const std::string& name, const std::string& ending, bool save,
                                const std::function<void()>& onLoaded = {});
    void findAllAndUpdateText();

    /// Empty where there is no such text. A key with "{piano_note_c}" in it is a template.
    std::string GetLocalizedValue(const std::string& key) const;
    std::string FormatFromDictionary(const std::string& text, const Texts& dictionary) const;
    /// Fills a template with the English names of notes, spelled or sung.
    std::string NameNotes(const std::string& text, bool areSung);
    std::string getCorrectKey(const std::string& key) const;
    bool GetEndingIfRequired(const std::string& key, std::string& ending) const;
    std::string getEndingIfRequired(const std::string& key) const;
    /// The text of the key was missing and is shown in English.
    bool checkIfValueIsEmptyForKey(const std::string& key) const;

    std::string findCorrectLanguageFile();
    static bool FindSystemLanguageFile(SystemLanguage language, std::string& name);
    static SystemLanguage FindReleaseDefaultLanguage() { return SystemLanguage::English; }
    static std::vector<SystemLanguage> GetAllowedLanguages();
    static bool DoesLanguageUseDoReMi(const std::string& name);

    /// The font that a file's language wants in place of the app's own, or none.
    std::shared_ptr<engine::Font> getCorrectFont(const std::string& fileName) const;
    bool isFontOverwriteActive() const { return languageOverwrite != nullptr; }
    std::shared_ptr<engine::Font> getOverwriteFont() const { return languageOverwrite; }
    /// What the present texts need and the font lacks; none without a font or texts.
    std::optional<std::vector<char32_t>> FindMissingLocalizedCharacters(const engine::Font* font) const;

    bool getIsReady() const { return isReady; }
    bool checkForRTLUse() const { return _useRTL; }
    bool UseDoReMi() const { return _useDoReMi; }

    static bool LocalizationDataFromJsonFile(const std::string& path, LocalizationData& data);
    static void DebugLog(const std::string& message);

private:
    std::shared_ptr<const Texts> translated(const LocalizationData& data) const;
    static std::string fill(const std::string& text, const Texts& dictionary, bool areNotesSung);
    const std::string* find(const std::string& key) const;

    bool isReady = false;
    bool _useRTL = false;
    bool _useDoReMi = false;
};

}  // namespace Kelvaro
