#pragma once

#include <string>
#include <vector>

namespace Kelvaro {

/// What the word puzzle tells of a letter, from the least to the most.
enum class LetterMark { Unknown, Absent, Elsewhere, InPlace };

/// One mark for each letter of a guess as long as the answer. Only letters in their place use up the
/// answer's letters; once they have, that letter is marked as elsewhere no more.
std::vector<LetterMark> judgeGuess(const std::u32string& guess, const std::u32string& answer);

}  // namespace Kelvaro
