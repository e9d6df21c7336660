"""A golden cup for each course, with its own colour and its own sign."""
from places.paint import across, at, ball, box, dark, disc, each, fade, picture, shadow, soft, star
from svg import ellipse, line, path

GOLD = across('#ffc933', '#fff0a0', '#ffcf3a', '#f2a51c', '#e08e1b')


def trophy(colour, sign):
    """256 units square."""
    def side(mirrored):
        return at(128, 0, line('M62 48C118 26 122 112 44 132', '#e8991c', 15), line('M62 46C116 24 118 108 44 129', '#ffd54f', 8),
                  path('M6 158L50 172L38 180L42 194L2 170Z', dark(colour, .1)), mirrored=mirrored)

    return (shadow(128, 244, 92, 11) + each((False, True), side) + path('M114 150H142Q138 186 164 200H92Q118 186 114 150Z', GOLD)
            + path('M56 28H200C202 112 174 160 128 160S54 112 56 28Z', GOLD) + box(48, 16, 160, 20, fade('#fff0a0', '#f7b526'), 10)
            + ellipse(128, 163, 22, 9, ball(colour))
            + box(74, 196, 108, 40, soft(colour), 9) + box(62, 230, 132, 15, dark(colour, .22), 7)
            + each((100, 128, 156), lambda x: star(x, 214, 9, '#fff3b8'))
            + disc(128, 92, 50, colour) + disc(128, 92, 44, '#fffaf0') + picture(sign, 128, 121, 64)
            + line('M67 48Q67 66 70 80', '#ffffffaa', 6))
