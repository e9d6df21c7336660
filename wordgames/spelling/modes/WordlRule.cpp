/*
 * Compares a guess with the answer in two passes: the first gathers the answer's letters that
 * weren't hit, the second marks each position against them.
 */
#include "wordgames/spelling/modes/WordlRule.h"

namespace Kelvaro {

std::vector<LetterMark> judgeGuess(const std::u32string& guess, const std::u32string& answer) {
    // For the answer "hello" and the guess "lolly" this holds "heo": the first l is absent, the o
    // elsewhere, and both l's in the middle are in place.
    std::u32string unmatched;
    for (std::size_t i = 0; i < answer.size(); ++i)
        if (guess.at(i) != answer[i]) unmatched += answer[i];

    std::vector<LetterMark> marks;
    for (std::size_t i = 0; i < answer.size(); ++i) {
        if (guess[i] == answer[i])
            marks.push_back(LetterMark::InPlace);
        else
            marks.push_back(unmatched.find(guess[i]) != unmatched.npos ? LetterMark::Elsewhere
                                                                       : LetterMark::Absent);
    }
    return marks;
}

}  // namespace Kelvaro
