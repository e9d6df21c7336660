#pragma once

namespace engine {

/// While it is on, the keyboard gives text (`TextTyped`) beside its keys: with accents, and composed where
/// the language needs that. A touch screen may then bring up a keyboard of its own.
void setTextInput(bool isOn);
bool isTextInputOn();

}  // namespace engine
