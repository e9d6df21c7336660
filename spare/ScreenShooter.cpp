/*
 * Takes a series of pictures as a routine spread over many frames. The outer loop goes through the
 * children of the chosen device, shows one at a time and fits the cameras to it; the inner loop
 * loads each row's language, waits a frame, renders and saves. `currentScreenGO` carries the
 * present screen from the outer loop to the inner one and to the saving. `isTakingScreenshot`
 * holds off a second series until the first has ended or the component is disabled.
 */
#include "spare/ScreenShooter.h"

#include <algorithm>
#include <utility>

#include "app/localization/LocalizationManager.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/pictures/BitmapFiles.h"
#include "engine/input/Input.h"

namespace Kelvaro {

REGISTER(ScreenShooter);

namespace {

/// Our name of a language, and the stores'.
constexpr std::pair<const char*, const char*> storeLanguages[] = {{"Brazil", "pt-BR"},
                                                                  {"ChineseSimplified", "zh-Hans"},
                                                                  {"ChineseTraditional", "zh-Hant"},
                                                                  {"Croatian", "hr"},
                                                                  {"Czech", "cs"},
                                                                  {"Danish", "da"},
                                                                  {"Dutch", "nl-NL"},
                                                                  {"English", "en-GB"},
                                                                  {"English", "en-US"},
                                                                  {"Finnish", "fi"},
                                                                  {"French", "fr-FR"},
                                                                  {"French", "fr-CA"},
                                                                  {"German", "de-DE"},
                                                                  {"Greek", "el"},
                                                                  {"Hindi", "hi"},
                                                                  {"Hungarian", "hu"},
                                                                  {"Indonesian", "id"},
                                                                  {"Italian", "it"},
                                                                  {"Japanese", "ja"},
                                                                  {"Korean", "ko"},
                                                                  {"Malay", "ms"},
                                                                  {"Norwegian", "no"},
                                                                  {"Polish", "pl"},
                                                                  {"Portuguese", "pt-PT"},
                                                                  {"Romanian", "ro"},
                                                                  {"Russian", "ru"},
                                                                  {"Slovak", "sk"},
                                                                  {"Spanish", "es-ES"},
                                                                  {"SpanishMexico", "es-MX"},
                                                                  {"Swedish", "sv"},
                                                                  {"Turkish", "tr"},
                                                                  {"Ukrainian", "uk"}};

}  // namespace

void ScreenShooter::onFrame() {
    if (engine::input().isKeyDown("space")) TakeDeviceScreenshots();
}

void ScreenShooter::TakeDeviceScreenshots() {
    if (!currentDeviceGO) return engine::logWarning("No selected device");
    if (!cam) return engine::logWarning("No camera");
    // `std::exchange` sets the flag and gives back its former value, so a request during a series
    // finds true and starts nothing. The two tests above come first so that a refused request
    // leaves the flag clear.
    if (!std::exchange(isTakingScreenshot, true)) run(takeSeries());
}

engine::Routine ScreenShooter::takeSeries() {
    // The device and its number of children are read anew on each turn, as both may change while
    // the routine waits between pictures.
    for (int i = 0; currentDeviceGO && i < currentDeviceGO->childCount(); ++i) {
        currentScreenGO = currentDeviceGO->child(i);
        // Hiding must come before showing: the chosen device may stand in `devices` too, and its
        // screen is among the children hidden next, so the other order would hide them again.
        HideAllDevices();
        HideAllScreens(*currentDeviceGO);
        currentDeviceGO->show();
        currentScreenGO->show();
        PrepareScreenshot();
        co_await TakeLocalizedScreenshots();
    }
    // The loop also ends here when the device is gone halfway, so that a new series can be
    // started.
    isTakingScreenshot = false;
}

engine::Routine ScreenShooter::TakeLocalizedScreenshots() {
    for (const auto& entry : storeLanguages) {
        LocalizationManager::instance->LoadLocalizedText(entry.first, ".json", /*save=*/false);
        LocalizationManager::instance->findAllAndUpdateText();
        engine::logInfo("ScreenshotInfo: {0} {1}", currentDeviceGO->name, currentScreenGO->name);
        // Set for each picture, so a change of the screen's size during the series is taken up by
        // the next one.
        cam->textureSize = engine::graphics().screenSize();
        co_await engine::nextFrame();  // the new texts are laid out
        cam->render();
        save(entry.first, entry.second);
    }
}

void ScreenShooter::save(const std::string& language, const std::string& folder) {
    // Read and encoded once; the same bytes then go to two files for each name.
    const auto png = engine::encodePng(cam->read());
    const std::string content(png.begin(), png.end());
    std::vector names{currentScreenGO->name};
    // A screen with `iPad` in its name is saved under a second name as well: `iPad 1` also gives
    // `iPad 1_ipadPro129`. The search minds upper and lower case, so `ipad` doesn't count.
    if (names[0].find("iPad") != std::string::npos) names.push_back(names[0] + "_ipadPro129");
    for (const std::string& name : names) {
        // With the path `shots1`, a screen `Home` and the row French, fr-CA, this gives
        // ../Screenshots/shots1/fr-CA/Home.png.
        const auto path = fmt::format("../Screenshots/{}/{}/{}.png", screenshotPath, folder, name);
        // Named by our language and not by the stores' code, so both French rows give the same
        // Home_French.png.
        const auto copy = fmt::format("../ScreenshotsTmp/{}/{}_{}.png", screenshotPath, name, language);
        // A failed write is logged and the loop goes on, so one bad path doesn't cost the rest of
        // the series.
        if (engine::files().write(path, content))
            engine::logInfo("SavedScreen: {0}", path);
        else
            engine::logError("Error creating/opening folder {0}", path);
        if (!engine::files().write(copy, content))
            engine::logError("Error creating/opening folder 2 {0}", copy);
    }
}

void ScreenShooter::HideAllDevices() {
    // An empty list is only worth a warning; the series goes on with the chosen device.
    if (devices.empty()) engine::logWarning("No devices");
    for (auto& device : devices)
        if (device) device->hide();
}

void ScreenShooter::HideAllScreens(engine::SceneObject& device) {
    for (auto& screen : device.children()) screen->hide();
}

engine::Vec2 ScreenShooter::GetDimensionInPX(const engine::SceneObject& object) {
    const auto* sprite = object.getBelow<engine::SpriteRenderer>();
    // Only the sprite's own scale is counted, not those of its parents. Without a sprite the
    // answer is zero, which PrepareScreenshot takes as nothing to fit.
    return sprite ? sprite->area().size * engine::Vec2(sprite->transform().localScale()) : engine::Vec2(0);
}

void ScreenShooter::PrepareScreenshot() {
    const engine::Vec2 size = GetDimensionInPX(*currentScreenGO);
    engine::logInfo("({0}, {1})", size.x * 100, size.y * 100);
    // Without this, a screen that has no sprite would set the cameras to size 0; they keep their
    // last size and viewport instead.
    if (size == engine::Vec2(0)) return;
    for (const auto& camera : {cam, mainCamera}) {
        if (!camera) continue;
        // Half of the longer side, whichever it is: sprites of 9 by 16 and of 16 by 9 both give 8.
        camera->size = std::max(size.x, size.y) / 2;
        camera->viewport = {{0, 0}, {1, 1}};
    }
}

}  // namespace Kelvaro
