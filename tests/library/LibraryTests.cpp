/*
 * Plays through the quieter rooms of the app: the dictionary's words, the library with its
 * read-aloud books, the stories with gaps and the painting sheet, and at the end the scaling of a
 * background. Most tests open a scene, act by taps or direct calls, let some time pass and then
 * look at the components. The painting tests also follow the picture to the disk, where pending
 * writes are mostly finished before it is loaded again. Painted places are checked in pixels of a
 * 1920 by 1080 sheet, whatever the size of the window.
 */
#include "engine/graphics/SpriteRenderer.h"
#include "engine/ui/Grid.h"
#include "engine/ui/painting/PaintSurface.h"
#include "shared/BackgroundMusic.h"
#include "shared/PaintingFile.h"
#include "shared/Speech.h"
#include "spare/ScaleImage.h"
#include "tests/app/Shell.h"
#include "wordgames/dictionary/CourseWords.h"
#include "wordgames/library/ReadingLibrary.h"
#include "wordgames/painting/BrushSettings.h"
#include "wordgames/story/CharacterStoryManager.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE_FIXTURE(Shell,
                  "each course has its words in the dictionary, sorted and spoken, and a line drawing") {
    REQUIRE(coursesWithWords().size() >= 4);
    for (const std::string& id : coursesWithWords()) {
        CAPTURE(id);
        const auto words = picturedWordsOf(id);
        CHECK(words.size() >= 12);
        // Looks for a neighbour that is greater or equal, so finding none proves two things at
        // once: the words are sorted, and none is there twice.
        CHECK(std::ranges::adjacent_find(words, std::greater_equal(), &GameplayObject::word) == words.end());
        for (const GameplayObject& word : words) {
            CAPTURE(word.word);
            CHECK(word.readName);
            // An elephant may stand for "big", and a pear rhymes with a bear, but only in their games.
            std::string picture = word.displayImage->name();
            std::ranges::replace(picture, '-', ' ');
            // The picture's name may go on after the word, and its hyphens count as spaces.
            CHECK(picture.starts_with(word.word));
        }
        CHECK(std::ranges::count(words, id == "Food" ? "bear" : "fruit", &GameplayObject::word) == 0);
        CHECK_MESSAGE(loadLineDrawing(id), "run tools/coloring.py");
    }
}

TEST_CASE_FIXTURE(Shell, "a dock fits its children into square cells") {
    auto& dock = add(R"({"Box": {"size": [1000, 600]}, "Grid": {}, "DockManager": {},
                         "children": [{}, {}, {}, {}, {}, {}, {}]})");
    dock.get<Box>()->setSize({1000, 600});
    dock.send("resizeItemsInDock");
    CHECK(dock.get<Grid>()->columns == 5);
    CHECK(dock.get<Grid>()->cellSize == Vec2(145));
}

TEST_CASE_FIXTURE(Shell, "pages and letters of a book stay within their bounds") {
    play.open("Library");
    auto& library = *world().find<ReadingLibrary>();
    library.ReadBookNr(0);
    library.changePageNr(1);
    library.changePageNr(-5);
    // The page is held at the first one, not at 2 - 5, and further down at the last.
    CHECK(library.currentPageNr == 1);
    library.changePageNr(50);
    CHECK(library.bookContent->pagesNr->text == "7/7");
    library.changeFontMinSize(100);
    CHECK(library.pageFontSize == 60);
    // Larger letters can change the number of pages, but the reader has to stay in the same
    // passage, here the last.
    CHECK(library.bookContent->pageText->text == library.books[0]->passages.back().text);
    library.changeFontMinSize(-100);
    CHECK(library.pageFontSize == 20);
}

TEST_CASE_FIXTURE(Shell, "each passage of each book has its picture") {
    play.open("Library");
    auto& library = *world().find<ReadingLibrary>();
    for (int number = 0; number < std::ssize(library.books); ++number) {
        library.ReadBookNr(number);
        std::set<SceneObject*> shown;
        for (int page = 1; page <= library.bookContent->pageCount(); ++page) {
            // changePageNr takes a step and not a page, hence the difference; for the first page
            // it is 0.
            library.changePageNr(page - library.currentPageNr);
            const auto figures = library.bookContent->window->getAll<Button>();
            REQUIRE(!figures.empty());
            shown.insert(figures.front()->object().parent());
        }
        // Pages of one passage share a parent and count once in the set. Two passages with the
        // same picture would make it too small.
        CHECK(shown.size() == library.books[number]->passages.size());
    }
}

