/*
 * Times the frames of a list of fifty students while it scrolls. An account, a group and its
 * members are made first through the user manager, and the group is then opened from the profile
 * by taps.
 */
#include "tests/bench/Groups.h"

#include <cmath>

#include "engine/scene/World.h"
#include "engine/ui/forms/ScrollView.h"
#include "playerdata/UserManagerScript.h"
#include "tests/Answer.h"
#include "tests/bench/Measure.h"
#include "tests/bench/Screens.h"

void measureGroups() {
    Play play({.width = 1920, .height = 1080, .drawsEveryFrame = false});
    play.open("StartSelectionScreen_Current");
    play.wait(1);
    Kelvaro::UserManagerScript& user = Kelvaro::userManager();
    answerOf(play.engine(), engine::cloud().auth.createUser("teacher@example.org", "Secret123"));
    user.services.FIBCreateAccount("school", "Teacher");
    play.wait(6);
    const Kelvaro::PlayerGroup group = user.groups.CreateAndAddPlayerGroup("1a");
    user.groups.SavePlayerGroup(group);
    play.wait(0.5);
    for (int number = 1; number <= 50; ++number)
        user.groups.CreateFirebaseUserPlayerGroupMember(
            group.groupId, user.groups.CreatePlayerGroupMember(fmt::format("Student {}", number)));
    play.wait(1);
    play.tap("profileButton");
    play.wait(1);
    play.see("50 students");
    play.tap("1a");
    play.wait(1);

    // Both lookups are dereferenced unchecked, so the group has to be open by now.
    auto& list = *engine::world().findByName("playerTiles")->getBelow<engine::ScrollView>();
    float turn = 0;
    // The cosine carries the list smoothly between its two ends; at 0.03 a call, one swing there
    // and back takes about 209 calls.
    const auto scroll = [&] { list.setVerticalPosition(0.5f + 0.5f * std::cos(turn += 0.03f)); };
    measureFrames(play, scroll);  // the first time round its letters are drawn
    const FrameTimes times = measureFrames(play, scroll);
    print("fifty students scroll, a frame without drawing", times.processor, "ms", 2);
    print("fifty students scroll at 1920 x 1080, the whole frame", times.whole, "ms", 16);
}
