/*
 * Lets a child browse the word book. Opening puts a label at each entry's place, a tap on one
 * presents its word on the chalkboard, and closing destroys the labels and gives the board its
 * instruction back. `isSuspended` on the instructions is set and cleared together with
 * `wordBookOpen`.
 */
#include "challenges/wordbook/JWordBookButton.h"

#include "challenges/picture/JScene.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

REGISTER(WordBookItemNr);
REGISTER(JWordBookButton);

JScene& JWordBookButton::scene() const { return *object().getAbove<JScene>(); }

void JWordBookButton::openWordBook() {
    wordBookOpen = scene().instructions->isSuspended = true;
    wordBook->activateScenePicture();
    scene().instructions->hideChalkBoard();
    scene().narrator->say(invitation);
    const auto& entries = wordBook->wordbookEntries;
    for (int i = 0; i < std::ssize(entries); ++i) {
        SceneObject& label = scene().mark(*wordbookItemTemplate, *entries[i].entryObject);
        // `placeForLabel` answers in world coordinates, while this position is reckoned within
        // `stars`.
        label.get<Box>()->position =
            Vec2(scene().stars->transform.toLocal(placeForLabel(*entries[i].entryObject)));
        WordBookItemNr& item = *label.get<WordBookItemNr>();
        item.wordNumber = i;
        item.labelText->text = entries[i].word;
        // The entry is looked up at the tap, so the handler keeps no reference into the list.
        label.get<Button>()->onPress.connect(
            *this, [this, &item] { present(wordBook->wordbookEntries[item.wordNumber]); });
        wordbookItems.push_back(&label);
    }
}

// Opening it a second time would add another set of labels.
void JWordBookButton::remind() { wordBookOpen ? scene().narrator->say(invitation) : openWordBook(); }

void JWordBookButton::closeWordBook() {
    JInstructions& instructions = *scene().instructions;
    wordBookOpen = instructions.isSuspended = false;
    for (const auto& label : std::exchange(wordbookItems, {}))
        if (label) world().destroy(*label);
    // A level of instructions goes back to the grey picture, the other kinds to the coloured one.
    wordBook->activateScenePicture(scene().levelType != LevelKind::instructions);
    hideChalkBoard();
    instructions.chalkBoardScript->updateInstructionText(instructions.text());
}

void JWordBookButton::present(const WordBookEntry& entry) {
    constexpr float boardStays = 2;  // seconds after the word
    JChalkBoard& board = *scene().instructions->chalkBoardScript;
    scene().narrator->say(entry.wordClip);
    scene().reveal(*entry.entryObject);
    board.updateInstructionText(entry.word);
    board.animateChalkBoardOnScreen();
    // The hiding that an earlier word asked for would otherwise take this word's board away too
    // soon. A clip of 1.5 seconds keeps the board for 3.5, no clip for 2.
    cancelCalls();
    callLater(&JWordBookButton::hideChalkBoard,
              (entry.wordClip ? float(entry.wordClip->length()) : 0) + boardStays);
}

void JWordBookButton::hideChalkBoard() {
    scene().instructions->chalkBoardScript->animateChalkBoardOffScreen();
}

}  // namespace Kelvaro
