#include "app/startup/Start.h"

#include "app/GameManagerScript.h"
#include "app/localization/Worded.h"
#include "app/outside/Contact.h"
#include "app/road/SceneManager.h"
#include "app/screen/DeviceOrientationManager.h"
#include "app/startup/KelvaroManager.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "service/ConnectCloud.h"
#include "service/functions/KelvaroProject.h"
#include "shared/AdultNotices.h"

namespace Kelvaro {

namespace {

/// The settings name two addresses as examples, which nobody reads. They stay as they are in the file, since
/// a package that changes it would ask about each tablet's own settings.
std::string unlessExample(const std::string& address) {
    return address.ends_with("@example.org") ? "" : address;
}

/// A slip in the settings keeps nobody from playing. Until it is mended the accounts' service counts as away:
/// another than the right one would know nobody here. Gives the slip.
std::string connect() {
    constexpr const char* nowhere = "https://settings.invalid";
    const auto settingsFile = engine::assets().folder() / Backend::settingsFile;
    Contact::families = Contact::schools = "";
    try {
        const auto settings = engine::CloudSettings::read(settingsFile);
        Contact::families = unlessExample(settings.supportAddress);
        Contact::schools = unlessExample(settings.schoolsAddress);
        if (Contact::schools.empty()) Contact::schools = Contact::families;
        Backend::connectCloud(settings, Backend::kelvaroProject());
        return {};
    } catch (const std::exception& error) {
        engine::logError("The accounts' server is left out: {0}", error.what());
        Backend::connectCloud({.address = nowhere}, Backend::kelvaroProject());
        return error.what();
    }
}

void tellOfSlip(const std::string& slip) {
    if (auto* const notices = AdultNotices::find(); notices && !slip.empty())
        notices->tell(
            "settings",
            worded("notice_settings",
                   "Accounts can’t be reached, because there is a slip in the settings: {0}", slip));
}

}  // namespace

void prepare() {
    const std::string slip = connect();
    Util::DeviceOrientationManager::Init();
    KelvaroManager::OnRuntimeMethodLoad();
    tellOfSlip(slip);
}

void start() {
    prepare();
    SceneManagement::SceneManager::LoadScene(GameManagerScript::loadingScene);
}

}  // namespace Kelvaro
