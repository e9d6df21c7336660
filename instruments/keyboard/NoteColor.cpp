#include "instruments/keyboard/NoteColor.h"

#include <array>

#include "engine/ui/Graphic.h"

namespace Kelvaro {

engine::Color colourOfNote(int note) {
    constexpr std::array colours{"#FF7B7B", "#FF946A", "#FFAB57", "#FFC65A", "#FFE15C", "#86DD73",
                                 "#70DBA8", "#5BD9DB", "#6CC6ED", "#7DB4FF", "#B9A7F4", "#F59BE8"};
    engine::Color colour;
    engine::Color::parse(colours.at(pitchClassOf(note)), colour);
    return colour;
}

/// Shows the colour of a note.
class NoteColor : public engine::Component {
public:
    int note = 0;                       // from 0 for C to 11
    engine::Ref<engine::Graphic> face;  // none: the one on its own object

    void onCreate() override { (face ? *face : *get<engine::Graphic>()).color = colourOfNote(note); }

    FIELDS(note, face)
};

REGISTER(NoteColor);

}  // namespace Kelvaro