TEST_CASE_FIXTURE(Shell, "a reading turns the pages, skips, and keeps the music silent meanwhile") {
    play.open("Library");
    auto& library = *world().find<ReadingLibrary>();
    // A reference, so each check below sees the present volume, while usual keeps the one from
    // before the reading.
    const float& volume = BackgroundMusic::find()->audioSource->volume;
    const float usual = volume;
    library.ReadBookNr(1);
    library.playBook();
    // A second start must neither stop the reading nor take the silence for the usual volume, or
    // closing the book would leave the music at 0.
    library.playBook();
    CHECK(volume == 0);
    seconds(library.books[1]->passages[1].readFrom + 0.5);
    CHECK(library.currentPageNr == 2);
    library.rewindAudioBook();
    seconds(0.5);
    CHECK(library.currentPageNr == 1);

    library.changePageNr(50);
    seconds(0.5);
    // There is no passage after the last, so skipping ahead goes to the beginning of that one and
    // the page stays.
    library.fastForwardAudioBook();
    CHECK(library.reader->time() ==
          doctest::Approx(library.books[1]->passages.back().readFrom).epsilon(0.05));
    CHECK(library.currentPageNr == 7);
    library.CloseBook();
    CHECK(volume == usual);
    CHECK_FALSE(library.reader->isPlaying());
}

TEST_CASE_FIXTURE(Shell, "a book in large letters shows each of its pages while it is read") {
    play.open("Library");
    auto& library = *world().find<ReadingLibrary>();
    library.ReadBookNr(0);
    library.changeFontMinSize(100);
    // With one page to a passage the rest would prove nothing about pages within a passage.
    REQUIRE(library.bookContent->pageCount() > std::ssize(library.books[0]->passages));
    library.playBook();
    std::vector<int> shown;
    for (double time = 0; time < library.reader->length(); time += 0.5) {
        // Jumps through the recording by half seconds, each time with a moment for the page to
        // follow. Only changes are noted, so a skipped page makes the list too short and a page
        // shown again makes it too long.
        library.reader->setTime(time);
        seconds(0.05);
        if (shown.empty() || shown.back() != library.currentPageNr) shown.push_back(library.currentPageNr);
    }
    CHECK(std::ssize(shown) == library.bookContent->pageCount());
}

TEST_CASE("a story's gaps are filled once, and those without an answer stay") {
    // The name's filling looks like a gap itself and must stay as it is, or "{food}" would turn
    // into jam. A gap without an answer and a brace that is never closed are left alone.
    CHECK(filledStory("{name} and {name} eat {food} {when}. {", {{"name", "{food}"}, {"food", "jam"}}) ==
          "{food} and {food} eat jam {when}. {");
}

TEST_CASE_FIXTURE(Shell, "every piece of every story has its sound, and every gap its question") {
    for (const auto& file : std::filesystem::directory_iterator(assets().folder() / "stories")) {
        const auto& story =
            *assets().content<CharacterStoryDataSO>("stories/" + file.path().filename().string());
        GapFillings fillings{{"name", "cat"}};
        std::vector<std::string> texts{story.story};
        for (const auto& question : story.questions) {
            // Only types that some question asks for are filled, so a gap without a question keeps
            // its brace and fails the check below.
            fillings[question.questionType] = "cat";
            // "What does Bo give a snail?" would be about any snail, not the one that Bo has met.
            CHECK(filledStory(question.question, {{"name", "Bo"}}).find('{') == std::string::npos);
            texts.push_back(question.question);
            texts.insert(texts.end(), question.answers.begin(), question.answers.end());
        }
        for (const std::string& text : texts)
            for (const std::string& piece : storyPieces(text, fillings)) {
                CHECK(piece.find('{') == piece.npos);
                // Pieces of mere punctuation need no sound. The character is unsigned because
                // isalnum is undefined for negative values, which the bytes of é can be.
                const bool hasWords =
                    std::ranges::any_of(piece, [](unsigned char c) { return std::isalnum(c); });
                CHECK_MESSAGE((!hasWords || recordingOf("stories", piece)), piece);
            }
    }
}

