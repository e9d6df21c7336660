/*
 * Checks the shipped words, quizzes, sentences, recordings and courses against rules that loading
 * alone doesn't enforce, and then how speech banks and faulty files behave. The tests of shipped
 * content get it through shipped(), which walks a folder of the assets and fails if it finds
 * nothing. Those of faulty files write small JSON files to a temporary folder and load them with
 * Assets of their own. The helpers between the tests turn sentences and titles of recordings into
 * plain forms that can be compared.
 */
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include <doctest/doctest.h>

#include "courses/content/KelvaroCourseList.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundFile.h"
#include "engine/core/Log.h"
#include "engine/text/Characters.h"
#include "shared/Speech.h"
#include "tests/Sound.h"
#include "tests/Stage.h"
#include "wordgames/content/KelvaroCourseInfoSO.h"
#include "wordgames/content/KelvaroReadingLevel.h"

using namespace engine;
using namespace Kelvaro;
namespace fs = std::filesystem;

namespace {

/// All content of that class in the files below a folder.
template <class T>
std::vector<T*> shipped(const std::string& folder) {
    std::vector<T*> found;
    for (const auto& file : fs::recursive_directory_iterator(assets().folder() / folder))
        if (file.path().extension() == ".json")
            if (T* content = assets().content<T>(file.path().lexically_relative(assets().folder())))
                found.push_back(content);
    // Without this a wrong folder name would let a test pass, as its loop would have nothing to
    // check.
    REQUIRE_FALSE(found.empty());
    return found;
}

}  // namespace

// What a teacher who extends the word sets would get wrong.
TEST_CASE("every word can be heard, every word to spell fits and has a picture, and no round is ambiguous") {
    Stage stage;
    for (const GameplayObjects* set : shipped<GameplayObjects>("words")) {
        CAPTURE(set->path());
        for (const GameplayObject& word : set->objects) {
            CAPTURE(word.word);
            // Stops the test here if there is no clip, since the next line dereferences it.
            REQUIRE(word.readName);
            CHECK(word.readName->length() > 0.15);
            // Sets without category pairs are the ones to spell from. The inner brackets are
            // needed because doctest can't take an expression with && apart.
            if (set->catagoryObjects.empty()) CHECK((word.displayImage && word.word.size() <= 9));
        }
        REQUIRE(set->catagoryObjects.size() == set->catagory2Objects.size());
        // Every three entries make a round. The loop below relies on this when it reaches three
        // entries ahead in both columns.
        REQUIRE(set->catagoryObjects.size() % 3 == 0);
        for (std::size_t first = 0; first < set->catagoryObjects.size(); first += 3) {
            std::set<std::string> round;
            for (const auto* column : {&set->catagoryObjects, &set->catagory2Objects})
                round.insert(column->begin() + long(first), column->begin() + long(first) + 3);
            // The set drops duplicates, so six entries mean that no item occurs twice in a round.
            // With "b", "b" and "c" in the first column at most five would be left.
            CHECK(round.size() == 6);
            for (const std::string& word : round) CHECK(set->find(word));
        }
    }
}

/// The sound of each of these lies in the letter's name, and no other sound is written with it at a word's
/// beginning: "see" for a cat and "ell" for an owl would mislead.
TEST_CASE("a word goes with the letter that a beginner hears") {
    Stage stage;
    for (const GameplayObjects* set : shipped<GameplayObjects>("words"))
        for (std::size_t i = 0; i < set->catagoryNames.size(); ++i) {
            // Only the first of the three names in a round tells its heading: for i = 5 that is
            // the name at 3.
            if (set->catagoryNames[i - i % 3] != "Letters") continue;
            const std::string &letter = set->catagoryObjects.at(i), &word = set->catagory2Objects.at(i);
            CAPTURE(word);
            CHECK(word.starts_with(letter));
            // Vowels are left out, and so are c, g, h, q, w, x and y.
            CHECK(std::string("bdfjklmnprstvz").find(letter) != std::string::npos);
            // "ship" begins with the letter s, but not with its sound.
            for (const char* digraph : {"kn", "ph", "sh", "th", "wr"}) CHECK_FALSE(word.starts_with(digraph));
        }
}

