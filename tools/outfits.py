#!/usr/bin/python3
"""Draws what the mascots wear: assets/pictures/outfits/. rigs.py gives each mascot its places for it.

Hats, ornaments and glasses are drawn once, in a square around the point by which they are put on; FITS says where
that is on each mascot, and how large. Clothes are a cloth, cut to each body, and to a shirt for the shops.
An item's number is its place in its list, from 1, and is kept in players' records: add new ones at the end.
"""
from collections import namedtuple

import mascots
from places.paint import at, ball, box, dark, disc, each, fade, heart, light, rounded, soft, star, write
from svg import ellipse, line, path

RED, ORANGE, GOLD, GREEN, BLUE, NAVY, VIOLET, PINK = '#ee4a55', '#ff9433', '#ffc93c', '#4fbf6a', '#3f9fe6', '#33397a', '#8a5fe0', '#ff7fb5'
BROWN, WHITE, BLACK, SILVER = '#a9713f', '#fffaf2', '#3a3350', '#aeb9cc'

# In the mascot's own picture. `brow` is the height of a hat's brim, clear of eyebrows; `neck` that of a collar.
Fit = namedtuple('Fit', 'brow hat_size eyes glasses_size neck covered')
FITS = {
    'wobbin': Fit(134, .88, 214, .93, 322, 'antenna'),
    'zorbek': Fit(100, .95, 190, .95, 308, None),
    'pirla': Fit(156, 1, 232, 1, 346, None),
    'gondu': Fit(157, 1.04, 258, 1.04, 366, 'tuft'),
}
# The side of the square, and how far below its middle the point lies by which it is put on.
SQUARES = {'hat': (260, 70), 'ornament': (170, -18), 'glasses': (240, 0)}


def band(half, colour, y=-18, height=26):
    return line(f'M{-half} {y + height / 2}Q0 {y + height / 2 + 16} {half} {y + height / 2}', colour, height)


def dome(half, height, colour):
    return path(f'M{-half} 4C{-half} {-height * 1.33} {half} {-height * 1.33} {half} 4Q0 22 {-half} 4Z', ball(colour))


def brim(half, colour):
    return ellipse(0, 6, half, 22, fade(colour, dark(colour)))


def flower(x, y, r, colour):
    return at(x, y, each(range(0, 360, 72), lambda turn: at(0, 0, disc(0, -r * .58, r * .44, colour), turn=turn)), disc(0, 0, r * .34, GOLD))


def feather(turn, colour):
    return at(0, -4, path('M0 0C-34 -50 -24 -110 0 -142C24 -110 34 -50 0 0Z', soft(colour)), line('M0 -10V-112', light(colour, .5), 4), turn=turn)


