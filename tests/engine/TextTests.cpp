/*
 * Asks a TextLayout directly for its places, links, sizes and pages in the first cases, and in the
 * last two draws a Label within a scene and judges it by the pixels that come out. Each case makes
 * a Stage first. The direct cases mostly build their texts through layOut, which hangs the box
 * from y 0 downwards, so places in a text have negative y. The drawn cases must run frames between
 * a change and its check, since the picture is read from what was drawn last.
 */
#include "engine/text/Label.h"
#include "engine/ui/Box.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

// A width of 0 means no wrapping, a greater one wraps at that width. The change runs last, so it
// can overrule what is set here, as inOneLine does with wraps.
TextLayout layOut(const std::string& text, float width = 0,
                  const std::function<void(TextStyle&)>& change = {}) {
    TextStyle style{.text = text, .horizontal = HorizontalAlign::Left, .vertical = VerticalAlign::Top};
    style.wraps = width > 0;
    if (change) change(style);
    return TextLayout(style, {{0, -1000}, {width, 1000}});
}

}  // namespace

TEST_CASE("a text that is edited knows its places, in either direction of reading") {
    Stage stage;
    // "one two" fills places 0 to 6, the break is character 7, and "three" runs from 8 to the end
    // at 13. So 7 is still on the first line and 8 already on the second.
    const TextLayout text = layOut("one two\nthree");
    CHECK(text.lines().size() == 2);
    CHECK(text.caret(3).min.x > text.caret(1).min.x);
    CHECK(text.caret(8).min.y < text.caret(7).min.y);  // behind the break
    // A caret's middle must lead back to the same place, also at both sides of the break and at
    // the two ends.
    for (int place : {0, 2, 7, 8, 13}) CHECK(text.placeAt(text.caret(place).center()) == place);
    // From 2 to 10 the selection crosses the break, so it needs one rectangle on each line.
    CHECK(text.selection(2, 10).size() == 2);
    CHECK(text.lineStart(10) == 8);
    CHECK(text.lineEnd(2) == 7);
    // At either end of the text a step further stays where it is.
    CHECK(text.toTheLeft(0) == 0);
    CHECK(text.toTheRight(13) == 13);

    // The second letter of a Hebrew word stands left of the first.
    const TextLayout hebrew = layOut("שלום");
    // Places count bytes of UTF-8, two for each of these letters, so 2 is the place behind the
    // first letter. A step to the left therefore goes forward in the text.
    CHECK(hebrew.caret(2).min.x < hebrew.caret(0).min.x);
    CHECK(hebrew.toTheLeft(0) == 2);
    CHECK(hebrew.next(0) == 2);

    // Without a letter there must still be a caret with a height, and a point anywhere gives place
    // 0.
    const TextLayout empty = layOut("");
    CHECK(empty.caret(0).size.y > 0);
    CHECK(empty.placeAt({50, -50}) == 0);
}

TEST_CASE("mark-up is read where it is asked for, and a person's own words stay as they are") {
    Stage stage;
    const std::string markup =
        "<b>Sing</b> <link=\"w1\">a <color=red>red</color></link> 1 < 2 <size=200%>song</size>";
    // Indices count in the text without its tags: "a red" begins at 5 and has five characters, and
    // the "r" at 7 is the first with a colour. The lone "<" opens no tag and stays.
    const TextLayout rich = layOut(markup, 0, [](auto& style) { style.isRich = true; });
    CHECK(rich.text() == "Sing a red 1 < 2 song");
    REQUIRE(rich.links().size() == 1);
    CHECK(rich.links()[0].id == "w1");
    CHECK(rich.links()[0].firstCharacter == 5);
    CHECK(rich.links()[0].characterCount == 5);
    CHECK(rich.colors()[7] == Color{1, 0, 0, 1});
    CHECK_FALSE(rich.colors()[5]);
    const auto letters = rich.characters();
    CHECK(letters.back().box.size.y > 1.5f * letters[8].box.size.y);  // "g" and "e"

    // Without isRich the tags are ordinary letters. Bytes that aren't valid UTF-8, here one that
    // can't occur and one that lacks its second half, each become a replacement character.
    CHECK(layOut(markup).text() == markup);
    CHECK(layOut("Zo\xFF\xC3").text() == "Zo\uFFFD\uFFFD");
}

TEST_CASE("a text takes the size and the pages that its box asks for") {
    Stage stage;
    const std::string story =
        "Once there was a very small elephant who wanted to play the trumpet all day long.";
    auto fit = [](auto& style) { style.fitsBox = true, style.smallestSize = 10, style.largestSize = 200; };
    float last = 0;
    for (float width : {200.f, 600.f, 1500.f}) {
        const TextLayout text = layOut(story, width, fit);
        CHECK(text.size().x <= width * 1.002f);
        CHECK(text.size().y <= 1000 * 1.002f);
        // Strictly larger, so two of the widths can't both end at the same limit of 10 or 200.
        CHECK(text.fontSize() > last);
        last = text.fontSize();
    }
    // The longest word decides, not where it could be broken, down to the last hair's breadth.
    for (float width = 100; width < 200; width += 0.7f)
        for (const char* word : {"hippopotamus", "mouse"})
            CHECK_MESSAGE(layOut(word, width, fit).lines().size() == 1, word, " in ", width);
    for (const std::string word : {"umbrella", "mouse"}) {
        // Measured without wrapping, the word's own width comes back as the width to wrap at, so
        // rounding must not break a word that just fits. The next word then starts behind the
        // space, for "umbrella" at 8 + 1 = 9.
        const float width = layOut(word).size().x;
        CHECK(layOut(word, width).lines().size() == 1);
        CHECK(layOut(word + " hippopotamus", width).lines().at(1).firstCharacter == int(word.size()) + 1);
    }

    // Where wrapping is off, only a smaller font can keep the text within the width, and no letter
    // may be dropped for it.
    const auto inOneLine = [&](auto& style) { fit(style), style.wraps = false; };
    CHECK(layOut("Bartholomew Alexander", 80, inOneLine).size().x <= 80 * 1.002f);
    CHECK(layOut("Bart", 80, inOneLine).glyphs().size() == 4);

    // Pages count from 1, and 0 lays out the whole story.
    auto page = [&](int number) {
        TextStyle style{.text = story, .fontSize = 40, .page = number};
        return std::make_unique<TextLayout>(style, Rect{{0, 0}, {300, 130}});
    };
    const int count = page(1)->pageCount();
    CHECK(count > 2);
    std::size_t letters = 0;
    for (int number = 1; number <= count; ++number) {
        CHECK(page(number)->size().y <= 130);
        letters += page(number)->glyphs().size();
    }
    // A letter left out or shown twice at a page's edge would make the sum differ from the whole.
    CHECK(letters == page(0)->glyphs().size());
}