TEST_CASE("a question has one right answer, and a sentence one beginning") {
    Stage stage;
    for (const QuizDataSO* quiz : shipped<QuizDataSO>("words"))
        for (std::size_t i = 0; i < quiz->questions.size(); ++i) {
            CAPTURE(quiz->questions[i]);
            // Equal answers collapse in the set, so a wrong answer that repeats the right one
            // makes it too small. A list shorter than the questions makes at() throw, which fails
            // the test as well.
            std::set<std::string> answers{quiz->correctAnswer.at(i), quiz->wrongAnswer.at(i)};
            if (quiz->hardMode) answers.insert({quiz->wrongAnswer2.at(i), quiz->wrongAnswer3.at(i)});
            CHECK(answers.size() == (quiz->hardMode ? 4 : 2));
        }
    for (const SentenceDataSO* sentences : shipped<SentenceDataSO>("words"))
        for (const std::string& sentence : sentences->sentence) {
            CAPTURE(sentence);
            const std::string opening = sentence.substr(0, 1), rest = sentence.substr(1);
            CHECK(lowerCase(opening) != opening);
            CHECK(lowerCase(rest) == rest);
        }
}

namespace {

std::vector<std::string> wordsIn(const std::string& text) {
    // Splits at blanks only. A sign stays on its word, so "ball." would be unknown to ordersOf.
    std::istringstream in(lowerCase(text));
    return {std::istream_iterator<std::string>(in), {}};
}

/// In how many orders its words make sense to the ear, which hears neither capital nor full stop.
int ordersOf(const std::string& sentence) {
    // Each word stands for the letter of its kind, so a sentence becomes a short string that a
    // regular expression can judge: "the sun is hot" is "atqh".
    static const std::map<char, std::string> kinds{
        {'a', "a an his my our the"},
        {'i', "i we"},
        {'m', "me"},
        {'w', "alien cat crab dog duck fish owl robot seal shark"},  // who can do something
        {'t', "apple ball boat cap comet drum earth flag moon planet rock rocket sea shell ship star sun"},
        {'h', "big blue hot red yellow"},
        {'l', "feels looks"},
        {'v', "asks barks climbs digs feed hugs love loves made plays sails see sits stares waves zooms"},
        {'f', "after at for with"},
        {'p', "in on past up"},  // a place may come first: "On a rock sits a crab"
        {'q', "can has is"},     // and these open a question
    };
    // Noun phrases: "who" can act, "any" may also be a thing, and "whom" takes "me" where the
    // others take "I". Any number of adjectives may stand between article and noun. "rest" is what
    // can follow "can", "has" or "is".
    static const std::string any = "(i|ah*[wt])", who = "(i|ah*w)", whom = "(m|ah*[wt])",
                             rest = "(h|p|v|v?" + whom + "|v?p" + whom + ")";
    // The alternatives are, in order: someone acts, something looks or feels some way, something
    // moves to a place, a place comes first, a statement with "can", "has" or "is", and a question
    // with one of these.
    static const std::regex sense(who + "[lv]f?" + whom + "?|" + any + "lh|" + any + "vp" + whom + "|p" +
                                  whom + "(v" + any + "|" + any + "v)|" + any + "q" + rest + "|q" + any +
                                  rest);
    // Turns the table round, from word to letter. A word listed under two kinds would keep only
    // the later one.
    std::map<std::string, char> kindOf;
    for (const auto& [kind, words] : kinds)
        for (const std::string& word : wordsIn(words)) kindOf[word] = kind;

    std::vector<std::string> words = wordsIn(sentence);
    // An unknown word would get a null character as its kind and match nowhere, which would lower
    // the count without a word about the cause.
    for (const std::string& word : words) REQUIRE_MESSAGE(kindOf.contains(word), "add to its kind: ", word);
    // Permutations are stepped through in ascending order, so only a sorted start reaches them
    // all. Equal words aren't swapped with each other, and an order that sounds the same counts
    // once.
    std::ranges::sort(words);
    int orders = 0;
    do {
        std::string order;
        for (const std::string& word : words) order += kindOf[word];
        // The whole string has to match. Of the 24 orders of "the sun is hot" two do: "atqh" and,
        // as a question, "qath".
        orders += std::regex_match(order, sense);
    } while (std::ranges::next_permutation(words).found);
    return orders;
}

}  // namespace

