/*
 * Tries out the controls of the skill games apart from a running game: playlists, the panel that
 * sizes answer cells, answer buttons with their fades, and the pointing hand. Each case sets up a
 * small Stage, fetches components from it or from the shared world(), calls them directly, and
 * lets time run with stage.seconds before it looks at delayed results. Playlist callbacks append
 * words to a string, so one comparison checks both which events came and in what order.
 */
#include <doctest/doctest.h>

#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "playalong/NotationController.h"
#include "skillgames/answers/MidiPlaylist.h"
#include "skillgames/answers/MusicOptionsPanel.h"
#include "skillgames/answers/OptionButton.h"
#include "skillgames/listening/StageProps.h"
#include "tests/Stage.h"

using namespace engine;
using namespace Kelvaro;
using namespace Kelvaro::SkillGame;

// The bars in the expected text divide time: before the first stands what Play and Next cause at
// once, then come two spans of 1.2 s. In the first row item 1 follows within the first span. In
// the second row the loop starts only in the second span, so between 1.2 and 2.4 s after Next. The
// last row ends on item 0 without "finished", which belongs to the last item.
TEST_CASE("a playlist goes from item to item as its switches say") {
    const struct {
        bool playNext, loop;
        int from;
        std::string told;
    } cases[]{{true, true, 0, "play0 stop0 | play1 | "},
              {true, true, 1, "play1 stop1 finished | | loop play0 "},
              {false, false, 1, "play1 stop1 finished | | "},
              {false, true, 0, "play0 stop0 | | "}};
    Stage stage("[]", 64, 36);
    for (const auto& [playNext, loop, from, expected] : cases) {
        std::string told;
        auto& list = world().add("list").add<MidiPlaylist>();
        for (const std::string nr : {"0", "1"}) {
            MidiPlaylistItem& item = list.AddMidiItem();
            // nr is captured by value because it ends with its pass through the loop, before the
            // callbacks run.
            item.OnPlay.connect([&told, nr] { told += "play" + nr + " "; });
            item.OnStop.connect([&told, nr] { told += "stop" + nr + " "; });
        }
        list.OnFinished.connect([&] { told += "finished "; });
        list.OnLoopStart.connect([&] { told += "loop "; });
        list.playNext = playNext;
        list.loop = loop;
        // Two items have the numbers 0 and 1, so 2 is the first number that must be refused.
        CHECK_FALSE(list.SetPlayingItemNr(2));
        list.SetPlayingItemNr(from);
        list.Play();
        list.Next();
        for (int half = 0; half < 2; ++half) {
            told += "| ";
            stage.seconds(1.2);
        }
        CHECK(told == expected);
    }
}

TEST_CASE("a playlist pauses once, goes on, and drops the item that it waits for when it is stopped") {
    Stage stage("[]", 64, 36);
    auto& list = world().add("list").add<MidiPlaylist>();
    std::string told;
    MidiPlaylistItem& item = list.AddMidiItem();
    item.OnPlay.connect([&] { told += "play "; });
    item.OnPause.connect([&] { told += "pause "; });
    item.OnContinue.connect([&] { told += "continue "; });
    list.SetPlayingItemNr(0);
    list.Play();
    list.Pause();
    // The second Pause must not fire OnPause again, and a paused item still counts as the playing
    // one.
    list.Pause();
    CHECK(list.IsPlayingItemNr(0));
    CHECK(list.IsFirstMidiItem());
    list.Continue();
    list.Next();
    list.Stop();
    // Next leaves the list waiting to go on, and Stop has to cancel that. The 2.5 s outlast the
    // 2.4 s in which the case above sees a loop begin, so a leftover start would have time to add
    // another "play".
    stage.seconds(2.5);
    CHECK(list.GetMidiItemIndex() == 0);
    CHECK(told == "play pause continue ");

    item.obj = &list;
    CHECK(item.CastTo<MidiPlaylist>() == &list);
    // A wrong type throws instead of giving a null pointer, so callers needn't test the result.
    CHECK_THROWS_AS(item.CastTo<Button>(), std::bad_cast);
    item.ResetEvents();
    list.Play();
    CHECK(told == "play pause continue ");
}

