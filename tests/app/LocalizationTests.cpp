/*
 * Exercises the lookup of translated texts: how a dictionary is chosen and loaded, how gaps and
 * faults in it are bridged, and how labels and notes take their words from it. Many cases build an
 * App, a stage written as JSON with a keeper for the chosen language, a manager and one label,
 * then load a dictionary through the manager and read texts back by key. The case on faulty
 * dictionaries writes its own assets folder and runs its own engine over it. The last two cases
 * need no scene, because they call the formatting code directly.
 */
#include <glib.h>

#include <filesystem>
#include <fstream>

#include "app/localization/KelvaroLocalizedText.h"
#include "app/localization/KelvaroProvider.h"
#include "app/localization/LocalizationManager.h"
#include "app/localization/Worded.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/text/Characters.h"
#include "engine/text/Label.h"
#include "tests/Stage.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Keeps the chosen language, in the game manager's place.
class LocaleKeeper : public Component, public SharedInterfaces::ILocaleSettingsGetSet {
public:
    std::string locale;
    std::string getLocaleSetting() override { return locale; }
    void setLocaleSetting(const std::string& newLocaleSetting) override { locale = newLocaleSetting; }
    FIELDS(locale)
};
REGISTER(LocaleKeeper);

/// An app with a chosen language and one label.
struct App : Stage {
    // The locale is pasted between quotes into the JSON, so it must hold no quote or backslash.
    // Left empty, it means that nobody has chosen a language.
    explicit App(const std::string& locale = "")
        : Stage(R"([{"name": "Manager", "LocaleKeeper": {"locale": ")" + locale +
                R"("}, "LocalizationManager": {}},
                 {"name": "Canvas", "Canvas": {}, "children": [{"name": "Title",
                  "Label": {"text": "As drawn"}, "KelvaroLocalizedText": {"translationKey": "play"}}]}])") {
        manager.Init();
    }
    std::string text(const std::string& key) { return manager.GetLocalizedValue(key); }

    // Bound once the Stage base has been built and before the constructor's body calls Init, so
    // instance must point to a manager by then.
    LocalizationManager& manager = *LocalizationManager::instance;
};

}  // namespace

TEST_CASE("the chosen language is loaded once, or that of the device") {
    struct {
        // An empty choice and "Automatic" both follow the device. A device language that isn't
        // offered, such as ar-EG, ends at English. So does a chosen name without a dictionary:
        // "Klingon" on a German device gives "Yes", not "Ja".
        const char *chosen, *device, *yes;
    } const cases[] =
        {
            {"German", "fr-FR", "Ja"}, {"", "fr-FR", "Oui"}, {"Automatic", "it-IT", "Sì"},
            {"", "uk", "Так"},         {"", "ar-EG", "Yes"}, {"", "zh-Hant-TW", "是"},
            {"Klingon", "de", "Yes"},  // a name without a dictionary
        };
    for (auto& [chosen, language, yes] : cases) {
        CAPTURE(chosen);
        CAPTURE(language);
        App app;
        app.the<LocaleKeeper>().locale = chosen;
        // Init has already run in App's constructor, and a repeated Init keeps the language that
        // is loaded, as the step with Spanish shows. Clearing the flag lets it choose afresh.
        LocalizationManager::HasStarted = false;
        device().language = language;
        app.manager.Init();
        CHECK(app.text("yes") == yes);
        app.the<LocaleKeeper>().locale = "Spanish";
        app.manager.Init();
        CHECK(app.text("yes") == yes);
    }

    App app("German");
    bool isLoaded = false;
    // The callback has to run before the call returns, since isLoaded is checked straight after
    // it. With true as the third argument the new language also reaches the locale keeper.
    app.manager.LoadLocalizedText("Polish", ".json", true, [&] { isLoaded = true; });
    CHECK(isLoaded);
    CHECK(app.the<LocaleKeeper>().locale == "Polish");
    CHECK(app.text("yes") == "Tak");
}

