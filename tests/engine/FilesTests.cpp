/*
 * Tests what the engine keeps and reads: files, settings, JSON records, dates, patterns, checksums
 * and the lock on a data folder. The file tests work in a folder of their own, and those on saving
 * end one Engine and start another on the same folder, so that they see what really reached the
 * disk. The record tests send an Animal to text and back, then feed in damaged, huge or deeply
 * nested text. In those the reader must report an error or take over what it understands, without
 * crashing or slowing down out of proportion.
 */
#include <fstream>
#include <future>
#include <thread>

#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/Pattern.h"
#include "engine/core/Secure.h"
#include "engine/core/Time.h"
#include "engine/files/OnlyCopy.h"
#include "engine/files/Records.h"
#include "tests/DiskTrouble.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

// Records hold the number and not the name, so Wild is written as 3.
enum class Mood { Calm, Wild = 3 };

struct Animal {
    std::string name;
    std::optional<std::string> nick;
    Mood mood = Mood::Calm;
    std::optional<DateTime> born;
    OrderedMap<float> food;

    // The order given here is the order in the written text, which the tests compare exactly.
    FIELDS(name, nick, mood, born, food)
};

}  // namespace

TEST_CASE("a file that can't be written whole leaves the old one in place") {
    Stage stage;
    Files& files = stage.engine.files;
    CHECK(files.folder().filename() == "files");
    REQUIRE(files.write("songs/first.json", "old"));
    {
        // The limit of 1000 bytes lasts as long as this object, so the 5000 bytes fail midway and
        // the later writes succeed again.
        FullDisk disk(1000);
        const Outcome outcome = files.write("songs/first.json", std::string(5000, 'x'));
        CHECK(outcome.error.find("File too large") != std::string::npos);
    }
    CHECK(files.read("songs/first.json") == "old");

    // As after a power cut: half of the next version lies beside it.
    std::ofstream(files.folder() / "songs/first.json.new") << "ne";
    CHECK(files.read("songs/first.json") == "old");
    // The half-written neighbour is not listed, and the next write isn't hindered by it.
    CHECK(files.list("songs", "") == std::vector<std::string>{"first.json"});
    CHECK(files.write("songs/first.json", "new"));
    CHECK(files.read("songs/first.json") == "new");

    CHECK_FALSE(files.write("songs/first.json/below.json", "x"));
    CHECK(files.remove("songs/first.json"));
    // Removing a file that is already gone counts as success.
    CHECK(files.remove("songs/first.json"));
    CHECK_FALSE(files.exists("songs/first.json"));
}

TEST_CASE("who reads a file waits for the disk only where that file is being written") {
    Stage stage;
    Files& files = stage.engine.files;
    REQUIRE(files.write("tune.mid", "tune"));
    std::promise<void> disk;
    // The future is shared because a plain one can't be copied, and a function object that is to
    // be stored may have to be.
    const auto slowly = [&, isReady = disk.get_future().share()] {
        isReady.wait();
        return std::string("stars");
    };
    files.writeLater("player.json", slowly, ".previous");
    // The promise is still unfulfilled here, so if these two calls waited for player.json the test
    // would hang.
    CHECK(files.read("tune.mid") == "tune");
    CHECK(files.write("tune.mid", "another"));
    // Lets the write go on only after 50 ms, so that the read below meets it unfinished and has to
    // wait for its text. The thread is declared after the promise and so is joined before that is
    // destroyed.
    std::jthread soon([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        disk.set_value();
    });
    CHECK(files.read("player.json") == "stars");
}

TEST_CASE("paths don't lead out of the app's folder") {
    Stage stage;
    Files& files = stage.engine.files;
    // The third path starts inside the folder but climbs out as far as the first: a/.. cancels
    // itself and ../../out is left.
    for (const char* path : {"../../out", "/etc/passwd", "a/../../../out", ""}) {
        INFO(path);
        CHECK_FALSE(files.write(path, "x"));
        CHECK_FALSE(files.read(path));
    }
    CHECK(files.write(files.folder().string() + "/whole.txt", "x"));
    CHECK(files.list("", "") == std::vector<std::string>{"whole.txt"});
    // One step up is still inside the data folder, as files lies directly in it; two steps up are
    // not.
    CHECK(files.write("../Pictures/beside.txt", "x"));
    CHECK(std::filesystem::exists(stage.data.path / "Pictures/beside.txt"));
}

TEST_CASE("what is being saved when the app ends is saved") {
    TemporaryFolder data;
    const Surroundings surroundings{
        .title = "Test", .assetsFolder = KELVARO_ASSETS, .dataFolder = data.path, .hasWindow = false};
    {
        Engine engine(surroundings);
        engine.step(0.01);
        engine.settings.setNumber("stars", 3);
        engine.files.writeLater("a.txt", "first");
        auto work = [] { return std::string("second"); };
        // The end of the scope comes at once, so the engine's destructor has to finish the work,
        // run this follow-up and write its text after "first". The number set above is kept
        // without a call of save().
        inBackground(work).then([](auto made) { files().writeLater("a.txt", made.result()); });
    }
    Engine engine(surroundings);
    CHECK(engine.files.read("a.txt") == "second");
    CHECK(engine.settings.number("stars") == 3);
}

