#pragma once

#include <string>

#include "engine/core/Pattern.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

/// What a new password has to have.
struct PasswordRules {
    bool hasCapital = false;
    bool hasNumber = false;  // from 1 to 9
    bool isLongEnough = false;

    static PasswordRules metBy(const std::string& password) {
        static const engine::Pattern capital(R"(\p{Lu})");
        return {capital.isFoundIn(password), password.find_first_of("123456789") != password.npos,
                engine::charactersOf(password).size() >= 8};
    }

    bool areAllMet() const { return hasCapital && hasNumber && isLongEnough; }
    /// How full the bar is; all three give a little more than the whole.
    float strength() const { return 0.34f * float(hasCapital + hasNumber + isLongEnough); }
};

}  // namespace Kelvaro
