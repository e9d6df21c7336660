/*
 * Checks rules for names, colours, passwords and layout by calling their functions directly,
 * without starting the app. Most cases are small tables of input and expected result, chosen to
 * lie on either side of a limit.
 */
#include <doctest/doctest.h>

#include <chrono>
#include <set>

#include "accounts/windows/AccountTiles.h"
#include "accounts/windows/Names.h"
#include "creation/songs/SongName.h"
#include "engine/core/Time.h"
#include "playerdata/groups/PlayerGroupStore.h"
#include "shared/PasswordRules.h"
#include "shared/PersonName.h"

using namespace Kelvaro;

TEST_CASE("initials and user names are made of whole characters") {
    // Hyphens and spaces start a new initial, underscores don't. A badge has up to two capitals, a
    // tile up to three letters as typed. A user name drops spaces and everything up to the last
    // underscore: "a_b_c d" becomes "cd".
    const struct {
        const char *name, *onBadge, *onTile, *login;
    } cases[]{{"Tom-Erik Berg jr.", "TE", "TEB", "Tom-ErikBergjr."},
              {"anna", "A", "a", "anna"},
              {"Anna_Maria Lund", "AL", "AL", "MariaLund"},
              {"a_b_c d", "AD", "ad", "cd"},
              {"e\u0301mile Öz", "ÉÖ", "éÖ", "émileÖz"},
              {"נועה בת שבע לוי", "נב", "נבש", "נועהבתשבעלוי"},
              {"", "", "", ""}};
    for (const auto& [name, onBadge, onTile, login] : cases) {
        CHECK(createInitials(name) == onBadge);
        CHECK(createTileInitials(name) == onTile);
        CHECK(createSafeRemoteUserName(name) == login);
    }
    CHECK(createGroupInitials("class 4b") == "c4b");
    CHECK(createGroupInitials("Blue Whales") == "BW");
    CHECK(createGroupInitials("Ängar Öst") == "ÄÖ");
    std::vector<std::string> names{"Zoe", "Émile", "bo", "Çelik", "Ada", "Eva"};
    // Case and accents don't decide the order. By bytes, "bo" would come after "Zoe", and the
    // accented names last.
    std::ranges::sort(names, comesBefore);
    CHECK(names == std::vector<std::string>{"Ada", "bo", "Çelik", "Émile", "Eva", "Zoe"});
}

TEST_CASE("one name is one name, however it is typed") {
    for (const char* same : {"Anna Maria", "anna  maria", " Anna\u00a0Maria ", "ANNA\tMARIA"})
        CHECK(isSameName(same, "Anna Maria"));
    CHECK(isSameName("A\u030asa", "Åsa"));
    // The kind and number of spaces don't matter, but whether there is one does.
    CHECK_FALSE(isSameName("Annamaria", "Anna Maria"));
    CHECK(cleanName(" Anna\u00a0 Maria\n") == "Anna Maria");
    for (const char* unseen : {"", " \u200b", "\u202a \u202c", "\u3164", "\u2060\u00ad"})
        CHECK((cleanName(unseen).empty() && !isSongName(unseen)));
    // Invisible marks stay where they belong to something visible, such as the joiner inside an
    // emoji.
    for (const char* seen : {"שרה\u200f", "👩\u200d🚀", "ㅎ"}) CHECK(cleanName(seen) == seen);
    CHECK((isTooLong(std::string(41, 'x')) && !isTooLong("Åsa")));

    // Whoever sends a book in place of a name holds nobody up.
    std::string accents = "a";
    // 400,000 accents on a single letter. Normalising has to sort such marks, which takes far too
    // long if the time grows with the square of their number.
    for (int i = 0; i < 200'000; ++i) accents += "\u0323\u0301";
    const auto begin = std::chrono::steady_clock::now();
    CHECK(isTooLong(cleanName(accents)));
    CHECK(createTileInitials(accents).starts_with("ạ"));
    CHECK(comesBefore(accents, "b"));
    CHECK(std::chrono::steady_clock::now() - begin < std::chrono::seconds(2));
}

TEST_CASE("each child of a large family has a colour of its own, and keeps it when a sibling goes") {
    PlayerGroup family{.name = "Family"};
    std::set<std::string> colors;
    for (const char id : std::string("abcdefghijkl")) {
        const std::string playerId(1, id);
        const std::string color = PlayerGroupStore::colorOf(family, playerId);
        // insert reports false for a colour that is already taken, so all twelve have to differ.
        CHECK(colors.insert(color).second);
        family.AddMember({.creationDate = engine::Time::date, .playerId = playerId, .iconColor = color});
    }
    const std::string before = PlayerGroupStore::colorOf(family, "c");
    // Without "a", "c" moves up one place. A colour worked out from the place would change now.
    family.RemoveMember("a");
    CHECK(PlayerGroupStore::colorOf(family, "c") == before);
}

TEST_CASE("a new password needs a capital, a digit from 1 to 9 and eight characters") {
    for (const char* good : {"Abcdefg1", "Äbcdefg9"}) CHECK(PasswordRules::metBy(good).areAllMet());
    // Each of these breaks just one rule. "Ääääää1" has 13 bytes but only seven characters, so
    // bytes mustn't be counted.
    for (const char* poor : {"Abcdefg0", "abcdefg1", "Abcdef1", "Ääääää1"}) {
        CHECK_FALSE(PasswordRules::metBy(poor).areAllMet());
        CHECK(PasswordRules::metBy(poor).strength() == doctest::Approx(0.68));
    }
}

TEST_CASE("tiles stand in columns on a tablet, and in a row on a small or long screen") {
    CHECK(AccountTiles::isTablet({1120, 840}, 200));
    // The same shape as the screen above, only smaller, so here size decides.
    CHECK_FALSE(AccountTiles::isTablet({960, 720}, 200));
    CHECK_FALSE(AccountTiles::isTablet({1560, 720}, 200));
    // Longer still than the 1560 by 720 screen, about 2.4 to 1 against 2.2 to 1, so shape alone
    // doesn't rule out columns.
    CHECK(AccountTiles::isTablet({2560, 1080}, 96));  // a wide screen on a desk
}
