#pragma once

#include <array>

#include "challenges/furniture/JChalkBoard.h"
#include "challenges/furniture/JShelf.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Tells the child what to do, by voice, on the chalkboard or both, and shows whether it is time to
/// listen, to act or to tell.
class JInstructions : public engine::Component {
public:
    enum class Phase { Listen = 0, Do = 1, Tell = 2, None = 99 };

    engine::Ref<Narrator> narrator;
    engine::Ref<JChalkBoard> chalkBoardScript;
    engine::Ref<JShelf> shelfScript;
    engine::Ref<engine::Button> helpButton;
    engine::Ref<engine::CanvasGroup> instructionListen, instructionDo, instructionNarritive;
    engine::Ref<engine::SceneObject> readAndListenIndicator, listenOnlyIndicator, readOnlyIndicator;
    float hideChalkAfterReadDelay = 2;  // seconds after the clip
    bool isSuspended = false;           // while the word book is open

    /// The child may act from the moment in which an instruction begins.
    bool acceptsInput() const { return phase_ == Phase::Listen || phase_ == Phase::Do; }
    const std::string& text() const { return text_; }

    /// One that isn't `isSpoken` is heard only when the child asks for it. A finger that rests on the picture
    /// or its shelf plays no part in it.
    void readInstructions(Narrator::Clip audioClip, const std::string& instructionText, bool isSpoken = true);
    /// Something in place of a task, and without a text. None: there is nothing to be said again.
    void say(Narrator::Clip clip);
    /// Aloud, for a child who asks, whatever the settings are.
    void reReadLastInstructions() { readAgain(Voice::AskedFor); }
    /// As the settings now have it.
    void giveLastInstructionsAnew() { readAgain(Voice::AsSet); }
    /// It is carried out, and not read again.
    void endInstruction();
    void changeInstructionHighlight(Phase phase);
    void showChalkBoard();
    void hideChalkBoard();

    /// The player's `pictureInstructions`: 0 listens and reads, 1 only listens, 2 only reads.
    void checkSettings();
    void setDifficulty(int newDifficulty);
    /// A child who can't read would silence every picture, for good.
    void askToOnlyRead();

    void onCreate() override;

    FIELDS(narrator, chalkBoardScript, shelfScript, helpButton, instructionListen, instructionDo,
           instructionNarritive, readAndListenIndicator, listenOnlyIndicator, readOnlyIndicator,
           hideChalkAfterReadDelay)
    OPERATIONS(reReadLastInstructions, giveLastInstructionsAnew, setDifficulty, askToOnlyRead)

private:
    enum class Voice { Silent, AsSet, AskedFor };

    void take(Narrator::Clip clip, const std::string& text);
    void readAgain(Voice voice);
    void read(Voice voice);
    engine::Routine followReading(float clipLength, float boardStays);
    void RevealInstruction(const engine::Box& indicator);

    Phase phase_ = Phase::None;
    Narrator::Clip clip_;
    std::string text_;
    bool instructionsInitialized = false;
    engine::RoutineHandle hideChalkboardRoutine;
    float indicatorsRestX_ = 0;
};

}  // namespace Kelvaro
