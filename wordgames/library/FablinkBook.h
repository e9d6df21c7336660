#pragma once

#include <vector>

#include "engine/text/Label.h"
#include "wordgames/library/BookSO.h"

namespace Kelvaro {

/// The two pages of an open book: a picture on one, the text and the page counter on the other.
class FablinkBook : public engine::Component {
public:
    engine::Ref<engine::Label> pageText, pagesNr;
    engine::Ref<engine::SceneObject> window;  // the pictures are seen through it

    /// Breaks the book into pages, at the size that the text has now.
    void layOut(BookSO& book);
    /// Pages count from 1.
    void showPage(int pageNr);

    int pageCount() const { return int(pages_.size()); }
    const BookSO::Passage& passageOn(int pageNr) const {
        return book_->passages[pages_.at(pageNr - 1).passage];
    }
    /// Seconds into the reading.
    double readFrom(int pageNr) const { return pages_.at(pageNr - 1).readFrom; }
    int pageReadAt(double seconds) const;

    FIELDS(pageText, pagesNr, window)

private:
    double secondsSpoken(int passage) const;

    struct Page {
        int passage;
        int part;  // of it, from 1
        double readFrom;
    };

    engine::Ref<BookSO> book_;
    engine::Ref<engine::SceneObject> pictures_;
    std::vector<Page> pages_;
};

}  // namespace Kelvaro