TEST_CASE_FIXTURE(Shell,
                  "characters go round, a name needs two letters, and a story keeps a type's first answer") {
    play.open("CharacterStory");
    auto& manager = CharacterStoryManager::Instance();
    play.tap("picnic");
    manager.characterSelectLeft();
    CHECK(manager.characterImage == manager.selectableCharacters.back());
    // Three characters and four bytes, but only one letter, so the name view has to stay.
    manager.nameField->text = " É ";
    manager.continueToQuestionView();
    CHECK(manager.characterNameView->isActive());

    manager.characterStoryData->story = "{name} has {pet}.";
    // Both questions ask for the same type. The first answer fills the second question and the
    // story, although selections holds the latest one, "a dog".
    manager.characterStoryData->questions = {{"?", "pet", {"a cat"}}, {"Not {pet}?", "pet", {"a dog"}}};
    manager.nameField->text = "Bo";
    manager.continueToQuestionView();
    manager.viewportContent->getBelow<SelectCell>()->Select();
    CHECK(manager.questionTextDisplay->text == "Not a cat?");
    manager.viewportContent->getBelow<SelectCell>()->Select();
    CHECK(manager.fullTextDisplay->text == "Bo has a cat.");
    play.wait(0.55);                                                    // a fanfare comes first
    CHECK(manager.narrator->get<AudioSource>()->clip->name() == "Bo");  // a name that nobody has recorded
    CHECK(manager.selections["pet"] == "a dog");
}

TEST_CASE_FIXTURE(Shell, "a double tap answers no question that the child hasn't seen") {
    play.open("CharacterStory");
    play.tap("picnic");
    play.wait(1);
    play.tap("continue");
    play.wait(1);
    const auto& manager = CharacterStoryManager::Instance();
    // The name of a place and not of a button, so the second tap falls on the same spot whatever
    // has come to lie there.
    const std::string answer = play.placeName(play.placeOf("answers").center() + Vec2(20, 0));
    for (int taps = 0; taps < 2; ++taps) play.tap(answer);
    CHECK(manager.currentQuestionIndex == 1);
    // After half a second the new question counts as seen, and the same tap answers it.
    play.wait(0.5);
    play.tap(answer);
    CHECK(manager.currentQuestionIndex == 2);
}

TEST_CASE_FIXTURE(Shell, "who taps the name and can't write goes on with the one that was suggested") {
    play.open("CharacterStory");
    play.tap("picnic");
    play.tap("name/Field");
    CHECK(CharacterStoryManager::Instance().nameField->text.empty());
    play.tap("continue");
    CHECK(CharacterStoryManager::Instance().characterName == "Cat");
}

TEST_CASE_FIXTURE(Shell, "a stroke has no gaps however fast it is, and undo takes it back exactly") {
    play.open("Painting");
    auto& tools = *world().find<BrushSettings>();
    // The hold begins in the middle of the sheet and goes on to both points, all without lifting,
    // so it has to be one step for undo.
    const auto stroke = [&](Vec2 from, Vec2 to) {
        play.hold(1, "sheet");
        for (const Vec2 point : {from, to}) {
            input().feed(PointerMoved{0, point});
            seconds(0.02);
        }
        play.release(1);
    };
    // Undo on an untouched sheet and sizes outside the range must change nothing; the brush stays
    // at its small size.
    tools.OnUndo();
    tools.ChangeBrushSize(0);
    tools.ChangeBrushSize(4);
    CHECK(tools.surface->brush.size == tools.brushSizeS);
    stroke({20, 60}, {130, 60});
    int painted = 0;
    const Bitmap paint = tools.surface->paint();
    // The window is 160 wide, so one of its pixels is 12 of the sheet. The stroke from 20 to 130
    // covers 240 to 1560, and its height of 60 from below is 30 from above, row 360. All 1300
    // columns checked lie within it.
    for (int x = 250; x < 1550; ++x) painted += paint.colorAt(x, 360).text() == tools.colors[0].text();
    CHECK(painted == 1300);

    tools.ActivateEraser();
    stroke({60, 20}, {60, 80});
    // The inner brackets hand doctest a plain bool instead of two whole lists of pixels.
    CHECK((tools.surface->paint().pixels != paint.pixels));
    tools.OnUndo();
    CHECK((tools.surface->paint().pixels == paint.pixels));
    tools.OnUndo();
    CHECK(tools.surface->isBlank());
}