TEST_CASE("settings keep numbers, texts, flags and dates, and set a damaged file aside") {
    TemporaryFolder data;
    const Surroundings surroundings{
        .title = "Test", .assetsFolder = KELVARO_ASSETS, .dataFolder = data.path, .hasWindow = false};
    const auto date = DateTime::parse("2024-05-01T10:30:00.1234567+02:00");
    {
        Engine engine(surroundings);
        engine.settings.setText("name", "Ida");
        engine.settings.setFlag("isSchool", true);
        engine.settings.setNumber("two", 2);
        engine.settings.setDate("saved", date);
        engine.settings.setDate("never", std::nullopt);
        engine.settings.save();
    }
    {
        Engine engine(surroundings);
        CHECK(engine.settings.text("name") == "Ida");
        CHECK(engine.settings.flag("isSchool"));
        // The name exists but holds the number 2, so the answer is false and the fallback of true
        // isn't used.
        CHECK_FALSE(engine.settings.flag("two", true));
        CHECK(engine.settings.text("saved") == "2024-05-01T08:30:00.1234567Z");
        CHECK(engine.settings.date("saved") == date);
        CHECK_FALSE(engine.settings.date("never"));
        CHECK(engine.settings.number("missing", 7) == 7);
        // Saving Ada leaves Ida as the version before, which is what the next engine falls back on
        // when it finds the file cut off.
        engine.settings.setText("name", "Ada");
        engine.settings.save();
        CHECK(engine.files.write("settings.json", R"({"name": "Id)"));
    }
    std::optional<Engine> engine(surroundings);
    CHECK(engine->settings.text("name", "nobody") == "Ida");
    engine->settings.setText("name", "Bo");
    engine->settings.save();
    engine->tasks.finish();
    CHECK(engine->files.read("settings.json.damaged1") == R"({"name": "Id)");

    const std::string deep = std::string(100'000, '[') + std::string(100'000, ']');
    // Well-formed, but nested 100,000 deep. It must be refused without exhausting the stack, so
    // the name is neither Cy nor Bo but that of the older copy.
    CHECK(engine->files.write("settings.json", R"({"a": )" + deep + R"(, "name": "Cy"})"));
    engine.emplace(surroundings);
    CHECK(engine->settings.text("name") == "Ida");
}

TEST_CASE("records are written as they list their fields, and any text can be read") {
    Animal cow{.name = "Cow", .mood = Mood::Wild, .born = DateTime::parse("2024-05-01T08:30:00.5Z")};
    cow.food["hay"] = 0.1f;
    cow.food["grass"] = 5;
    const std::string text = toJson(cow, JsonForm::Compact);
    CHECK(text == R"({"name":"Cow","nick":null,"mood":3,"born":"2024-05-01T08:30:00.5Z",)"
                  R"("food":{"hay":0.1,"grass":5.0}})");
    CHECK(toJson(cow).starts_with("{\n  \"name\": \"Cow\",\n"));

    Animal read;
    CHECK(fromJson(text, read));
    CHECK(toJson(read, JsonForm::Compact) == text);
    read.nick = "Moo";
    // Unknown fields are passed over, and fields that the text lacks keep their value, as nick
    // does. A date without a time means midnight, so the 0000 below is hours and minutes, not a
    // year.
    CHECK(fromJson(R"({"name": "Pig", "wings": [0], "born": "2024-05-01"})", read));
    CHECK(read.name == "Pig");
    CHECK(read.nick == "Moo");
    CHECK(read.born->text("dd.MM.HHmm") == "01.05.0000");

    const std::string wrong[] = {"",
                                 "null",
                                 "[]",
                                 R"({"name": "Hen", "food": "two"})",
                                 R"({"name": "Hen", "born": "2024-02-30"})",
                                 R"({"name": "Hen")",
                                 std::string("\xff\x00{", 3),
                                 std::string(1'000'000, '[')};
    // Reading is all or nothing here: some of these texts name Hen before their fault, and still
    // the record keeps Pig.
    for (const std::string& bytes : wrong) {
        INFO(bytes.substr(0, 40));
        CHECK_FALSE(fromJson(bytes, read).error.empty());
        CHECK(read.name == "Pig");
    }
}

TEST_CASE("of a text with faults a record takes what it understands, and tells where without quoting") {
    Animal read{.name = "Pig"};
    // Unlike fromJson, this keeps the sound parts. The list in place of a name leaves Pig, the
    // first of two hays wins, and null and 1e300, which is beyond a float, are dropped. In the
    // reported path the control character becomes a question mark.
    const Reading reading = RecordReader::read(
        "\xEF\xBB\xBF"
        R"({"name": ["Secret"], "nick": "\u00e9\n", "wi\u001bngs": 2,
            "food": {"hay": 1, "hay": 2, "oats": null, "stone": 1e300, "corn": 3}})",
        read);
    CHECK(reading.error == "");
    CHECK(reading.firstWrong == "/name");
    CHECK(reading.firstUnknown == "/wi?ngs");
    CHECK(toJson(read, JsonForm::Compact) ==
          R"({"name":"Pig","nick":"é\n","mood":0,"born":null,"food":{"hay":1.0,"corn":3.0}})");

    // Whatever is in a record, its text can be read again.
    read.name = "\xFF\"";
    // JSON has no way to write this number, yet the text must stay readable.
    read.food["hay"] = NAN;
    CHECK(fromJson(toJson(read), read));
    CHECK(read.name == "\uFFFD\"");
}

