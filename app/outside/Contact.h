#pragma once

#include <string>

namespace Kelvaro {

/// To whom adults write, as the settings say. Where they name nobody, it isn't offered; see `ContactEntry`.
struct Contact {
    static inline std::string families, schools;

    static bool isOffered() { return !families.empty(); }
};

}  // namespace Kelvaro