TEST_CASE("the words of a sentence make sense in one order only") {
    Stage stage;
    for (const char* misleading :
         {"The seal has a ball", "The dog digs for a shell", "A crab sits on the rock",
          "A comet zooms past the sun", "The sun is hot", "I can see a star"})
        CHECK_MESSAGE(ordersOf(misleading) > 1, misleading);
    // Exactly one is asked for, so a sentence that the grammar doesn't cover fails too, with 0.
    for (const SentenceDataSO* sentences : shipped<SentenceDataSO>("words"))
        for (const std::string& sentence : sentences->sentence)
            CHECK_MESSAGE(ordersOf(sentence) == 1, sentence);
}

namespace {

/// What is heard in a recording that `tools/speech.py` has made: its title tells that, after its pace, and
/// with what is only said along in braces, as "0.7 {Say it:} owl!". Empty for a person's own.
std::string wordsOf(const AudioClip& clip) {
    const std::string title = SoundFile(*assets().find(clip.path())).title();
    // Only a title that begins with a number and a blank is taken for a made one.
    if (!std::regex_search(title, std::regex("^[0-9.]+ "))) return "";
    // Drops the pace and everything in braces, which leaves "owl!" of the example above.
    return std::regex_replace(title, std::regex("^\\S+ |\\{[^}]*\\} ?"), "");
}

/// Without signs and capitals.
std::string soundOf(const std::string& text) {
    // Each run of other characters becomes a single blank: "It's hot!" gives "it s hot ".
    return std::regex_replace(lowerCase(text), std::regex("[^a-z0-9]+"), " ");
}

}  // namespace

TEST_CASE("questions, answers and sentences are read aloud as they are written") {
    Stage stage;
    const auto isSpoken = [](const QuizDataSoundsSO& bank, const std::string& name, const std::string& text) {
        const auto clip = bank.findAudioClip(bank.fileName + name);
        CAPTURE(bank.path());
        CAPTURE(text);
        REQUIRE(clip);
        const std::string words = wordsOf(*clip);
        // The full stop added to both sides makes both end in one blank, whether or not they had a
        // sign: "owl!" and "owl" both become "owl ". Where the title tells no words, it is enough
        // that the clip exists.
        if (!words.empty()) CHECK(soundOf(words + ".") == soundOf(text + "."));
    };
    for (const auto* level : shipped<KelvaroReadingLevel>("courses")) {
        if (!level || !level->quizDataSoundsSO) continue;
        const QuizDataSoundsSO& bank = *level->quizDataSoundsSO;
        if (const auto& quiz = level->quizDataSO)
            for (std::size_t i = 0; i < quiz->questions.size(); ++i) {
                // Clips count from 1. The first question is "_1", with "_1a" for the right answer
                // and "_1b" for the wrong one. In story mode "_1" is the story and the question
                // moves to "_1q".
                const std::string number = fmt::format("_{}", i + 1);
                if (quiz->storyMode) isSpoken(bank, number, quiz->story.at(i));
                isSpoken(bank, number + (quiz->storyMode ? "q" : ""), quiz->questions[i]);
                isSpoken(bank, number + "a", quiz->correctAnswer.at(i));
                isSpoken(bank, number + "b", quiz->wrongAnswer.at(i));
            }
        if (const auto& sentences = level->sentenceDataSO)
            for (std::size_t i = 0; i < sentences->sentence.size(); ++i)
                isSpoken(bank, std::to_string(i + 1), sentences->sentence[i]);
    }
}

TEST_CASE("a word that nobody has recorded is read by the app's own voice once it is to be heard") {
    Stage stage(R"([{"name": "mascot", "AudioSource": {}}])");
    auto& voice = stage.the<AudioSource>();
    voice.clip = spokenWord("zeno");
    // Asking for a spoken word doesn't make its sound yet; playing it does.
    CHECK_FALSE(voice.clip->isReady());
    for (int i = 0; i < 2; ++i) {  // as by a double tap
        voice.play();
        stage.frames(1);
    }
    // Waits in small steps for the voice, at most 500 * 0.01 = 5 seconds.
    for (int i = 0; i < 500 && !voice.clip->isReady(); ++i) stage.seconds(0.01);
    stage.seconds(0.2);
    CHECK(voice.isPlaying());
    CHECK(Sound(0.1).decibels() > -40);
    // Had the second tap started the word over and over, it would still be heard now.
    stage.seconds(1);
    CHECK_FALSE(voice.isPlaying());
    // A different word, so that its sound isn't there yet when the stage is torn down.
    voice.clip = spokenWord("zena");
    voice.play();  // and the app ends at once
}

