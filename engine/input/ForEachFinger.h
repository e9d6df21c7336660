#pragma once

namespace engine {

/// A second base for a component that several fingers may drag at once, each for itself. Elsewhere only the
/// first one drags.
class ForEachFinger {
public:
    virtual ~ForEachFinger() = default;
};

}  // namespace engine
