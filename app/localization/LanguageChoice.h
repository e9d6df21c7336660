#pragma once

namespace Kelvaro {

/// The choice of a language.
struct LanguageChoice {
    enum class SetForType { User, Player };

    /// Whose language is being chosen.
    static inline SetForType _setFor = SetForType::User;
};

}  // namespace Kelvaro
