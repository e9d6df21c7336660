"""At home: in from the garden and along a carpet through kitchen, living room and bathroom to the bedroom."""
from places.outdoors import BRIGHT, CREAM, WOOD, birds, bunting, crown, fence, foreground, meadow, plants, rolling, sky, smoke, trunk, window
from places.paint import across, arch, at, ball, barrel, box, curve, dark, dashes, disc, each, fade, heart, light, picture, rounded, scallops, shadow, shine, soft, star
from places.stage import Landscape
from scenery import place
from svg import ellipse, line, path

STOPS = [(330, 860), (700, 800), (1070, 880), (1440, 800), (1810, 880), (2180, 810), (2550, 880), (2910, 860), (3270, 800)]
WALLS = (500, 1255, 1995, 2730, 3586)    # between them lie the four rooms
CEILING, FLOOR, FRONT = 196, 630, 1046   # FLOOR is where floor and back wall meet
STANDS = 664                             # furniture against the back wall
WHITE, TEAL, CORAL, STEEL = '#fdfbf6', '#5cc4bc', '#f47c6c', '#9fb0c8'


# Rooms

def wall(left, right, colour, pattern):
    """pattern(x, y) is one motif of the wallpaper."""
    motifs = ''.join(pattern(x + row % 2 * 36, y) for row,
                     y in enumerate(range(CEILING + 44, FLOOR - 20, 58)) for x in range(left + 26, right - 40, 72))
    return (box(left, CEILING, right - left, FLOOR - CEILING, fade(colour, light(colour, .3))) + motifs
            + box(left, CEILING, right - left, 70, fade(dark(colour, .12), colour + '00')))


def tiles(left, top, right, bottom, colour, side):
    joints = (each(range(left + side, right, side), lambda x: f'M{x} {top}V{bottom}')
              + each(range(top + side, bottom, side), lambda y: f'M{left} {y}H{right}'))
    return box(left, top, right - left, bottom - top, colour) + line(joints, '#ffffff88', 3) + box(left, top - 6, right - left, 10, WHITE)


ROWS = (630, 672, 720, 774, 834, 900, 970, 1046)   # of a floor, wider as they come nearer


def chequered(left, right, colour, other):
    side = (right - left) / 8
    return box(left, FLOOR, right - left, FRONT - FLOOR, colour) + ''.join(
        box(left + column * side, top, side, bottom - top,
            other) for row, (top, bottom) in enumerate(zip(ROWS, ROWS[1:])) for column in range(row % 2, 8, 2))


def boards(left, right, colour):
    def board(row, top, bottom):
        ends = each(range(left + 60 + row * 97 % 200, right, 260), lambda x: f'M{x} {top}V{bottom}')
        return (box(left, top, right - left, bottom - top, light(colour, .1) if row % 2 else colour)
                + line(f'M{left} {top}H{right}{ends}', dark(colour, .1), 2.5))

    return ''.join(board(row, *edges) for row, edges in enumerate(zip(ROWS, ROWS[1:])))


def skirting(left, right):
    return box(left, FLOOR - 20, right - left, 22, soft(WHITE)) + box(left, FLOOR + 2, right - left, 44, fade('#4a245630', '#4a245600'))


def partition(x):
    """A wall, cut through: it ends in a doorway where the carpet passes."""
    return (box(x - 16, 700, 32, FRONT - 700, '#dfae78') + box(x + 20, CEILING, 40, 500, across('#4a245628', '#4a245600'))
            + shadow(x, 716, 50)
            + box(x - 20, CEILING, 40, 516, fade('#f6e2c4', '#f6e2c4', '#fdf0da')) + box(x - 26, 690, 52, 26, soft(WHITE), 5)
            + path(f'M{x - 84} {CEILING}H{x + 84}Q{x + 24} {CEILING + 8} {x + 20} {CEILING + 76}H{x - 20}Q{x - 24} {CEILING + 8} {x - 84} {CEILING}Z', '#f6e2c4'))


