#include "courses/jam/JamTapController.h"

#include "courses/musicians/CharacterScript.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"

using namespace engine;

namespace Kelvaro {

REGISTER(JamTapController);

void JamTapController::UserTapped() {
    constexpr double hair = 1e-3;  // so that the clock's rounding doesn't make 240 a 239
    const std::optional<double> before = std::exchange(timeOfLastTap, Time::fixedNow);
    if (before == Time::fixedNow) return;  // two fingers at once are one tap
    const int tapped = before ? int(120 / (Time::fixedNow - *before) + hair) : tempo;
    tempo = (tapped + tempo * tapAffectStrength) / (tapAffectStrength + 1);
    SetTempo();
}

void JamTapController::SetTempo() {
    constexpr int fastest = 240;
    for (auto* player : world().findAll<MidiSeqKaraokeScript>()) player->tempo = float(tempo);
    if (tempo > fastest) Failure();
}

void JamTapController::Failure() {
    for (auto* player : world().findAll<MidiSeqKaraokeScript>()) {
        player->Stop();
        player->MuteAllTracks();
        player->Play(player->pickUpBar);
        const auto* musician = player->character ? player->character->get<CharacterScript>() : nullptr;
        if (!musician) continue;
        player->UnMuteTrack(musician->currentActiveInstrument);
        if (musician->childRigController) musician->childRigController->PlayLose();
    }
}

}  // namespace Kelvaro
