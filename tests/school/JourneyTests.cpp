// What a parent and a teacher do from the first start on, by taps and typing.

#include <glib.h>

#include <cstdlib>

#include "engine/core/Log.h"
#include "engine/core/ReadFile.h"
#include "engine/outside/Links.h"
#include "engine/ui/forms/ScrollView.h"
#include "shared/CloudNodes.h"
#include "tests/school/AtTheDesk.h"

using namespace Kelvaro;

namespace {

// Both journeys run on these steps, and a step works on the device that was picked up last. So the
// order of beginAs and pickUp decides whose screen is tapped and whose stars are counted. Pictures
// for the scanner go into the folder that the devices' data lies in too.
class Journey : public AtTheDesk {
public:
    // The second of waiting lets the next page arrive before another button is looked for on it.
    void turnPage(const char* button) {
        tap(button);
        play->wait(1);
    }
    // Leaves the test on the page that follows the choice of user type, where signing up, signing
    // in or a student's login goes on.
    void beginAs(const char* userType, const std::string& device) {
        pickUp(device, "LoadingScene", /*isFirstStart=*/true);
        for (const char* button : {"begin", "skipFilm", userType}) turnPage(button);
    }
    void finishAsFamily() {
        play->wait(1);
        turnPage("start");
    }
    // Ends with the profile open, whether or not it was open before. The condition is looked at
    // again after half a second, because a tap on profileButton is wanted only where the profile
    // hasn't opened by itself.
    void openProfile() {
        waitUntil([&] { return sees("profileButton") || sees("leaveProfile"); });
        play->wait(0.5);
        if (!sees("leaveProfile")) tap("profileButton");  // it asks who is playing
    }
    /// As a game does it.
    void earn(int stars) {
        user().SavePlayerProgress(
            [&](PData& player) {
                // The count becomes one flag for each star: 2 gives {true, true, false}, and from
                // 3 on all are set.
                player.SetJLevelProgress("Animals", 0, {stars > 0, stars > 1, stars > 2});
            },
            {"jLevelProgresses"}, false);
        // Another device reads these stars later, so the save gets time to arrive.
        play->wait(3);
    }
    // Needs the tiles on screen. The label's own object has to be called "name" as well, so that
    // another label with the same text isn't mistaken for it. The tile is that object's parent;
    // without a match the result is null.
    engine::SceneObject* tileOf(const std::string& name) {
        for (auto* label : engine::world().findByName("playerTiles")->getAll<engine::Label>())
            if (label->text == name && label->object().name == "name") return label->object().parent();
        return nullptr;
    }
    // A missing tile gives a text instead of a crash, so a failed check tells it apart from a
    // wrong number of stars.
    std::string starsOnTileOf(const std::string& name) {
        const auto* tile = tileOf(name);
        return tile ? tile->child("stars")->get<engine::Label>()->text : "no tile";
    }
    /// What a scanner reads on a screen of the usual size.
    std::string scanScreen() {
        const std::string file = folder.path / "screen.png";
        const engine::Vec2 size = play->engine().graphics.screenSize();
        play->engine().graphics.resize(1024, 768);
        // The layout has to follow the new size before the picture is taken.
        play->wait(0.2);
        play->shot(file);
        // Later taps need the layout they had before, so the old size comes back.
        play->engine().graphics.resize(int(size.x), int(size.y));
        return scan(file);
    }
    /// Only there no browser runs what a server may have put into it.
    static std::string imageIn(const std::string& page) {
        CHECK(page.find("<svg") == page.npos);
        const std::string before = "<img src=\"data:image/svg+xml;base64,";
        const std::size_t begin = page.find(before) + before.size();
        gsize size = 0;
        // GLib allocates the bytes, so g_free has to release them. They don't end in a zero, which
        // is why the string is built from the decoded size.
        const std::unique_ptr<guchar, decltype(&g_free)> drawing(
            g_base64_decode(page.substr(begin, page.find('"', begin) - begin).c_str(), &size), g_free);
        return {drawing.get(), drawing.get() + size};
    }
    // Draws the code at 400 by 400 pixels first, as the scanner reads pictures and no SVG.
    std::string scanPrinted(const std::string& drawing) {
        const std::string file = folder.path / "printed.png";
        REQUIRE(writePng(engine::Picture::fromDrawing(drawing)->pixels(400, 400), file));
        return scan(file);
    }

private:
    static std::string scan(const std::string& file) {
        // zbarimg ends with 0 only if it has found a code, so an unreadable picture stops the test
        // here. With --raw the text comes without the kind of code in front.
        REQUIRE(std::system(
                    ("zbarimg --quiet --oneshot --raw --nodbus " + file + " > " + file + ".txt").c_str()) ==
                0);
        return engine::readFile(file + ".txt").value();
    }
};

}  // namespace

