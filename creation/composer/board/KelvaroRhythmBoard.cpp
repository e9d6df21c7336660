/*
 * Draws the page being heard as rows of boxes, turns taps into changes, and moves the timer line
 * along. Drums and notes share this part; `isSequencer` decides which of the two a tap or a
 * drawing goes to. Changes don't draw anything themselves: `onFrame` compares the page and the
 * stage's revision with those last shown and redraws when either differs. The timer line is moved
 * in every frame in which the panel is open.
 */
#include "creation/composer/board/KelvaroRhythmBoard.h"

#include <algorithm>
#include <cmath>

#include "creation/composer/board/NotePalette.h"
#include "creation/composer/stage/Kelvaromal.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"

using namespace engine;

namespace Kelvaro {

REGISTER(KelvaroRhythmBoard);

void KelvaroRhythmBoard::onCreate() {
    clearDrums();
    // Only the drum board listens to the player, so `playDrums` never runs for a note board.
    if (isSequencer) return;
    kelvaromal->kelvaroPerform->onStretch.connect(*this, [this](const LoopStretch& due) { playDrums(due); });
}

void KelvaroRhythmBoard::tap(int row, int column) {
    // A column counts within the shown page, a box over all pages: with 8 beats, column 3 of page
    // 2 is box 11.
    isSequencer ? changeNote(row, boxNumber(column)) : toggleDrum(row, boxNumber(column));
}

// Beats and pages

void KelvaroRhythmBoard::setBeats(int count) {
    if (count == beats) return;
    // The drums are put away under the old number before `beats` changes, and `clearDrums` then
    // sizes the grid by the new one. A number not used before finds an empty list here, and so
    // starts silent.
    otherDrums_[beats] = std::move(drums_);
    beats = count;
    clearDrums();
    setRhythmNotes(otherDrums_[beats]);
    kelvaromal->syncScene();
}

void KelvaroRhythmBoard::changeBeats() {
    // The next larger choice, or the first again after the last. This relies on the choices being
    // in rising order.
    const int* next = std::ranges::upper_bound(Perform::beatChoices, beats);
    const int count = next == std::end(Perform::beatChoices) ? Perform::beatChoices[0] : *next;
    isSilent() ? setBeats(count) : kelvaromal->erase([&] { setBeats(count); });
}

void KelvaroRhythmBoard::goToPage(int page) { kelvaromal->kelvaroPerform->goToPage(page); }

void KelvaroRhythmBoard::addPage() { kelvaromal->kelvaroPerform->addPage(); }

void KelvaroRhythmBoard::removePage() {
    KelvaroPerformPlayer& player = *kelvaromal->kelvaroPerform;
    kelvaromal->erase([&] { player.setNewAvailablePages(player.availablePages - 1); });
}

// What is seen

void KelvaroRhythmBoard::onFrame() {
    // A closed panel skips only the drawing; the drums hang on the player's event and sound all
    // the same.
    if (!top->isActive()) return;
    const int page = kelvaromal->kelvaroPerform->heardPage();
    if (page != shownPage_ || kelvaromal->revision() != shownRevision_) {
        shownPage_ = page;
        shownRevision_ = kelvaromal->revision();
        draw();
    }
    updateTimerLine();
}

void KelvaroRhythmBoard::draw() {
    for (int row = 0; row < std::ssize(kelvaroRhythmLines); ++row) {
        isSequencer ? drawNotes(row) : drawDrums(row);
        // Rows keep the boxes made for a larger number of beats, so those past the present number
        // are hidden here.
        for (const auto& box : kelvaroRhythmLines[row]->children())
            box->setActive(box->siblingIndex() < beats);
    }
    beatsText->text = std::to_string(beats);
    updatePagesButtonsActive();
}

/// Boxes are made when they are first needed, and hidden when there are fewer beats.
KelvaroRhythmNote& KelvaroRhythmBoard::boxAt(int row, int column) {
    // A child's index is taken for its column, so a row must hold nothing but boxes.
    SceneObject& line = *kelvaroRhythmLines[row];
    for (int made = line.childCount(); made <= column; ++made)
        world().copy(*kelvaroRhythmNotePrefab, &line).get<KelvaroRhythmNote>()->place(*this, row, made);
    return *line.child(column)->get<KelvaroRhythmNote>();
}

void KelvaroRhythmBoard::updatePagesButtonsActive() {
    const int pages = kelvaromal->kelvaroPerform->availablePages;
    // Pages count from 1, their buttons from 0.
    for (int page = 1; page <= Perform::mostPages; ++page) {
        const Button& button = *pagesButtons[page - 1];
        button.object().setActive(page <= pages);
        button.get<Graphic>()->color = page == shownPage_ ? sequencerNoteActiveColor : Color::white();
    }
    addPageButton->interactable = pages < Perform::mostPages;
    removePageButton->interactable = pages > 1;
}

void KelvaroRhythmBoard::updateTimerLine() {
    const KelvaroPerformPlayer& player = *kelvaromal->kelvaroPerform;
    // The part of the loop that has passed, from 0 to just under 1. At 5 seconds of a loop of 4 it
    // is 0.25, which is column 2 of 8.
    const double share = std::fmod(player.heardTimer() / player.performTimerLoop, 1);
    timerLine->anchorMin.x = timerLine->anchorMax.x = float(share);
    const int column = int(share * beats);
    // The column is stored even while the player stands still, and compared so that a column
    // bounces once on entry and not in each frame.
    if (std::exchange(lastNotePlayed, column) == column || !player.isRunning()) return;
    for (int row = 0; row < std::ssize(kelvaroRhythmLines); ++row) boxAt(row, column).bounce();
}

}  // namespace Kelvaro