TEST_CASE("a course's info leads to the course, whose levels open scenes that are there") {
    Stage stage;
    for (const KelvaroCourseInfoSO* info : shipped<KelvaroCourseInfoSO>("CourseInfo")) {
        const KelvaroCourseSO* course = info->course();
        REQUIRE(course);
        CHECK(course->iD() == info->name());
        // Holds in both directions: a level that gives stars names a scene, and one that gives
        // none names no scene.
        for (const auto& level : course->levels) CHECK(level->scene.empty() != level->givesStars());
    }
}

TEST_CASE("a speech bank prefers the name without blanks, and the first clip of a name") {
    Stage stage;
    QuizDataSoundsSO bank;
    // Both spellings of "cat dog" and two clips called "owl" are there on purpose. The checks
    // compare pointers, so they can tell the two owls apart.
    for (const char* name : {"cat dog", "catdog", "ice cream", "owl", "owl"})
        bank.audio.push_back(std::make_shared<AudioClip>(name, 1, 44100, std::vector<float>(1)));
    CHECK(bank.findAudioClip("cat dog") == bank.audio[1]);
    CHECK(bank.findAudioClip("ice cream") == bank.audio[2]);
    CHECK(bank.findAudioClip("owl") == bank.audio[3]);
    // Capitals matter in the search. A miss gives null and leaves a line in the log.
    CHECK_FALSE(bank.findAudioClip("Owl"));
    CHECK(takeLogLines().back().text == "Did not find audioclip: Owl");
}

TEST_CASE("a slip in a level leaves the others of its course, and one in a course the other courses") {
    const TemporaryFolder folder;
    // The stream is a temporary that closes at the end of the statement, so each file is complete
    // before it is loaded.
    const auto write = [&](const char* file, const char* text) { std::ofstream(folder.path / file) << text; };
    write("list.json", R"({"KelvaroCourseList": {"courses": ["a.json", "b.json"]}})");
    write("a.json", "{\"KelvaroCourseSO\": {\n\"title\" \"A\"}}");
    write("b.json", R"({"KelvaroCourseSO": {"title": "B", "levels": ["1.json", "2.json"]}})");
    write("1.json", "{\"KelvaroLevelSO\": {\n\"scene\" \"Map\"}}");
    write("2.json", R"({"KelvaroLevelSO": {"scene": "Map"}})");
    Assets own(folder.path);
    const auto& courses = own.content<KelvaroCourseList>("list.json")->courses;
    // The faulty course keeps its place in the list and carries the message, so the numbers of the
    // others don't shift.
    CHECK(courses.at(0)->fault.starts_with("a.json: line 2"));
    CHECK(courses.at(1)->title == "B");
    CHECK(courses[1]->levels.at(0)->fault.starts_with("1.json: line 2"));
    CHECK(courses[1]->levels.at(1)->scene == "Map");
}

TEST_CASE("a slip in a word file spoils only the level that plays it, which can name file and line") {
    const auto faultOf = [](const std::string& secondWord) {
        TemporaryFolder folder;
        std::ofstream(folder.path / "level.json")
            << R"({"KelvaroReadingLevel": {"spellingObjects": "set.json"}})";
        std::ofstream(folder.path / "set.json") << "{\"GameplayObjects\": {\"objects\": [\n"
                                                << "{\"word\": \"cafe\u0301\"},\n"
                                                << secondWord << "\n]}}";
        // The file exists but holds no picture, which must give another message than a missing
        // file.
        std::ofstream(folder.path / "cat.webp") << "RIFF";
        Assets own(folder.path);
        const auto& level = *own.content<KelvaroReadingLevel>("level.json");
        if (level.contentFault().empty()) CHECK(level.spellingObjects->objects.at(0).word == "caf\u00e9");
        return level.contentFault();
    };
    CHECK(faultOf(R"({"word": "cat"})") == "");
    CHECK(faultOf(R"({"word": "cat",, })").starts_with("set.json: line 3: "));
    CHECK(faultOf(R"({"word": "cat", "displayImage": "cat.webp"})")
              .ends_with("of a kind that can't be read here"));
    const std::string missing = faultOf(R"({"word": "cat", "displayImage": "cat.svg"})");
    CHECK(missing.starts_with("set.json: line 3: "));
    CHECK(missing.ends_with("there is no file cat.svg"));
}
