#pragma once

#include <string>
#include <string_view>

namespace engine {

/// The character that begins at byte `place` of a text in UTF-8; moves `place` behind it. Bytes
/// that aren't UTF-8 read as U+FFFD, one by one.
char32_t nextCharacter(std::string_view text, std::size_t& place);
std::string toText(char32_t character);
/// The same text with U+FFFD in place of what isn't UTF-8.
std::string validText(std::string_view text);
/// Of a file that doesn't say how it is written: what isn't UTF-8 is Western European, as Windows has it.
std::string textFrom(std::string_view bytes);
std::u32string charactersOf(std::string_view text);
/// Whether its first letter is of a script such as Hebrew, which is read from right to left.
bool readsFromRight(std::string_view text);
/// Empty where nothing of the text would be seen.
std::string withoutOuterBlanks(const std::string& text);
/// A letter and its accents become one character, where there is one for them.
std::string composed(std::string_view text);
/// "Émile" becomes "Emile".
std::string withoutAccents(std::string_view text);
/// Character by character, and the same in every language.
std::string lowerCase(std::string_view text);
std::string upperCase(std::string_view text);

}  // namespace engine
