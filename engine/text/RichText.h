#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"

namespace engine {

/// A text with mark-up, taken apart into what is shown and how:
/// <b>, <color=#FFC928> or <color=red>, <size=60> or <size=150%>, <link="id">, each closed as
/// </b>, </color>, </size>, </link>. What isn't one of these is text and is shown.
struct RichText {
    /// What a tag does to the bytes from `begin` up to `end` of the text shown.
    struct Span {
        int begin = 0, end = 0;
        bool isBold = false;
        std::optional<Color> color;
        std::optional<float> size;   // an em
        std::optional<float> scale;  // of the size around it
        std::optional<std::string> link;
    };

    std::string text;
    std::vector<Span> spans;  // in the order in which they begin

    static RichText read(const std::string& markup);
};

}  // namespace engine
