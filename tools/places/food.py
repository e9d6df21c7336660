"""Food: through the orchard and the vegetable beds to the market, past a picnic and into the land of sweets."""
from places.outdoors import (BRIGHT, CREAM, WOOD, birds, bunting, clouds, cottage, crown, door, fence, footpath, foreground, meadow,
                             plants, rolling, sky, strew, sun, trunk, window)
from places.paint import across, arch, at, ball, barrel, blob, box, dark, dashes, disc, each, fade, heart, light, picture, rounded, scallops, shadow, soft
from places.stage import Landscape
from scenery import hill, place
from svg import ellipse, line, num, path

STOPS = [(330, 830), (700, 750), (1070, 850), (1440, 770), (1810, 860), (2170, 780), (2540, 860), (2900, 830), (3270, 750)]
PINK, MINT = '#ff9ec0', '#8fe3c8'


def fruit_tree(fruit, leaves='#68c25a'):
    """330 high."""
    lumps = [(-56, -258, 62), (48, -264, 64), (-104, -190, 56), (104, -192, 56), (-36, -184, 62), (44, -182, 60)]
    spots = ((-112, -168), (-70, -240), (-40, -160), (-4, -218), (22, -278), (52, -150), (72, -216), (118, -176))
    return trunk(36, 160) + crown(lumps, leaves) + each(spots, lambda x, y: picture(fruit, x, y, 40, turn=(x * 7) % 30 - 15))


def crate(fruit, size=38):
    """104 wide, heaped."""
    heap = each(((-17, -44), (17, -45), (-33, -26), (0, -28), (33, -26)), lambda x, y: picture(fruit, x, y, size))
    return (heap + box(-50, -36, 100, 36, '#a8693f', 3) + each((-38, -18), lambda y: box(-53, y, 106, 17, soft('#e3ab6c'), 4))
            + dashes('M-44 -30H50M-44 -10H50', '#a8693f', 4, .1, 88))


def ladder():
    return (line('M-22 0L14 -190M20 2L46 -188', '#e9b57a', 8)
            + each(range(1, 7), lambda i: line(f'M{-22 + i * 5.2} {-i * 27}h{42 - i * 1.5}', '#f6cf98', 7)))


def beehive():
    rings = each(((-42, 46), (-62, 42), (-80, 33), (-95, 20)), lambda y, half: box(-half, y - 12, half * 2, 25, soft('#f7c64c'), 13))
    return (shadow(0, 0, 60) + line('M-30 0V-26M30 0V-26', dark(WOOD), 9) + box(-54, -32, 108, 11, WOOD, 5) + rings
            + arch(0, -32, 22, 24, '#7a4a2c'))


def cabbage():
    return (ellipse(-15, -11, 17, 13, '#4fa95a') + ellipse(15, -11, 17, 13, '#45a055') + disc(0, -19, 18, ball('#a4de7a'))
            + line('M-9 -30Q6 -22 3 -4', '#6fbf62', 3))


def pumpkin():
    return (line('M0 -38q0 -12 9 -14', '#4f9a4a', 6)
            + each(((-16, '#f28a24'), (16, '#ee8020'), (0, '#ffa033')), lambda x, colour: ellipse(x, -19, 17, 21, ball(colour))))


def carrot_top():
    return line('M0 -10V-42M0 -10L-15 -36M0 -10L15 -36', '#58b854', 8) + path('M-12 0C-14 -18 14 -18 12 0Z', ball('#ff8a2a'))


def bed(x, y, width, crops):
    """Ridges of earth, one for each crop, the farthest first."""
    def ridge(row, crop):
        left, long, top, size = x - width / 2 - row * 18, width + row * 36, y + row * 50, .8 + row * .1
        count = int(long / (84 * size))
        return (box(left, top - 20, long, 52, fade('#b57f52', '#855636'), 26)
                + each(range(count), lambda i: at(left + (i + .5) * long / count, top + 6, crop, size=size)))

    return each(enumerate(crops), ridge)


def bench():
    """460 wide, for the harvest; things lie at -20."""
    return (shadow(0, 34, 270, 16) + line('M-180 0V30M180 0V30', dark(WOOD), 18) + rounded('M-220 -36H220L232 -8H-232Z', '#f3c88e', 4)
            + box(-238, -8, 476, 17, soft('#d99f66'), 7))


