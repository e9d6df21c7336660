// How `SceneHelper` leads out of the app, and the gate that stands before that.

#include "app/gate/ParentalWindow.h"
#include "app/localization/Worded.h"
#include "app/outside/Contact.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/outside/KelvaroLinksSO.h"
#include "app/road/Ask.h"
#include "app/road/SceneHelper.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/device/Device.h"
#include "engine/input/Clipboard.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::device;

namespace {

constexpr const char* contactSubject = "Contact Kelvaro";

// An empty address falls back on the page packaged with the app, built from its template, so the
// text can be read even where the links name no web page.
void openPage(const std::string& address, const std::string& packagedPage) {
    if (address.empty())
        engine::Template::load(packagedPage)->make();
    else
        device().openUrl(address);
}

}  // namespace

// The gate

void SceneHelper::showParentalGate(bool openLink) {
    // Logging and `userPressedALink` come before the window is looked up, so both happen even in a
    // scene that has no gate.
    KelvaroAnalytics::KAmplitude::logEvent("Parent control open");
    userPressedALink = openLink;
    if (auto* gate = ParentalWindow::find()) gate->object().show();
}

// The name must be a key of the table in `parentalGateWasAnsweredCorrectly`: "Terms", for example,
// stands for `viewTerms()`. The window gets it before it is shown.
void SceneHelper::askParentFor(const std::string& screenToOpen) {
    if (auto* gate = ParentalWindow::find()) gate->setScreenToOpen(screenToOpen);
    showParentalGate(true);
}

void SceneHelper::closeParentalGate() {
    if (auto* gate = ParentalWindow::find()) gate->object().hide();
}

// Turns the name into a step through a table that is built once, at the first call. A name that is
// not in it still sets the flag and closes the gate, but nothing follows. A new guarded step needs
// an entry here.
void SceneHelper::parentalGateWasAnsweredCorrectly(const std::string& screenToOpen) {
    static const std::map<std::string, Step> screens{{"CheckOutFablink", &SceneHelper::checkOutFablink},
                                                     {"CheckOutMusic", &SceneHelper::checkOutMusic},
                                                     {"ResetUser", &SceneHelper::resetUser},
                                                     {"DeleteUser", &SceneHelper::deleteUser},
                                                     {"DeleteUserNow", &SceneHelper::deleteUserNow},
                                                     {"ContactUs", &SceneHelper::contactUs},
                                                     {"Login", &SceneHelper::goToLoginScreen},
                                                     {"Logout", &SceneHelper::logout},
                                                     {"Terms", &SceneHelper::viewTerms},
                                                     {"PrivacyPolicy", &SceneHelper::viewPrivacyPolicy}};
    engine::logInfo("SceneHelper.parentalGateWasAnsweredCorrectly - Parental Gate Answered Correctly");
    parentalGateAnsweredCorrectly = true;
    // The iterator points into the static table, not into the gate, so it stays good after the
    // closing.
    const auto found = screens.find(screenToOpen);  // a gate that closes forgets it
    closeParentalGate();
    // Runs last, when the gate is hidden already, as a step may open a dialog or leave the app.
    if (found != screens.end()) (this->*found->second)();
}

// Mail and web pages

/// No desktop tells whether a mail program has opened, so the address is shown as well, and what was written
/// can be kept.
void SceneHelper::writeTo(const std::string& address, const std::string& subject, const std::string& body) {
    if (address.empty()) return;
    // Subject and text have to be escaped: a bare "&" in the text would begin a new field and cut
    // off the rest.
    device().openUrl("mailto:" + address + "?subject=" + engine::escapeForWeb(subject) +
                     "&body=" + engine::escapeForWeb(body));
    const std::string question =
        body.empty()
            ? worded("contact_address", "Write to {0}. If no mail program has opened, copy the address.",
                     address)
            : worded("contact_address_text",
                     "Write to {0}. If no mail program has opened, copy the address with the text.", address);
    // Without a text just the address is copied, and the subject is dropped. With one, address,
    // subject and text follow each other, with an empty line between them.
    const std::string copy = body.empty() ? address : address + "\n\n" + subject + "\n\n" + body;
    // The text is captured by value, because the button is pressed after this method has returned
    // and its locals are gone.
    auto& dialog = askFirst(question, [copy] { engine::setClipboardText(copy); });
    dialog.setConfirmButtonText(worded("contact_copy", "Copy"));
    dialog.setCancelButtonText(worded("contact_close", "Close"));
}

void SceneHelper::sendToUs(const std::string& text) { writeTo(Contact::families, contactSubject, text); }

void SceneHelper::contactSchools() { writeTo(Contact::schools, contactSubject); }

// Only prepares a mail that asks for the deletion; no data is touched here. School accounts write
// to the schools' address, all others to the families'. Without a user manager nothing happens.
void SceneHelper::deleteUserViaEmail() {
    const auto* user = userManagerScript();
    if (!user) return;
    const std::string& email = user->udata().userEmail;
    writeTo(user->IsSchoolAccount() ? Contact::schools : Contact::families,
            "Please delete my account: " + email,
            "I want to request a deletion of my account (" + email +
                ") and all its data.\r\n I acknowledge that it might take up to two business days to "
                "process.");
}

void SceneHelper::viewTerms() { openPage(KelvaroLinksSO::get().termsPage, "templates/profile/Terms.json"); }

void SceneHelper::viewPrivacyPolicy() {
    openPage(KelvaroLinksSO::get().privacyPage, "templates/profile/Privacy.json");
}

// Goes straight to the device, without a packaged page to fall back on as the terms have.
void SceneHelper::checkOutFablink() { device().openUrl(KelvaroLinksSO::get().readingAppPage); }

void SceneHelper::checkOutMusic() { device().openUrl(KelvaroLinksSO::get().musicAppPage); }

}  // namespace Kelvaro
