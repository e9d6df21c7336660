/*
 * Reads the text of an SVG path in one pass and starts a new contour at each move. The reader
 * takes a letter, then the numbers its command needs, and repeats the command while numbers
 * follow. Lines add one point; curves, quadratic ones raised to cubic first, are halved until flat
 * and add the end of each piece. The pen and the last handle carry over between commands. A reader
 * serves for one path, since reading moves its contours out.
 */
#include <cctype>
#include <charconv>

#include "notation/Xml.h"
#include "notation/building/Outline.h"

namespace Kelvaro::Notation {

namespace {

class PathReader {
public:
    explicit PathReader(std::string_view data) : rest_(data) {}

    std::vector<Contour> read() {
        char command = 0;
        while (skipSeparators()) {
            if (std::isalpha(static_cast<unsigned char>(rest_[0]))) {
                command = rest_[0];
                rest_.remove_prefix(1);
            }
            follow(command);
            // Numbers without a letter repeat the command before; after a move they draw.
            if (command == 'M' || command == 'm') command = command == 'M' ? 'L' : 'l';
            // A close takes no numbers, so repeating it would never use up the text; with 0, a
            // number after it throws.
            if (command == 'Z' || command == 'z') command = 0;
        }
        return std::move(contours_);
    }

private:
    bool skipSeparators() {
        rest_.remove_prefix(std::min(rest_.find_first_not_of(" ,\t\r\n"), rest_.size()));
        return !rest_.empty();
    }

    float number() {
        constexpr float farthest = 1e7f;
        skipSeparators();
        float value = 0;
        const auto [end, error] = std::from_chars(rest_.data(), rest_.data() + rest_.size(), value);
        // Written with a "not" so that "nan", which from_chars accepts, is refused too.
        if (error != std::errc() || !(std::abs(value) < farthest))
            throw NotationError("a path lacks a number");
        rest_.remove_prefix(std::size_t(end - rest_.data()));
        return value;
    }

    void follow(char command) {
        const Vec2 origin = std::islower(static_cast<unsigned char>(command)) ? pen_ : Vec2(0);
        // Braces fix the order of the two calls, x before y; parentheses would leave it open.
        const auto point = [&] { return origin + Vec2{number(), number()}; };
        // After a line the last handle is the pen itself, and so is its mirror image.
        const Vec2 mirrored = 2.f * pen_ - lastHandle_;
        const int kind = std::toupper(static_cast<unsigned char>(command));
        if (kind == 'M') contours_.emplace_back();
        if (contours_.empty()) throw NotationError("a path doesn't begin with a move");
        switch (kind) {
            case 'M':
            case 'L':
                return lineTo(point());
            case 'H':
                return lineTo({origin.x + number(), pen_.y});
            case 'V':
                return lineTo({pen_.x, origin.y + number()});
            case 'Z':
                return lineTo(contours_.back().front());
            case 'C':
                return curveTo({pen_, point(), point(), point()});
            case 'S':
                return curveTo({pen_, mirrored, point(), point()});
            case 'Q': {
                const Vec2 handle = point(), end = point();
                return curveTo({pen_, glm::mix(pen_, handle, 2 / 3.f), glm::mix(end, handle, 2 / 3.f), end});
            }
            default:
                throw NotationError("a path has a command that isn't known");
        }
    }

    void lineTo(Vec2 point) {
        contours_.back().push_back(point);
        pen_ = lastHandle_ = point;
    }

    void curveTo(const std::array<Vec2, 4>& curve) {
        constexpr int mostHalvings = 6;
        flatten(curve, mostHalvings);
        // Must follow flatten, whose calls of lineTo set the handle to the pen.
        lastHandle_ = curve[2];
    }

    /// Halves the curve until its pieces are as good as straight.
    void flatten(const std::array<Vec2, 4>& curve, int halvingsLeft) {
        constexpr float tolerance = 1.5f;  // an em of the font has 1,000
        const auto& [a, b, c, d] = curve;
        // On an even, straight run the handles lie at the thirds from a to d, so their distance
        // from there measures the bend. Handles 80 above the thirds give 80, 20, 5 and then 1.25
        // after three halvings: eight pieces.
        const float bend =
            std::max(glm::distance(b, glm::mix(a, d, 1 / 3.f)), glm::distance(c, glm::mix(a, d, 2 / 3.f)));
        if (bend <= tolerance || halvingsLeft == 0) return lineTo(d);
        const Vec2 ab = (a + b) / 2.f, bc = (b + c) / 2.f, cd = (c + d) / 2.f;
        const Vec2 abc = (ab + bc) / 2.f, bcd = (bc + cd) / 2.f, middle = (abc + bcd) / 2.f;
        flatten({a, ab, abc, middle}, halvingsLeft - 1);
        flatten({middle, bcd, cd, d}, halvingsLeft - 1);
    }

    std::string_view rest_;
    std::vector<Contour> contours_;
    Vec2 pen_{0}, lastHandle_{0};
};

}  // namespace

std::vector<Contour> contoursOf(std::string_view pathData) { return PathReader(pathData).read(); }

}  // namespace Kelvaro::Notation