HATS = [
    # party hat
    rounded('M-62 2L0 -142L62 2Q0 22 -62 2Z', soft(PINK)) + line('M-44 -36Q0 -26 36 -58M-24 -84Q0 -80 17 -100', WHITE, 12)
    + each(range(-60, 61, 20), lambda x: disc(x, 12 - x * x / 400, 13, GOLD)) + disc(0, -148, 19, ball(GOLD)),
    # top hat
    brim(108, BLACK) + rounded('M-58 0L-66 -118Q0 -134 66 -118L58 0Q0 14 -58 0Z', soft('#4d4570')) + path('M-65 -34Q0 -20 65 -34L63 0Q0 18 -63 0Z', soft(RED))
    + line('M-44 -106L-41 -48', '#ffffff40', 9),
    # wizard's hat
    brim(118, VIOLET) + rounded('M-66 0Q-40 -90 0 -146Q40 -176 78 -132Q44 -138 38 -112L66 0Q0 18 -66 0Z', soft(VIOLET))
    + star(-18, -40, 20, GOLD) + star(14, -92, 14, GOLD) + star(34, -22, 11, WHITE),
    # crown
    rounded('M-72 4L-88 -86L-42 -48L0 -108L42 -48L88 -86L72 4Q0 22 -72 4Z', fade('#ffe27a', '#f6a91f')) + band(68, '#f29a12', -10, 20)
    + each(((-88, -92), (0, -114), (88, -92)), lambda x, y: disc(x, y, 13, ball(GOLD))) + disc(0, -34, 15, ball(RED))
    + each((-46, 46), lambda x: disc(x, -26, 9, ball(BLUE))),
    # cap
    dome(80, 84, RED) + path('M-30 4Q50 -22 124 10Q128 28 96 28Q30 26 -30 4Z', soft(dark(RED))) + disc(0, -82, 9, dark(RED)) + star(0, -40, 22, WHITE),
    # woolly hat
    disc(0, -104, 26, ball(WHITE)) + dome(78, 92, BLUE) + line('M-56 -44l19 -14 19 14 18 -14 18 14 19 -14 19 14', WHITE, 8) + band(72, WHITE, -14, 30),
    # straw hat
    brim(124, '#f6d583') + dome(66, 76, '#f6d583') + band(58, GREEN, -18, 18) + flower(46, -14, 26, WHITE),
    # cook's hat
    each(((-54, -88, 42), (54, -88, 42), (0, -108, 50)), lambda x, y, r: disc(x, y, r, ball('#f4f2fb'))) + rounded('M-60 2V-70H60V2Q0 18 -60 2Z', fade('#f4f2fb', '#dcd8ee'))
    + line('M-28 -30V-70M0 -26V-74M28 -30V-70', '#c9c3e3', 5),
    # pirate's hat
    rounded('M-118 4Q-84 -14 -70 -60Q0 -136 70 -60Q84 -14 118 4Q0 26 -118 4Z', soft('#4d4570')) + line('M-112 4Q0 24 112 4', GOLD, 8)
    + line('M-30 -18L30 -46M30 -18L-30 -46', WHITE, 8) + disc(0, -54, 21, WHITE) + each((-8, 8), lambda x: disc(x, -55, 5, BLACK)),
    # wreath
    band(78, GREEN, -6, 14) + each(zip(range(-76, 77, 38), (PINK, WHITE, RED, WHITE, VIOLET)), lambda x, colour: flower(x, -2 - x * x / 700, 28, colour)),
    # cowboy hat
    rounded('M-56 0L-48 -88Q-24 -102 0 -86Q24 -102 48 -88L56 0Z', soft(BROWN)) + band(52, dark(BROWN, .4), -28, 16)
    + rounded('M-120 -36Q-70 0 0 -4Q70 0 120 -36Q112 22 0 22Q-112 22 -120 -36Z', soft(light(BROWN, .12))) + star(0, -54, 16, GOLD),
    # hunter's hat
    at(52, -22, feather(0, RED), turn=28) + rounded('M-66 2Q-70 -92 -8 -112Q62 -104 66 2Q0 20 -66 2Z', soft(GREEN)) + line('M-34 -84Q-6 -62 30 -92', dark(GREEN), 7)
    + band(64, BROWN, -26, 18) + rounded('M-112 -22Q-60 6 0 6Q60 6 112 -22Q104 24 0 24Q-104 24 -112 -22Z', soft(light(GREEN, .12))),
    # astronaut's helmet, with its visor up
    line('M78 -60V-138', SILVER, 7) + disc(78, -146, 12, ball(RED)) + path('M-106 8C-116 -158 116 -158 106 8Q0 34 -106 8Z', ball('#f1f4fd'))
    + path('M-76 -34C-76 -116 76 -116 76 -34Q0 -6 -76 -34Z', fade('#ffe9a0', '#f29a12')) + line('M-54 -50Q-48 -82 -20 -88', '#ffffffc0', 9)
    + band(100, BLUE, -14, 18) + each((-104, 104), lambda x: box(x - 16, -42, 32, 58, soft(SILVER), 12)) + star(0, -2, 15, GOLD),
    # painter's beret, with a brush in it
    at(64, -52, box(-5, -92, 10, 96, soft(BROWN), 4), box(-8, -104, 16, 20, SILVER, 3), path('M-9 -102Q-12 -130 2 -142Q12 -126 9 -102Z', soft(BLUE)), turn=24)
    + rounded('M-82 -2C-138 -34 -112 -106 -14 -106C76 -110 140 -66 82 -2Q0 20 -82 -2Z', soft(VIOLET)) + line('M-10 -104Q-14 -122 -2 -128', dark(VIOLET), 11)
    + each(((-62, -52, 13, PINK), (-26, -74, 10, GOLD), (14, -46, 12, GREEN), (50, -70, 9, WHITE)), lambda x, y, r, colour: disc(x, y, r, colour))
    + band(78, dark(VIOLET), -10, 18),
    # headphones
    line('M-105 18C-108 -80 108 -80 105 18', BLACK, 20) + line('M-66 -42Q0 -68 66 -42', PINK, 8)
    + each((-105, 105), lambda x: box(x - 24, -16, 48, 74, ball(PINK), 22) + disc(x, 21, 15, WHITE) + star(x, 22, 11, GOLD)),
]
OPEN_HATS = [10, 15]  # leave the hair in sight

