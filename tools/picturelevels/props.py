"""What all pictures share: forms, number cards, and the looks of switches and the microphone."""
from fontTools.pens.svgPathPen import SVGPathPen
from fontTools.pens.transformPen import TransformPen
from fontTools.ttLib import TTFont

from places.paint import at, ball, box, disc, each, fade, soft, write
from start import FONT
from svg import ellipse, line, num, path

INK = '#fb4d74'


def number_card(font, number):
    """The digit, and as many dots for those who don't know it yet."""
    glyphs = font.getGlyphSet()
    glyph, size = glyphs[font.getBestCmap()[ord(str(number))]], 140 / font['head'].unitsPerEm
    pen = SVGPathPen(glyphs, ntos=num)
    glyph.draw(TransformPen(pen, (size, 0, 0, -size, 90 - glyph.width * size / 2, 122)))
    dots = each(range(number), lambda i: disc(90 + (i - (number - 1) / 2) * 24, 148, 9.5, INK))
    return box(6, 10, 168, 168, '#d9c7a8', 32) + box(6, 2, 168, 168, '#fff', 32) + path(pen.getCommands(), '#3a2a68') + dots


def round_button(colour, sign):
    return disc(100, 100, 98, '#fff') + disc(100, 100, 88, ball(colour)) + sign


def save():
    def prop(name, width, height, shapes):
        write(f'challenges/props/{name}', (0, 0, width, height), shapes)

    font = TTFont(FONT)
    for number in range(1, 7):
        prop(f'numbers{number}', 180, 180, number_card(font, number))
    prop('ring', 200, 200, ellipse(100, 100, 90, 90, 'none', stroke='#fff', stroke_width=18) + ellipse(100, 100, 90, 90, 'none', stroke=INK, stroke_width=11))
    for name, height, d in (('box', 200, 'M12 12H188V188H12Z'), ('line', 200, 'M12 100H188'), ('line-drawn', 24, 'M12 12H188')):
        prop(name, 200, height, line(d, '#fff', 18) + line(d, '#3d9bf5' if name == 'box' else '#8b5cf0', 11))
    microphone = box(80, 44, 40, 74, '#fff', 20) + line('M62 96a38 38 0 0 0 76 0M100 136V156M82 156H118', '#fff', 10)
    prop('microphone-green', 200, 200, round_button('#3fc463', microphone))
    prop('microphone-red', 200, 200, round_button('#f2453d', box(66, 66, 68, 68, '#fff', 14)))
    prop('switch-on', 200, 200, disc(100, 100, 96, '#3fc463') + disc(100, 100, 84, fade('#ffffff', '#e2f8e6'))
         + at(164, 164, disc(0, 0, 34, '#fff'), disc(0, 0, 29, soft('#3fc463')), line('M-14 1L-4 12L15 -11', '#fff', 8)))
    prop('switch-off', 200, 200, disc(100, 100, 96, '#c6cfdd') + disc(100, 100, 90, '#eef1f6'))
