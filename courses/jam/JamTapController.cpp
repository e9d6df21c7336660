#include "courses/jam/JamTapController.h"

#include <cmath>

#include "courses/musicians/CharacterScript.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"

using namespace engine;

namespace Kelvaro {

REGISTER(JamTapController);

void JamTapController::UserTapped() {
    std::optional<double> before = std::exchange(timeOfLastTap, Time::fixedNow);
    if (before == Time::fixedNow) return;  // two fingers at once are one tap
    constexpr double longestPause = 4;     // after that the child begins to tap anew
    if (before && Time::fixedNow - *before > longestPause) before.reset();
    CalcTempo(before);
    SetTempo();
}

void JamTapController::CalcTempo(std::optional<double> tapBefore) {
    constexpr double hair = 1e-3;  // so that the clock's rounding doesn't make 240 a 239
    // The song may have begun anew meanwhile, at its own tempo.
    if (const auto* player = world().find<MidiSeqKaraokeScript>()) tempo = int(std::lrint(player->tempo));
    const int tapped = tapBefore ? int(120 / (Time::fixedNow - *tapBefore) + hair) : tempo;
    tempo = (tapped + tempo * tapAffectStrength) / (tapAffectStrength + 1);
}

void JamTapController::SetTempo() {
    constexpr int fastest = 240;
    for (auto* player : world().findAll<MidiSeqKaraokeScript>()) player->tempo = float(tempo);
    if (tempo > fastest) Failure();
}

void JamTapController::Failure() {
    timeOfLastTap.reset();
    for (auto* player : world().findAll<MidiSeqKaraokeScript>()) {
        const auto* musician = player->character ? player->character->get<CharacterScript>() : nullptr;
        ResetSong(*player, musician);
        if (musician && musician->childRigController) musician->childRigController->PlayLose();
    }
}

void JamTapController::ResetSong(MidiSeqKaraokeScript& player, const CharacterScript* musician) {
    player.Stop();
    player.MuteAllTracks();
    player.Play(player.pickUpBar);
    if (musician) player.UnMuteTrack(musician->currentActiveInstrument);
}

}  // namespace Kelvaro
