/*
 * Fills a shelf with a cover per book and shows the opened one through a single view and a single
 * audio source. A page button moves the reader through changePageNr, while the playing reader
 * moves the page through onFrame and followReading; both end in showPage, which keeps
 * currentPageNr between 1 and the page count. The text must be laid out before that, as the pages
 * depend on book and font size. A reading silences the music, and pausing, stopping or disabling
 * gives its volume back.
 */
#include "wordgames/library/ReadingLibrary.h"

#include <algorithm>

#include "app/outside/KelvaroAnalytics.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "shared/BackgroundMusic.h"
#include "wordgames/dictionary/DictionaryItem.h"

namespace Kelvaro {

using namespace engine;

REGISTER(ReadingLibrary);

namespace {

constexpr double readingSkip = 15;  // seconds

AudioSource* libraryMusic() {
    const BackgroundMusic* music = BackgroundMusic::find();
    return music ? music->audioSource.get() : nullptr;
}

}  // namespace

// The shelf

void ReadingLibrary::onStart() {
    pageFontSize = bookContent->pageText->fontSize;
    for (int number = 0; number < std::ssize(books); ++number) {
        const BookSO& book = *books[number];
        auto& cover = DictionaryItem::make(*bookTemplate, *shelf, {book.title, book.cover, book.spokenTitle});
        cover.object().child("cover")->get<Graphic>()->color = book.color;
        cover.get<Button>()->onClick.connect(*this, [this, number] { ReadBookNr(number); });
    }
    reader->onEnd.connect(*this, [this] { stopListeningToBook(); });
    KelvaroAnalytics::KAmplitude::logEvent("library_opened");
}

void ReadingLibrary::showShelf(bool isShown) {
    constexpr int lastOnFirstBackdrop = 2;
    readingAndQuestions->setActive(isShown);
    readingQuitButton->setActive(isShown);
    readABook->setActive(!isShown);
    openBookBluePlanet->setActive(!isShown && currentBook <= lastOnFirstBackdrop);
    openBookPlumtuck->setActive(!isShown && currentBook > lastOnFirstBackdrop);
}

void ReadingLibrary::ReadBookNr(int bookNr) {
    if (bookNr < 0 || bookNr >= std::ssize(books)) return;
    stopListeningToBook();
    currentBook = bookNr;
    selectedBook->text = books[bookNr]->title;
    bookContent->get<Graphic>()->color = books[bookNr]->color;
    reader->clip = books[bookNr]->reading;
    // The backdrop is picked from currentBook, which has to be set by now: 2 still gets
    // openBookBluePlanet, 3 gets openBookPlumtuck.
    showShelf(false);
    InitBookPageNr();
    if (auto* voice = world().find<Narrator>()) voice->sayNext(invitation);
}

void ReadingLibrary::CloseBook() {
    stopListeningToBook();
    reader->clip = nullptr;
    showShelf(true);
}

// Pages

void ReadingLibrary::InitBookPageNr() {
    bookContent->get<Box>()->layOut();
    bookContent->layOut(*books[currentBook]);
    showPage(1);
}

void ReadingLibrary::changePageNr(int change) {
    const int before = currentPageNr;
    turnTo(currentPageNr + change);
    // At page 1 a change of -1 is clamped back to 1, and then the reader stays where it is.
    if (currentPageNr != before) readFrom(bookContent->readFrom(currentPageNr));
}

/// The child stays in the same passage.
void ReadingLibrary::changeFontMinSize(float change) {
    // Page numbers shift with the font size, so the start time of the passage serves as the
    // bookmark: if it is 40 s, the page that holds 40 s in the new layout is shown. As showPage is
    // called and not turnTo, onPageTurned stays silent.
    const double passageTime = bookContent->passageOn(currentPageNr).readFrom;
    bookContent->pageText->fontSize = pageFontSize = std::clamp(pageFontSize + change, 20.f, 60.f);
    bookContent->layOut(*books[currentBook]);
    showPage(bookContent->pageReadAt(passageTime));
}

void ReadingLibrary::turnTo(int pageNr) {
    const int before = currentPageNr;
    showPage(pageNr);
    if (currentPageNr != before) onPageTurned();
}

void ReadingLibrary::showPage(int pageNr) {
    currentPageNr = std::clamp(pageNr, 1, bookContent->pageCount());
    bookContent->showPage(currentPageNr);
    previousButton->setActive(currentPageNr > 1);
    nextButton->setActive(currentPageNr < bookContent->pageCount());
    KelvaroAnalytics::KAmplitude::logEvent("library_page_change",
                                           {{"current_page", currentPageNr}, {"currentBook", currentBook}});
}

// Reading aloud

void ReadingLibrary::playBook() {
    if (reader->isPlaying()) return;
    if (auto* voice = world().find<Narrator>()) voice->hush();
    reader->play();
    showPlaying(true);
    // The volume is taken only while none is held. From 0.4 it goes to 0 and 0.4 is kept; taking
    // it a second time would keep 0, and the music would stay silent afterwards.
    if (AudioSource* music = libraryMusic(); music && !lastMusicVolume_)
        lastMusicVolume_ = std::exchange(music->volume, 0.f);
}

void ReadingLibrary::pauseBook() {
    reader->pause();
    showPlaying(false);
    restoreMusic();
}

void ReadingLibrary::fastForwardAudioBook() {
    // Near the end nothing happens: of 100 s, 80 s goes on to 95 s, but 90 s stays.
    if (reader->length() - reader->time() > readingSkip) readFrom(reader->time() + readingSkip);
}

void ReadingLibrary::rewindAudioBook() { readFrom(std::max(reader->time() - readingSkip, 0.)); }

void ReadingLibrary::readFrom(double seconds) {
    reader->setTime(seconds);
    followReading(seconds);
}

void ReadingLibrary::onFrame() {
    // A jump lands on a whole sample, which may lie just before its passage.
    constexpr double leeway = 0.1;
    // If a passage starts at 12 s and the reader lands at 11.99 s, the bare time would turn back
    // to the page before; 12.09 s keeps the page.
    if (reader->isPlaying()) followReading(reader->time() + leeway);
}

void ReadingLibrary::followReading(double seconds) {
    if (const int pageNr = bookContent->pageReadAt(seconds); pageNr != currentPageNr) turnTo(pageNr);
}

void ReadingLibrary::stopListeningToBook() {
    reader->stop();
    showPlaying(false);
    restoreMusic();
}

void ReadingLibrary::showPlaying(bool isPlaying) {
    playBookButton->setActive(!isPlaying);
    pauseBookButton->setActive(isPlaying);
}

void ReadingLibrary::restoreMusic() {
    // Emptying the memory lets a second call, such as onDisable after pauseBook, leave alone a
    // volume set in between.
    const auto volume = std::exchange(lastMusicVolume_, std::nullopt);
    if (AudioSource* music = libraryMusic(); music && volume) music->volume = *volume;
}

}  // namespace Kelvaro