ORNAMENTS = [
    # bow tie
    each((-1, 1), lambda side: rounded(f'M0 12L{side * 56} -12Q{side * 66} 14 {side * 56} 40Z', soft(RED))
         + disc(side * 42, 4, 5, WHITE) + disc(side * 46, 25, 5, WHITE)) + box(-14, -3, 28, 32, soft(dark(RED)), 10),
    # beads
    each(zip(range(-4, 5), (PINK, GOLD, BLUE) * 3), lambda i, colour: disc(i * 18, 20 - i * i * 2.2, 11.5, ball(colour))) + heart(0, 44, 20, soft(RED)),
    # scarf
    at(36, 8, box(-16, 0, 32, 60, soft(dark(GREEN, .1)), 8), line('M-12 30H12M-12 46H12', WHITE, 6), turn=-14)
    + line('M-68 -6Q0 26 68 -6', GREEN, 30) + line('M-44 -6l-6 20M-14 0l-2 20M14 0l2 20M44 -6l6 20', WHITE, 6),
    # medal
    line('M-62 -16L0 22', RED, 16) + line('M62 -16L0 22', BLUE, 16) + disc(0, 36, 29, ball('#f6a91f')) + disc(0, 36, 22, '#ffd95e') + star(0, 37, 17, '#f29a12'),
    # scarf of piano keys
    at(36, 8, box(-18, 0, 36, 66, WHITE, 6), line('M-18 22H18M-18 44H18', '#b9aec9', 3), line('M-18 22H4M-18 44H4', BLACK, 11), turn=-14)
    + line('M-68 -6Q0 26 68 -6', '#d9d2ea', 36) + line('M-68 -6Q0 26 68 -6', WHITE, 30)
    + each((-54, -32, -11, 11, 32, 54), lambda x: line(f'M{x} {2 - x * x / 330}v17', BLACK, 9)),
    # whistle
    line('M-64 -14Q-40 26 -14 34', VIOLET, 9) + line('M64 -14Q40 26 14 34', VIOLET, 9) + rounded('M-46 30H12V54H-46Z', soft(GOLD), 5)
    + disc(14, 58, 30, ball(GOLD)) + disc(14, 58, 15, dark(GOLD, .3)) + disc(19, 54, 8, ball(RED)) + box(-22, 26, 16, 12, dark(GOLD, .4), 3),
]


def spectacles(lens, colour):
    """The glass is pale, so that the eyes still blink and look about."""
    return line('M-12 -8Q0 -18 12 -8M-98 -10L-112 -18M98 -10L112 -18', colour, 9) + each((-52, 52), lambda x: at(x, 0, lens, line('M-24 -10L-12 -24', '#ffffffb0', 6)))


def framed(outline, colour, glass):
    return path(outline, glass) + line(outline, colour, 9)


GLASSES = [
    spectacles(framed('M-46 0A46 46 0 0 0 46 0A46 46 0 0 0 -46 0Z', NAVY, '#bfe6fb44'), NAVY),
    spectacles(framed('M-46 -38H46Q52 44 0 44Q-52 44 -46 -38Z', BLACK, '#2d2350b8'), BLACK),
    spectacles(framed('M0 52C-72 4 -50 -68 0 -34C50 -68 72 4 0 52Z', '#f0368c', '#ff7fb566'), '#f0368c'),
    spectacles(framed('M0 -58L21 -28L54 -18L34 12L35 48L0 36L-35 48L-34 12L-54 -18L-21 -28Z', ORANGE, '#ffe27a66'), ORANGE),
    # diver's mask and snorkel
    line('M96 -14H118M-96 -14H-118', NAVY, 14) + line('M70 62Q108 66 108 30V-92', ORANGE, 16) + line('M108 -82V-106', RED, 16)
    + framed('M-70 -50H70Q98 -50 98 -14Q96 48 44 50Q22 50 0 28Q-22 50 -44 50Q-96 48 -98 -14Q-98 -50 -70 -50Z', BLUE, '#c9f3ff55') + line('M-76 -12Q-74 -32 -54 -34', '#ffffffc0', 7),
]


