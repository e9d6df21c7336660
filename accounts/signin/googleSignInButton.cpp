/*
 * Runs the ways into an account: a provider, an address with a password, a student's login and a
 * reset of the password. whenPlayMayStay and whenStarsMayBeElsewhere first warn of progress that
 * would not follow, and call their continuation at once when there is nothing to warn of.
 * waiting->until then takes the request and a callback for its result. Successful sign-ins by
 * provider or address meet in handleSignInWorked. A sign-up for a taken address turns into a
 * sign-in, and an address refused as invalid is tried as a student's login.
 */
#include "accounts/signin/googleSignInButton.h"

#include <fmt/ranges.h>

#include "accounts/windows/Messages.h"
#include "app/GameManagerScript.h"
#include "app/road/DeletionTexts.h"
#include "app/road/SceneHelper.h"
#include "engine/cloud/Cloud.h"
#include "engine/core/Contains.h"
#include "engine/scene/World.h"
#include "engine/text/Characters.h"
#include "engine/text/TypedAddress.h"
#include "engine/ui/forms/Dialog.h"
#include "playerdata/UserManagerScript.h"
#include "playerdata/cloud/CloudRequests.h"

namespace Kelvaro {

REGISTER(googleSignInButton);

namespace {

SignInRoads::Result roadOf(SignInType provider) {
    SignInRoads& roads = userManager().signIn;
    switch (provider) {
        case SignInType::Google:
            return roads.handleSignInButtonGoogle();
        case SignInType::Facebook:
            return roads.handleSignInButtonFacebook();
        case SignInType::Skolon:
            return roads.handleSignInButtonSkolon();
        default:
            return roads.handleSignInButtonApple();
    }
}

std::string noSuchAccountText() {
    return worded("invalid_email_password", "Invalid email or password") + "\n" + whoWasAskedText();
}

/// Enough for its owner to know it by. Others may use the device by now.
std::string shortened(const std::string& address) {
    const std::size_t domain = address.rfind('@');
    // Without an @, or with nothing before it, there is no name to shorten and the text stays
    // whole.
    if (domain == 0 || domain == address.npos) return address;
    std::size_t second = 0;
    engine::nextCharacter(address, second);
    return address.substr(0, second) + "…" + address.substr(domain);
}

/// Of the last sign-up that nobody answered. The account may have been made, and is as good as new then.
std::string unansweredSignUp;

}  // namespace

void googleSignInButton::onStart() {
    const engine::Ref<GameManagerScript> game = GameManagerScript::instance;
    // The order of the tests matters: the flag of the link is cleared only by the Skolon button,
    // and only when there is a game. Another provider's button that starts earlier leaves it for
    // that one.
    if (provider == SignInType::Skolon && game && std::exchange(game->links.signInSkolonUserDeeplink, false))
        signInWith(provider);
    if (!SignInRoads::IsOffered(provider)) object().hide();
}

// Providers

void googleSignInButton::signInWithProviderOnboardingButton() {
    // During onboarding its own gate takes over, and is handed this button and the provider;
    // elsewhere the common gate leads straight to signInWith.
    if (auto* onboarding = engine::world().find<OnboardingQuorvanManager>())
        return onboarding->showParentalGate(false, this, provider, false, false);
    askParent([this] { signInWith(provider); });
}

void googleSignInButton::signInWith(SignInType type) {
    // The provider tells only later whose account it is, and whether it is a new one.
    const auto ask = [this, type] { askProvider(type); };
    if (type == SignInType::Skolon && userManager().session.hasStudentLapsed()) return ask();  // the way back
    // An empty address stands for an account not known yet. Play that belongs to no account brings
    // the warning that it stays here; without any, the check is whether it went into another
    // account earlier.
    userManager().hasPlayFor({}) ? whenPlayMayStay({}, ask) : whenStarsMayBeElsewhere({}, ask);
}

void googleSignInButton::askProvider(SignInType type) {
    waiting->until(roadOf(type), [this, type](const FIBSignInResult& result) {
        if (result.DidSignInWork()) return handleSignInWorked(type);
        tell(reasonFor(result.ErrorText(), worded("signin_failed", "Login failed")));
    });
    waiting->note->text = worded("signin_in_browser", "Go on in your browser");
    waiting->cancelButton->show();
}

void googleSignInButton::cancelSignIn() { userManager().signIn.cancel(); }

// Forms

bool googleSignInButton::isFilledIn() const {
    for (const auto& field : {emailField, passwordField}) {
        // A field that is not set on this button is passed over, so one check serves forms with
        // and without a password. It stops at the first blank field, which gets the error and the
        // cursor.
        if (!field || !engine::withoutOuterBlanks(field->text).empty()) continue;
        field->error = worded("signin_fill_in", "Please fill this in.");
        field->select();
        return false;
    }
    return true;
}

/// Whoever has an account already finds its players there, and not the child who plays without one, unless
/// that is where all of it has gone.
void googleSignInButton::whenPlayMayStay(const std::string& address, std::function<void()> signIn) {
    UserManagerScript& user = userManager();
    const bool isNew = !address.empty() && address == unansweredSignUp;
    // There is nothing to warn of when the account counts as new, or when no play is left outside
    // accounts and this address has it. If some of it is still outside, isThere is false even for
    // the right address.
    const bool isThere = isNew || (!user.hasPlayFor({}) && user.hasPlayFor(address));
    // What is no address may be their new login.
    const bool isStudentLeaving =
        !SceneHelper::whatStudentLeaves().empty() && SignInRoads::IsValidEmail(address);
    std::string whatStays;
    // The first case that fits gives the only warning: play without an account, then what anyone
    // but a remote player would lose, then a student who moves to an address. If none applies,
    // whatStays is empty and signing in goes on without a question.
    if (user.hasPlayWithoutAccount() && !isThere)
        whatStays = worded(
            "signin_play_stays",
            "What was played here without an account stays on this device. It doesn’t go into an account "
            "that is there already, and is back after signing out.");
    else if (!user.IsRemotePlayer())
        whatStays = SceneHelper::whatIsLost();
    else if (isStudentLeaving)
        whatStays = worded("signin_student_stays",
                           "{0}’s stars don’t go into an account that is there already. To keep them, tap "
                           "Cancel, and create an account with another e-mail address.",
                           user.pdata().studentsName);
    if (whatStays.empty()) return signIn();
    auto& dialog = askFirst(whatStays, [self = engine::Ref(this), signIn = std::move(signIn)] {
        // The answer may come after this button is gone, so the dialog holds a Ref and does
        // nothing then. The continuations capture a bare this and rely on that check.
        if (self) signIn();
    });
    if (isStudentLeaving) dialog.setConfirmButtonText(worded("signin_without_them", "Sign in without them"));
}

void googleSignInButton::login() {
    // The service doesn't tell which addresses have an account.
    const auto refuse = [] { tell(noSuchAccountText()); };
    if (!isFilledIn()) return;
    const std::string address = engine::typedAddress(emailField->text);
    whenPlayMayStay(address, [this, address, refuse] { enter(address, refuse); });
}

void googleSignInButton::enter(const std::string& address, const std::function<void()>& onMismatch) {
    userManager().marketingPermissionToggleValue = false;  // this account has its own answer
    const auto road = userManager().signIn.handleSignInButtonAlt(address, passwordField->text);
    waiting->until(road, [this, address, onMismatch](const FIBSignInResult& result) {
        if (result.DidSignInWork()) return handleSignInWorked(SignInType::Kelvaro);
        const auto why = result.WhyRefused();
        // Only these two refusals can come from hidden signs in the address and are worth a second
        // try; everything else is reported by handleError.
        if (why != Reason::UserNotFound && why != Reason::WrongPassword) return handleError(result);
        // An older account may have kept the hidden signs of its address.
        const std::string pasted = engine::withoutOuterBlanks(emailField->text);
        // The second call gets the pasted text as its address, finds the two equal and ends in
        // onMismatch. While the field is unchanged there are thus at most two tries, and one if
        // the cleaned address was the same from the start.
        address == pasted ? onMismatch() : enter(pasted, onMismatch);
    });
}

/// The device may be the student's own, or one that many use.
void googleSignInButton::askWhetherStudentComesAlong(std::function<void()> signIn) {
    const std::string name = userManager().pdata().studentsName;
    // Makes the two callbacks of the dialog from one body. The inner one copies what it needs,
    // because it runs long after this method has returned.
    const auto answer = [self = engine::Ref(this), signIn = std::move(signIn)](bool isYes) {
        return [=] {
            if (!self) return;
            // Must come before signIn, while the student is still the current user and there is
            // something to keep.
            if (isYes) userManager().keepWithoutAccount();
            signIn();
        };
    };
    askFirst(
        worded("signin_student_along",
               "{0}’s login from school no longer works. Shall all that was won with it come along into the "
               "new account? Otherwise it may be lost.",
               name),
        answer(true), answer(false))
        .offerYesAndNo();
}

/// What an earlier family has taken along goes into no other account, nor do the players of one that has
/// lapsed.
void googleSignInButton::whenStarsMayBeElsewhere(const std::string& address, std::function<void()> signIn) {
    UserManagerScript& user = userManager();
    const bool foundsSchool = UserManagerScript::onboardingCreatingSchoolAccount;
    // A student's progress has its own question, with a yes that keeps it. Whoever founds a school
    // is not asked, here or about play without an account below.
    if (!SceneHelper::whatStudentLeaves().empty() && !foundsSchool)
        return askWhetherStudentComesAlong(std::move(signIn));
    std::vector<std::string> accounts;
    if (user.session.hasLapsed() && !user.IsRemotePlayer()) {
        const std::string& own = user.udata().userEmail;
        const bool mayBeOwn = address.empty() || engine::isSameAddress(address, own);
        // An empty address may turn out to be the lapsed account's own, so it brings no warning,
        // and neither does the same address typed again. If that account is gone, signing in there
        // cannot help, and it is listed in either case.
        if (!mayBeOwn || user.services.isAccountGone()) accounts = {own};
    } else if (user.hasPlayWithoutAccount() && !foundsSchool) {
        accounts = user.familiesWithPlay(address);
    }
    if (accounts.empty()) return signIn();
    // Shortened in place, before the list is put into the text that anyone at the device can read.
    std::ranges::transform(accounts, accounts.begin(), shortened);
    const std::string text =
        user.services.isAccountGone() ? DeletionTexts::elsewhere()
        : user.hasPlayFor(address)
            ? worded("signin_stars_partly_taken",
                     "Some of the stars that were won here are in an account that was made before. A new one "
                     "gets only those that were won since then.")
            : worded("signin_stars_taken",
                     "The stars that were won here are in an account that was made before. A new one doesn’t "
                     "have them. To keep them, sign in there.");
    auto& dialog = askFirst(text + fmt::format("\n{}", fmt::join(accounts, "\n")),
                            [self = engine::Ref(this), signIn = std::move(signIn)] {
                                if (self) signIn();
                            });
    // A provider may know an account that is there already.
    dialog.setConfirmButtonText(address.empty() ? worded("signin_go_on", "Go on")
                                                : worded("signin_create_new", "Create a new one"));
}

void googleSignInButton::signUp() {
    const std::string address = engine::typedAddress(emailField->text);
    // The address and password are not checked here; submit() does that before it calls. A new
    // account can lack stars that went elsewhere, hence this question and not whenPlayMayStay.
    whenStarsMayBeElsewhere(address, [this, address] { createAccount(address); });
}

void googleSignInButton::createAccount(const std::string& address) {
    // Taken before the request goes out. A lost connection afterwards means that the request may
    // have arrived all the same, while without a connection at this point nothing is noted.
    const bool isAsked = userManager().session.FIBIsConnected();
    const auto road = userManager().signIn.handleSignUpButtonEmail(address, passwordField->text);
    waiting->until(road, [this, address, isAsked](const FIBSignInResult& result) {
        if (result.DidSignInWork()) return handleSignInWorked(SignInType::Kelvaro);
        // Noted for the next try: if the address is then reported as taken, whenPlayMayStay treats
        // the account as new and does not warn that play stays behind.
        if (isAsked && result.ErrorText() == CloudErrors::noConnection) unansweredSignUp = address;
        if (result.WhyRefused() != Reason::EmailAlreadyInUse) return handleError(result);
        const auto refuse = [this] {
            onAddressTaken();
            tell(worded("signin_address_taken",
                        "This address has an account already, with another password. You can sign in to it, "
                        "or set a new password."));
        };
        // The address may be the person's own, so the same password is tried on the account that
        // exists. That makes it a sign-in, which needs the question about play that stays; refuse
        // runs only if the password does not fit.
        whenPlayMayStay(address, [this, address, refuse] { enter(address, refuse); });
    });
}

void googleSignInButton::loginStudent() {
    if (!isFilledIn()) return;
    // The text goes in as typed, since a username need not be an address.
    whenPlayMayStay(emailField->text, [this] {
        checkStudentRemoteAccessLogin(worded("signin_no_match", "Username and password do not match") + "\n" +
                                      whoWasAskedText());
    });
}

/// Whose login it is only the service knows.
void googleSignInButton::checkStudentRemoteAccessLogin(const std::string& mismatch) {
    // Without a student's progress at stake the login goes ahead directly. Otherwise it is looked
    // up first, without signing in, so that its pid can tell whether the progress would be left
    // behind; a loss that comes back empty needs no question.
    if (SceneHelper::whatStudentLeaves().empty()) return enterAsStudent(mismatch);
    const auto looking = userManager().services.FIBValidateRemoteLoginAndGetUserInformation(
        engine::withoutOuterBlanks(emailField->text), engine::withoutOuterBlanks(passwordField->text));
    waiting->until(looking, [this, mismatch](const FIBGetResult<RemoteLogin>& login) {
        if (!login.Success()) return tell(reasonFor(login.ErrorText(), mismatch));
        const std::string loss = SceneHelper::whatStudentLeavesTo(login.Value().pid);
        if (loss.empty()) return enterAsStudent(mismatch);
        const auto signIn = [self = engine::Ref(this), mismatch] {
            if (self) self->enterAsStudent(mismatch);
        };
        // Declining closes the login form as its own cancel would, and nobody is signed in.
        const auto leaveForm = [self = engine::Ref(this)] {
            if (self) self->get<engine::Dialog>()->onCancelled();
        };
        auto& dialog = askFirst(loss, signIn, leaveForm);
        dialog.setConfirmButtonText(worded("signin_without_it", "Sign in without it"));
    });
}

void googleSignInButton::enterAsStudent(const std::string& mismatch) {
    const auto road = userManager().completion.SignInRemoteStudent(
        engine::withoutOuterBlanks(emailField->text), engine::withoutOuterBlanks(passwordField->text));
    // Only a failure is dealt with here. The callback holds no this, so it does not depend on the
    // button.
    waiting->until(road, [mismatch](const FIBSignInResult& result) {
        if (!result.DidSignInWork()) tell(reasonFor(result.ErrorText(), mismatch));
    });
}

void googleSignInButton::forgotPassword() {
    if (!isFilledIn()) return;
    const std::string address = engine::typedAddress(emailField->text);
    if (!SignInRoads::IsValidEmail(address))
        return emailField->setError(worded("signin_email_incomplete", "This address is not complete."));
    // Three ends: a failed request gives its reason, true means that the mail was sent, and false
    // is a request that worked without a mail going out, which gets its own event and text.
    waiting->until(userManager().services.forgotPassword(address), [this](const FIBGetResult<bool>& result) {
        if (!result.Success()) return tell(reasonFor(result.ErrorText(), somethingWentWrongText()));
        if (result.Value()) return onResetMailSent();
        onLetterKept();
        tell(letterKeptText());
    });
}

// How it ends

void googleSignInButton::handleSignInWorked(SignInType signInType) {
    // The sign-in has answered, so the doubt about an earlier sign-up is over, whichever address
    // it was for.
    unansweredSignUp.clear();
    waiting->until(userManager().completion.handleSignInWorked(signInType), [this] {
        // The password is cleared once completion is through, and only where the button has such a
        // field; one for a provider may have none.
        if (passwordField) passwordField->clear();
    });
}

void googleSignInButton::handleError(const FIBSignInResult& result) {
    // What is refused as an address may be a student's username, so the same two fields are tried
    // as a student's login. If that fails too, the text is the one for a wrong address or
    // password.
    if (result.WhyRefused() == Reason::InvalidEmail)
        checkStudentRemoteAccessLogin(noSuchAccountText());
    else
        tell(reasonFor(result.ErrorText(), somethingWentWrongText()));
}

}  // namespace Kelvaro
