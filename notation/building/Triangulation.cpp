/*
 * Fills contours with triangles, and widens them for a pen. Filling drops repeated points, sorts
 * the contours into outlines and their holes, joins each hole to its outline by a cut, and clips
 * triangles off the single line that results. The later steps rely on outlines running against the
 * clock and holes with it, so that the inside lies to the left. Left and clock are meant with y
 * upwards. The shapes of one call share a mesh.
 */
#include <algorithm>
#include <numeric>

#include "notation/Xml.h"
#include "notation/building/Outline.h"

namespace Kelvaro::Notation {

namespace {

/// Above 0 where the way from a over b to c turns left.
double turn(Vec2 a, Vec2 b, Vec2 c) {
    return (double(b.x) - a.x) * (double(c.y) - a.y) - (double(b.y) - a.y) * (double(c.x) - a.x);
}

/// Twice the area; below 0 for a contour that runs with the clock.
double signedArea(const Contour& contour) {
    double area = 0;
    // Adds up the triangles fanned out from the first point: a square of side 10 gives 100 + 100 =
    // 200. Fewer than three points give 0.
    for (std::size_t i = 1; i + 1 < contour.size(); ++i) area += turn(contour[0], contour[i], contour[i + 1]);
    return area;
}

bool surrounds(const Contour& contour, Vec2 point) {
    bool isInside = false;
    Vec2 from = contour.back();
    for (Vec2 to : contour) {
        // Counts the edges that pass the point's height on its right; an odd count means inside.
        // Using > for both ends counts a line through a corner at that height once.
        if ((from.y > point.y) != (to.y > point.y) && (turn(from, to, point) > 0) == (to.y > from.y))
            isInside = !isInside;
        from = to;
    }
    return isInside;
}

bool crosses(const Contour& contour, Vec2 a, Vec2 b) {
    Vec2 from = contour.back();
    for (Vec2 to : contour) {
        // Strictly below 0, because the cut ends on a corner of the outline, and touching the
        // edges that meet there must not count.
        if (turn(a, b, from) * turn(a, b, to) < 0 && turn(from, to, a) * turn(from, to, b) < 0) return true;
        from = to;
    }
    return false;
}

/// Whether the way from that corner to the point begins inside the contour.
bool facesInwards(const Contour& contour, std::size_t corner, Vec2 point) {
    const Vec2 before = contour[(corner + contour.size() - 1) % contour.size()], here = contour[corner];
    const Vec2 after = contour[(corner + 1) % contour.size()];
    const bool leftOfArrival = turn(before, here, point) > 0, leftOfDeparture = turn(here, after, point) > 0;
    // A corner that juts out needs the point left of both edges, one that cuts in left of either.
    // Earlier cuts put corners in twice, and this picks the copy facing the hole.
    return turn(before, here, after) > 0 ? leftOfArrival && leftOfDeparture
                                         : leftOfArrival || leftOfDeparture;
}

/// Makes a hole part of the outline, by a cut from its rightmost point to the nearest corner in sight
/// on its right. Holes that reach further to the right must have been joined before.
void joinHole(Contour& outline, Contour hole) {
    std::ranges::rotate(hole, std::ranges::max_element(hole, {}, [](Vec2 point) { return point.x; }));
    const Vec2 mouth = hole.front();
    std::vector<std::size_t> corners(outline.size());
    std::iota(corners.begin(), corners.end(), 0);
    std::ranges::sort(corners, {}, [&](std::size_t corner) { return glm::distance(outline[corner], mouth); });
    for (const std::size_t corner : corners) {
        const Vec2 end = outline[corner];
        if (end.x <= mouth.x || !facesInwards(outline, corner, mouth) || crosses(outline, mouth, end))
            continue;
        // The line now goes to the hole, round it and back along the same cut, so mouth and end
        // occur twice: an outline of 4 and a hole of 4 make 10 corners.
        hole.insert(hole.end(), {mouth, end});
        outline.insert(outline.begin() + std::ptrdiff_t(corner) + 1, hole.begin(), hole.end());
        return;
    }
}

bool isEar(const Contour& outline, const std::vector<std::uint16_t>& left, Vec2 a, Vec2 b, Vec2 c) {
    if (turn(a, b, c) <= 0) return false;
    const Vec2 low = glm::min(a, glm::min(b, c)), high = glm::max(a, glm::max(b, c));
    for (const std::uint16_t corner : left) {
        // Cuts repeat corners, so a second copy of one of the ear's own must not block it.
        const Vec2& p = outline[corner];
        if (p.x < low.x || p.x > high.x || p.y < low.y || p.y > high.y || p == a || p == b || p == c)
            continue;
        if (turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0) return false;
    }
    return true;
}

/// Cuts off one corner after the other. Where an outline crosses itself, what can be filled is.
void clipEars(const Contour& outline, engine::Mesh& mesh) {
    const std::size_t first = mesh.vertices.size();
    for (Vec2 point : outline) mesh.vertices.emplace_back(point, 0);
    std::vector<std::uint16_t> left(outline.size());
    std::iota(left.begin(), left.end(), 0);
    // A full round without an ear ends the loop. Each cut drops one corner, so 10 corners give 8
    // triangles if none is left over.
    for (std::size_t at = 0, failures = 0; left.size() >= 3 && failures < left.size(); ++at) {
        at %= left.size();
        const std::array ear{left[(at + left.size() - 1) % left.size()], left[at],
                             left[(at + 1) % left.size()]};
        if (!isEar(outline, left, outline[ear[0]], outline[ear[1]], outline[ear[2]])) {
            ++failures;
            continue;
        }
        for (const std::uint16_t corner : ear) mesh.triangles.push_back(std::uint16_t(first + corner));
        left.erase(left.begin() + std::ptrdiff_t(at));
        failures = 0;
    }
}

void dropRepeatedPoints(Contour& contour) {
    contour.erase(std::unique(contour.begin(), contour.end()), contour.end());
    if (contour.size() > 1 && contour.front() == contour.back()) contour.pop_back();
}

struct Shape {
    Contour outline;  // against the clock
    // The direction as read, which the outline no longer shows once it is reversed.
    bool wasClockwise;
    std::vector<Contour> holes;
};

/// A contour within one that runs the other way is a hole in it.
std::vector<Shape> shapesOf(std::vector<Contour> contours) {
    std::erase_if(contours, [](const Contour& contour) { return signedArea(contour) == 0; });
    // Largest first, so that whatever surrounds a contour comes before it; the search from the
    // back then finds the smallest outline around it.
    std::ranges::sort(contours, std::greater(),
                      [](const Contour& contour) { return std::abs(signedArea(contour)); });
    std::vector<Shape> shapes;
    for (Contour& contour : contours) {
        const bool isClockwise = signedArea(contour) < 0;
        const auto around = std::find_if(shapes.rbegin(), shapes.rend(), [&](const Shape& shape) {
            return shape.wasClockwise != isClockwise && surrounds(shape.outline, contour[0]);
        });
        const bool isHole = around != shapes.rend();
        if (isClockwise != isHole) std::ranges::reverse(contour);
        if (isHole)
            around->holes.push_back(std::move(contour));
        else
            shapes.push_back({std::move(contour), isClockwise, {}});
    }
    return shapes;
}

}  // namespace

Contour grown(Contour contour, float by) {
    // A repeated point would leave an edge of no length, which can't be normalized below.
    dropRepeatedPoints(contour);
    const float side = signedArea(contour) < 0 ? -1 : 1;
    Contour outline;
    for (std::size_t i = 0; i < contour.size(); ++i) {
        const Vec2 before = contour[(i + contour.size() - 1) % contour.size()], here = contour[i];
        const Vec2 after = contour[(i + 1) % contour.size()];
        const Vec2 arrival = glm::normalize(here - before), departure = glm::normalize(after - here);
        const auto outwards = [&](Vec2 way) { return by * side * Vec2(way.y, -way.x); };
        // At a right angle and by 10, (0, -10) + (10, 0) over 1 + 0 gives (10, -10), which is 10
        // from both lines; on a straight run the sum is halved. Stopping at 0 keeps sharp inward
        // corners from running far off.
        const float straightness = glm::dot(arrival, departure);
        if (straightness < 0 && side * turn(before, here, after) >= 0)  // the end of a tie
            outline.insert(outline.end(),
                           {here + outwards(arrival), here + by * arrival, here + outwards(departure)});
        else
            outline.push_back(here +
                              (outwards(arrival) + outwards(departure)) / (1 + std::max(straightness, 0.f)));
    }
    return outline;
}

engine::Mesh triangulate(std::vector<Contour> contours) {
    // Keeps the vertex numbers within 16 bits too: a hole has at least 3 points and its cut adds
    // 2, so there are fewer than 4000 + 2 * 1334 = 6668.
    constexpr std::size_t mostPoints = 4000;  // ten times those of a treble clef
    std::size_t points = 0;
    for (Contour& contour : contours) {
        dropRepeatedPoints(contour);
        points += contour.size();
    }
    if (points > mostPoints) throw NotationError("a shape has too many corners");

    engine::Mesh mesh;
    for (Shape& shape : shapesOf(std::move(contours))) {
        // Of holes reaching to x 40 and 90, the second is joined first, and the other may then cut
        // to one of its corners.
        std::ranges::sort(shape.holes, std::greater(), [](const Contour& hole) {
            return std::ranges::max(hole, {}, [](Vec2 point) { return point.x; }).x;
        });
        for (Contour& hole : shape.holes) joinHole(shape.outline, std::move(hole));
        clipEars(shape.outline, mesh);
    }
    return mesh;
}

}  // namespace Kelvaro::Notation