# A cloth hangs from (0, 0), the middle of the collar.

def cloth(colour, *pattern):
    return box(-200, -90, 400, 260, colour) + ''.join(pattern)


def stripes(colour):
    return each(range(-30, 140, 32), lambda y: line(f'M-200 {y - 30}Q0 {y + 56} 200 {y - 30}', colour, 14))


def scattered(draw):
    return each([(x + y % 68 * .8, y - 12) for y in range(0, 150, 34) for x in range(-189, 190, 54)], draw)


def buttons(colour, x=0):
    return each((26, 50, 74), lambda y: disc(x, y, 6, colour))


CLOTHES = [
    cloth(WHITE, stripes(BLUE)),
    cloth(GOLD, path('M-200 44H-46V14H46V44H200V170H-200Z', '#4a78d6'), line('M-38 18L-58 -30M38 18L58 -30', '#4a78d6', 16),
          each((-34, 34), lambda x: disc(x, 24, 6, WHITE)), line('M-18 38v12q18 16 36 0v-12z', '#a9c4f7', 4)),
    cloth('#4d4570', path('M-52 -20H52L0 110Z', WHITE), line('M-52 -10L0 110L52 -10', BLACK, 12), buttons(BLACK), flower(76, 22, 15, RED)),
    cloth(BLUE, line('M-200 50Q0 110 200 50', RED, 22), disc(0, 36, 28, RED), star(0, 37, 24, GOLD)),
    cloth(RED, scattered(lambda x, y: disc(x, y, 9, WHITE))),
    cloth(GREEN, each(range(-175, 200, 50), lambda x: box(x - 10, -90, 20, 260, '#ffffff50')), each(range(-30, 160, 44), lambda y: box(-200, y, 400, 20, '#1d5f3f50'))),
    cloth(NAVY, scattered(lambda x, y: star(x, y, 11, GOLD))),
    cloth(RED, each(enumerate((ORANGE, GOLD, GREEN, BLUE, VIOLET)), lambda i, colour: path(f'M-200 {i * 20 - 34}Q0 {i * 20 + 70} 200 {i * 20 - 34}V170H-200Z', colour))),
    cloth(PINK, scattered(lambda x, y: heart(x, y, 10, WHITE))),
    cloth(GOLD, stripes(BLACK)),
    cloth('#29b6c9', scattered(lambda x, y: flower(x, y, 14, WHITE))),
    cloth(RED, box(-16, -20, 32, 190, WHITE), line('M-200 34Q0 84 200 34', BLACK, 20), box(-19, 44, 38, 30, GOLD, 7), box(-9, 52, 18, 14, BLACK, 3)),
]
SHIRT = 'M-34 -12Q0 16 34 -12L64 -4L104 38L76 62L60 48V128Q0 138 -60 128V48L-76 62L-104 38L-64 -4Z'
LISTS = {'hat': HATS, 'ornament': ORNAMENTS, 'glasses': GLASSES, 'clothes': CLOTHES}  # in the order of the app's categories


def cut(name, outline, *shapes):
    return f'<clipPath id="{name}"><path d="{outline}"/></clipPath><g clip-path="url(#{name})">{"".join(shapes)}</g>'


def tailored(pattern, outline, neck):
    collar = f'M0 {neck - 62}Q200 {neck + 62} 400 {neck - 62}'
    shade = box(0, neck, 400, 440 - neck, fade('#1d2b5300', '#1d2b5344'))
    return cut('trunk', outline, cut('collar', collar + 'V480H0Z', at(200, neck, pattern), shade), line(collar, WHITE, 8))


if __name__ == '__main__':
    for kind, (side, drop) in SQUARES.items():
        for number, drawing in enumerate(LISTS[kind], 1):
            write(f'outfits/{kind}{number}', (-side / 2, -side / 2 - drop, side, side), drawing)
    for number, pattern in enumerate(CLOTHES, 1):
        write(f'outfits/clothes{number}', (-115, -55, 230, 230), line(SHIRT, '#3a2a6830', 7) + cut('shirt', SHIRT, pattern))
        for name, fit in FITS.items():
            write(f'outfits/{name}/clothes{number}', mascots.VIEW, tailored(pattern, getattr(mascots, name)().outline, fit.neck))