TEST_CASE("a second manager gives way, and the first outlives its scene") {
    App app("German");
    app.open(R"([{"name": "Other", "LocalizationManager": {}}])");
    // The extra manager is looked for only after a frame has run. Its whole object has to be gone,
    // not just the component, while the German texts stay loaded although another scene was
    // opened.
    app.frames(1);
    CHECK(app.engine.world.findAll<LocalizationManager>().size() == 1);
    CHECK(app.engine.world.findByName("Other") == nullptr);
    CHECK(LocalizationManager::instance->GetLocalizedValue("yes") == "Ja");
}

TEST_CASE("notes are sung where people sing them, and templates are filled") {
    App app("Italian");
    // Bare keys come first, then templates, where each known key in braces is replaced. An unknown
    // key gives "-" inside a template but an empty text on its own. {x}, {Yes} and a brace that is
    // never closed stay as typed.
    struct {
        const char *key, *sung, *spelt;
    } const cases[] = {
        {"piano_note_c", "Do", "C"},
        {"piano_note_b_flat", "Si♭", "B♭"},
        {"learning_card_find_c", "Trova la nota C (Do)", "Trova la nota C"},
        {"{piano_note_c}, {piano_note_e}!", "Do, Mi!", "C, E!"},
        {"{nothing_there} {x} {Yes} {yes", "- {x} {Yes} {yes", "- {x} {Yes} {yes"},
        {"nothing_there", "", ""},
    };
    for (auto& [key, sung, spelt] : cases) CHECK(app.text(key) == sung);
    // This dictionary holds Italian words too but spells notes with letters, so the same keys are
    // now held against the third column.
    app.manager.LoadLocalizedText("Italic", ".json", false);
    for (auto& [key, sung, spelt] : cases) CHECK(app.text(key) == spelt);
}

TEST_CASE("a dictionary may have gaps, doubles and faults") {
    namespace fs = std::filesystem;
    // The process id keeps test runs that overlap from sharing, and then deleting, one folder.
    const fs::path folder = fs::temp_directory_path() / ("kelvaro-" + std::to_string(getpid()));
    fs::create_directories(folder / "languageDictionaries");
    // The engine gets this folder as its whole assets folder, so the real fonts are linked in
    // beside the made-up dictionaries.
    fs::create_directory_symlink(fs::path(KELVARO_ASSETS) / "fonts", folder / "fonts");
    auto write = [&](const std::string& name, const std::string& text) {
        std::ofstream(folder / "languageDictionaries" / (name + ".json")) << text;
    };
    // English is what other languages fall back on. It holds "a" twice, and the first value,
    // "one", has to win; the entry with an empty key must not be found.
    write("English", R"({"items": [{"key": "a", "value": "one"}, {"key": "a", "value": "two"},
                                   {"key": "", "value": "none"}, {"key": "b", "value": "bee"}]})");
    write("Hebrew", R"({"version": 2, "items": [{"key": "a", "value": ""}, {"key": "c", "value": ""}]})");
    write("Broken", R"({"items": [)");
    {
        // The engine lives in an inner block, so it is gone before its folder is removed.
        Engine engine({.assetsFolder = folder, .hasWindow = false});
        engine.world.openScene(SceneObject::makeSceneRoot("Test"));
        auto& manager = engine.world.add("Manager").add<LocalizationManager>();
        manager.LoadLocalizedText("Hebrew", ".json", false);
        CHECK(manager.GetLocalizedValue("a") == "one");
        // The lookup just gave "one" from English, yet this still tells that the language's own
        // value is empty.
        CHECK(manager.checkIfValueIsEmptyForKey("a"));
        CHECK(manager.GetLocalizedValue("b") == "");  // only gaps are filled from English
        CHECK(manager.GetLocalizedValue("c") == "");
        CHECK(manager.GetLocalizedValue("") == "");
        for (const char* name : {"Broken", "Nowhere"}) {
            manager.LoadLocalizedText(name, ".json", false);
            // These are compared as pointers: an unreadable or absent dictionary makes the default
            // one itself current.
            CHECK(manager.localizedText == manager.defaultLocalizedText);
        }
    }
    fs::remove_all(folder);
}

