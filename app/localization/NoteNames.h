#pragma once

#include <string>

namespace Kelvaro {

/// What keys, cards and tasks call the notes: "C" as the app teaches it, in whatever language its texts are,
/// or "Do" where an adult has chosen that. In the text a name stands as "{piano_note_c}".
std::string withNoteNames(const std::string& text);
/// Whether they are called do, re, mi.
bool areNotesSung();

}  // namespace Kelvaro