def cask():
    """Its top is at -62."""
    return (shadow(0, 0, 54) + path('M-34 -62Q-46 -30 -34 -2Q0 8 34 -2Q46 -30 34 -62Z', barrel('#c98d58'))
            + line('M-38 -46Q0 -36 38 -46M-38 -16Q0 -6 38 -16', '#8a7a86', 5) + ellipse(0, -62, 34, 9, '#efc48c'))


def scarecrow():
    straw = line('M-78 -128l-16 -8M-78 -126l-19 2M-78 -122l-15 10M78 -128l16 -8M78 -126l19 2M78 -122l15 10M-18 -66l-4 16M18 -66l4 16',
                 '#f7cd5c', 5)
    return (shadow(0, 0, 40) + box(-6, -130, 12, 130, WOOD, 4) + straw
            + rounded('M-74 -138H74V-116L28 -112L32 -70H-32L-28 -112L-74 -116Z', soft('#4f9fe0'), 5) + box(6, -100, 17, 17, '#ffc93c', 3)
            + disc(0, -168, 30, ball('#f9dfae')) + disc(-10, -169, 3.5, '#5a3a2c') + disc(10, -169, 3.5, '#5a3a2c')
            + line('M-11 -157Q0 -147 11 -157', '#5a3a2c', 3) + line('M-20 -139Q0 -131 20 -139', '#f2544f', 9)
            + path('M-26 -188C-26 -228 26 -228 26 -188Z', soft('#eab548')) + box(-26, -198, 52, 9, '#f2544f')
            + ellipse(0, -187, 50, 9, '#f2c45a'))


def stall(colour, goods=''):
    """280 wide and 300 high; the counter is at -92."""
    stripes = each(range(7), lambda i: path(f'M{-112 + i * 32} -300h32L{-147 + (i + 1) * 42} -232h-42Z', soft(CREAM if i % 2 else colour)))
    return (shadow(0, 0, 190, 24) + box(-120, -236, 240, 150, fade(dark(colour, .3), light(colour, .6), light(colour, .75)))
            + each((-128, 116), lambda x: box(x, -240, 12, 240, barrel(WOOD), 4)) + goods
            + box(-128, -86, 256, 84, soft('#e3ab6c'), 4) + each(range(-96, 128, 32), lambda x: line(f'M{x} -80V-6', '#c98d58', 3))
            + box(-140, -94, 280, 15, soft('#f3c88e'), 7)
            + scallops(-133, -80, 266, 9, 8, (light(colour, .15),)) + stripes
            + scallops(-147, -233, 294, 7, 12, (dark(colour, .08), dark(CREAM, .06))) + box(-118, -306, 236, 11, dark(colour, .14), 6))


def blanket():
    def corner(u, v):
        return f'{num((u - .5) * (330 + v * 90))} {num(v * 104 - 52)}'

    def band(u0, u1, v0, v1):
        return path(f'M{corner(u0, v0)}L{corner(u1, v0)}L{corner(u1, v1)}L{corner(u0, v1)}Z', '#f2544f88')

    return (at(0, 6, rounded(f'M{corner(0, 0)}L{corner(1, 0)}L{corner(1, 1)}L{corner(0, 1)}Z', '#4d9f50'))
            + rounded(f'M{corner(0, 0)}L{corner(1, 0)}L{corner(1, 1)}L{corner(0, 1)}Z', CREAM)
            + each(range(0, 11, 2), lambda i: band(i / 11, (i + 1) / 11, 0, 1))
            + each(range(0, 5, 2), lambda i: band(0, 1, i / 5, (i + 1) / 5)))


def lollipop(colour):
    """250 high."""
    swirl = 'M0 -190a7 7 0 0 1 14 0a17 17 0 0 1 -34 0a27 27 0 0 1 54 0a37 37 0 0 1 -74 0a46 46 0 0 1 80 -31'
    return shadow(0, 0, 40) + box(-6, -140, 12, 140, barrel('#fff3ea'), 6) + disc(0, -190, 60, ball(colour)) + line(swirl, '#ffffffdd', 9)


