#include "engine/text/Label.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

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
    const TextLayout text = layOut("one two\nthree");
    CHECK(text.lines().size() == 2);
    CHECK(text.caret(3).min.x > text.caret(1).min.x);
    CHECK(text.caret(8).min.y < text.caret(7).min.y);  // behind the break
    for (int place : {0, 2, 7, 8, 13}) CHECK(text.placeAt(text.caret(place).center()) == place);
    CHECK(text.selection(2, 10).size() == 2);
    CHECK(text.nextWord(0) == 3);
    CHECK(text.previousWord(7) == 4);
    CHECK(text.lineStart(10) == 8);
    CHECK(text.lineEnd(2) == 7);
    CHECK(text.toTheLeft(0) == 0);
    CHECK(text.toTheRight(13) == 13);

    // The second letter of a Hebrew word stands left of the first.
    const TextLayout hebrew = layOut("שלום");
    CHECK(hebrew.caret(2).min.x < hebrew.caret(0).min.x);
    CHECK(hebrew.toTheLeft(0) == 2);
    CHECK(hebrew.next(0) == 2);

    const TextLayout empty = layOut("");
    CHECK(empty.caret(0).size.y > 0);
    CHECK(empty.placeAt({50, -50}) == 0);
}