def curtained_window(colour):
    """170 x 160 of glass around the origin."""
    outside = (box(-85, -80, 170, 160, fade('#7fcdf7', '#e2f6fb'), 6) + place('cloud', -22, -44, .22)
               + path('M-85 80V44Q-30 14 20 44T85 36V80Z', soft('#8fd46a')))

    def curtain(mirrored):
        return at(0, 0, path('M-116 -102H-46C-48 -40 -76 6 -96 24Q-84 60 -86 100H-116Z', across(dark(colour, .08), light(colour), colour)),
                  line('M-116 24h20', '#ffd75e', 9), mirrored=mirrored)

    return (box(-95, -90, 190, 180, WHITE, 10) + outside + line('M0 -80V80M-85 0H85', WHITE, 7) + box(-106, 84, 212, 14, soft(WHITE), 7)
            + each((False, True), curtain) + line('M-126 -104H126', WOOD, 9))


def shelf(width, *things):
    return (''.join(things) + line(f'M{-width / 2 + 22} 8v14M{width / 2 - 22} 8v14', dark(WOOD), 8)
            + box(-width / 2, 0, width, 12, soft('#dca169'), 6))


def frame(colour, content):
    return (box(-41, -37, 86, 86, '#4a245622', 8) + box(-43, -43, 86, 86, soft(colour), 8) + box(-34, -34, 68, 68, CREAM, 4)
            + picture(content, 0, 26, 56))


def rug(colour, rx, ry):
    return (ellipse(0, 4, rx, ry, dark(colour))
            + each(((1, 0), (.84, .5), (.7, 0), (.4, .5)), lambda share, pale: ellipse(0, 0, rx * share, ry * share, light(colour, pale))))


def books(x, count):
    return each(range(count),
                lambda i: box(x + i * 17, -44 - i * 7 % 17, 16, 44 + i * 7 % 17, BRIGHT[(i + count) % 5], 3)
                + box(x + i * 17 + 3, -34, 10, 4, '#ffffffaa'))


# Furniture

def fridge():
    return (shadow(0, 0, 90) + box(-62, -290, 124, 288, barrel('#f58a7a'), 24) + line('M-60 -192H60', dark(CORAL), 4)
            + line('M42 -246v34M42 -170v54', WHITE, 9)
            + at(-12, -116, box(-26, -32, 52, 62, WHITE, 3), picture('weather/sun', 0, 22, 42), disc(0, -31, 6, '#4fb8f0'), turn=-6)
            + heart(-20, -240, 13, '#ffe26b'))


def counter():
    """500 wide, with sink and stove; its top is at -142."""
    doors = each(range(4),
                 lambda i: box(-242 + i * 84, -118, 78, 104, light(TEAL, .2), 8) + disc(-176 + i * 84 - i % 2 * 54, -96, 6, WHITE))
    stove = (box(96, -130, 154, 128, soft(WHITE), 6) + box(112, -90, 122, 72, '#5a5470', 12)
             + box(120, -82, 106, 56, fade('#ffb84d', '#ff8a4d'), 8) + picture('food/pie', 173, -28, 58)
             + each(range(4), lambda i: disc(125 + i * 32, -110, 8, CORAL)))
    tap = line('M-70 -142v-42a18 18 0 0 1 36 0v6', STEEL, 10) + box(-112, -148, 112, 10, STEEL, 5)
    return (shadow(0, 0, 290, 20) + box(-250, -130, 346, 128, soft(TEAL), 6) + doors + stove + tap
            + box(-258, -142, 516, 17, soft('#e3ab6c'), 8) + box(110, -148, 126, 9, '#5a5470', 4))


def low_table(cloth):
    """Its top is at -62."""
    return (shadow(0, 0, 140, 20) + line('M-76 -40L-86 -4M76 -40L86 -4', WOOD, 14) + scallops(-120, -62, 240, 8, 16, (dark(cloth, .06),))
            + ellipse(0, -62, 120, 24, light(cloth, .3)))


def sofa(colour):
    """340 wide; one sits at -84."""
    return (shadow(0, 0, 210, 22) + line('M-130 -16v12M130 -16v12', dark(WOOD), 14)
            + each((-142, 0), lambda x: box(x, -186, 142, 130, soft(colour), 36))
            + at(-92, -116, box(-32, -32, 64, 64, soft('#ffd75e'), 16), turn=-12) + box(-150, -60, 300, 46, dark(colour, .12), 14)
            + each((-130, 0), lambda x: box(x, -88, 130, 42, soft(light(colour, .2)), 18))
            + each((-174, 122), lambda x: box(x, -124, 52, 110, soft(colour), 25)))


