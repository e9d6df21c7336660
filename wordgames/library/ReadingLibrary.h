#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"
#include "shared/Narrator.h"
#include "wordgames/library/FablinkBook.h"

namespace Kelvaro {

/// A shelf of books to read page by page, or to have read aloud. Pages and reading keep in step: the one
/// turns with the other, and the other goes on from a page that is turned to.
class ReadingLibrary : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    std::vector<engine::Ref<BookSO>> books;
    std::shared_ptr<engine::Template> bookTemplate;
    Part readingAndQuestions, shelf, readingQuitButton;  // the shelf's view
    Part readABook, playBookButton, pauseBookButton, previousButton, nextButton;
    Part openBookBluePlanet, openBookPlumtuck;  // behind the first three books, and behind the others
    engine::Ref<engine::Label> selectedBook;    // the open one's title
    engine::Ref<FablinkBook> bookContent;
    engine::Ref<engine::AudioSource> reader;
    Narrator::Clip invitation;  // tells of the button that has an opened book read
    engine::Event<> onPageTurned;

    int currentBook = 0, currentPageNr = 1;
    float pageFontSize = 0;

    void ReadBookNr(int bookNr);
    void CloseBook();
    void InitBookPageNr();
    void changePageNr(int change);
    void changeFontMinSize(float change);

    void playBook();
    void pauseBook();
    void fastForwardAudioBook();
    void rewindAudioBook();

    void onStart() override;
    void onFrame() override;
    void onDisable() override { restoreMusic(); }

    FIELDS(books, bookTemplate, readingAndQuestions, shelf, readingQuitButton, readABook, playBookButton,
           pauseBookButton, previousButton, nextButton, openBookBluePlanet, openBookPlumtuck, selectedBook,
           bookContent, reader, invitation, onPageTurned)
    OPERATIONS(ReadBookNr, CloseBook, InitBookPageNr, changePageNr, changeFontMinSize, playBook, pauseBook,
               fastForwardAudioBook, rewindAudioBook)

private:
    void showShelf(bool isShown);
    void showPage(int pageNr);
    void turnTo(int pageNr);
    void readFrom(double seconds);
    void followReading(double seconds);
    void stopListeningToBook();
    void showPlaying(bool isPlaying);
    void restoreMusic();

    std::optional<float> lastMusicVolume_;  // while the music is silent for a reading
};

}  // namespace Kelvaro