TEST_CASE("a label takes text, font and direction of the language") {
    App app("Hebrew");
    auto& label = app.the<Label>();
    auto& text = app.the<KelvaroLocalizedText>();
    app.manager.findAllAndUpdateText();
    CHECK(label.text == "As drawn");  // this product has one language

    text.translate(app.manager, false);
    CHECK(label.text == "לשחק");
    CHECK(label.isRightToLeft);
    app.manager.LoadLocalizedText("Greek", ".json", false);
    text.translate(app.manager, false);
    CHECK(label.text == "Παίξε");
    CHECK_FALSE(label.isRightToLeft);
    CHECK(label.font == app.manager.getOverwriteFont());
    app.manager.LoadLocalizedText("German", ".json", false);
    // The manager already speaks German here, so the label keeps its Greek text only because of
    // this flag. Passing true to translate overrides the flag, and also takes the Greek font off
    // again.
    text.manuallyUpdateOnly = true;
    text.translate(app.manager, false);
    CHECK(label.text == "Παίξε");
    text.translate(app.manager, true);
    CHECK(label.text == "Spielen");
    CHECK(label.font == nullptr);
}

TEST_CASE("every language has every text, and a font for every letter of it") {
    App app;
    std::vector<std::string> names = LocalizationManager::doReMiLanguages;
    for (auto& [language, name] : LocalizationManager::allowedLanguages) names.push_back(name);
    for (const char* name : {"English", "Chinese", "ChineseTraditional", "Ukrainian", "Italian"})
        names.push_back(name);
    for (const std::string& name : names) {
        CAPTURE(name);
        app.manager.LoadLocalizedText(name, ".json", false);
        // A language that fell back to the default dictionary would pass the comparison of sizes
        // below without having a single text of its own, so that is ruled out first.
        CHECK((app.manager.localizedText != app.manager.defaultLocalizedText || name == "English"));
        CHECK(app.manager.localizedText->size() == app.manager.defaultLocalizedText->size());
        // Where a language brings its own font, the manager can name the letters missing from it.
        // The others are laid out text by text below to see which fonts turn up.
        if (auto font = app.manager.getOverwriteFont()) {
            CHECK(app.manager.FindMissingLocalizedCharacters(font.get())->empty());
            continue;
        }
        for (auto& [key, text] : *app.manager.localizedText) {
            CAPTURE(text);
            const TextLayout layout({.text = text}, {});
            const auto characters = layout.characters();
            // What stands on its own has to be seen; marks belong to the letter before.
            for (std::size_t i = 0; i < characters.size(); ++i) {
                std::size_t place = std::size_t(characters[i].place);
                const char32_t character = nextCharacter(text, place);
                // Spaces have nothing to show, and marks are drawn with another letter. One stop
                // back and one forward returns to place only if place is itself a stop, so
                // characters inside a joined group are passed over.
                if (g_unichar_isgraph(character) && !g_unichar_ismark(character) &&
                    layout.next(layout.previous(int(place))) == int(place))
                    CHECK_MESSAGE(characters[i].isVisible, toText(character));
            }
        }
    }
}

TEST_CASE("a provider names notes and leaves the rest to the format") {
    KelvaroProvider provider;
    CHECK(provider.GetFormat(typeid(KelvaroProvider)) == &provider);
    CHECK(provider.GetFormat(typeid(int)) == nullptr);
    // Format names are matched exactly: "note" is the provider's own, while "notes" and "Note"
    // pass the value through unchanged. 2.25 lies exactly between 2.2 and 2.3, and the tie goes to
    // the even digit.
    auto format = [&](const char* how, Value what) { return provider.Format(how, what, &provider); };
    CHECK(format("note", "C") == "Note C");
    CHECK(format("note_with_addon", "C") == "Note C");
    CHECK(format("notes", "C") == "C");
    CHECK(format("Note", "C") == "C");
    CHECK(format(".1f", 2.25) == "2.2");
    CHECK(format("note", {}) == "Note ");
    provider.useDoReMi = true;
    CHECK(format("note_with_addon", "C") == "Note C ()");
}

TEST_CASE("a text takes names as they were typed, in each place") {
    // All places have to be filled in one pass. Filling {0} first would give "{1}, {1} and {1}",
    // and filling {1} after that would turn every place into "{0}".
    CHECK(worded("", "{0}, {1} and {0}", "{1}", "{0}") == "{1}, {0} and {1}");
}