TEST_CASE("lines stand where the alignment says, and change sides where the text does") {
    Stage stage;
    // The box begins at x 100 and is 800 wide, so its middle is 500 and its right edge 900.
    auto left = [](const std::string& text, HorizontalAlign align, bool isRightToLeft, bool wraps) {
        TextStyle style{.text = text, .horizontal = align, .wraps = wraps, .isRightToLeft = isRightToLeft};
        return TextLayout(style, {{100, 0}, {800, 100}}).bounds();
    };
    for (bool wraps : {false, true}) {
        CAPTURE(wraps);
        CHECK(left("one", HorizontalAlign::Left, false, wraps).min.x == doctest::Approx(100));
        CHECK(left("one", HorizontalAlign::Center, false, wraps).center().x == doctest::Approx(500));
        CHECK(left("one", HorizontalAlign::Right, false, wraps).max().x == doctest::Approx(900));
        // In a text marked as right to left, Left means the side where reading begins, which is
        // the right edge. The mark is enough even for digits, and Hebrew letters are enough
        // without the mark.
        CHECK(left("שלום", HorizontalAlign::Left, true, wraps).max().x == doctest::Approx(900));
        CHECK(left("12", HorizontalAlign::Left, true, wraps).max().x == doctest::Approx(900));
        CHECK(left("שלום", HorizontalAlign::Right, true, wraps).min.x == doctest::Approx(100));
        CHECK(left("שלום", HorizontalAlign::Left, false, wraps).max().x == doctest::Approx(900));
    }
}

namespace {

// Black on white, so dark pixels can only come from the letters.
constexpr const char* oneLabel = R"([
    {"name": "Camera", "Camera": {"background": "#FFFFFF"}},
    {"name": "Canvas", "Canvas": {"referenceSize": [320, 180]}, "children": [
        {"name": "Words", "Box": {"size": [300, 100]}, "Label": {"text": "Sing it", "color": "#000000"}}]}])";

/// How many pixels are of that kind.
int countPixels(Stage& stage, const std::function<bool(const std::uint8_t*)>& isMeant) {
    const Bitmap picture = stage.engine.graphics.read();
    int count = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) count += isMeant(picture.at(x, y));
    return count;
}

// Green is tested too, because the white background is just as strong in red. isDark looks at red
// alone, so red letters don't count as dark.
bool isRed(const std::uint8_t* pixel) { return pixel[0] > 200 && pixel[1] < 80; }
bool isDark(const std::uint8_t* pixel) { return pixel[0] < 80; }

}  // namespace

TEST_CASE("letters can change their colour and be hidden one by one until the text changes") {
    Stage stage(oneLabel, 320, 180);
    stage.frames(2);
    auto& label = stage.the<Label>();
    const int dark = countPixels(stage, isDark);
    CHECK(dark > 50);
    CHECK(countPixels(stage, isRed) == 0);

    const Color red{1, 0, 0, 1};
    // What is set here lasts beyond the frame: it must survive the new font size below, and only a
    // new text resets it.
    for (auto& character : label.characters())
        if (character.isVisible) character.colors = CornerColors{red, red, red, red};
    label.characters()[0].isVisible = false;
    stage.frames(1);
    CHECK(countPixels(stage, isDark) == 0);
    const int withoutFirst = countPixels(stage, isRed);
    CHECK(withoutFirst > 50);
    label.fontSize *= 1.3f;  // the window has grown
    stage.frames(1);
    CHECK(countPixels(stage, isDark) == 0);
    // Growing by 1.3 both ways gives about 1.69 times the area, so 1.2 leaves room for blended
    // edges.
    CHECK(countPixels(stage, isRed) > 1.2 * withoutFirst);
    CHECK_FALSE(label.characters()[0].isVisible);
    label.fontSize /= 1.3f;
    label.characters()[0].isVisible = true;
    stage.frames(1);
    CHECK(countPixels(stage, isRed) > withoutFirst);

    // One more letter than before, again in the label's own black, must give more dark pixels than
    // at the start.
    label.setText("Sing it!");
    stage.frames(1);
    CHECK(countPixels(stage, isRed) == 0);
    CHECK(countPixels(stage, isDark) > dark);
}

TEST_CASE("letters at rest are as sharp between two pixels as on one") {
    Stage stage(oneLabel, 320, 180);
    stage.frames(3);
    const auto onPixel = stage.engine.graphics.read().pixels;
    // A shift by parts of a pixel must leave the picture the same byte for byte once the label has
    // stood still for some frames.
    stage.the<Label>().box().position = {0.3f, -0.4f};
    stage.frames(3);
    CHECK(stage.engine.graphics.read().pixels == onPixel);
}