// The tablet makes the account and the stars, and the phone sees them only if they went through
// the cloud. The phone then signs out, signs in once more and deletes the account.
TEST_CASE_FIXTURE(Journey, "a parent signs up, has two children on two devices, and leaves again") {
    beginAs("family", "tablet");
    signUp("mum@example.org");
    finishAsFamily();
    openProfile();
    tap("editPlayers");
    passGate();
    tap("pencil");
    typeName("Mia");
    tap({"pencil", "deletePlayer"});
    // Mia is the one who is playing, so she can't be deleted.
    expectMessage("Unable to delete currently selected user");
    CHECK_FALSE(sees("loginSwitch"));
    tap({"playerEditor/Panel/close", "addPlayer"});
    typeName("Leo");
    // Adding Leo doesn't make him the player: these three stars go to Mia, as the phone shows
    // below.
    earn(3);
    tap({"ManageProfilesBack", "Leo"});
    // Both conditions are needed: the tiles must be gone before Leo counts as chosen and his stars
    // are read.
    waitUntil([&] { return sees("badge") && !sees("playerTiles"); });
    CHECK(user().pdata().CalculateTotalStars() == 0);
    earn(1);

    beginAs("family", "phone");
    tap({"withEmail", "forgot"});
    typeName("mum@example.org");
    tap("Panel/Confirm");
    setPasswordByLetter("phone", "Another123");
    fillIn("mum@example.org", "Another123");
    finishAsFamily();
    openProfile();
    CHECK(starsOnTileOf("Mia") == "3");
    CHECK(starsOnTileOf("Leo") == "1");
    for (const char* name : {"Ada", "Bo", "Cy"}) {
        tap("addPlayer");
        // The gate doesn't come up for each new player, so it is passed only where it shows.
        if (sees("parentalGate")) passGate();
        typeName(name);
    }
    // Mia, Leo, Ada, Bo and Cy make five, and with five there is no button for a sixth. The inner
    // brackets are there because doctest can't take a bare && apart.
    CHECK((sees("Cy") && !sees("addPlayer")));

    tap("signOut");
    passGate();
    waitUntil([&] { return !user().IsUserSignedIn() && sees("Grown-ups") && !sees("signOut"); });
    play->wait(2);
    openProfile();
    tap("signIn");
    passGate();
    turnPage("family");
    signIn("mum@example.org", "Another123");
    finishAsFamily();
    // Fetched while the account still exists, since the search at the end needs it.
    const std::string account = user().session.fib_currentUserId();
    openProfile();
    tap("accountTab");
    engine::world().findByName("accountContent")->getBelow<engine::ScrollView>()->setVerticalPosition(0);
    tap("deleteNow/button");
    passGate();
    tap("Confirm");
    waitFor("The account has been deleted, and all its players with it.");
    tap("Confirm");
    turnPage("family");
    signIn("mum@example.org", "Another123");
    expectMessage(noSuchAccount);
    // The app is gone before its data is read as bare bytes. Read this way, even a trace in a page
    // that SQLite has freed but not overwritten would be found.
    play.reset();
    const std::string kept = engine::readFile(folder.path / "cloud.sqlite").value();
    for (const std::string& trace : {account, std::string("mum@example.org")})
        CHECK(kept.find(trace) == kept.npos);
}

TEST_CASE_FIXTURE(Journey, "who double-clicks to delete a player is asked, and hasn't answered yet") {
    foundFamily("computer", "mum@example.org");
    openProfile();
    tap("editPlayers");
    passGate();
    tap("addPlayer");
    typeName("Mia");
    engine::device().dotsPerInch = 96;
    play->resize(1280, 720);
    // Each tile may have a pencil, so Mia's gets a name that a tap can't confuse with another.
    tileOf("Mia")->child("pencil")->name = "pencilOfMia";
    tap("pencilOfMia");
    const engine::Rect link = play->placeOf("deletePlayer");
    // Three quarters along the link and halfway down: a link from x = 100 that is 200 wide is hit
    // at 250. The first click opens the question, and the second falls on the same spot.
    play->doubleTap(
        play->placeName(link.min + link.size * engine::Vec2(0.75f, 0.5f)));  // "Delete" comes there
    settle();
    tap("Cancel");
    // Had the second click counted as an answer, this would read "no tile".
    CHECK(starsOnTileOf("Mia") == "0");
}

