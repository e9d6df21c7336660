/*
 * Covers the app's dealings with what lies outside it: analytics services, links that open it,
 * push messages, and the request for a review. Events go in through KAmplitude and are read back
 * from the recorded reports, from the main one as they were logged and from the other two services
 * in the form each accepts. The link cases restart the app with a link waiting, let the loading
 * scene deal with it, and then look at events, logs and the scene reached. The review case plays
 * through the windows with taps and checks what the device was asked to do.
 */
#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "app/localization/LocalizationManager.h"
#include "app/outside/Contact.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/startup/KelvaroManager.h"
#include "engine/input/Clipboard.h"
#include "engine/scene/World.h"
#include "tests/playerdata/Tablet.h"

using namespace engine;
using namespace Kelvaro;
using KAmplitude = KelvaroAnalytics::KAmplitude;

namespace {

// These two hold what was passed on to a further service, while plain analytics() holds each event
// under the name it was logged with.
Reports& firebase() { return analytics().of(KelvaroAnalytics::KFirebase::service); }
Reports& appsFlyer() { return analytics().of(KelvaroAnalytics::KAppsFlyer::service); }

// Names must match in full, so events passed on to a further service are counted under their
// changed names.
long count(const Reports& reports, const std::string& event) {
    return std::ranges::count(reports.entries(), event, &Reports::Entry::name);
}

/// As when the app is opened by the link.
void startWith(Tablet& tablet, const std::string& link, const std::string& cloudCondition = "fine") {
    tablet.play.cloud(cloudCondition);
    tablet.play.restart();
    links().open(link);
    tablet.play.open("LoadingScene");
    tablet.play.wait(cloudCondition == "fine" ? 3 : 12);
}

bool isOnStartScreen() { return scenes().activeName() == GameManagerScript::instance->startSceneName; }

}  // namespace

TEST_CASE("each service is told what it can take, under a name that it takes") {
    Tablet tablet;
    KAmplitude::logEvent("Deeplink to Notification Screen");
    KAmplitude::logEvent("Game Start", {{"Screen Name", "Calendar"}});
    CHECK(count(analytics(), "Deeplink to Notification Screen") + count(analytics(), "Game Start") == 2);
    // "Game Start" was logged last, yet the newest entry here is the one before it, so that event
    // was not passed on. The name of 31 characters arrives with underscores and cut to 23, whereas
    // the one of 24 characters below is kept whole.
    for (const Reports* other : {&firebase(), &appsFlyer()})
        CHECK(other->entries().back().name == "Deeplink_to_Notificatio");
    CHECK(KelvaroAnalytics::fixPropertyOrEventName("UserInfo.MusicExperience") == "UserInfo_MusicExperience");

    // Emptied so that the comparison sees only the three properties set next. Values arrive as
    // text, true as "True", and the list doesn't arrive at all.
    firebase().userProperties.clear();
    KAmplitude::setUserProperty("School.GroupsTotal", 2);
    KAmplitude::setUserProperty("SchoolUser", true);
    KAmplitude::setUserProperty("Games Played", std::vector<std::string>{"Calendar"});
    CHECK(Json(firebase().userProperties) == Json{{"SchoolUser", "True"}, {"School_GroupsTotal", "2"}});
    // A property reaches this service as an event: the event's name is adapted, but the key inside
    // keeps its dot. It is still the newest entry after two more properties were set, so neither
    // of those was sent.
    CHECK(appsFlyer().entries().back().name == "School_GroupsTotal");
    CHECK(appsFlyer().entries().back().values == Json{{"School.GroupsTotal", "2"}});
    // Values are added up rather than replaced: 2 and then 3 make 5.
    for (int stars : {2, 3}) KAmplitude::addUserProperty("Stars Total", stars);
    CHECK(analytics().userProperties["Stars Total"] == 5);

    KelvaroManager::EnableFirebaseAnalyticsModule = false;
    KAmplitude::logEvent("Survey finished");
    CHECK(count(firebase(), "Survey_finished") == 0);
    CHECK(count(appsFlyer(), "Survey_finished") == 1);
}