def fireplace():
    """220 wide; the mantelpiece is at -196."""
    bricks = each(range(6), lambda row: dashes(f'M{-88 + row % 2 * 22} {-164 + row * 29}H94', '#f4b092', 17, 20, 25))
    return (shadow(0, 0, 150) + box(-100, -186, 200, 184, soft('#dd8568'), 4) + bricks + arch(0, -6, 132, 142, CREAM)
            + arch(0, -6, 112, 131, fade('#4a2c3c', '#8a4436')) + shine(0, -46, 60, '#ffb84d')
            + path('M0 -104C10 -80 22 -78 24 -88C48 -52 34 -22 0 -22S-46 -50 -26 -76C-20 -66 -8 -76 0 -104Z', fade('#ffb02e', '#ff6a3c'))
            + path('M0 -68C24 -44 18 -22 0 -22S-22 -44 0 -68Z', '#ffe98a')
            + line('M-36 -14L34 -24M-34 -24L36 -14', '#9a6240', 13) + box(-116, -198, 232, 18, soft(WHITE), 7)
            + box(-116, -8, 232, 14, soft('#cdbfc0'), 6))


def floor_lamp():
    return (shine(0, -250, 120) + shadow(0, 0, 44) + line('M0 -6V-240', dark(WOOD), 8) + ellipse(0, -5, 30, 8, dark(WOOD))
            + rounded('M-26 -300H26L46 -236H-46Z', fade('#fff0a8', '#ffc93c')))


def bathtub():
    """330 wide; the water is at -128."""
    foam = each(((-118, 26), (-84, 36), (-44, 26), (74, 24), (108, 32)), lambda x, r: disc(x, -132, r, fade('#ffffff', '#d6eefb')))
    return (shadow(0, 0, 200, 20) + line('M140 -130V-330a34 34 0 0 0 -68 0', STEEL, 10)
            + path('M40 -306C40 -342 104 -342 104 -306Z', ball(STEEL))
            + dashes('M54 -292l-14 90M72 -288v96M90 -292l14 90', '#ffffffcc', 5, 10, 16)
            + foam + line('M-100 -26l-12 22M100 -26l12 22', '#f7bf3c', 17)
            + path('M-156 -120H156C156 -50 130 -18 80 -18H-80C-130 -18 -156 -50 -156 -120Z', fade('#ffffff', '#ffc6d6'))
            + box(-168, -132, 336, 24, fade('#ffffff', '#f3dfe8'), 12))


def rubber_duck():
    """110 units square around its middle."""
    return (path('M-34 14C-10 2 22 22 48 -2C60 40 34 53 0 53S-52 36 -34 14Z', ball('#ffd23f'))
            + path('M-4 24Q14 30 30 22Q24 44 4 40Q-6 34 -4 24Z', '#f7b526') + disc(-16, -12, 26, ball('#ffd94d'))
            + path('M-38 -14Q-48 -10 -54 -13Q-54 2 -36 0Z', '#ff7a3c') + disc(-24, -18, 4.5, '#3a3050') + disc(-25.5, -19.5, 1.5, '#fff'))


def washbasin():
    """With its mirror; the rim is at -160."""
    return (shadow(0, 0, 60) + disc(0, -300, 62, soft('#ffd75e')) + disc(0, -300, 52, fade('#f0fbff', '#b4dff5'))
            + line('M-26 -304l26 -26M-18 -284l40 -40', '#ffffffcc', 7)
            + line('M0 -160v-26q0 -10 14 -8', STEEL, 9) + path('M-18 -110H18L28 -2H-28Z', barrel('#eef3f9'))
            + path('M-68 -150H68C64 -86 -64 -86 -68 -150Z', fade('#ffffff', '#d9e4f2')) + box(-76, -162, 152, 17, '#fff', 8))


def towel(colour):
    return line('M-42 0H42', STEEL, 8) + box(-30, -7, 60, 104, soft(colour), 8) + box(-30, 66, 60, 8, WHITE) + box(-30, 80, 60, 4, WHITE)


