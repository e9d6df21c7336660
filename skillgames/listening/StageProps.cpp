/*
 * Holds small independent scene components for the listening games. Some act once when they start:
 * a spoken instruction, a layout change and a filter on the instrument list. The pointing hand
 * instead keeps itself going with delayed calls.
 */
#include "skillgames/listening/StageProps.h"

#include "app/GameManagerScript.h"
#include "courses/musicians/GameHelper.h"
#include "courses/musicians/ItemScript.h"
#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"

using namespace engine;

namespace Kelvaro {

REGISTER(SpokenTask);
REGISTER(TheatreLayout);
REGISTER(HandPointing);
REGISTER(InstrumentSlider);
REGISTER(InstrumentItem);
REGISTER(SkillGameBackgroundScaler);

void SpokenTask::say() {
    if (!GameManagerScript::instance) return;
    const auto line =
        std::ranges::find(lines, GameManagerScript::instance->selectedSkillGametype, &Line::levelType);
    // A game type without a line stays silent.
    if (line == lines.end()) return;
    const bool areSeveral = world().findAllByTag("Character").size() > 1;
    // The clip for several needs two or more characters, and falls back to the ordinary one if it
    // isn't set.
    get<AudioSource>()->clip = areSeveral && line->clipForSeveral ? line->clipForSeveral : line->clip;
    get<AudioSource>()->play();
}

void TheatreLayout::onStart() {
    // The panel's rows must already be set when this starts.
    if (panel->rows < 2) return;
    get<Box>()->position = asidePosition;
    transform().setLocalScale({asideScale, asideScale, 1});
    panel->get<Box>()->position = panelPosition;
    panel->get<Box>()->setSize(panelSize);
}

void HandPointing::onFrame() {
    // Clears the flag as it reads it, so one request starts the tapping once.
    if (std::exchange(startHandTap, false)) handTapDown();
}

void HandPointing::handTapDown() {
    move(1);
    callLater(&HandPointing::handTapUp, handTapSpeed);
}

void HandPointing::handTapUp() {
    move(0);
    // Each half schedules the other, which is why cancelling the pending call ends the tapping.
    // With the defaults, 0.25 seconds up and 0.75 until the next tap make a cycle of one second.
    callLater(&HandPointing::handTapDown, handTapSpeed + handTapDelay);
}

void HandPointing::move(float share) {
    tween(*this).moveToLocal({0, share * tapDistance, 0}, handTapSpeed);
    // The distance is in turns and the tween takes degrees: 0.25 * 360 = 90.
    tween(*this).rotateTo(share * rotateDistance * 360, handTapSpeed);
}

void InstrumentSlider::onStart() {
    const GameManagerScript* game = GameManagerScript::FindGameManagerScript();
    if (!game || !game->kelvaroLevel || game->kelvaroLevel->usedInstruments.empty()) return;
    const auto& used = game->kelvaroLevel->usedInstruments;
    for (ItemScript* item : object().getAll<ItemScript>(/*inactiveToo=*/true))
        item->isImplemented &=
            std::ranges::count(used, Util::GameHelper::FindInstrumentByName(item->instrumentName)) > 0;
}

}  // namespace Kelvaro