TEST_CASE("a huge table takes no longer to read than its size asks") {
    constexpr int entries = 200'000;
    std::string text = R"({"food": {"0": 0)";
    for (int i = 1; i < entries; ++i) text += fmt::format(R"(,"{}":1)", i);
    Animal read;
    // Counts processor time, so waiting for other programs hardly matters. Comparing every key
    // with all earlier ones would take about 20 billion comparisons.
    const std::clock_t start = std::clock();
    CHECK(fromJson(text + "}}", read));
    CHECK(read.food.size() == entries);
    CHECK(std::clock() - start < 20 * CLOCKS_PER_SEC);  // entry by entry through all others takes minutes
}

TEST_CASE("text from outside is parsed in time that suits its size, and refused where it is too deep") {
    std::string objects = "[{}", keys = R"({"0":0)";
    for (int i = 1; i < 60'000; ++i) {
        objects += ",{}";
        keys += fmt::format(R"(,"{}":{})", i, i);
    }
    const std::clock_t start = std::clock();
    CHECK(parseUntrustedJson(objects + "]", 3).value().size() == 60'000);
    CHECK(parseUntrustedJson(keys + "}", 3).value().back() == 59'999);
    CHECK(std::clock() - start < 5 * CLOCKS_PER_SEC);  // both took minutes here

    const char* twice = R"({"b": 1, "a": [2, {"x": null}], "b": "3"})";
    CHECK(parseUntrustedJson(twice, 3).value() == Json::parse(twice));
    // The text is three levels deep: object, list, object. Its outer object has three members, as
    // the repeated b counts too, and it holds six values even without that object, so each of the
    // limits 2, 2 and 5 refuses it.
    CHECK_FALSE(parseUntrustedJson(twice, 2));
    CHECK_FALSE(parseUntrustedJson(twice, 3, /*widest=*/2));
    CHECK_FALSE(parseUntrustedJson(twice, 3, /*widest=*/3, /*mostValues=*/5));
    CHECK_FALSE(parseUntrustedJson(R"({"a": 1)", 3));
}

TEST_CASE("no way leads out of the years that can be written") {
    const DateTime last = *DateTime::parse("9999-12-31T23:59:59.9999999Z");
    // 1e300 fits no whole number of ticks, so it has to be limited before it is converted.
    for (const DateTime& later :
         {last.plus(1), last.plus(1e300), DateTime(last.moment() + DateTime::Ticks(1))})
        CHECK(later.shortText() == last.shortText());
    CHECK(DateTime().plus(-1) == DateTime());
}

TEST_CASE("patterns find and replace") {
    const Pattern key("\\{([a-z][a-z_0-9]+)\\}");
    auto louder = [&](const Pattern::Match& match) { return "<" + match[1] + ">"; };
    CHECK(key.replaceAll("{ab} é {X} {c_1}!", louder) == "<ab> é {X} <c_1>!");
    // An empty pattern matches before each character and at the end. The count of 3 shows steps by
    // character, as é alone has two bytes.
    CHECK(Pattern("").findAll("aé").size() == 3);
    CHECK(Pattern("(?i)^\\p{L}+$").isFoundIn("Žofie"));
    CHECK_FALSE(Pattern("a").isFoundIn("\xff"));
    CHECK_THROWS_AS(Pattern("("), std::invalid_argument);
}

TEST_CASE("ids are random, checksums and web texts are those of everybody") {
    CHECK(Pattern("^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$")
              .isFoundIn(createUuid()));
    CHECK(createUuid() != createUuid());
    CHECK(sha256("abc") == "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    CHECK(escapeForWeb("a b+é&") == "a%20b%2B%C3%A9%26");
}

TEST_CASE("a second copy on a data folder finds it taken, and hands its link to the first") {
    TemporaryFolder folder;
    {
        OnlyCopy first(folder.path);
        REQUIRE_FALSE(first.isSecond());
        // An empty link is a call as well: the first copy gets "" for it, and nothing only once
        // both calls are taken. A second copy that ends doesn't free the folder.
        for (const std::string link : {"kelvaro://open?a=1", ""}) {
            const OnlyCopy second(folder.path);
            CHECK(second.isSecond());
            CHECK(second.callFirst(link));
        }
        CHECK(first.takeCall() == "kelvaro://open?a=1");
        CHECK(first.takeCall() == "");
        CHECK_FALSE(first.takeCall());
    }
    CHECK_FALSE(OnlyCopy(folder.path).isSecond());
}