TEST_CASE_FIXTURE(Shell,
                  "a painting is kept for its player alone, without the tools, until a blank sheet is") {
    user().play({.userId = "mum", .isFamily = true, .playerId = "ida"});
    game().visit(LevelVisit::onMapOf(course("Listening")));  // has no drawing to colour in
    const std::string& title = game().kelvaroCourse->title;
    // Writes have to be finished between the tap on keep and the loading, or an older state could
    // be found.
    const auto keepPainting = [&](std::initializer_list<const char*> taps) {
        play.open("Painting");
        for (const char* thing : taps) {
            play.tap(thing);
            play.wait(2);  // long enough for what is there to be kept
        }
        play.tap("keep");
        files().finishWrites();
        return loadPainting(title, "ida");
    };
    const auto kept = keepPainting({"sheet"});
    REQUIRE(kept);
    const Bitmap pixels = kept->pixels(160, 90);
    CHECK(pixels.colorAt(80, 45).text() == "#F2475A");
    CHECK(pixels.colorAt(8, 82).text() == "#FFFFFF");  // beneath the undo button
    CHECK_FALSE(loadPainting(title, "bo"));
    CHECK(keepPainting({"newSheet", "yes", "undo"}));
    // After the new sheet only the dab is undone, so a blank sheet is kept and that removes the
    // painting. In the line above, undo brought back the old sheet itself, and the painting
    // stayed.
    CHECK_FALSE(keepPainting({"newSheet", "yes", "color5", "sheet", "undo"}));
    CHECK_FALSE(keepPainting({}));
}

TEST_CASE_FIXTURE(Shell, "who undoes all that they have painted leaves the painting just as it was") {
    user().play({.userId = "mum", .isFamily = true, .playerId = "ida"});
    game().visit(LevelVisit::onMapOf(course("Listening")));
    const auto visit = [&](std::initializer_list<const char*> taps) {
        play.open("Painting");
        for (const char* thing : taps) {
            play.tap(thing);
            play.wait(2);
        }
        play.tap("home");
        // Compares the file as it is on the disk, so even painting the same picture again into
        // other bytes would be noticed.
        return files().read(paintingFile(game().kelvaroCourse->title, "ida"));
    };
    const auto painting = visit({"sheet"});
    REQUIRE(painting);
    // The dab belongs to an earlier visit, so there is nothing to undo. The next line has one undo
    // too many for the same reason.
    CHECK(visit({"undo"}) == painting);
    CHECK(visit({"color3", "sheet", "undo", "undo"}) == painting);
    CHECK(visit({"newSheet", "yes", "undo"}) == painting);
    CHECK(visit({"newSheet", "no"}) == painting);
}

