#include <doctest/doctest.h>
#include <fcntl.h>

#include <nlohmann/json.hpp>

#include "creation/composer/records/SceneMerge.h"
#include "creation/composer/sharing/GalleryService.h"
#include "creation/composer/sharing/TogetherPanel.h"
#include "engine/files/Records.h"
#include "tests/ServerProcess.h"
#include "tests/sharing/OnStage.h"

using namespace engine;
using namespace Kelvaro;

namespace {

using Scene = KelvaroUserPerformScene;

KelvaroSoundClipNote noteAt(float seconds, int isOn = 1) { return {62, 80 * isOn, isOn, seconds, "D"}; }

/// The app in a process of its own, as a second device. It does as it is told, a line at a time, and answers
/// each with its stage.
class OtherDevice {
public:
    explicit OtherDevice(const std::string& server) {
        int orders[2], answers[2];
        REQUIRE((pipe2(orders, O_CLOEXEC) == 0 && pipe2(answers, O_CLOEXEC) == 0));
        id_ = fork();
        if (id_ == 0) {
            close(orders[1]);
            serve(server, orders[0], answers[1]);
        }
        close(orders[0]);
        close(answers[1]);
        orders_ = fdopen(orders[1], "w");
        answers_ = fdopen(answers[0], "r");
    }
    ~OtherDevice() {
        std::fclose(orders_);
        std::fclose(answers_);
        waitpid(id_, nullptr, 0);
    }
    Scene step(const std::string& line) {
        std::fprintf(orders_, "%s\n", line.c_str());
        std::fflush(orders_);
        Scene scene;
        const std::string answer = readLine(answers_);
        REQUIRE_MESSAGE(fromJson(answer, scene).error == "", answer);
        return scene;
    }

private:
    static std::string readLine(FILE* from) {
        std::string line;
        for (int sign; (sign = std::fgetc(from)) != EOF && sign != '\n';) line += char(sign);
        return line;
    }
    [[noreturn]] static void serve(const std::string& server, int orders, int answers) {
        try {
            OnStage app(server);
            FILE* from = fdopen(orders, "r");
            for (std::string line; !(line = readLine(from)).empty();) {
                if (line == "sign in") {
                    UserManagerScript::instance->onMainSceneWanted.clear();
                    app.await(cloud().auth.signIn({CloudCredential::password, "secret1", "mum@example.org"}));
                    app.wait(2);
                } else {
                    app.step(line);
                }
                dprintf(answers, "%s\n", toJson(captureSharedScene(app.stage()), JsonForm::Compact).c_str());
            }
        } catch (const std::exception& error) {
            dprintf(answers, "%s\n", error.what());
        }
        _exit(0);
    }

    pid_t id_ = 0;
    FILE *orders_ = nullptr, *answers_ = nullptr;
};

struct TwoDevices {
    TwoDevices() {
        here.signUp();
        other.step("sign in");
    }
    void press(const char* button) {
        here.steps({"tap together", "wait 0.5"});
        here.tap(button);
    }
    void pressThere(const std::string& button) {
        for (const std::string& line :
             {std::string("tap together"), std::string("wait 0.5"), "tap " + button})
            other.step(line);
    }
    /// Both run until their stages are the same, and as wanted.
    bool endAlike(const std::function<bool(const Scene&)>& isWanted) {
        return here.waitUntil([&] {
            const Scene there = other.step("wait 0.05");
            return there == captureSharedScene(here.stage()) && isWanted(there);
        });
    }

    ServerProcess server;
    OtherDevice other{server.address};  // before this process has an engine
    OnStage here{server.address};
};

bool hasNote(const Scene& scene) { return std::ranges::count(scene.clips.at(0).notes, noteAt(0.5f)) == 1; }

}  // namespace

TEST_CASE("changes of two children to one scene both stay") {
    Scene before{.charactersInOrder = {0, 1},
                 .clips = {{.notes = {noteAt(1), noteAt(2)}}, {.notes = {noteAt(1)}}}};
    before.clips.resize(Perform::positions);
    before.bringIntoRange();
    Scene mine = before, theirs = before;
    mine.rhythmNotes[0] = 36;
    mine.clips[0].notes = {noteAt(2), noteAt(3)};
    mine.charactersInOrder[1] = Perform::nobody;
    theirs.rhythmNotes[1] = 36;
    theirs.speed = 2;
    theirs.clips[0].notes.push_back(noteAt(4));
    theirs.clips[1].notes.push_back(noteAt(4));

    const Scene both = withChanges(theirs, before, mine);
    CHECK(std::ranges::count(both.rhythmNotes, 36) == 2);
    CHECK(both.speed == 2);
    CHECK(both.clips[0].notes == std::vector{noteAt(2), noteAt(3), noteAt(4)});
    CHECK(both.clips[1].notes.empty());
    CHECK(withChanges(both, before, mine) == both);
}

