/*
 * Shows a rest in black, or in orange while it is highlighted.
 */
#pragma once

#include "notation/nodes/NoteBase.h"

namespace Kelvaro::Notation {

class Rest final : public NoteBase {
public:
    Color getNoteColor() override { return highlight() ? ORANGE_COLOR : Color::black(); }
};

}  // namespace Kelvaro::Notation
