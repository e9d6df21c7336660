#pragma once

namespace engine {

/// While it is on, the keyboard gives text (`TextTyped`) beside its keys: with accents, and composed where
/// the language needs that.
void setTextInput(bool isOn);

}  // namespace engine