TEST_CASE("the events of a run can be read afterwards, but nothing about the child") {
    Tablet tablet;
    KAmplitude::setUserProperty("studentName", "Ida");
    tablet.restart();
    const std::string log = tablet.read("analytics.log");
    // find gives npos, the largest value, for what is absent. A missing "App Open" therefore fails
    // here, but a missing "App Close" would pass, which is why it is checked on its own.
    CHECK(log.find("App Open") < log.find("App Close"));
    CHECK(log.find("App Close") != log.npos);
    CHECK(log.find("Ida") == log.npos);
}

TEST_CASE("a link tells where it was found and opens its screen, and the app starts whatever it says") {
    // Each link comes with the event it must cause once and a piece of text the log must hold. The
    // last two can't be read as links, one for its broken escape, so just the usual "App Open" is
    // expected along with a logged error.
    const struct {
        const char *link, *event, *logged;
    } cases[] = {
        {"kelvaro://open?OpenScreen=Advent_Calendar", "Deeplink to Advent Calendar", "Calendar_Fablink"},
        {"kelvaro://open?OpenScreen=NotificationScreen&action=loginUser", "Deeplink to Notification Screen",
         "NotificationScreen"},
        {"kelvaro://open?OpenScreen=SignUpScreen", "Deeplink to Login Screen", "LoginScreen"},
        {"kelvaro://open?SkolonLogin=", "Skolon Login Deeplink", "LoginScreen"},
        {"kelvaro://open?action=set_teacher", "Deeplink to Main Screen after action", "Main Screen!"},
        {"kelvaro://open?action=%zz", "App Open", "Branch Error"},
        {"no link", "App Open", "Branch Error"},
    };
    for (const auto& [link, event, logged] : cases) {
        const std::string tried = link;
        CAPTURE(tried);
        Tablet tablet;
        startWith(tablet, link);
        CHECK(count(analytics(), event) == 1);
        CHECK(tablet.logged(logged) > 0);
        CHECK(tablet.logged("Token error") == 0);
        CHECK(scenes().activeName() != GameManagerScript::loadingScene);
    }

    Tablet tablet;
    // Here the link arrives while the app is running. Its values are unescaped, "~feature" is kept
    // as "Feature", and minver is left out of the attributes.
    links().open("kelvaro://open?Source_channel=the%20paper&~feature=advert&minver=3");
    tablet.seconds(0.1);
    CHECK(analytics().userProperties["SourceAttributes"] ==
          Json{{"Source_channel", "the paper"}, {"Feature", "advert"}});
}

TEST_CASE("a login link signs in only with its token, which stays out of the logs") {
    Tablet tablet;
    const std::string id = tablet.await(cloud().auth.createUser("mum@example.org", "secret1"))->id;
    const std::string link = tablet.await(cloud().call("createMyUserLoginLink", {{"userId", id}})).at("url");
    // The token is whatever follows the last equals sign, so it has to stay the final parameter of
    // the link.
    const std::string token = link.substr(link.rfind('=') + 1);
    // Nobody may be signed in from here on, or a sign-in could not be put down to the link.
    tablet.user().logout();
    tablet.seconds(0.2);

    // In turn: a token with one digit too many, a user id without a token, and the right link
    // while the cloud is away or never answers. The first two are refused by the cloud, the others
    // end with the message for being offline.
    const std::pair<std::string, const char*> refused[] = {
        {link + "0", "fine"},
        {"kelvaro://login?action=loginUser&userId=" + id, "fine"},
        {link, "away"},
        {link, "never"}};
    for (const auto& [attempt, cloudCondition] : refused) {
        startWith(tablet, attempt, cloudCondition);
        if (std::string(cloudCondition) == "never") tablet.play.wait(15);
        CHECK_FALSE(tablet.user().IsUserSignedIn());
        CHECK(isOnStartScreen());
        const bool isAnswered = std::string(cloudCondition) == "fine";
        tablet.play.see(LocalizationManager::instance->GetLocalizedValue(isAnswered ? "signin_asked_nobody"
                                                                                    : "account_offline"));
    }

    // The same link still has to work, so the attempts that got no answer must not have used it
    // up.
    startWith(tablet, link);
    CHECK(isOnStartScreen());
    REQUIRE(tablet.user().IsUserSignedIn());
    CHECK(tablet.user().session.fib_currentUser->id == id);
    tablet.restart();
    CHECK(tablet.logged(token) == 0);
    CHECK(tablet.read("analytics.log").find(token) == std::string::npos);
}