TEST_CASE_FIXTURE(TwoDevices,
                  "two apps share a room, change it at once, and end alike after the server was away") {
    here.stage().kelvaroPerform->changeTempo(2.5f);
    press("shareStage");
    REQUIRE(here.waitUntil([&] { return here.await(fib_zindleTunesReference()->get()).exists(); }));
    pressThere("joinStage");
    REQUIRE(endAlike([](const Scene& scene) { return scene.speed == 2.5f; }));

    here.stage().addCharacterNote(0, noteAt(0.5f));
    other.step("tap remove1");
    CHECK(endAlike(
        [](const Scene& scene) { return hasNote(scene) && scene.charactersInOrder[1] == Perform::nobody; }));

    server.kill();
    here.stage().nextBackground();
    here.wait(1);
    other.step("tap remove3");
    other.step("wait 1");
    server.start();
    CHECK(endAlike([](const Scene& scene) {
        return scene.background == 1 && scene.charactersInOrder[3] == Perform::nobody;
    }));

    const auto page =
        here.await(Gallery::getAllBeatsByStatusWebRequestAsync({{"page", 1}, {"status", "published"}}));
    CHECK((page && page->success));
}

TEST_CASE_FIXTURE(TwoDevices,
                  "a group activity tells a newcomer the stage, carries notes, and loads a scene once") {
    here.stage().kelvaroPerform->changeTempo(2.5f);
    bool hasBegun = false;
    Object watcher;
    world().find<KelvaroPerformSharePlay>()->onPeerCount.connect(watcher, [&](int) { hasBegun = true; });
    press("jam");
    REQUIRE(here.waitUntil([&] { return hasBegun; }));
    pressThere("jam");
    REQUIRE(endAlike([](const Scene& scene) { return scene.speed == 2.5f; }));
    CHECK(world().find<TogetherPanel>()->peerCount->text == "1");

    here.stage().addCharacterNote(0, noteAt(0.5f));
    other.step("tap remove1");
    CHECK(endAlike(
        [](const Scene& scene) { return hasNote(scene) && scene.charactersInOrder[1] == Perform::nobody; }));

    here.stage().nextBackground();
    here.wait(0.05);
    other.step("tap remove3");
    CHECK(endAlike([](const Scene&) { return true; }));

    int loads = 0;
    Object listener;
    world().find<PerformFiles>()->onSceneLoaded.connect(listener, [&](auto&, auto&) { ++loads; });
    here.steps({"tap tunes", "wait 0.5", "tap readyTune/load"});
    CHECK(endAlike([](const Scene& scene) { return scene.speed != 2.5f; }));
    for (int i = 0; i < 20; ++i) endAlike([](const Scene&) { return true; });
    CHECK(loads == 1);
}

TEST_CASE_FIXTURE(OnStage, "playing together takes an account and a room, and odd messages change nothing") {
    tap("together");
    CHECK(notice().starts_with("Sharing needs an account"));
    signUp();
    steps({"tap together", "wait 0.5", "tap joinStage", "wait 1"});
    CHECK(notice() == "Nobody has shared a stage yet.");

    const Scene before = stage().captureScene();
    for (const char* json :
         {"", "[]", R"({"name":"Unknown"})", R"({"name":"SyncScene","content":"{\"pages\":"})",
          R"({"name":"SyncScene","content":"{}"})", R"({"name":"LoadScene","content":"7"})",
          R"({"name":"AddCharacterNote","content":"{\"characterNr\":9,\"m\":60}"})",
          R"({"name":"AddCharacterNote","content":"{\"characterNr\":2,\"m\":60}"})",
          R"({"name":"AddCharacterNote","content":"{\"t\":-5}"})"})
        world().find<KelvaroPerformSharePlay>()->OnJsonReceived(json);
    CHECK(stage().captureScene() == before);
    CHECK_FALSE(stage().isSyncing);
}
