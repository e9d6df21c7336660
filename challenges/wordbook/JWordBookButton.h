#pragma once

#include "challenges/wordbook/WordBook.h"

namespace Kelvaro {

/// A word at its place while the book is browsed.
class WordBookItemNr : public engine::Component {
public:
    int wordNumber = 0;
    engine::Ref<engine::Label> labelText;

    FIELDS(labelText)
};

/// Opens the word book for browsing: each word stands at its place, and a tap says it and writes it
/// on the chalkboard.
class JWordBookButton : public engine::Component {
public:
    engine::Ref<WordBook> wordBook;
    std::shared_ptr<engine::Template> wordbookItemTemplate;
    std::shared_ptr<engine::AudioClip> invitation;  // said as it opens
    bool wordBookOpen = false;

    void openCloseWordBook() { wordBookOpen ? closeWordBook() : openWordBook(); }
    void openWordBook();
    /// A child may have closed it without knowing what that does.
    void remind();
    void closeWordBook();
    void hideChalkBoard();

    FIELDS(wordBook, wordbookItemTemplate, invitation)
    OPERATIONS(openCloseWordBook, remind)

private:
    JScene& scene() const;
    void present(const WordBookEntry& entry);

    JChallenge::Objects wordbookItems;
};

}  // namespace Kelvaro