TEST_CASE_FIXTURE(
    Shell,
    "the lines of a sheet to colour never become paint, and who rubs all paint out has the landscape") {
    user().play({.userId = "mum", .isFamily = true, .playerId = "ida"});
    game().visit(LevelVisit::onMapOf(course("Animals")));
    const std::string& title = game().kelvaroCourse->title;
    // The surface belongs to the scene just opened, so the reference is good only until the sheet
    // is opened again.
    const auto openSheet = [&]() -> PaintSurface& {
        play.open("Painting");
        return *world().find<BrushSettings>()->surface;
    };
    const auto keepSheet = [&] {
        play.tap("keep");
        files().finishWrites();
        return loadPainting(title, "ida");
    };
    const std::string sky = play.placeName(Vec2(0.4f, 0.88f) * graphics().screenSize());
    PaintSurface& sheet = openSheet();
    play.tap(sky);
    const auto paint = sheet.paint().pixels;
    const auto kept = keepSheet();
    REQUIRE(kept);

    // As it is after many visits to an app that kept the lines in the paint.
    Bitmap older = kept->pixels(1920, 1080);
    const Bitmap lines = loadLineDrawing("Animals")->pixels(1920, 1080);
    // Four bytes make a pixel, the last being its opacity. Wherever the drawing has any line, the
    // paint below is made dark, and its opacity is left alone.
    for (std::size_t i = 0; i < lines.pixels.size(); i += 4)
        if (lines.pixels[i + 3] > 0) std::fill_n(&older.pixels[i], 3, 60);
    const auto png = encodePng(older);
    const std::string file(png.begin(), png.end());
    REQUIRE(files().write(paintingFile(title, "ida"), file));
    // Opening has to take the lines out again, down to the very same bytes as before.
    CHECK((openSheet().paint().pixels == paint));

    SUBCASE("with the sponge") {
        play.tap("eraser");
        play.tap("size3");
        play.tap(sky);
        CHECK_FALSE(keepSheet());
    }
    SUBCASE("long ago") {
        // Now everything between the lines is white, so the file holds lines and no paint. Just
        // opening and leaving must then remove it.
        for (std::size_t i = 0; i < lines.pixels.size(); i += 4)
            if (lines.pixels[i + 3] == 0) std::fill_n(&older.pixels[i], 3, 255);
        const auto blank = encodePng(older);
        REQUIRE(files().write(paintingFile(title, "ida"), std::string(blank.begin(), blank.end())));
        openSheet();
        play.tap("home");
        CHECK_FALSE(loadPainting(title, "ida"));
    }
}

TEST_CASE_FIXTURE(Shell, "each finger's line is a step of its own, and can be had back from the bin") {
    play.open("Painting");
    PaintSurface& surface = *world().find<BrushSettings>()->surface;
    const auto isPainted = [&](int x) { return surface.paint().colorAt(x, 540).text() != "#FFFFFF"; };
    const Rect sheet = play.placeOf("sheet");
    const auto dab = [&](int finger, float x) {
        // x is a column of the 1920 wide sheet and is turned into a place in the window, halfway
        // up.
        input().feed(PointerPressed{finger, sheet.min + sheet.size * Vec2(x / 1920, 0.5f), true});
        seconds(0.05);
    };
    const auto lift = [&](int finger, float x) {
        input().feed(PointerReleased{finger, sheet.min + sheet.size * Vec2(x / 1920, 0.5f)});
        seconds(0.05);
    };
    const auto takeNewSheet = [&] {
        play.tap("newSheet");
        play.tap("yes");
    };
    dab(6, 800);
    lift(6, 800);
    dab(5, 780);  // beside it, and rests
    dab(6, 1100);
    lift(6, 1100);
    // Takes the dab at 1100. The next undo takes the one at 800, which alone reaches 830, although
    // finger 5 came down later: its line isn't finished while it rests, so undo passes it by.
    play.tap("undo");
    CHECK((isPainted(780) && isPainted(830) && !isPainted(1100)));
    play.tap("undo");
    CHECK((isPainted(780) && !isPainted(830)));
    takeNewSheet();
    CHECK(surface.isBlank());
    play.tap("undo");
    CHECK(isPainted(780));
    takeNewSheet();
    // The resting finger's line went away with the old sheet, so lifting it must leave no mark on
    // the new one.
    lift(5, 780);
    CHECK(surface.isBlank());
    play.tap("undo");
    CHECK(isPainted(780));

    takeNewSheet();
    // Lines across the whole sheet change a lot of pixels each. Undo still has to remember nine of
    // them and the binned sheet before: nine taps make it blank, the tenth brings back the old
    // sheet, and the eleventh takes finger 5's line from that.
    constexpr int wideLines = 9;
    for (int i = 0; i < wideLines; ++i) {
        play.hold(1, "@80,45");
        for (const char* corner : {"@1,1", "@159,89"}) play.move(1, corner);
        play.release(1);
    }
    for (int i = 0; i < wideLines; ++i) play.tap("undo");
    CHECK(surface.isBlank());
    play.tap("undo");
    CHECK(isPainted(780));
    play.tap("undo");
    CHECK(surface.isBlank());
}

