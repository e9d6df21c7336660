/*
 * Plays the part of a peer that sends one stage a stream of odd messages. Each starts from a
 * readable scene or note, is twisted or garbled by chance, and goes straight to OnJsonReceived(),
 * without a server. After each one check() compares the stage with how it was before and throws at
 * the first broken rule. The choices come from the seeded Twister base.
 */
#include "tests/sharing/PesterStage.h"

#include <nlohmann/json.hpp>

#include "creation/composer/sharing/StageMessages.h"
#include "engine/core/Log.h"
#include "engine/files/Records.h"
#include "engine/scene/World.h"
#include "tests/play.h"
#include "tests/service/Twister.h"

using namespace engine;
using namespace Kelvaro;

namespace {

class Peer : Twister {
public:
    explicit Peer(std::uint64_t seed) : Twister(seed) {
        app_.open("KelvaroPerform");
        app_.wait(1);
        // Taken once, so twists never pile up: each message starts again from this readable scene.
        sound_ = Json::parse(toJson(captureSharedScene(stage()), JsonForm::Compact));
        // Drops what opening the scene has logged, so check() finds only what the messages caused.
        takeLogLines();
    }

    void tellOne() {
        const std::string name =
            oneOf<std::string>({"SyncScene", "SyncScene", "LoadScene", "AddCharacterNote",
                                "RemoveCharacterNote", "SenderId", "Cheer"});
        // "SenderId" and "Cheer" carry a scene too, as do the names that ask for one.
        Json content = name.ends_with("Note") ? note() : sound_;
        for (int twists = below(5); twists > 0; --twists)
            twist(content, {3, 7, 127, 128, -128, 3200, 1 << 30});
        std::string text = jsonText(content);
        if (below(8) == 0) garble(text);
        // Garbling may leave bytes that JSON can't carry. Writing and reading the text once gives
        // check() the same text that the stage will find in the message.
        text = Json::parse(jsonText(text)).get<std::string>();  // it travels as UTF-8
        Json message{{"senderId", "peer"}, {"name", name}, {"content", text}};
        if (below(8) == 0) twist(message);
        std::string json = jsonText(message);
        if (below(20) == 0) garble(json);

        const KelvaroUserPerformScene before = stage().captureScene();
        world().find<KelvaroPerformSharePlay>()->OnJsonReceived(json);
        check(name, text, before);
        // The loop runs after only some of the messages, so several can arrive within one frame.
        if (below(10) == 0) app_.wait(0.2);
    }

private:
    static Kelvaromal& stage() { return *world().find<Kelvaromal>(); }

    Json note() {
        return {{"m", 40 + below(40)},    {"v", 80}, {"on", below(2)},
                {"t", below(1600)},       {"n", ""}, {"c", 60},
                {"characterNr", below(4)}};
    }

    void check(const std::string& name, const std::string& text, const KelvaroUserPerformScene& before) {
        const KelvaroUserPerformScene after = stage().captureScene();
        KelvaroUserPerformScene again;
        if (!fromJson(toJson(after), again) || again != after) fail("can't be saved", name, text);
        // Run on the copy just read back: if bringing it into range alters anything, the stage
        // itself held a value out of range.
        again.bringIntoRange();
        if (again != after) fail("is out of range", name, text);
        KelvaroUserPerformScene scene;
        KelvaroCharacterSoundClipNote note;
        // Only a text that reads neither as a scene nor as a note must leave the stage alone; one
        // that still reads as either may change it.
        if (!fromJson(text, scene) && !fromJson(text, note) && after != before)
            fail("has changed", name, text);
        for (const LogLine& line : takeLogLines())
            if (line.level >= LogLevel::Error) fail(line.text, name, text);
    }
    [[noreturn]] static void fail(const std::string& why, const std::string& name, const std::string& text) {
        throw std::runtime_error("the stage " + why + " after " + name + " " + text);
    }

    Play app_{{.width = 640, .height = 360, .drawsEveryFrame = false, .framesPerSecond = 20}};
    Json sound_;
};

}  // namespace

long pesterStage(std::uint64_t seed, const std::function<bool(long)>& goesOn) {
    Peer peer(seed);
    long sent = 0;
    // Asked before each message with the number sent so far, so a first "no" sends nothing.
    for (; goesOn(sent); ++sent) peer.tellOne();
    return sent;
}
