/*
 * Breaks a book into pages and works out when the reading reaches each of them. layOut has to come
 * before the other calls, which use its pages. It measures with the visible label itself, so
 * showPage must follow to put the right text there.
 */
#include "wordgames/library/FablinkBook.h"

#include <algorithm>

#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(BookSO);
REGISTER(FablinkBook);

namespace {

/// How much of the text stands on earlier pages.
double shareBefore(const engine::TextLayout& page) {
    // A page that begins at character 120 of 300 gives 0.4.
    if (page.glyphs().empty()) return 0;
    return double(page.glyphs().front().character) / double(page.characters().size());
}

}  // namespace

void FablinkBook::layOut(BookSO& book) {
    // The same book laid out again, say at another text size, keeps its pictures.
    if (book_ != &book) {
        if (pictures_) engine::world().destroy(*pictures_);
        pictures_ = &book.pictures->make(window.get());
    }
    book_ = &book;
    pages_.clear();
    for (int passage = 0; passage < std::ssize(book.passages); ++passage) {
        pageText->text = book.passages[passage].text;
        pageText->page = 1;
        for (int part = 1; part <= pageText->pageCount(); ++part) {
            pageText->page = part;
            pages_.push_back(
                {passage, part,
                 book.passages[passage].readFrom + secondsSpoken(passage) * shareBefore(pageText->layout())});
        }
    }
}

void FablinkBook::showPage(int pageNr) {
    const BookSO::Passage& passage = passageOn(pageNr);
    pageText->text = passage.text;
    pageText->page = pages_[pageNr - 1].part;
    pagesNr->text = std::to_string(pageNr) + "/" + std::to_string(pageCount());
    for (int i = 0; i < pictures_->childCount(); ++i)
        pictures_->child(i)->setActive(i == pages_[pageNr - 1].passage);
}

double FablinkBook::secondsSpoken(int passage) const {
    constexpr double timeToLook = 2.2;  // that a reading leaves after each passage
    const auto& passages = book_->passages;
    const bool isLast = passage + 1 == std::ssize(passages);
    const double end = isLast ? book_->reading->length() : passages[passage + 1].readFrom;
    // Passages read from 10 and 20 seconds give 20 - 2.2 - 10 = 7.8. A page that starts at 0.4 of
    // the text is then read from 13.12. Passages closer together than timeToLook give 0.
    return std::max(end - timeToLook - passages[passage].readFrom, 0.);
}

int FablinkBook::pageReadAt(double seconds) const {
    // Finds the first page that begins later; its index is the number of the page before it,
    // counted from 1. With pages from 0, 5 and 9, second 6 gives 2.
    const auto next = std::ranges::upper_bound(pages_, seconds, {}, &Page::readFrom);
    return std::max(int(next - pages_.begin()), 1);
}

}  // namespace Kelvaro