TEST_CASE_FIXTURE(Journey, "a teacher sets up a class, whose students play at home") {
    // SCHOOL_SIZE=30 is a whole class.
    const char* wanted = std::getenv("SCHOOL_SIZE");
    // The checks at the end need Bo, the second student, so SCHOOL_SIZE has to be at least 2.
    const int size = wanted ? std::atoi(wanted) : 3;
    beginAs("teacher", "school");
    signUp("teacher@example.org");
    play->wait(1);
    turnPage("skipSchool");
    openProfile();
    tap("addGroup");
    passGate();
    play->see("Set passcode");
    typePasscode("2468");
    submit();
    typeName("1a");
    tap("addGroup");
    typeName("1b");
    tap("1a");
    for (int number = 0; number < size; ++number) {
        tap("addStudent");
        typeName(number == 0 ? "Ada Lund" : number == 1 ? "Bo" : "Child " + std::to_string(number));
    }
    tap("allLogins");
    // Each child has three labels in a row: name, user name and password. Child nr starts at 3 *
    // nr, so three children make nine labels.
    const auto cells = engine::world().findByName("logins")->getAll<engine::Label>();
    REQUIRE(std::ssize(cells) == 3 * size);
    // Copies, because the list is closed long before they are typed in at home.
    const std::string name = cells[1]->text, secret = cells[2]->text;
    CHECK(name == "AdaLund");
    const std::string logins = (folder.path / "school/files/Logins/").string();
    tap("keepLogins");
    expectMessage("The list is ready to be printed: " + logins +
                  "1a.html. Delete it once you have handed the logins out.");
    const std::string page = engine::readFile(logins + "1a.html").value();
    for (int nr = 0; nr < size; ++nr) {  // each child's own password and code
        const std::string &child = cells[3 * nr]->text, &password = cells[3 * nr + 2]->text;
        CAPTURE(child);
        // Only the part from the child's heading to the end of its section is searched, so a
        // neighbour's password can't pass for the child's own. A missing heading makes end npos
        // too, and the REQUIRE stops there.
        const std::size_t begin = page.find("<h2>" + child + "</h2>"), end = page.find("</section>", begin);
        REQUIRE(end != page.npos);
        const std::string section = page.substr(begin, end - begin);
        CHECK(section.find("<b>" + password + "</b>") != section.npos);
        const std::string code = scanPrinted(imageIn(section));
        // 9 is the length of "playerId=". From "playerId=p1&groupId=g1" the lookup gets "p1".
        const std::size_t id = code.find("playerId=") + 9;
        const auto* player =
            user().groups.GetMemberInAnyPlayerGroups(code.substr(id, code.find('&', id) - id));
        CHECK((player && player->name == child));
    }
    // A late student gets a page of their own: the first one has passwords that are never told again.
    tap({"loginList/Panel/close", "addStudent"});
    typeName("Zoe");
    tap("allLogins");
    CHECK(engine::world().findByName("logins")->getAll<engine::Label>().at(0)->text == "Zoe");
    tap("keepLogins");
    expectMessage("The list is ready to be printed: " + logins +
                  "1a 2.html. Delete it once you have handed the logins out.");
    // The second list got a name of its own, and the first file must still be what it was.
    CHECK(engine::readFile(logins + "1a.html") == page);
    tap({"loginList/Panel/close", "editPlayers", "pencil", "showCode"});
    const std::string link = scanScreen();
    tap({"codeWindow/Panel/close", "playerEditor/Panel/close", "ManageProfilesBack", "Ada Lund",
         "playLocked"});
    waitUntil([&] { return sees("badge") && !sees("unlock"); });
    CHECK(user().IsLockedPlayer());

    // Empties the log, so that the search below sees only what the two devices at home have
    // written.
    engine::takeLogLines();
    beginAs("student", "home");
    fill("userName", name);
    fill("studentPassword", "wrong");
    submit();
    expectMessage(
        "Username and password do not match\nThis device has no server’s address, and knows only the "
        "accounts that were made on it. For a login from school, ask there for the address.");
    fill("studentPassword", secret);
    submit();
    waitFor("Ada Lund");
    earn(2);
    openProfile();
    CHECK_FALSE((sees("groupsTab") || sees("switchToTeacherMode")));

    pickUp("granny's", startScreen);
    engine::links().open(link);
    waitFor("Ada Lund");
    // The two stars were won on the other device, so the link has led to the same player and not
    // to a new one.
    CHECK(user().pdata().CalculateTotalStars() == 2);
    const auto others = user().session.GetOwnerReference(CloudNodes::players).get();
    // Whoever came in by the code may not read the account's whole list of players.
    CHECK_THROWS(await(others));
    for (const auto& line : engine::takeLogLines())
        for (const std::string& hidden : {secret, name, link.substr(link.rfind('=') + 1)})
            CHECK(line.text.find(hidden) == std::string::npos);

    pickUp("school", startScreen);
    openProfile();
    tap("unlockAndChange");
    typePasscode("2468");
    tap({"groupsTab", "1a"});
    // Ada's stars from home have reached the school, and none of them went to Bo.
    CHECK(starsOnTileOf("Ada Lund") == "2");
    CHECK(starsOnTileOf("Bo") == "0");
}