def candy_cane():
    d = 'M0 -6V-124a30 30 0 0 1 60 0v8'
    return shadow(0, 0, 28) + line(d, '#fff', 20) + path(d, 'none', stroke='#f2546a', stroke_width=20, stroke_dasharray='15 17')


def gumdrop(colour):
    return (shadow(0, 0, 38) + path('M-28 -4C-30 -62 30 -62 28 -4Q0 6 -28 -4Z', ball(colour))
            + dashes('M-14 -32Q2 -46 14 -28T-14 -12', '#ffffffbb', 4, .1, 13))


def scoop(colour):
    """A far hill of ice cream under sauce, 230 high."""
    return (path('M-190 0C-170 -300 170 -300 190 0Z', fade(colour, light(colour, .6)))
            + path('M-128 -156C-70 -250 70 -250 128 -156C112 -126 92 -170 76 -150C66 -100 34 -104 30 -146C20 -174 -4 -166 -12 -140C-26 -112 -50 -124 -54 -152C-76 -178 -96 -124 -128 -156Z', '#fffaf4')
            + picture('food/cherries', 0, -216, 56))


def cake_house():
    """Three tiers, 500 high with the strawberry."""
    def tier(half, top, height, sponge, icing):
        return (box(-half, top, half * 2, height, barrel(sponge), 18) + box(-half, top + height * .62, half * 2, 12, '#ffffff66')
                + scallops(-half - 4, top + 14, half * 2 + 8, round(half / 21), 14, (icing,))
                + box(-half - 6, top - 8, half * 2 + 12, 32, fade(light(icing, .5), icing), 16)
                + each(range(round(half / 19)),
                       lambda i: at(-half + 18 + i * 37, top + 12 + i % 2 * 9, box(-6, -2.5, 12, 5, BRIGHT[i % 5], 3), turn=i * 50)))

    def candle(x, y):
        return (box(x - 7, y - 58, 14, 58, barrel('#7fd0f5'), 4)
                + path(f'M{x} {y - 92}c14 16 12 30 0 30s-14 -14 0 -30Z', fade('#ffe26b', '#ff9a2e')))

    return (shadow(0, 6, 310, 40) + ellipse(0, -2, 262, 26, '#dfe6f7') + ellipse(0, -8, 256, 22, '#fff')
            + tier(216, -176, 172, '#a8684a', PINK) + tier(152, -308, 126, '#ffd98a', '#fffaf4') + tier(90, -416, 102, '#ff8fb4', MINT)
            + each(((-186, -182), (186, -182), (-122, -314), (122, -314)), candle) + picture('food/strawberry', 0, -414, 92)
            + at(0, -6, door(0, 84, 116, '#f2546a')) + each(((-132, -72), (132, -72)), lambda x, y: window(x, y, 50, 52, glass='#ffd75e'))
            + each((-84, 0, 84), lambda x: arch(x, -200, 44, 58, '#fff') + arch(x, -205, 33, 47, fade('#ffe9a0', '#ffb84d')))
            + heart(0, -346, 21, '#fff'))


def far_country(land):
    land.paint(sky('#66c2f2', '#a9e0f7', '#fdf2d8', '#ffe9bd'), box(2200, 0, 1400, 560, across('#d9c4ff00', '#e6c4fab0', '#f4c4f2e6')),
               sun(1130, 240),
               rolling((370, 330, 390, 340, 380, 330, 390, 370, 420, 520), fade('#a6dcdc', '#e6f5d0'), 2700, 520),
               each(((2980, '#8fe0c4', 1.1), (3560, '#b49cf2', 1.15), (2780, '#f7a6c4', .8)),
                    lambda x, colour, size: at(x, 510, scoop(colour), size=size)),
               hill([(0, 410), (400, 430), (800, 400), (1250, 430), (1700, 390), (2200, 420), (2700, 510)], 600,
                    fade('#b9e39a', '#d5eda4')),
               hill([(820, 520), (1050, 440), (1400, 416), (1700, 460), (1850, 520)], 600, fade('#f9e488', '#eccb62')),
               each(range(6), lambda i: line(f'M{1080 + i * 110} {(444, 432, 426, 425, 432, 450)[i]}q-50 26 -90 80', '#d9b04a66', 5)),
               plants(('farTree', 960, 440, .3), ('farTree', 1470, 430, .3), ('farTree', 1640, 446, .34)),
               at(1560, 440, cottage('#fff0d2', '#ef8a70'), size=.42),
               rolling((490, 500, 484, 500, 490, 480, 490, 500, 500, 500), fade('#c8e87c', '#9bd662', '#63b858')))
    meadow(land, 20, (0, 560, 2640, 1030))
    birds(land, 1800, 220)
    clouds(land, (200, 228, 200), (870, 216, 190), (1450, 238, 250), (2720, 212, 200))


