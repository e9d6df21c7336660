/*
 * Lays out one marker per try and colours them from left to right as answers come in.
 * setupTurnCounter starts a row afresh and has to run before answerWas can find a marker.
 * `answers` is both the count and the index of the next marker.
 */
#include "skillgames/score/turnCounterScript.h"

#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/World.h"
#include "engine/ui/Graphic.h"

using namespace engine;

namespace Kelvaro {

REGISTER(turnCounterScript);

void turnCounterScript::setupTurnCounter(int newTurnCounts) {
    constexpr float spacing = 80;
    answers = correctAnswers = incorrectAnswers = 0;
    object().clear();
    turnCounterObjects.clear();
    turnCounts = newTurnCounts;
    for (int j = 0; j < turnCounts; ++j) {
        SceneObject& marker = world().copy(*turnCounterObject, &object());
        // Centres the row on the template's position: five markers lie at -160, -80, 0, 80 and 160
        // from it, four at -120, -40, 40 and 120.
        marker.get<Box>()->position.x += spacing * (float(j) - float(turnCounts - 1) / 2);
        marker.show();
        fadeIn(marker, 0.25f * float(j));
        turnCounterObjects.emplace_back(&marker);
    }
    if (!plate) return;
    plate->size.x = spacing * float(turnCounts) + 24;
    plate->object().show();
}

/// By the tint, so that an early answer's colour isn't faded over.
void turnCounterScript::fadeIn(SceneObject& marker, float delay) {
    Graphic* picture = marker.get<Graphic>();
    // The marker is already shown, so it has to be transparent now, or it would be visible while
    // it waits for its turn.
    picture->tint.a = 0;
    tween(marker)
        .wait(delay)
        .then([sound = soundOn ? marker.get<AudioSource>() : nullptr] {
            if (sound) sound->play();
        })
        .value(0.f, 1.f, 1, [picture](float alpha) { picture->tint.a = alpha; });
}

void turnCounterScript::answerWas(bool correct) {
    // Answers beyond the row, or before there is one, are counted but have no marker to change.
    if (answers >= std::ssize(turnCounterObjects)) return void(++answers);
    // Returns before `answers` moves on, so where right answers don't count the next wrong one
    // takes this marker.
    if (correct && !countCorrectAnswers) return;
    ++(correct ? correctAnswers : incorrectAnswers);
    SceneObject& marker = *turnCounterObjects[answers++];
    marker.get<Graphic>()->color = correct ? correctColor : incorrectColor;
    if (SceneObject* sign = marker.child(correct ? "right" : "wrong")) sign->show();
    tween(marker).punchScale(Vec3(0.4f), 0.5f);
}

}  // namespace Kelvaro
