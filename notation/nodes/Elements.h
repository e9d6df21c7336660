#pragma once

#include "notation/nodes/NodeBase.h"

// The kinds that are little more than a name, so that others can find them by their class.
namespace Kelvaro::Notation {

class Accid final : public NodeBase {};
class BoundaryEnd final : public NodeBase {};
class BoundaryStart final : public NodeBase {};
class Clef final : public NodeBase {};
class Ellipse final : public NodeBase {};
class KeySig final : public NodeBase {};
class Layer final : public NodeBase {};
class LedgerLine final : public NodeBase {};
class LedgerLines final : public NodeBase {};
class MeterSig final : public NodeBase {};
class PageBreak final : public NodeBase {};
class Path final : public NodeBase {};
class Pedal final : public NodeBase {};
class Polygon final : public NodeBase {};
class RectNode final : public NodeBase {};
class Section final : public NodeBase {};
class Syl final : public NodeBase {};
class SystemNode final : public NodeBase {};
class Tie final : public NodeBase {};
class Verse final : public NodeBase {};

class Stem final : public NodeBase {
public:
    /// Only for who asks: it is drawn in its note's colour.
    Color getRenderColor() override { return {0, 1, 0, 1}; }
};

class Beam final : public NodeBase {
public:
    /// That of its first note; -1 without notes.
    int timeOn() const;
};

/// The earliest `timeOn` of these notes; -1 where there are none.
int earliestTimeOn(const std::vector<Note*>& notes);

}  // namespace Kelvaro::Notation
