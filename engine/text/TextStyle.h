#pragma once

#include <memory>
#include <string>

#include "engine/core/Describe.h"
#include "engine/text/Font.h"

namespace engine {

/// In right-to-left text left and right change sides.
enum class HorizontalAlign { Left, Center, Right };
enum class VerticalAlign { Top, Middle, Bottom };

/// A text and all that decides where its letters stand.
struct TextStyle {
    std::string text;
    /// Reads mark-up (see RichText.h). Leave it off for a person's own words.
    bool isRich = false;
    std::shared_ptr<Font> font;  // none: the app's own
    float fontSize = 40;         // of an em
    bool isBold = false;
    HorizontalAlign horizontal = HorizontalAlign::Center;
    VerticalAlign vertical = VerticalAlign::Middle;
    bool wraps = true;
    /// Takes the largest size, between these two, at which the text fits its box. A single line that is still
    /// too long ends in "…".
    bool fitsBox = false;
    float smallestSize = 18, largestSize = 72;
    float lineSpacing = 1;       // 1 is the usual distance
    float characterSpacing = 0;  // in hundredths of an em
    bool isRightToLeft = false;
    /// 0 shows the whole text, 1 and more only so many lines as fit the box, page by page.
    int page = 0;

    bool operator==(const TextStyle&) const = default;

    FIELDS(text, isRich, font, fontSize, isBold, horizontal, vertical, wraps, fitsBox, smallestSize,
           largestSize, lineSpacing, characterSpacing, isRightToLeft, page)
};

}  // namespace engine
