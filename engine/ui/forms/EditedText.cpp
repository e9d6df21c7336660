/*
 * Keeps the text with its caret and selection as one state, and beside it a table of the places
 * where the caret may stand. Moves, selections and erasing go through that table, so they don't
 * split a character. Edits first call `remember`, which saves the state for undo, then `replace`,
 * which changes the text and rebuilds the table. Whatever writes `now_.text` must call `findStops`
 * afterwards, or places and lengths belong to the old text.
 */
#include "engine/ui/forms/EditedText.h"

#include <pango/pango.h>

#include <algorithm>
#include <utility>

#include "engine/text/Characters.h"

namespace engine {

namespace {
constexpr std::size_t mostUndone = 200;
}

void EditedText::setText(std::string_view text) {
    now_.text = validText(text);
    now_.caret = now_.anchor = int(now_.text.size());
    before_.clear();
    undone_.clear();
    latest_ = Change::None;
    findStops();
}

void EditedText::findStops() {
    const std::string& text = now_.text;
    const long count = g_utf8_strlen(text.data(), gssize(text.size()));
    // Pango marks the gaps around the code points, so there is one more mark than there are code
    // points.
    std::vector<PangoLogAttr> marks(std::size_t(count) + 1);
    pango_get_log_attrs(text.data(), int(text.size()), -1, pango_language_get_default(), marks.data(),
                        int(marks.size()));
    stops_.clear();
    int place = 0, letter = 0;  // `letter` is where the code point before the place begins
    for (const PangoLogAttr& mark : marks) {
        // Both ends are stops whatever Pango says. An empty text thus has one stop and the length
        // 0, and the lookups below can rely on the table not being empty.
        if (mark.is_cursor_position || place == 0 || place == int(text.size())) {
            const int start = stops_.empty() ? 0 : stops_.back().place;
            stops_.push_back({place, mark.backspace_deletes_character ? letter : start,
                              bool(mark.is_word_start), bool(mark.is_word_end)});
        }
        letter = place;
        if (place < int(text.size())) place = int(g_utf8_next_char(text.data() + place) - text.data());
    }
}

std::string EditedText::selected() const {
    return now_.text.substr(std::size_t(selectionBegin()), std::size_t(selectionEnd() - selectionBegin()));
}

int EditedText::indexOf(int place) const {
    // A place inside a character goes to the stop behind it, one beyond the end to the last. With
    // the stops 0, 1 and 3, place 2 gives index 2, which is place 3.
    auto stop = std::lower_bound(stops_.begin(), stops_.end(), place,
                                 [](const Stop& s, int wanted) { return s.place < wanted; });
    return int(std::min(stop, stops_.end() - 1) - stops_.begin());
}

int EditedText::placeOf(int index) const { return stops_[std::size_t(std::clamp(index, 0, length()))].place; }

int EditedText::next(int place, By by) const {
    // A word step in a secret text goes all the way, as a shorter one would betray where a word
    // ends.
    if (by == By::All || (by == By::Word && isSecret)) return int(now_.text.size());
    int index = indexOf(place) + 1;
    while (by == By::Word && index < length() && !stops_[std::size_t(index)].endsWord) ++index;
    return placeOf(index);
}

int EditedText::previous(int place, By by) const {
    if (by == By::All || (by == By::Word && isSecret)) return 0;
    int index = indexOf(place) - 1;
    while (by == By::Word && index > 0 && !stops_[std::size_t(index)].beginsWord) --index;
    return placeOf(index);
}

void EditedText::moveTo(int place, bool selects) { select(selects ? now_.anchor : place, place); }

void EditedText::select(int anchor, int caret) {
    now_.anchor = placeOf(indexOf(anchor));
    now_.caret = placeOf(indexOf(caret));
    // Ends the run of typing or erasing, so what is typed after the caret was moved is undone on
    // its own.
    latest_ = Change::None;
}

void EditedText::selectWord(int place) {
    if (isSecret) return selectAll();
    auto isEdge = [&](int index) {
        const Stop& stop = stops_[std::size_t(index)];
        return stop.beginsWord || stop.endsWord;
    };
    // At the very end of the text the last character counts as the one pressed. As both beginnings
    // and ends of words are edges, a press on the blank in `ab cd` selects just the blank.
    int begin = std::min(indexOf(place), std::max(length() - 1, 0)), end = std::min(begin + 1, length());
    while (begin > 0 && !isEdge(begin)) --begin;
    while (end < length() && !isEdge(end)) ++end;
    select(placeOf(begin), placeOf(end));
}

void EditedText::remember(Change change) {
    undone_.clear();
    // Must run before the text changes. The first change of a run saves the state and the later
    // ones add nothing, so one undo takes back the whole run; replacing a selection saves in any
    // case.
    if (change != latest_ || hasSelection()) before_.push_back(now_);
    if (before_.size() > mostUndone) before_.erase(before_.begin());
    latest_ = change;
}

void EditedText::replace(int begin, int end, std::string_view with) {
    now_.text.replace(std::size_t(begin), std::size_t(end - begin), with);
    findStops();
    // What was put in may have grown together with its neighbours.
    now_.caret = now_.anchor = placeOf(indexOf(begin + int(with.size())));
}

int EditedText::insert(std::string_view typed) {
    EditedText addition;
    addition.setText(typed);
    const int begin = selectionBegin(), end = selectionEnd();
    // What stays of the text counts against the limit. With limit 5 and `bc` selected in `abcd`, 2
    // characters stay and 3 have room: of `wxyz` only `wxy` goes in. `placeOf` clamps, so a text
    // already over its limit leaves room for none.
    const int room = limit > 0 ? limit - (length() - indexOf(end) + indexOf(begin)) : addition.length();
    const int size = addition.placeOf(room);
    // Nothing fits or nothing was typed: the selection stays, and no undo step is made.
    if (size == 0) return 0;
    remember(Change::Typing);
    replace(begin, end, std::string_view(addition.text()).substr(0, std::size_t(size)));
    return size;
}

void EditedText::eraseBefore(By by) {
    int begin = selectionBegin();
    if (!hasSelection())
        begin = by == By::Character ? stops_[std::size_t(indexOf(begin))].eraseFrom : previous(begin, by);
    if (begin == selectionEnd()) return;
    remember(Change::Erasing);
    replace(begin, selectionEnd(), {});
}

void EditedText::eraseBehind(By by) {
    const int end = hasSelection() ? selectionEnd() : next(now_.caret, by);
    if (end == selectionBegin()) return;
    remember(Change::Erasing);
    replace(selectionBegin(), end, {});
}

void EditedText::undo() {
    if (before_.empty()) return;
    // The state is copied out before it is popped, and the present one goes to `undone_` for
    // `redo`, until a new edit clears that list.
    undone_.push_back(std::exchange(now_, before_.back()));
    before_.pop_back();
    latest_ = Change::None;
    findStops();
}

void EditedText::redo() {
    if (undone_.empty()) return;
    before_.push_back(std::exchange(now_, undone_.back()));
    undone_.pop_back();
    latest_ = Change::None;
    findStops();
}

}  // namespace engine