TEST_CASE("the panel sizes its cells") {
    // The box is 1000 by 600 throughout, so the differences between rows come from the settings
    // alone. A maxRatio of "2:1" lowers the 400 wide cell to 400 / 2 = 200, while one that can't
    // be read as a ratio leaves the cell as it is without any.
    const std::pair<std::string, Vec2> cases[]{
        {R"("cols": 2)", {400, 400}},
        {R"("cols": 2, "useBigButtons": true)", {500, 400}},
        {R"("rows": 2, "useNotation": true)", {1000, 240}},
        {R"("cols": 2, "rows": 2, "useMaxHeight": true, "equalXY": true)", {200, 200}},
        {R"("cols": 2, "maxRatio": "2:1")", {400, 200}},
        {R"("cols": 2, "maxRatio": "wide")", {400, 400}},
    };
    for (const auto& [settings, cell] : cases) {
        INFO(settings);
        Stage stage(
            R"([{"Canvas": {}, "children": [{"Box": {"size": [1000, 600]}, "Grid": {}, "MusicOptionsPanel": {)" +
                settings + "}}]}]",
            64, 36);
        stage.seconds(0.1);
        CHECK(world().find<Grid>()->cellSize == cell);
    }
}

TEST_CASE("every kind of answer reaches a button that is further in") {
    for (const std::string kind :
         {"T1", "PlayerOptionButton", "InstrumentOptionButton", "NotationOptionButton"}) {
        Stage stage(R"([{")" + kind + R"(": {}, "children": [{"Button": {}}]}])", 64, 36);
        // The search goes by the base class, so it finds whichever kind the scene was built with.
        // The Button sits on a child object, so Disable has to look below its own.
        world().find<OptionButton>()->Disable();
        CHECK_FALSE(world().find<Button>()->interactable);
    }
}

TEST_CASE("an answer's colours fade, and notation answers hand on their page") {
    Stage stage(R"([{"Canvas": {}, "children": [{"name": "answer", "Image": {}, "NotationOptionButton": {},
        "children": [{"Image": {}, "OnClickScript": {}}]}]}])",
                64, 36);
    auto& answer = stage.the<NotationOptionButton>();
    auto& page = world().add("page").add<Notation::NotationController>();
    answer.SetOldNotationController(&page);
    CHECK(answer.GetOldNotationController() == &page);

    answer.onClickScript = &stage.the<OnClickScript>();
    const Image& picture = *answer.GetOptionGO().get<Image>();
    // The fades last 0.2 s and are read after 0.4 s, when they must have landed exactly on their
    // target. This one is started on the answer's object, yet has to reach the picture on the
    // child too.
    OptionButton::CrossFadeAlpha(answer.object(), 0.5f, 0.2f);
    stage.seconds(0.4);
    CHECK(picture.tint == Color{1, 1, 1, 0.5f});
    // A colour fade leaves alpha alone: the target has alpha 1, but the 0.5 from the fade before
    // stays.
    OptionButton::CrossFadeColor(answer.object(), {1, 0, 0, 1}, 0.2f);
    stage.seconds(0.4);
    CHECK(picture.tint == Color{1, 0, 0, 0.5f});
    answer.CrossFadeBorderColor({0, 0, 1, 1}, 0.2f);
    stage.seconds(0.4);
    CHECK(picture.tint == Color{0, 0, 1, 0.5f});
    // The border fade touches only the option's picture, so the answer's own image keeps the red
    // of the earlier fade.
    CHECK(answer.object().get<Image>()->tint == Color{1, 0, 0, 0.5f});
}

TEST_CASE("a hand taps until it is stopped") {
    Stage stage(R"([{"name": "spot", "children": [{"HandPointing": {"startHandTap": true}}]}])", 64, 36);
    auto& hand = stage.the<HandPointing>();
    // Samples the height 20 times, 0.05 s apart, so one call covers a second. Two calls in a row
    // that both reach the tap distance show that the tap repeats.
    const auto highest = [&] {
        float most = 0;
        for (int i = 0; i < 20; ++i) {
            stage.seconds(0.05);
            most = std::max(most, hand.transform().localPosition().y);
        }
        return most;
    };
    for (int tap = 0; tap < 2; ++tap) CHECK(highest() == doctest::Approx(hand.tapDistance).epsilon(0.1));
    hand.stopHandPointing();
    // This second is thrown away, as a tap already under way may still finish after the stop.
    highest();
    CHECK(highest() < 0.01f);
}

TEST_CASE("a pressed answer is flat, and its frame says how it was chosen") {
    Stage stage(R"([{"Canvas": {}, "children": [{"Image": {}, "children": [{"Image": {}, "OnClickScript": {
        "normalSprite": "pictures/ui/star.svg", "selectedBackground": "pictures/ui/star.svg"}}]}]}])",
                64, 36);
    auto& click = stage.the<OnClickScript>();
    stage.seconds(0.6);
    click.setButtonPressedState();
    // Pressing lays a picture over the normal one, and releasing clears it again. The choice, by
    // contrast, changes the picture of the parent's frame itself.
    CHECK(click.get<Image>()->overridePicture == click.normalSprite);
    click.setButtonUnPressedState();
    CHECK_FALSE(click.get<Image>()->overridePicture);
    click.changebackgroundToSelected();
    CHECK(click.object().parent()->get<Image>()->picture == click.selectedBackground);
}
