#pragma once

#include <optional>

#include "engine/scene/Component.h"

namespace Kelvaro {

class CharacterScript;
class MidiSeqKaraokeScript;

/// The child taps every second beat, and the band's tempo gives way to that little by little. Much too
/// fast, the musicians give up and begin again.
class JamTapController : public engine::Component {
public:
    int tapAffectStrength = 5;  // how many times the old tempo outweighs a tap
    int tempo = 80;

    void UserTapped();

    FIELDS(tapAffectStrength)
    OPERATIONS(UserTapped)

private:
    void CalcTempo(std::optional<double> tapBefore);
    void SetTempo();
    void Failure();
    static void ResetSong(MidiSeqKaraokeScript& player, const CharacterScript* musician);

    std::optional<double> timeOfLastTap;
};

}  // namespace Kelvaro
