#pragma once

#include <functional>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/graphics/shapes/ParticleEffect.h"
#include "shared/Narrator.h"
#include "wordgames/host/HelpingHand.h"

namespace Kelvaro {

/// The mascot who leads through a word game: it says and shows what to do, cheers and comforts.
///
/// Scenes take it from templates/wordgames/Stage.json.
class GameHost : public engine::Component {
public:
    engine::Ref<engine::SceneObject> board;  // holds the game
    engine::Ref<Narrator> narrator;
    engine::Ref<HelpingHand> hand;
    engine::Ref<engine::Animator> mascot;
    engine::Ref<engine::ParticleEffect> confetti;
    engine::Ref<engine::SceneObject> helpPicture;  // hides by itself; or none
    Narrator::Clip instruction, tryAgain;
    std::vector<Narrator::Clip> task;  // what follows the instruction in the open round
    std::vector<Narrator::Clip> praise;
    float patience = 5;  // seconds without a touch before the hand comes

    /// What the hand shows to a child who waits.
    std::function<Gesture()> nextGesture;
    /// Until the child has understood, as the game tells, and again after a mistake.
    bool isHandWanted = true;
    /// Between two rounds there is nothing to explain.
    bool isResting = false;

    void greet();
    /// Says what the round that opens is about. A finger that rests on the board plays no part in it.
    void ask(std::vector<Narrator::Clip> newTask);
    /// The mascot is tapped.
    void repeatInstruction();
    /// The same for a child who waits, unless the level is over.
    void remind();
    void cheer();
    /// When all before it has been said.
    void sayPraise();
    void comfort();

    void onFrame() override;

    FIELDS(board, narrator, hand, mascot, confetti, helpPicture, instruction, tryAgain, praise, patience)
    OPERATIONS(repeatInstruction, remind)

private:
    void explain();

    float idleTime_ = 0;  // seconds
};

}  // namespace Kelvaro
