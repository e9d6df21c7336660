#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {

/// The rig of a musician: it holds an instrument, plays it, and cheers or droops. Three animators do
/// the moving, one beside it for the body, one for the hands and one for the face; a clip is the name
/// of a state there. What it wears is its mascot's `Outfit`'s affair.
class CharacterController2017 : public engine::Component {
public:
    using Clips = std::vector<std::string>;
    using Sound = std::shared_ptr<engine::AudioClip>;

    engine::Ref<engine::SceneObject> IKAnimator, faceAnimator;  // carry the hands' and the face's animator
    engine::Ref<engine::Animator> figure;                       // the mascot's own
    Clips bodyAnimations, instrumentPlayAnimations, faceAnimations;  // by slot
    Clips extraAnimationJump;                                        // body, hands
    std::string extraAnimationCelebration;                           // hands
    Clips victoryAnimations, loseAnimations;                         // body, hands, face
    std::string rightResponse, wrongResponse;                        // face
    Sound victoryAudioClip, correctAudioClip, wrongAudioClip;
    bool drumsOn = false;  // it sits at the kit

    /// One that can't be held changes nothing.
    void ChangeInstrument(KelvaroCharacterInstruments instrument);
    void ChangeInstrument(int instrumentNr) { ChangeInstrument(KelvaroCharacterInstruments(instrumentNr)); }
    /// One stroke. At the kit it hits the drum of that General MIDI note, or of that part from 1 to 8.
    void Play(int noteNr);
    void PlayMulti(int multiPart) { Play(multiPart); }
    /// Of the kit only that drum and the sticks stay in full sight.
    void highlightDrum(int noteNr);

    void PlayVictory() { react(victoryAnimations, victoryAudioClip); }
    void PlayLose() { react(loseAnimations, wrongAudioClip); }
    void RightAnswer() { respond(rightResponse, correctAudioClip); }
    void WrongAnswer() { respond(wrongResponse, wrongAudioClip); }
    void playExtraAnimationJump();
    void playExtraAnimationCelebration() { start(handAnimator, extraAnimationCelebration); }
    /// For the body's clips: one of the mascot's own movements goes with them.
    void moveFigure(const std::string& state) { start(figure, state); }

    void changeAccessorie(int catagoryNr, int itemNr, bool playAudio);
    void setupAccessories(bool playAudio);

    void onCreate() override;

    FIELDS(IKAnimator, faceAnimator, figure, bodyAnimations, instrumentPlayAnimations, faceAnimations,
           extraAnimationJump, extraAnimationCelebration, victoryAnimations, loseAnimations, rightResponse,
           wrongResponse, victoryAudioClip, correctAudioClip, wrongAudioClip)
    OPERATIONS(Play, PlayVictory, PlayLose, RightAnswer, WrongAnswer, playExtraAnimationJump,
               playExtraAnimationCelebration, moveFigure, setupAccessories)

private:
    static void start(const engine::Ref<engine::Animator>& animator, const std::string& clip);
    void react(const Clips& clips, const Sound& sound);
    void respond(const std::string& clip, const Sound& sound);
    void sound(const Sound& clip);

    engine::Ref<engine::Animator> idleAnimator, handAnimator, headAnimator;
};

}  // namespace Kelvaro