def canopy_bed():
    """Seen from its foot, under a crowned canopy: 400 wide and 450 high."""
    def drape(mirrored):
        return at(0, 0,
                  path('M0 -410H-60C-110 -330 -196 -250 -204 -150Q-216 -70 -208 -6H-164Q-160 -90 -178 -150C-110 -200 -30 -300 0 -410Z',
                       across('#f58fbb', '#ffc9de', '#ff9ec6')),
                  line('M-206 -150h30', '#ffd75e', 12), mirrored=mirrored)

    quilt = each(((-104, -70), (-52, -100), (0, -66), (54, -100), (106, -70)), lambda x, y: star(x, y, 13, '#fff3b8'))
    return (shadow(0, 0, 250, 26) + path('M-40 -410L-190 -150V-30H190V-150L40 -410Z', fade('#ffe9f2', '#f9cfe2')) + shine(0, -270, 110)
            + path('M-136 -100V-196C-80 -200 -70 -250 0 -250S80 -200 136 -196V-100Z', soft('#e3ab6c')) + heart(0, -218, 15, CREAM)
            + each((-116, 6), lambda x: box(x, -188, 110, 62, soft(WHITE), 26)) + line('M-134 -30V-4M134 -30V-4', WOOD, 20)
            + rounded('M-128 -136H128L146 -34H-146Z', soft('#5aa9ee'), 12) + box(-142, -150, 284, 28, soft(WHITE), 14) + quilt
            + each((False, True), drape) + scallops(-70, -414, 140, 5, 14, ('#ffd75e',))
            + rounded('M-66 -414L-72 -446L-34 -430L0 -456L34 -430L72 -446L66 -414Z', fade('#ffe98a', '#ffd75e'), 4))


def drawers():
    """Its top is at -140."""
    return (shadow(0, 0, 110) + line('M-60 -14v10M60 -14v10', dark(WOOD), 13) + box(-80, -134, 160, 122, soft(WHITE), 8)
            + box(-88, -142, 176, 14, soft('#e3ab6c'), 7)
            + each(range(3), lambda i: box(-70, -122 + i * 36, 140, 31, light(BRIGHT[i], .3), 7) + disc(0, -107 + i * 36, 6, WHITE)))


def blocks():
    def block(x, y, colour):
        return box(x - 23, y - 46, 46, 46, soft(colour), 7) + star(x, y - 22, 12, '#ffffffcc')

    return shadow(0, 0, 72) + block(-25, 0, BRIGHT[0]) + block(25, 0, BRIGHT[2]) + block(2, -46, BRIGHT[3])


# The house

def garden(land):
    land.paint(sky('#5fbcf5', '#9bdcfb', '#d9f3fb', '#fff3d6'), rolling((470, 430, 480), '#b3e2b0', 600),
               rolling((560, 548, 556), fade('#b6e67f', '#8bd366', '#56b35b'), 600),
               fence([(x, 590) for x in range(10, 500, 44)], WHITE, 78),
               at(110, 660, trunk(48, 250), line('M0 -190Q80 -230 170 -232', '#94603e', 15),
                  crown([(-40, -390, 76), (60, -380, 72), (-96, -310, 66), (128, -306, 62), (10, -296, 74)], '#68c25a'),
                  line('M76 -220V-56M140 -230V-56', CREAM, 4), box(62, -60, 92, 13, soft(CORAL), 6)),
               plants(('bush', 430, 650, .62), ('poppy', 400, 668, .8), ('daisy', 440, 676, .8)))
    land.keep_clear((40, 600, 480, 720))
    meadow(land, 30, (0, 700, 450, 1030))
    foreground(land, 3, 0, 420)
    birds(land, 320, 226)
    land.inhabitant('things/ball', 150, 770, 76)
    land.ornament('animals/butterfly', 390, 420, 48, 48, 'flutter')


def kitchen(land, left, right):
    land.paint(wall(left, right, '#ffeeb0', lambda x, y: disc(x, y, 6, '#ffffff99')), tiles(left, 454, right, FLOOR, '#d6f0e6', 38),
               chequered(left, right, '#fff6e3', '#f7dcb8'), skirting(left, right),
               at(606, STANDS, fridge()), at(885, 358, curtained_window(CORAL), size=.86), at(950, STANDS, counter()),
               at(1120, 340,
                  shelf(170, picture('food/honey', -52, 0, 52), picture('things/cup', 4, 2, 46), picture('food/milk', 56, 0, 50))),
               picture('food/bread', 748, 522, 60))
    smoke(land, 1124, 430)
    land.inhabitant('food/soup', 1124, 520, 90, 'still', has_shadow=False)


