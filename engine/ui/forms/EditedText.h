#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// A text while a person edits it: caret, selection, and what it was before. How it looks, and so
/// what lies left or right of the caret, is for the layout to say.
///
/// Places are bytes of the UTF-8 text, always between two characters as people see them: a letter
/// with its points is one, and so is a family of emoji.
class EditedText {
public:
    enum class By { Character, Word, All };

    /// In characters; 0 is none.
    int limit = 0;
    /// Nothing tells where its words end.
    bool isSecret = false;

    const std::string& text() const { return now_.text; }
    /// From outside: forgets what was before, and the caret stands behind it.
    void setText(std::string_view text);
    int length() const { return int(stops_.size()) - 1; }

    int caret() const { return now_.caret; }
    /// Where the selection began; the caret is its other end.
    int anchor() const { return now_.anchor; }
    int selectionBegin() const { return std::min(now_.caret, now_.anchor); }
    int selectionEnd() const { return std::max(now_.caret, now_.anchor); }
    bool hasSelection() const { return now_.caret != now_.anchor; }
    std::string selected() const;

    int next(int place, By by = By::Character) const;
    int previous(int place, By by = By::Character) const;
    /// The number of characters before the place, and back.
    int indexOf(int place) const;
    int placeOf(int index) const;

    void moveTo(int place, bool selects = false);
    void select(int anchor, int caret);
    void selectAll() { select(0, int(now_.text.size())); }
    /// The word at the place, or the blanks or signs between two words.
    void selectWord(int place);

    /// In place of the selection. Gives the number of bytes for which there was room.
    int insert(std::string_view typed);
    /// The selection, or what lies before or behind the caret.
    void eraseBefore(By by = By::Character);
    void eraseBehind(By by = By::Character);
    void undo();
    void redo();

private:
    struct State {
        std::string text;
        int caret = 0, anchor = 0;
    };
    /// A place where the caret may stand.
    struct Stop {
        int place = 0;
        int eraseFrom = 0;  // what one backspace takes: some scripts lose only the last point
        bool beginsWord = false, endsWord = false;
    };
    enum class Change { None, Typing, Erasing };

    void findStops();
    void remember(Change change);
    void replace(int begin, int end, std::string_view with);

    State now_;
    std::vector<Stop> stops_{1};
    std::vector<State> before_, undone_;
    Change latest_ = Change::None;  // several of one kind in a row are undone together
};

}  // namespace engine
