/*
 * Plays pictures on a tablet while accounts, children and names change, and compares the list of
 * profiles as one line of text. A child who plays some pictures earns that many stars and leaves
 * the same number as the recording, so "Ida: 2 2" tells at a glance whose results and whose
 * recording ended up where. Each step settles before the next, as sign-ups, choices and logouts
 * have to reach the profiles first.
 */
#include "challenges/profiles/JUserManager.h"
#include "engine/files/Files.h"
#include "tests/sync/Home.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// A tablet on which children play pictures, and whose adults look at the profiles.
struct PictureTablet : Home {
    void show(const std::string& scene) {
        tablet->play.open(scene);
        settle(1);
    }
    /// Whoever is playing earns a star in each of the first pictures, and tells something.
    void play(int pictures) {
        show("Map_Pictures");
        // Asked for after the scene is open, and again at each call; no reference is held from one
        // scene to the next.
        JUserManager& profiles = *JUserManager::Instance;
        for (int picture = 0; picture < pictures; ++picture)
            profiles.noteResult(LevelKind::instructions, picture, {1, 0, 0}, {5});
        // The stars add up over several calls, but the recording is replaced, so its number is
        // that of the latest call.
        files().write(profiles.folder()->recording(1, 1), std::to_string(pictures));
    }
    /// Each profile in the list: its name, its stars and what was told there.
    std::string profiles() {
        // Looking at the list leaves the map; play() opens it again by itself. The order is that
        // of savedUsers, and "-" stands for no recording.
        show("PictureProfiles");
        std::string all;
        for (const auto& user : JUserManager::Instance->savedUsers) {
            tablet->play.see(user->userName);
            const auto told = files().read(ProfileFolder::of(user->userName)->recording(1, 1));
            all += fmt::format("{}: {} {}, ", user->userName, user->getUserStarCount(), told.value_or("-"));
        }
        return all;
    }
    void rename(const std::string& playerId, const std::string& name) {
        const std::string family = user().groups.TryGetFamilyPlayerGroupId();
        REQUIRE(errorOf(user().groups.UpdateFirebaseUserPlayerGroupMember(family, playerId,
                                                                          {{"name", name}})) == "");
        // The members are fetched again after the change, so that the new name is there when the
        // profiles are next looked at.
        REQUIRE(errorOf(user().groups.FetchPlayerGroupMembers(family)) == "");
    }
};

}  // namespace

TEST_CASE_FIXTURE(PictureTablet,
                  "who plays with an account bears the plain name, and not what is left behind") {
    // Ida plays without an account here. In one subcase the account comes afterwards, in the other
    // it has an Ida already; both must lead to the same list.
    const auto playAsIda = [&] {
        user().SavePlayerData([](PData& player) { player.SetStudentsName("Ida"); }, {"studentsName"}, true);
        play(1);
    };
    SUBCASE("a new one") {
        playAsIda();
        signUp();
        settle(5);
    }
    SUBCASE("one from before") {
        signUp();
        const std::string ida = addChild("Ida");
        user().logout();
        settle();
        playAsIda();
        signIn();
        pick(ida);
    }
    play(2);
    // The second round looks again after the tablet was picked up anew, so the names must hold
    // beyond the run in which they were given.
    for (const char* run : {"this", "the next"}) {
        CAPTURE(run);
        CHECK(profiles() == "Ida 2: 1 1, Ida: 2 2, ");
        pickUp("first");
    }
    user().logout();
    settle();
    play(3);
    // Without the account, the profile left behind is the one in use. It takes back the plain
    // name, and the account's Ida gets the number.
    CHECK(profiles() == "Ida: 3 3, Ida 2: 2 2, ");
}

TEST_CASE_FIXTURE(PictureTablet, "children without a name are told apart, too, from family to family") {
    for (const int pictures : {1, 2}) {
        play(pictures);
        signUp(fmt::format("family{}@example.org", pictures));
        settle(5);
        // The second family gets "1 2": picture 0 went along with the first family, so only the
        // star of picture 1 is new, together with the newer recording.
        CHECK(profiles() == (pictures == 1 ? "Player 2: 1 1, Player: 1 1, "
                                           : "Player 3: 2 2, Player 2: 1 1, Player: 1 2, "));
        user().logout();
        settle();
    }
}

TEST_CASE_FIXTURE(PictureTablet, "profiles follow their children's names, whoever had them before") {
    signUp();
    const std::string ada = addChild("Ada"), ben = addChild("Ben");
    pick(ada);
    play(1);
    pick(ben);
    play(2);
    CHECK(profiles() == "Ada: 1 1, Ben: 2 2, ");
    // Two children swap names by way of a third, Xen. The results stay with the child: 1 1 goes
    // from Ada to Ben, and 2 2 from Ben to Ada.
    for (const auto& [child, name] : {std::pair(ada, "Xen"), {ben, "Ada"}, {ada, "Ben"}}) rename(child, name);
    CHECK(profiles() == "Ben: 1 1, Ada: 2 2, ");
    rename(ben, "Eva");
    CHECK(profiles() == "Ben: 1 1, Eva: 2 2, ");
}

TEST_CASE_FIXTURE(PictureTablet,
                  "a visitor's profile stays theirs, and a player's is that player's at once") {
    signUp();
    const std::string ada = addChild("Ada");
    show("PictureProfiles");
    // Only Ada is a child of this family, so her profile is hers as soon as she is picked, and no
    // "Ada 2" appears. Mia's belongs to no player.
    for (const char* name : {"Mia", "Ada"}) JUserManager::Instance->createNewUserWithUserName(name, 1, {}, 1);
    pick(ada);
    play(1);
    user().logout();
    settle();
    signUp("other@example.org");
    const std::string mia = addChild("Mia");
    pick(mia);
    play(2);
    // The Mia of the other family doesn't take over the visitor's profile, which still has no
    // stars, but gets one of her own. Forgetting her removes just that one.
    CHECK(profiles() == "Mia: 0 -, Ada: 1 1, Mia 2: 2 2, ");
    user().forgetPlayer(mia);
    CHECK(profiles() == "Mia: 0 -, Ada: 1 1, ");
}

TEST_CASE_FIXTURE(PictureTablet, "students of one name are told apart by their classes") {
    const std::string class1a = foundSchool();
    const PlayerGroup class1b = user().groups.CreateAndAddPlayerGroup("1b");
    REQUIRE(errorOf(user().groups.SavePlayerGroup(class1b)) == "");
    for (const std::string& group : {class1a, std::string(class1b.groupId)}) {
        pick(addChild("Mia Berg", group));
        play(1);
    }
    pick(addChild("Bo", class1a));
    play(1);
    show("PictureProfiles");
    // The class is shown only where a name occurs twice, so Bo stands alone. The 2 is part of the
    // second Mia's profile name, and the class is added to it.
    for (const char* title : {"Mia Berg (1a)", "Mia Berg 2 (1b)", "Bo"}) tablet->play.see(title);
}
