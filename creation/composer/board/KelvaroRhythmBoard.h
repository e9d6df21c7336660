#pragma once

#include <map>
#include <vector>

#include "creation/composer/board/KelvaroRhythmNote.h"
#include "creation/composer/player/LoopStretch.h"
#include "creation/composer/records/ClipNotes.h"
#include "engine/ui/Button.h"

namespace Kelvaro {

class Kelvaromal;
class NotePalette;

/// A grid of boxes that shows the page that is being played. As the drum board it has a row for each drum,
/// keeps which boxes are on, and sounds them, open or not. As the note board (`isSequencer`) it has a row
/// for each musician, and keeps nothing: it shows and changes their clips.
class KelvaroRhythmBoard : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    bool isSequencer = false;
    engine::Ref<Kelvaromal> kelvaromal;
    Part top;                              // the panel
    std::vector<Part> kelvaroRhythmLines;  // the rows, which it fills with boxes
    Part kelvaroRhythmNotePrefab;
    engine::Ref<engine::Box> timerLine;
    engine::Ref<engine::Label> beatsText;
    std::vector<engine::Ref<engine::Button>> pagesButtons;
    engine::Ref<engine::Button> addPageButton, removePageButton;
    engine::Color sequencerNoteActiveColor;  // of the present page's button

    // The drum board's, by row.
    std::vector<int> drumNotes;
    std::vector<engine::Color> onColours;
    std::vector<Part> christmasifyGOs;

    engine::Ref<NotePalette> palette;  // the note board's

    int beats = Perform::defaultBeats;  // boxes on a page; `setBeats` changes it

    void tap(int row, int column);
    /// Each number of them has drums of its own; clips stay as they are.
    void setBeats(int count);
    void changeBeats();
    void goToPage(int page);
    void addPage();
    void removePage();

    /// Switches all drums off.
    void setupRhythmLines();
    /// No drum is on.
    bool isSilent() const;
    /// As a scene has them.
    std::vector<int> rhythmNotes(int pages) const;
    /// What is on further pages stays there until they are added again, as the musicians' notes do.
    void setRhythmNotes(const std::vector<int>& notes);
    /// Sleigh bells and the like for three of the drums.
    void Christmasify();

    /// Moves every musician's notes to the nearest box.
    void clearNotesThatAreNotOnBeats();

    void onCreate() override;
    void onFrame() override;

    FIELDS(isSequencer, kelvaromal, top, kelvaroRhythmLines, kelvaroRhythmNotePrefab, timerLine, beatsText,
           pagesButtons, addPageButton, removePageButton, sequencerNoteActiveColor, drumNotes, onColours,
           christmasifyGOs, palette)
    OPERATIONS(changeBeats, goToPage, addPage, removePage, Christmasify, clearNotesThatAreNotOnBeats)

private:
    // A box's number counts over all pages, from 0.
    int boxLength() const { return pageLength / beats; }  // as a note's `t` counts
    int boxNumber(int column) const { return (shownPage_ - 1) * beats + column; }

    // KelvaroRhythmBoard.cpp
    void draw();
    void updatePagesButtonsActive();
    void updateTimerLine();
    KelvaroRhythmNote& boxAt(int row, int column);

    // KelvaroRhythmBoardDrums.cpp
    void clearDrums();
    int& drumAt(int row, int box);
    void toggleDrum(int row, int box);
    void playDrums(const LoopStretch& stretch);
    void strike(int note, double ago) const;
    void drawDrums(int row);

    // KelvaroRhythmBoardNotes.cpp
    bool isInBox(const ClipNote& note, int box) const;
    void remove(int position, const ClipNote& note);
    void moveToNearestBox(int position, const ClipNote& note);
    void changeNote(int position, int box);
    void writeChord(int position, int box);
    void drawNotes(int position);

    std::vector<int> drums_;                      // of all pages
    std::map<int, std::vector<int>> otherDrums_;  // that were set on other numbers of boxes
    bool christmasify = false;
    int shownPage_ = 1, shownRevision_ = -1, lastNotePlayed = -1;
};

}  // namespace Kelvaro