TEST_CASE_FIXTURE(Shell, "two children paint at once, also while one of them rests") {
    play.resize(320, 180);
    play.open("Painting");
    play.use(Play::Hand::Touch);
    play.hold(1, "@90,60");
    play.move(1, "@130,60");
    play.hold(2, "@160,60");
    for (const char* corner : {"@220,60", "@220,120"}) play.move(2, corner);
    play.release(2);
    // Taken while the first finger is still down, so its line has to be there before it ends. One
    // pixel of this window is 6 of the sheet.
    const Bitmap paint = world().find<BrushSettings>()->surface->paint();
    const auto isPainted = [&](int x, int y) { return paint.colorAt(x * 6, y * 6).text() != "#FFFFFF"; };
    CHECK((isPainted(110, 60) && isPainted(190, 60) && isPainted(220, 90)));
    // Halfway between 160,60 and 220,120, the place that a straight line past the corner would
    // cross.
    CHECK_FALSE(isPainted(190, 90));  // no short cut
}

TEST_CASE_FIXTURE(Shell, "a slow computer paints the whole curve of one frame") {
    play.resize(320, 180);
    play.open("Painting");
    play.hold(1, "@100,60");
    // The curve ends where it began, so joining only the frame's first and last places would paint
    // a mere dot.
    const std::vector<Vec2> curve{{120, 100}, {160, 110}, {200, 100}, {220, 60}, {100, 60}};
    // All moves are fed before any time passes, so one frame gets them together. Raw input counts
    // its height from below, unlike the places after an @.
    for (const Vec2 place : curve) input().feed(PointerMoved{0, {place.x, 180 - place.y}});
    seconds(0.05);
    play.release(1);
    const Bitmap paint = world().find<BrushSettings>()->surface->paint();
    for (const Vec2 place : curve)
        CHECK(paint.colorAt(int(place.x) * 6, int(place.y) * 6).text() != "#FFFFFF");
}

TEST_CASE_FIXTURE(Shell,
                  "a painting keeps its edges in any window, and what was painted last however it is left") {
    user().play({.userId = "mum", .isFamily = true, .playerId = "ida"});
    game().visit(LevelVisit::onMapOf(course("Listening")));
    const std::string title = game().kelvaroCourse->title;
    Bitmap earlier(1920, 1080);
    std::ranges::fill(earlier.pixels, 255);
    for (int y = 0; y < earlier.height; ++y) std::fill_n(earlier.at(0, y), 40 * 4, 0x55);  // the left edge
    const auto png = encodePng(earlier);
    REQUIRE(
        files().write(paintingFile(title, "ida"), {reinterpret_cast<const char*>(png.data()), png.size()}));
    // A square window cuts off both sides of the wide sheet, so the grey edge is out of sight and
    // still has to be kept.
    play.resize(120, 120);  // shows no more than the middle
    play.open("Painting");
    play.wait(0.5);
    play.tap("sheet");
    // doctest runs the whole test once for each of these ways, and the checks at the end hold for
    // all five.
    SUBCASE("home") {
        play.tap("home");
        play.wait(1);
    }
    SUBCASE("Escape") {
        play.press("escape");
        play.wait(1);
    }
    SUBCASE("a power cut a little later") { play.wait(3); }
    SUBCASE("another window") { play.engine().setFocus(false); }
    SUBCASE("closing the app") {
        world().tell([](Component& component) { component.onAppQuit(); });
    }
    files().finishWrites();
    const Bitmap kept = loadPainting(title, "ida")->pixels(1920, 1080);
    CHECK(kept.colorAt(960, 540).text() == "#F2475A");
    CHECK(kept.colorAt(10, 540).text() == "#555555");
}

TEST_CASE_FIXTURE(Shell, "a background sprite is scaled to the canvas's height") {
    auto& background =
        add(R"({"SpriteRenderer": {}, "ScaleImage": {"canvas": "./canvas", "BoundingBox": "./bounds"},
                               "children": [{"name": "canvas", "Box": {}}, {"name": "bounds", "Box": {}}]})");
    auto& scaler = *background.get<ScaleImage>();
    background.get<SpriteRenderer>()->picture = Picture::fromBitmap(Bitmap(10, 1000));
    scaler.canvas->setSize({1920, 1080});
    scaler.fitImage();
    CHECK(background.transform.localScale().y == doctest::Approx(86.4));
    // The bounds come out at twice the canvas in both directions, 2 * 1920 by 2 * 1080.
    CHECK(scaler.BoundingBox->area().size == Vec2(3840, 2160));
}