def living_room(land, left, right):
    land.paint(wall(left, right, '#b9e8b9', lambda x, y: heart(x, y, 8, '#ffffff77')), boards(left, right, '#eebf88'),
               skirting(left, right),
               at(1336, STANDS - 6, floor_lamp()), at(1530, STANDS, sofa(CORAL)),
               at(1470, 370, frame('#f7bf3c', 'plants/sunflower'), turn=-3), at(1590, 350, frame('#5aa9ee', 'things/boat'), turn=2),
               box(1750, CEILING, 170, 290, across('#f9f0dc', '#ecdcc0')), at(1835, STANDS, fireplace()),
               picture('home/candle', 1752, 466, 56), at(1890, 466, books(0, 3)))
    land.ornament(land.drawing('glow', 150, 150, shine(0, 0, 75, '#ffd76a')), 1835, 606, 150, 150, 'twinkle')
    land.inhabitant('home/clock', 1832, 466, 100, 'still', has_shadow=False)
    land.inhabitant('animals/cat', 1616, 584, 116, has_shadow=False)


def bathroom(land, left, right):
    land.paint(wall(left, right, '#c9effc', lambda x, y: line(f'M{x - 12} {y}q6 7 12 0q6 7 12 0', '#ffffffcc', 4)),
               tiles(left, 420, right, FLOOR, '#8fd3ee', 42), chequered(left, right, '#eef9fc', '#c4e6f3'), skirting(left, right),
               at(2116, STANDS, washbasin()), at(2650, 440, towel('#ffb02e')), disc(2300, 316, 62, WHITE),
               disc(2300, 316, 51, fade('#7fcdf7', '#e2f6fb')), place('cloud', 2296, 320, .22), at(2410, STANDS + 6, bathtub()),
               at(2630, 330,
                  shelf(120, picture('home/toothbrush', -22, -12, 60, turn=-24), box(-46, -34, 32, 34, barrel(CORAL), 6),
                        picture('plants/cactus', 30, 0, 58))))
    land.inhabitant(land.drawing('duck', 110, 110, rubber_duck()), 2392, 544, 96, 'float', has_shadow=False)
    land.confine(2290, 370, 210, 168)
    bubble = land.drawing('bubble', 40, 40, disc(0, 0, 18, '#ffffff77'), line('M0 -17a17 17 0 1 0 .1 0', '#fff', 2),
                          line('M-10 -3q1 -7 8 -8', '#fff', 3))
    for x, y, size in ((2296, 490, 40), (2330, 470, 28), (2510, 490, 34)):
        land.ornament(bubble, x, y, size, size, 'rise')


def bedroom(land, left, right):
    land.paint(wall(left, right, '#cdbdf5', lambda x, y: star(x, y, 8, '#fff6c4aa')), boards(left, right, '#f3d2a8'), skirting(left, right),
               at(2900, 380, curtained_window('#5aa9ee'), size=.86), at(2880, STANDS, drawers()),
               picture('menu/alarm-clock', 2830, 522, 54), at(2880, 522, books(0, 4)),
               bunting(2960, 196, 3210, 214, 34), bunting(3330, 214, 3570, 196, 34), at(3270, STANDS + 24, canopy_bed()),
               at(3520, 720, blocks(), size=.7))
    land.inhabitant('things/balloon', 3500, 440, 120, 'hover', has_shadow=False)
    land.inhabitant('things/teddy', 3050, 760, 120)


def way(points):
    """Sand in the garden, and from the threshold on a carpet."""
    indoors = [point for point in points if point[0] > WALLS[0] - 30]
    d, (x, y) = curve(indoors), points[-1]
    sand = curve(points[:len(points) - len(indoors) + 1])
    runner = ''.join(path(d, 'none', stroke=colour, stroke_width=width) for colour,
                     width in ((dark(TEAL, .14), 106), (CREAM, 90), (TEAL, 80)))
    return (line(sand, '#e6bd80', 100) + line(sand, '#fbe0a6', 90) + runner + dashes(curve(indoors[1:]), CREAM, 11, .1, 34)
            + at(x, y + 6, rug(TEAL, 180, 80)))