def orchard(land):
    land.paint(at(296, 520, fruit_tree('food/lemon', '#3fa578'), size=.6), at(800, 530, fruit_tree('food/cherries', '#a8d84f'), size=.76),
               at(70, 630, fruit_tree('food/pear', '#4fb060'), size=1),
               at(520, 620, fruit_tree('food/apple'), size=1.2), at(446, 634, ladder()), shadow(190, 700, 70),
               at(190, 700, crate('food/pear')), shadow(640, 980, 76), at(640, 980, crate('food/apple'), size=1.1),
               at(868, 600, beehive(), size=.9))
    land.keep_clear((40, 560, 270, 750), (400, 560, 580, 680), (560, 890, 720, 1030), (800, 520, 940, 650))
    land.inhabitant('food/apple', 500, 716, 80)
    land.inhabitant('food/pear', 762, 984, 92)
    land.inhabitant('food/honey', 900, 700, 86)
    land.ornament('animals/bee', 880, 470, 44, 44, 'flutter')


def vegetables(land):
    land.paint(fence([(x, 524) for x in range(980, 1620, 62)], '#e9b57a', 52), bed(1290, 556, 560, (pumpkin(), cabbage(), carrot_top())),
               at(1255, 560, scarecrow()), at(1420, 1000, bench()))
    land.keep_clear((950, 500, 1640, 730), (1160, 900, 1680, 1080))
    for number, crop in enumerate(('carrot', 'tomato', 'broccoli', 'corn')):
        land.inhabitant(f'food/{crop}', 1252 + number * 112, 982, 88, 'still', has_shadow=False)


