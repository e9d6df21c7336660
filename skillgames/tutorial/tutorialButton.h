#pragma once

#include <vector>

#include "engine/animation/Animator.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

class GameManagerScript;
class MidiSeqKaraokeScript;

/// Explains a music game in two overlays, how to listen and how to play, while its songs wait.
class tutorialButton : public engine::Component {
public:
    using ObjectRef = engine::Ref<engine::SceneObject>;

    /// A developer option; without it the button hides.
    static inline bool enableTutorial = false;

    ObjectRef background;  // the overlays are made beside it
    ObjectRef listenInstrumentTutorial, playInstrumentTutorial, listenRhythmTutorial, playRhythmTutorial;
    ObjectRef listenMelodyTutorial, playMelodyTutorial, listenPianoTutorial, playPianoTutorial;
    ObjectRef tutorialObject;  // the first overlay; a scene may bring its own
    ObjectRef chainedTutorial;
    engine::Ref<engine::Animator> anim;  // of the scene's own overlay
    int tutorialState = 0;
    engine::Ref<GameManagerScript> gameManagerScript;
    std::vector<engine::Ref<MidiSeqKaraokeScript>> midiSeqKaraokeScripts;  // as of the last pause
    std::vector<bool> midiSeqKaraokeScriptsPaused;

    void showTutorial();
    /// One step of the scene's own overlay: the triggers "tutorial1" to "tutorial3". The last one leaves.
    void nextTutorial();
    void pauseMidi();
    /// All that pause play, also those that had stopped before.
    void resumeMidi();
    void animationFinished();

    void onStart() override;

    FIELDS(background, listenInstrumentTutorial, playInstrumentTutorial, listenRhythmTutorial,
           playRhythmTutorial, listenMelodyTutorial, playMelodyTutorial, listenPianoTutorial,
           playPianoTutorial, tutorialObject, chainedTutorial)
    OPERATIONS(showTutorial, nextTutorial, pauseMidi, resumeMidi, animationFinished)

private:
    void makeOverlaysOfGame();
    void makeOverlays(const ObjectRef& listen, const ObjectRef& play);
};

}  // namespace Kelvaro
