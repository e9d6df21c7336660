/*
 * Hands an action on to `askParent`, which leaves it to the scene's gate.
 */
#pragma once

#include "app/road/Ask.h"

namespace Kelvaro {

struct IParentalGate {
    static void askBefore(std::function<void()> action) { askParent(std::move(action)); }
};

}  // namespace Kelvaro
