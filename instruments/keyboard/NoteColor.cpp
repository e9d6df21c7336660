#include <array>

#include "engine/ui/Graphic.h"

namespace Kelvaro {

/// Shows the colour that a note has in all toys.
class NoteColor : public engine::Component {
public:
    int note = 0;                       // from 0 for C to 11
    engine::Ref<engine::Graphic> face;  // none: the one on its own object

    void onCreate() override {
        constexpr std::array colors{"#FF7B7B", "#FF946A", "#FFAB57", "#FFC65A", "#FFE15C", "#86DD73",
                                    "#70DBA8", "#5BD9DB", "#6CC6ED", "#7DB4FF", "#B9A7F4", "#F59BE8"};
        engine::Graphic& painted = face ? *face : *get<engine::Graphic>();
        engine::Color::parse(colors.at(std::size_t(note)), painted.color);
    }

    FIELDS(note, face)
};

REGISTER(NoteColor);

}  // namespace Kelvaro
