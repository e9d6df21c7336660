/*
 * Lays a two-part tutorial over a music game and holds its MIDI songs meanwhile. At the start the
 * component copies a listening and a playing overlay that fit the game type, chains the second to
 * the first and gives both a link back to itself. showTutorial shows the background, begins the
 * first overlay and pauses the players; animationFinished undoes the pause and hides the
 * background.
 */
#include "skillgames/tutorial/tutorialButton.h"

#include <string>

#include "app/GameManagerScript.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "skillgames/tutorial/TutorialAnimation.h"

namespace Kelvaro {

using namespace engine;

REGISTER(tutorialButton);

void tutorialButton::onStart() {
    if (!enableTutorial) return object().hide();
    tutorialState = 0;
    // Taken before makeOverlays puts its copy into tutorialObject, or anim would belong to the
    // copy.
    if (tutorialObject) anim = tutorialObject->get<Animator>();
    gameManagerScript = GameManagerScript::instance;
    if (!gameManagerScript) return;

    makeOverlaysOfGame();
    for (const ObjectRef& overlay : {tutorialObject, chainedTutorial}) {
        if (!overlay) continue;
        if (auto* animation = overlay->get<TutorialAnimation>()) animation->tutorialButton = this;
        overlay->transform.setLocalPosition(Vec3(0));
    }
    if (!tutorialObject) object().hide();
}

void tutorialButton::makeOverlaysOfGame() {
    using enum SharedUtil::LevelTypeEnum;
    switch (gameManagerScript->selectedSkillGametype) {
        case typeInstrument:
            return makeOverlays(listenInstrumentTutorial, playInstrumentTutorial);
        case typeRhythm:
            return makeOverlays(listenRhythmTutorial, playRhythmTutorial);
        case typeMelody:
            return makeOverlays(listenMelodyTutorial, playMelodyTutorial);
        case typePiano:
        case typePianoLS:
            return makeOverlays(listenPianoTutorial, playPianoTutorial);
        default:
            return;
    }
}

void tutorialButton::makeOverlays(const ObjectRef& listen, const ObjectRef& play) {
    // Both or neither: with one missing, tutorialObject keeps what the scene gave it, and if that
    // is nothing, onStart hides the button.
    if (!listen || !play) return;
    tutorialObject = &world().copy(*listen, background->parent());
    chainedTutorial = &world().copy(*play, background->parent());
    tutorialObject->get<TutorialAnimation>()->chainedTutorial = chainedTutorial;
}

void tutorialButton::showTutorial() {
    background->show();
    if (tutorialObject) TutorialAnimation::begin(*tutorialObject);
    pauseMidi();
}

void tutorialButton::nextTutorial() {
    constexpr int lastStep = 3;
    // Counts before it triggers, so the first call after onStart sends "tutorial1"; the third
    // sends "tutorial3" and asks for the menu in the same call.
    ++tutorialState;
    if (anim) anim->trigger("tutorial" + std::to_string(tutorialState));
    if (tutorialState == lastStep) scenes().load("StartMenuV2");
}

void tutorialButton::pauseMidi() {
    const auto players = world().findAll<MidiSeqKaraokeScript>();
    midiSeqKaraokeScripts.assign(players.begin(), players.end());
    midiSeqKaraokeScriptsPaused.assign(players.size(), true);
    for (const auto& player : midiSeqKaraokeScripts)
        if (player) player->setState(MidiSeqStates::Pausing);
    // The state alone would leave held notes sounding through the whole explanation.
    if (!players.empty()) players.front()->cleanUpMidi();
}

// Players that are gone, or whose state has changed since the pause, are left alone. Without an
// earlier pause the list is empty and nothing happens.
void tutorialButton::resumeMidi() {
    for (const auto& player : midiSeqKaraokeScripts)
        if (player && player->state() == MidiSeqStates::Pausing) player->setState(MidiSeqStates::Playing);
    midiSeqKaraokeScriptsPaused.assign(midiSeqKaraokeScripts.size(), false);
}

void tutorialButton::animationFinished() {
    background->hide();
    resumeMidi();
}

}  // namespace Kelvaro
