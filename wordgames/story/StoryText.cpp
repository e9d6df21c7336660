/*
 * Splits a text into plain stretches and fillings; joined in order, they give the whole story,
 * which is what filledStory does.
 */
#include "wordgames/story/StoryText.h"

namespace Kelvaro {

std::vector<std::string> storyPieces(const std::string& text, const GapFillings& fillings) {
    std::vector<std::string> pieces;
    std::size_t done = 0;
    for (auto open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
        const auto close = text.find('}', open);
        if (close == text.npos) break;
        const auto filling = fillings.find(text.substr(open + 1, close - open - 1));
        // The gap stays part of the next plain piece, because done doesn't move. With only animal
        // = cat, "A {animal} ran {far}" gives "A ", "cat" and " ran {far}".
        if (filling == fillings.end()) continue;
        pieces.push_back(text.substr(done, open - done));
        pieces.push_back(filling->second);
        done = close + 1;
    }
    pieces.push_back(text.substr(done));
    return pieces;
}

std::string filledStory(const std::string& text, const GapFillings& fillings) {
    std::string whole;
    for (const std::string& piece : storyPieces(text, fillings)) whole += piece;
    return whole;
}

}  // namespace Kelvaro