TEST_CASE("a push message is reported when it opened the app") {
    Tablet tablet;
    pushMessages().onMessage({.from = "news"});
    CHECK(count(analytics(), "App Open Push") == 0);
    pushMessages().onMessage(
        {.from = "news", .data = {{"course", "Food"}}, .isOpenedFromNotification = true});
    CHECK(analytics().entries().back().values ==
          Json{{"Message", true}, {"From", "news"}, {"Payload", {{"course", "Food"}}}});
    // The token is handed on so that removals of the app can be noticed, but it must not show up
    // in the log.
    pushMessages().onToken("t0ken");
    CHECK(appsFlyer().options["uninstallToken"] == "t0ken");
    CHECK(tablet.logged("t0ken") == 0);
}

TEST_CASE("a pleased parent is led to the store, any other is asked why, for a mail") {
    Play play({.drawsEveryFrame = false});
    play.open("LoadingScene");
    play.wait(3);
    // Opens a map and shows the review window by hand. The tap after 0.2 seconds comes too early
    // to count as a rating; if it did count, five stars would ask for a store review.
    const auto review = [&](const char* map) {
        play.open(map);
        world().findByName("KelvaroReview", /*inactiveToo=*/true)->show();
        play.wait(0.2);
        play.tap("stars/star5");  // that was meant for what is covered now
        play.wait(1);
        CHECK(device().reviewsAskedFor == 0);
    };
    SUBCASE("four stars") {
        review("Map_Animals");
        play.tap("stars/star4");
        play.wait(1);
        CHECK(device().reviewsAskedFor == 1);
    }
    // The map's name serves as the subcase's name, which is how doctest tells apart the rounds of
    // this loop. Each one runs the test case again from its top, with a new Play.
    for (const char* map : {"Map_Animals", "MusicMap_Notes"}) SUBCASE(map) {
            Contact::families = "support@example.org";
            review(map);
            // Two stars are tapped without a pause and the later one decides: no store review is
            // asked for, and star3 is reported as 2.
            play.tap("stars/star5");
            play.tap("stars/star3");
            play.wait(1);
            play.tap("answer/Field");
            play.type("More owls");
            play.tap("Send");
            CHECK(device().openedUrls.empty());
            // Sending only opens the gate for parents; the mail draft is opened once that has been
            // passed.
            play.passGate();
            CHECK(device().openedUrls.at(0) ==
                  "mailto:support@example.org?subject=Contact%20Kelvaro&body=More%20owls");
            play.tap("Copy");
            play.wait(0.5);
            CHECK(clipboardText().ends_with("\n\nMore owls"));
            CHECK(device().reviewsAskedFor == 0);
            CHECK(analytics().entries().back().values == Json{{"feedback", "More owls"}, {"stars", 2}});
        }
    SUBCASE("one star, and nobody to write to") {
        Contact::families = "";
        review("Map_Animals");
        play.tap("stars/star1");
        play.wait(1);
    }
    // Each subcase ends here, whichever way it took: the window closes, one report was made, and
    // the player is marked as having answered.
    play.tap("thankYou/done");
    play.missing("KelvaroReview");
    CHECK(count(analytics(), "kelvaro_review_feedback") == 1);
    CHECK(UserManagerScript::instance->pdata().hasGivenReviewOrFeedabck);
}
