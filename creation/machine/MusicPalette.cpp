/*
 * Answers what a note or rhythm looks like by searching the draggable pieces below the palette's
 * object. Nothing is cached: each question goes through pieces(), so a colour changed by
 * checkForAltColours is what colorOf gives from then on.
 */
#include "creation/machine/MusicPalette.h"

#include <algorithm>
#include <array>

#include "engine/scene/SceneObject.h"
#include "engine/text/Label.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MusicMachineSettingsSO);
REGISTER(MusicPalette);

// Hidden pieces are included: fitTo must find them to show them again, and slots may still ask for
// their looks.
std::vector<MusicBlockDrag*> MusicPalette::pieces() const { return object().getAll<MusicBlockDrag>(true); }

const MusicBlockDrag* MusicPalette::pieceOf(int noteValue) const {
    for (const MusicBlockDrag* piece : pieces())
        if (piece->kind == MusicBlockDrag::Kind::Color && piece->noteValue == noteValue) return piece;
    return nullptr;
}

Color MusicPalette::colorOf(int noteValue) const {
    const MusicBlockDrag* piece = pieceOf(noteValue);
    return piece ? piece->noteImageColor->color : Color::white();
}

std::string MusicPalette::nameOf(int noteValue) const {
    const MusicBlockDrag* piece = pieceOf(noteValue);
    return piece ? piece->object().getBelow<Label>(/*inactiveToo=*/true)->text : "";
}

std::shared_ptr<Picture> MusicPalette::pictureOf(const Machine::Rhythm& rhythm) const {
    // The whole rhythm is compared, as a quarter note and a rest differ in isRest alone. An empty
    // rhythm is kept from matching a piece that has none.
    for (const MusicBlockDrag* piece : pieces())
        if (rhythm.noteBeats > 0 && piece->rhythm() == rhythm) return piece->noteImage->picture;
    return nullptr;
}

void MusicPalette::fitTo(int timeSignature) {
    for (MusicBlockDrag* piece : pieces())
        piece->object().setActive(piece->rhythm().width() <= timeSignature);
}

void MusicPalette::checkForAltColours() {
    // Indexed by noteValue, one colour for each semitone from 0 to 11; at() throws beyond that.
    constexpr std::array altColours{"#FFD754", "#FFD754", "#F18C8B", "#F15C5A", "#62B291", "#5DA5FF",
                                    "#5DA5FF", "#F8B471", "#F8B471", "#C7679F", "#C7679F", "#AB6825"};
    if (!UserManagerScript::instance) return;
    const auto isOwn = [](const std::string& address) {
        return UserManagerScript::instance->udata().userEmail == address;
    };
    if (std::ranges::none_of(settings->altColourAddresses, isOwn)) return;
    for (MusicBlockDrag* piece : pieces())
        if (piece->kind == MusicBlockDrag::Kind::Color)
            Color::parse(altColours.at(std::size_t(piece->noteValue)), piece->noteImageColor->color);
}

}  // namespace Kelvaro