def things_in_front(land):
    land.paint(at(760, 1016, low_table('#7fd0f5')), at(1520, 990, rug('#6fb8ee', 170, 42)),
               at(2220, 984, box(-130, -34, 260, 68, soft('#ffb3c9'), 34), dashes('M-96 -18H96M-96 18H96', WHITE, 5, 10, 14)),
               at(2820, 1030, blocks(), size=.85))
    land.inhabitant('things/teapot', 716, 962, 86, 'still', has_shadow=False)
    land.inhabitant('things/cup', 826, 962, 56, 'still', has_shadow=False)
    land.inhabitant('animals/dog', 1590, 1000, 116)
    land.inhabitant('menu/book', 1450, 1010, 84, 'still')
    land.inhabitant('home/soap', 2160, 1000, 76, 'still')
    land.inhabitant('things/sock', 2290, 1002, 80, 'still')
    land.inhabitant('things/train', 3100, 1022, 100, 'still')
    land.inhabitant('instruments/drum', 3240, 1010, 96, 'still')


def roof(land):
    left, colour = WALLS[0], '#ee7460'

    def shingles(row):
        x, y, tone = left + 22 - row * 27, 50 + row * 30, light(colour, .22 - row * .06)
        return (scallops(x, y + 4, 3240, 60, 14, (dark(colour, .1),)) + box(x, y - 20, 3240, 34, tone, 14)
                + scallops(x, y, 3240, 60, 14, (tone,)))

    dormers = each((880, 2360, 3150),
                   lambda x: at(x, 168, path('M-52 0V-64L0 -104L52 -64V0Z', CREAM), line('M-66 -58L0 -110L66 -58', dark(colour), 15),
                                window(0, -40, 44, 46)))
    land.paint(box(left - 50, 150, 3200, 30, dark(colour, .2)), each((3, 2, 1, 0), shingles),
               box(left + 8, 26, 3200, 20, dark(colour, .12), 10), dormers,
               box(1790, 16, 90, 84, soft('#f0c8a0'), 4), dashes('M1802 46H1872M1816 66H1872M1802 86H1872', '#dda77c', 9, 14, 17),
               box(1780, 8, 110, 20, soft(WHITE), 7), box(left - 84, 172, 3300, 28, soft(WHITE), 14),
               box(left - 30, FRONT, 3200, 40, soft('#cdbfc0')), dashes(f'M{left} {FRONT + 22}H3600', '#e6dcd9', 16, 50, 30),
               box(left - 30, FRONT - 4, 3200, 12, WOOD, 6))


def landscape():
    land = Landscape('AtHome', STOPS)
    garden(land)
    for room, left, right in zip((kitchen, living_room, bathroom, bedroom), WALLS, WALLS[1:]):
        room(land, left, right)
    land.paint(each(WALLS, partition), way(land.way((-60, 880))))
    things_in_front(land)
    roof(land)
    return land


def backdrop():
    floor = box(0, -280, 1920, 280, fade('#f6d7aa', '#ecc08a')) + line('M0 -232H1920M0 -170H1920M0 -94H1920', '#dfae7677', 3)
    panels = (box(0, -396, 1920, 100, '#e0f0d4') + line(each(range(40, 1920, 80), lambda x: f'M{x} -390V-300'), '#cfe6c4', 4)
              + box(0, -400, 1920, 12, WHITE))
    edge = box(0, -308, 1920, 30, soft(WHITE)) + box(0, -278, 1920, 30, fade('#4a245620', '#4a245600'))
    left = (at(180, -640, curtained_window(CORAL), size=1.15) + at(150, -246, drawers()) + picture('menu/alarm-clock', 104, -388, 56)
            + at(150, -388, books(0, 4)))
    right = (at(-220, -660, frame('#f7bf3c', 'things/boat'), turn=3, size=1.2)
             + at(-100, -730, frame('#5aa9ee', 'plants/sunflower'), turn=-3) + at(-70, -256, floor_lamp(), size=1.05)
             + at(-300, -256, blocks(), size=.75))
    return fade('#ffe2b8', '#fff0cf', '#fff6e0'), floor + panels + edge, left, right


def card():
    stars = ''.join(star(x + row % 2 * 40, 30 + row * 58, 9, '#fff6c4aa') for row in range(6) for x in range(16, 512, 80))
    return (box(0, 0, 512, 512, fade('#bfaaf2', '#ecdff9', '#ecdff9')) + stars + box(0, 360, 512, 152, fade('#f6d7aa', '#e6b47c'))
            + box(0, 346, 512, 18, WHITE) + at(256, 436, rug(TEAL, 200, 54))
            + at(96, 130, curtained_window('#5aa9ee'), size=.6) + at(456, 384, floor_lamp(), size=.85) + at(50, 400, blocks(), size=.7))