def market(land):
    square = [(1660, 600), (1760, 540), (2170, 530), (2600, 540), (2680, 620), (2560, 720), (2300, 790), (2040, 790), (1760, 720)]
    cobbles = ''.join(box(x + row % 2 * 22, y, 36, 14, ('#e0cba8', '#f7ead0')[(x // 44 + row) % 3 == 0], 7)
                      for row, y in enumerate(range(610, 750, 22)) for x in range(1690 + row * row * 5, 2620 - row * row * 5, 44))
    poles = each((1996, 2344), lambda x: line(f'M{x} 590V216', CREAM, 8) + disc(x, 212, 10, ball('#ffc93c')))
    land.paint(at(0, 6, blob(square, '#c9b48c')), blob(square, '#ecd9b8'), cobbles, poles, bunting(1720, 318, 1996, 222, 16),
               bunting(1996, 222, 2344, 222, 34), bunting(2344, 222, 2620, 318, 16),
               at(1826, 620, stall('#f2544f', at(-58, -92, crate('food/tomato')) + at(58, -92, crate('food/lemon')))),
               at(2170, 620,
                  stall('#3fa9e6',
                        picture('food/milk', -84, -92, 64) + picture('food/cheese', -4, -90, 76)
                        + each((62, 92), lambda x: picture('food/egg', x, -92, 42)))),
               at(2514, 620,
                  stall('#f9a826',
                        picture('food/bread', -76, -92, 72) + picture('food/pie', 6, -90, 82) + picture('food/cookie', 84, -92, 54))),
               at(1992, 724, cask()), at(2350, 724, cask()))
    land.keep_clear((1630, 500, 2700, 790))
    land.inhabitant('food/grapes', 1992, 664, 80, 'still', has_shadow=False)
    land.inhabitant('food/melon', 2350, 664, 74, 'still', has_shadow=False)


def picnic(land):
    land.paint(at(2170, 984, blanket()))
    land.keep_clear((1930, 900, 2410, 1080))
    land.inhabitant('food/watermelon', 2050, 1012, 92)
    land.inhabitant('food/juice', 2170, 990, 84)
    land.inhabitant('food/pizza', 2290, 1014, 90)
    land.ornament('animals/butterfly', 2420, 960, 48, 48, 'flutter')


def icing(land):
    edge = [(3700, 470), (3300, 484), (2900, 490), (2730, 520), (2770, 600), (2700, 690), (2760, 790), (2680, 900), (2740, 990),
            (2660, 1100), (3000, 1200), (3700, 1200)]
    land.paint(at(-12, 8, blob(edge, '#fffaf4')), blob(edge, fade('#ffd9e6', '#ffb0cd', '#f58fbb')),
               strew(7, 90, (2790, 520, 3600, 1070),
                     lambda x, y, chance: at(x, y, box(-9, -3, 18, 6, chance.choice(('#fff', '#fff', '#ffe26b', '#7fd0f5', '#b18bf5')), 3),
                                             turn=chance.uniform(-50, 50))))


def sweets(land):
    land.paint(each(((2830, 560, '#4fb8f0', .9), (2950, 590, '#ffb02e', 1.15), (3560, 800, '#9a72e6', 1)),
                    lambda x, y, colour, size: at(x, y, lollipop(colour), size=size)),
               at(3270, 664, cake_house()), at(2790, 690, candy_cane(), size=.8), at(3470, 900, candy_cane(), size=.8),
               each(((2880, 640, 3, .8), (3420, 920, 2, .9), (3580, 850, 1, .8), (2780, 1050, 4, 1), (3060, 730, 1, .8),
                     (3380, 1060, 0, 1)), lambda x, y, colour, size: at(x, y, gumdrop(BRIGHT[colour]), size=size)))
    land.inhabitant('food/ice-cream', 2900, 1060, 120)
    land.inhabitant('food/cookie', 3060, 990, 96)
    land.inhabitant('food/cupcake', 3220, 1000, 116)
    for x, y in ((3090, 290), (3440, 230), (3500, 380)):
        land.ornament('ui/sparkle', x, y, 54, 54, 'twinkle')


def landscape():
    land = Landscape('Food', STOPS)
    far_country(land)
    icing(land)
    market(land)
    land.paint(footpath(land.way((-60, 800)), '#fdeab8'))
    for part in (orchard, vegetables, picnic, sweets):
        part(land)
    foreground(land, 8, 0, 1880)
    foreground(land, 12, 2440, 2600)
    return land


def backdrop():
    ground = (rolling((-380, -350, -384, -346, -392, -370), '#e6efb4', 1920, 0)
              + rolling((-316, -304, -286, -284, -306, -318), fade('#d2ec8e', '#9ad46c'), 1920, 0))
    left = (place('cloud', 280, -770, .6) + at(110, -270, fruit_tree('food/apple'), size=1.05) + shadow(230, -230, 60)
            + at(230, -230, crate('food/apple'), size=.85)
            + plants(('daisy', 250, -110, .8), ('buttercup', 290, -100, .65), ('tuft', 340, -40, .8)))
    right = (place('cloud', -200, -700, .5) + at(-90, -280, fruit_tree('food/pear', '#4fb468'), size=.95)
             + at(-270, -280, beehive(), size=.7))
    return fade('#b4e2f5', '#e6f5ee', '#fff0cf', '#fff0cf'), ground, left, right


def card():
    cloth = (box(0, 392, 512, 120, CREAM) + each(range(0, 512, 80), lambda x: box(x, 392, 40, 120, '#f2544f80'))
             + each((392, 462), lambda y: box(0, y, 512, 35, '#f2544f80')))
    return (box(0, 0, 512, 512, fade('#ffd98a', '#fff4d6', '#fff4d6')) + rolling((320, 296, 326, 300), fade('#c8e87c', '#7cc862'), 512, 400)
            + at(30, 356, fruit_tree('food/cherries'), size=.62) + at(486, 356, fruit_tree('food/lemon', '#4fb468'), size=.62) + cloth
            + bunting(-10, 20, 522, 20, 34))
