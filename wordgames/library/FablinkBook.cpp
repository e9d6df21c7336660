#include "wordgames/library/FablinkBook.h"

namespace Kelvaro {

REGISTER(BookSO);
REGISTER(FablinkBook);

void FablinkBook::layOut(BookSO& book) {
    book_ = &book;
    pages_.clear();
    pageText->page = 1;
    for (int passage = 0; passage < std::ssize(book.passages); ++passage) {
        pageText->text = book.passages[passage].text;
        for (int part = 1; part <= pageText->pageCount(); ++part) pages_.push_back({passage, part});
    }
}

void FablinkBook::showPage(int pageNr) {
    const BookSO::Passage& passage = passageOn(pageNr);
    pageText->text = passage.text;
    pageText->page = pages_[pageNr - 1].part;
    pagesNr->text = std::to_string(pageNr) + "/" + std::to_string(pageCount());
    place->picture = passage.place;
    for (std::size_t i = 0; i < figures.size(); ++i) {
        const bool isThere = i < passage.figures.size();
        figures[i]->object().parent()->setActive(isThere);
        if (isThere) figures[i]->picture = passage.figures[i];
    }
}

int FablinkBook::pageReadAt(double seconds) const {
    int found = 1;
    for (int pageNr = 1; pageNr <= pageCount(); ++pageNr)
        if (pages_[pageNr - 1].part == 1 && passageOn(pageNr).readFrom <= seconds) found = pageNr;
    return found;
}

}  // namespace Kelvaro
