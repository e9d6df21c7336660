#!/usr/bin/python3
"""Draws what only the library's books show, assets/pictures/books/: their places, and who and what the set has no picture of.

`book_pictures.py` draws all, `book_pictures.py pond hen` two.
"""
import sys

from places.animals import barn, lily_pad
from places.at_home import blocks, books, counter, frame, rug, shelf
from places.food import fruit_tree
from places.on_the_road import ASPHALT, town_house
from places.outdoors import (CREAM, HAY, WOOD, bunting, cottage, fence, hay_bale, plants, reeds, ripples, rolling, strew, sun, window)
from places.paint import (across, arch, at, ball, barrel, blob, box, dark, dashes, disc, each, fade, heart, light, picture, rounded,
                          scallops, shadow, shine, soft, star, write)
from places.space import crater, globe, ground, stars
from scenery import place
from svg import ellipse, limb, line, path

WIDTH, HEIGHT = 700, 620     # of a picture in a book
DAY = ('#6fc6f7', '#c4ebfb', '#eef9f2')
NIGHT = ('#1b2060', '#3b3a92', '#6a5bc0')
INK = '#3a2f3c'


# Places

def farmland(sky=DAY, grass=('#b6e67f', '#5cb85c')):
    return (box(0, 0, WIDTH, HEIGHT, fade(*sky)) + rolling((330, 290, 340, 300, 320), '#a9dcb4', WIDTH, HEIGHT)
            + rolling((392, 372, 384, 370, 380), fade(*grass), WIDTH, HEIGHT))


def tufts(seed, top=420):
    return strew(seed, 12, (10, top, WIDTH - 10, HEIGHT - 10),
                 lambda x, y, chance: place(chance.choice(('tuft', 'paleTuft')), x, y, .4 + (y - 380) / 400))


def flowers(*spots):
    return plants(*((kind, x, y, size) for kind, x, y, size in spots))


def meadow():
    return (farmland() + at(586, 96, sun(0, 0), size=.7) + place('cloud', 130, 90, .55) + place('cloud', 390, 60, .36)
            + at(590, 400, barn(), size=.6) + plants(('oak', 30, 400, .95)) + fence([(x, 428) for x in range(-20, 760, 80)], height=56)
            + tufts(1, 460)
            + flowers(('daisy', 40, 590, 1.1), ('poppy', 84, 604, .9), ('violet', 656, 590, 1.1), ('buttercup', 616, 606, .9)))


def wind():
    """The same meadow when all bends to the right."""
    gusts = each(((40, 250, 1), (250, 150, .8), (330, 330, .9)),
                 lambda x, y, size: at(x, y,
                                       line('M0 0H150C200 0 200 -56 160 -52C134 -50 138 -20 160 -24M30 26H230', '#ffffffcc', 9), size=size))
    leaves = each(((300, 236, 20), (420, 382, 70), (470, 250, -30), (600, 340, 10), (250, 402, 40)),
                  lambda x, y, turn: at(x, y, path('M-16 0Q0 -15 16 0Q0 15 -16 0Z', '#f2a541')
                  + line('M-14 0H14', '#c97b2a', 2), turn=turn))
    return (farmland(('#86b8dc', '#bfdcec', '#e3f0ee')) + place('cloud', 560, 70, .7) + place('cloud', 350, 50, .45)
            + at(40, 400, place('oak', 0, 0, 1), turn=12) + at(650, 404, place('beech', 0, 0, .9), turn=14)
            + fence([(x, 428) for x in range(-20, 760, 80)], height=56) + gusts + leaves
            + strew(1, 12, (10, 470, WIDTH - 10, HEIGHT - 10),
                    lambda x, y, chance: at(x, y, place('tuft', 0, 0, .4 + (y - 380) / 400), turn=28)))


def pasture():
    return (farmland() + place('cloud', 170, 84, .5) + place('cloud', 560, 110, .6)
            + plants(('blossom', 640, 400, 1), ('farTree', 120, 380, .5))
            + at(80, 430, hay_bale(), size=.9) + fence([(x, 428) for x in range(150, 760, 80)], height=56) + tufts(2, 460)
            + flowers(('buttercup', 350, 470, .7), ('daisy', 30, 600, 1), ('poppy', 670, 600, 1)))


def pond():
    water = [(250, 440), (400, 408), (600, 402), (740, 410), (740, 530), (560, 522), (330, 500)]
    return (farmland() + at(100, 90, sun(0, 0), size=.6) + place('cloud', 440, 90, .6)
            + plants(('beech', 60, 396, .9), ('farFir', 250, 380, .5), ('farFir', 286, 384, .4))
            + blob([(x - 16 if x < 700 else x, y - 10) for x, y in water], '#eadba6') + blob(water, fade('#a8e4f8', '#4fb3e8'))
            + ripples(2, 7, (340, 430, 690, 500)) + at(640, 440, lily_pad()) + at(380, 484, lily_pad(), size=1.1)
            + at(680, 420, reeds(), size=.9) + at(280, 512, reeds(), size=.8) + tufts(3, 540) + flowers(('daisy', 40, 600, 1)))


def coop(sky=DAY, lit='#a9dcf5'):
    house = (shadow(0, 0, 190) + box(-116, -40, 18, 40, WOOD) + box(98, -40, 18, 40, WOOD) + box(-130, -196, 260, 162, soft('#e5544b'), 6)
             + each(range(-104, 130, 26), lambda x: line(f'M{x} -190V-40', '#a8343c33', 3))
             + path('M-156 -186L0 -276L156 -186Z', soft('#7a4a52'))
             + arch(-30, -36, 74, 104, CREAM) + arch(-30, -36, 58, 94, '#5b2e3a') + window(70, -120, 48, 48, glass=lit)
             + path('M-64 -36H2L40 16H-26Z', soft('#e2ac72')) + line('M-50 -22H14M-40 -6H26M-30 8H36', '#b9794a', 5))
    return (farmland(sky) + place('cloud', 430, 90, .6) + plants(('maple', 660, 396, .95)) + at(160, 420, house)
            + at(650, 440, hay_bale(), size=.9)
            + tufts(5, 470) + flowers(('daisy', 670, 600, 1), ('violet', 30, 600, 1)))


def coop_at_dusk():
    return coop(('#f79f8a', '#ffc98f', '#ffeec2'), '#ffd75e')


def evening_window(x, y, size):
    """A look into the night, between curtains; 250 x 230 of glass around (x, y) at size 1."""
    def curtain(mirrored):
        return at(0, 0, path('M-160 -138H-56C-58 -50 -96 10 -126 40Q-108 90 -112 146H-160Z', across('#d95f7e', '#ff9db4', '#ee7f99')),
                  line('M-160 40h32', '#ffd75e', 12), mirrored=mirrored)

    night = (box(-125, -115, 250, 230, fade(*NIGHT), 8)
             + each(((-84, -70, 7), (-30, -88, 4), (-40, -50, 4), (64, 44, 6), (-60, 10, 4), (-20, 50, 5), (90, -84, 4)),
                    lambda a, b, r: star(a, b, r, '#ffe98a'))
             + path('M-125 92Q-60 58 0 84T125 76V115H-125Z', '#2c2b6e'))
    sickle = shine(26, -28, 84, '#ffe98a') + picture('weather/moon', 26, 16, 92)
    return at(x, y, box(-139, -129, 278, 258, CREAM, 12) + night + sickle
              + box(-154, 122, 308, 18, soft(CREAM), 8), each((False, True), curtain), line('M-176 -142H176', WOOD, 12), size=size)


def wallpaper(draw):
    return each([(x + row % 2 * 40, 40 + row * 62) for row in range(7) for x in range(20, WIDTH, 80)], draw)


def night_room(*in_front):
    paper = wallpaper(lambda x, y: star(x, y, 7, '#a99be655'))
    boards = (box(0, 440, WIDTH, 180, fade('#a98bb8', '#8a6da3'))
              + line('M0 476H700M0 520H700M0 572H700M160 440V476M470 440V476M300 476V520M610 476V520M90 520V572M420 520V572M240 572V620M560 572V620', '#6f558c66', 3))
    return (box(0, 0, WIDTH, 440, fade('#5b4fa8', '#8a78cf')) + paper + boards + box(0, 424, WIDTH, 20, fade('#d9cdf2', '#b5a6dc'))
            + ''.join(in_front))


def bedroom():
    return night_room(evening_window(500, 190, .9), at(360, 560, rug('#5cc4bc', 300, 46)),
                      at(80, 130, frame('#f7bf3c', 'things/boat'), size=1.2))


def night_window():
    """Near enough to look out of it."""
    return night_room(evening_window(250, 236, 1.5))


def playroom():
    toys = shelf(170, books(-70, 5), picture('things/ball', 52, 0, 50))
    return night_room(evening_window(140, 170, .72), at(350, 560, rug('#f47c6c', 320, 50)), at(590, 210, toys),
                      at(640, 452, blocks(), size=.95))


def heavens():
    trail = path('M-20 640C120 560 220 470 300 380L372 440C300 530 240 600 190 660Z', fade('#ffffff00', '#ffffff30'))
    return (box(0, 0, WIDTH, HEIGHT, fade('#14184f', '#3a3690', '#7a5fd0')) + stars(7, 90, (0, 10, WIDTH, 600)) + trail
            + each(((80, 120, 17), (520, 90, 14), (640, 300, 18), (180, 300, 12), (430, 540, 15), (620, 520, 12)),
                   lambda x, y, r: shine(x, y, r * 2.4, '#ffe98a') + star(x, y, r, '#ffe98a'))
            + globe(90, 470, 44, '#ff9f7d'))


def moon():
    return (box(0, 0, WIDTH, HEIGHT, fade('#14184f', '#3a3690', '#5a48b4')) + stars(9, 70, (0, 10, WIDTH, 380))
            + shine(130, 130, 120, '#9adcf7')
            + picture('space/earth', 130, 190, 130) + ground((400, 376, 410, 384, 396), WIDTH, HEIGHT)
            + strew(8, 8, (0, 450, WIDTH, 610), crater))


def town(seed, *houses):
    return (box(0, 0, WIDTH, HEIGHT, fade(*DAY)) + place('cloud', 120, 70, .5) + place('cloud', 560, 100, .6)
            + rolling((330, 320, 330), '#cfe8c4', WIDTH, HEIGHT)
            + strew(seed, 9, (0, 330, WIDTH, 331), lambda x, y, chance: box(x - 40, y - chance.uniform(90, 190), 80, 200, '#b9dcf0aa', 8))
            + ''.join(houses) + box(0, 400, WIDTH, 60, '#f3ece0') + box(0, 452, WIDTH, 10, '#cfc4ba')
            + box(0, 460, WIDTH, 120, ASPHALT) + dashes('M10 524H700', '#fff6d6', 9, 44, 40) + box(0, 580, WIDTH, 40, '#f3ece0')
            + box(0, 576, WIDTH, 8, '#cfc4ba'))


def bus_stop():
    """Where a bus stops; 170 high."""
    return (shadow(0, 0, 26) + line('M0 0V-150', '#566080', 8) + box(-34, -190, 68, 60, soft('#4a9be6'), 14)
            + box(-22, -178, 44, 26, '#fff', 6)
            + box(-17, -173, 14, 12, '#4a9be6', 2) + box(3, -173, 14, 12, '#4a9be6', 2) + disc(-11, -147, 6, '#fff')
            + disc(11, -147, 6, '#fff'))


def street():
    return town(3, at(90, 404, town_house('#ffd98a', '#e2705c', 2), size=1),
                at(260, 404, town_house('#ffb3a0', '#8a6fb8', 1, '#f2594f', 'food/bread'), size=1),
                at(620, 404, town_house('#bfe0f7', '#4a7fb8', 2), size=1)) + at(660, 446, bus_stop())


def square():
    return town(5, plants(('oak', 70, 404, 1)), at(260, 404, town_house('#c9ecb0', '#4f9a6a', 2), size=1),
                at(440, 404, town_house('#ffe1a8', '#d9805f', 1, '#4a9be6', 'food/apple'), size=1),
                plants(('blossom', 620, 404, .9))) + at(664, 446, bus_stop())


def suburb():
    return (town(6, plants(('fir', 50, 404, .9), ('beech', 150, 404, .8)),
                 at(380, 404, cottage('#fff0d2', '#f2696f'), size=.95), plants(('maple', 560, 404, .9))) + at(664, 446, bus_stop()))


def country_road():
    return (farmland() + at(110, 100, sun(0, 0), size=.6) + place('cloud', 420, 80, .55)
            + at(590, 380, cottage('#fff0d2', '#5f9fd8'), size=.5)
            + plants(('farTree', 60, 384, .6), ('farFir', 470, 380, .5), ('oak', 680, 404, .7))
            + fence([(x, 428) for x in range(-20, 760, 80)], height=40)
            + box(0, 452, WIDTH, 128, '#e6d9b8') + box(0, 462, WIDTH, 108, ASPHALT) + dashes('M10 516H700', '#fff6d6', 8, 44, 40)
            + flowers(('daisy', 60, 612, .8), ('poppy', 640, 612, .8), ('violet', 600, 616, .6)))


def grandmas_garden():
    bed = each(((40, 'poppy'), (80, 'daisy'), (120, 'violet'), (560, 'buttercup'), (610, 'poppy'), (660, 'daisy')),
               lambda x, kind: place(kind, x, 470, .8))
    return (farmland() + at(90, 90, sun(0, 0), size=.6) + place('cloud', 600, 80, .55)
            + plants(('oak', 50, 410, 1), ('blossom', 660, 420, 1))
            + at(350, 440, cottage('#fff0d2', '#f2696f', '#58b85f'), size=1.5) + path('M318 440H386L460 620H250Z', '#f6e1ac') + bed
            + heart(350, 214, 14, '#f2546a') + tufts(4, 480))


def kitchen():
    tiles = (box(0, 0, WIDTH, 420, fade('#ffe9b0', '#fff4d6'))
             + wallpaper(lambda x, y: disc(x, y, 6, '#ffffffaa')))
    floor = (box(0, 420, WIDTH, 200, '#fff6e3')
             + each([(x, row) for row in range(3) for x in range(6)],
                    lambda x, row: box((x * 2 + row % 2) * 70 - 35, 420 + row * 67, 70, 67, '#f7dcb8')))
    return (tiles + floor + box(0, 408, WIDTH, 16, '#fdfbf6') + at(330, 440, counter(), size=1.1)
            + at(150, 130, shelf(190,
                                 picture('things/cup', -52, 0, 54), picture('food/honey', 4, 2, 52), picture('plants/cactus', 58, 0, 56))))


def oven():
    """The stove with the cake in it, near."""
    stove = (shadow(0, 0, 220) + box(-160, -330, 320, 326, soft('#fdfbf6'), 18) + box(-168, -346, 336, 22, '#5a5470', 8)
             + each(range(5), lambda i: disc(-108 + i * 54, -296, 15, '#f47c6c') + line(f'M{-108 + i * 54} -296v-9', '#fff', 4))
             + box(-130, -256, 260, 216, '#5a5470', 22) + box(-112, -238, 224, 180, fade('#ffcf5c', '#ff8a4d'), 14)
             + shine(0, -140, 110, '#fff3b8')
             + line('M-112 -84H112', '#8a5a4a', 6) + at(0, -82, cake_in_the_oven(), size=1.35) + line('M-90 -268H90', '#9fb0c8', 11))
    return (box(0, 0, WIDTH, 440, fade('#ffe9b0', '#fff4d6'))
            + wallpaper(lambda x, y: disc(x, y, 6, '#ffffffaa'))
            + box(0, 440, WIDTH, 180, fade('#f7dcb8', '#efc998')) + box(0, 428, WIDTH, 16, '#fdfbf6') + at(500, 520, stove)
            + at(170, 190, shelf(230)))


def picnic():
    cloth = (path('M130 470H570L690 612H10Z', '#fff6e3')
             + each(range(6), lambda i: path(f'M{130 + i * 80} 470h40L{70 + i * 113} 612h-56Z', '#f2544f77')))
    rows = each(((486, 16), (526, 22), (576, 26)),
                lambda y, high: path(f'M{130 - (y - 470) * .845:.0f} {y}H{570 + (y - 470) * .845:.0f}L{570 + (y + high - 470) * .845:.0f} {y + high}H{130 - (y + high - 470) * .845:.0f}Z', '#f2544f55'))
    return (farmland(('#7fcdf7', '#cdeefa', '#fff4d6')) + at(350, 96, sun(0, 0), size=.85)
            + at(60, 410, fruit_tree('food/cherries'), size=.95) + at(640, 410, fruit_tree('food/lemon', '#4fb468'), size=.95)
            + bunting(60, 130, 640, 130, 60) + tufts(6, 430) + cloth + rows)


# Figures: 128 units square, they stand at (64, 123)

def body(colour, belly, arms, back='', dress=''):
    """Seen from the front; arms are two lists of a limb's three points, from the shoulder on."""
    legs = each((-13, 13), lambda x: path(limb((x, -22), (x, -12), (x * 1.1, -5), 8, 7), dark(colour, .1))
    + ellipse(x * 1.35, -4, 12, 5.5, dark(colour, .1)))
    return (shadow(0, 0, 34) + back + legs
            + path('M0 -66C17 -66 25 -42 25 -28C25 -12 14 -8 0 -8S-25 -12 -25 -28C-25 -42 -17 -66 0 -66Z', soft(colour))
            + ellipse(0, -29, 16, 19, belly) + dress + each(arms, lambda *points: path(limb(*points, 6.5, 6), dark(colour, .05))))


HANGING = (((-17, -52), (-34, -44), (-30, -30)), ((17, -52), (34, -44), (30, -30)))
RAISED = (((-17, -50), (-38, -50), (-44, -68)), ((17, -50), (38, -50), (44, -68)))
OPEN = (((-17, -50), (-36, -42), (-52, -50)), ((17, -50), (36, -42), (52, -50)))
REACHING = (((-17, -50), (-30, -36), (-46, -46)), ((17, -52), (34, -44), (30, -30)))

FOX_TAIL = (path('M14 -16C40 -6 60 -24 54 -52C50 -40 38 -40 30 -34C22 -30 14 -26 14 -16Z', ball('#ff6011'))
            + path('M54 -52C46 -46 42 -40 41 -36C48 -34 54 -38 56 -44Z', '#fff4e6'))
APRON = (path('M-13 -52H13L21 -16Q0 -8 -21 -16Z', soft('#ffffff')) + heart(0, -33, 8, '#f2546a')
         + line('M-13 -52L-9 -62M13 -52L9 -62', '#fff', 4))


def fox(arms=HANGING):
    return body('#ff6011', '#ffe9cf', arms, FOX_TAIL, APRON) + picture('animals/fox', 0, -50, 72)


def fox_glad():
    return fox(RAISED)


def frog(arms=HANGING):
    return body('#a6c41a', '#e4ee9a', arms) + picture('animals/frog', 0, -54, 64)


def frog_glad():
    return frog(RAISED)


def frog_with_hammer():
    return frog(REACHING) + at(-50, -46, picture('home/hammer', 0, 18, 58), turn=18)


def frog_grandma():
    dress = (path('M-16 -56Q0 -64 16 -56L30 -14Q0 -4 -30 -14Z', soft('#b48be0'))
             + path('M-20 -58Q0 -40 20 -58Q24 -46 18 -42Q0 -28 -18 -42Q-24 -46 -20 -58Z', soft('#f7a8c4')) + disc(0, -41, 4, '#ffd75e'))
    hair = disc(0, -118, 12, ball('#d9d6e0')) + path('M-31 -92C-34 -120 34 -120 31 -92C20 -106 -20 -106 -31 -92Z', soft('#e3e0ea'))
    specs = (each((-17.5, 17.5), lambda x: f'<circle cx="{x}" cy="-96" r="10" fill="#ffffff40" stroke="#6a4a7a" stroke-width="3"/>')
             + line('M-8 -97Q0 -101 8 -97', '#6a4a7a', 3))
    fringe = path('M-24 -112Q0 -122 24 -112Q14 -107 0 -107T-24 -112Z', '#e3e0ea')
    return at(0, 0, body('#93ad24', '#e4ee9a', OPEN, '', dress), hair, picture('animals/frog', 0, -54, 62), fringe, specs, size=.92)


def hen():
    """Looks to the left, as the other animals do."""
    legs = line('M4 -26L0 -4M0 -4h-12M0 -4l8 3M22 -26L22 -4M22 -4h-12M22 -4l9 3', '#f9a21b', 5)
    tail = each(((-8, 48, -58), (6, 54, -50), (20, 56, -40)), lambda turn, x, y: at(x - 12, y
    + 8, path('M-14 10C-10 -20 14 -26 20 -20C18 -4 6 10 -14 10Z', soft('#cfcfd6')), turn=turn + 10))
    trunk_ = path('M-24 -58C-14 -40 24 -60 46 -52C54 -30 36 -14 8 -14C-20 -14 -36 -34 -24 -58Z', fade('#f4f4f6', '#d2d2da'))
    wing = (path('M2 -46C18 -52 38 -46 42 -32C30 -20 6 -24 2 -46Z', soft('#c4c4ce'))
            + line('M14 -32q8 6 18 2M12 -38q10 6 22 2', '#ffffffaa', 3))
    return shadow(8, 0, 34) + legs + tail + trunk_ + wing + picture('animals/hen', -20, -42, 68)


def hen_sitting():
    return (path('M-24 -50C-14 -36 24 -56 46 -48C54 -26 36 4 8 4C-20 4 -36 -26 -24 -50Z', fade('#f4f4f6', '#d2d2da'))
            + at(40, -42, path('M-14 10C-10 -20 14 -26 20 -20C18 -4 6 10 -14 10Z', soft('#cfcfd6')), turn=8)
            + path('M2 -40C18 -46 38 -40 42 -26C30 -14 6 -18 2 -40Z', soft('#c4c4ce')) + picture('animals/hen', -20, -36, 68))


def straws(seed, count, y, spread):
    """Lies this way and that around an opening."""
    def straw(x, at_y, chance):
        tone, slope = chance.choice((HAY, '#e3ad3f', '#ffe08a', '#d99a34')), chance.uniform(-50, 50)
        return at(x, at_y, path(f'M-13 0Q0 {chance.uniform(-7, 2):.0f} 13 0', 'none', stroke=tone, stroke_width=2.6, stroke_linecap='round'), turn=slope)

    return strew(seed, count, (-spread, y - 5, spread, y + 4), straw)


def hat_nest():
    """The hat on its head, full of straw."""
    return shadow(0, 0, 40) + ellipse(0, -62, 58, 15, '#2e2e31') + ellipse(0, -63, 44, 11, '#a87a2a') + straws(3, 46, -68, 40)


def hat_nest_front():
    """Goes before whoever sits in it."""
    crown = path('M-41 -58C-40 -40 -35 -18 -34 -6Q0 6 34 -6C35 -18 40 -40 41 -58Q0 -40 -41 -58Z', across('#1f1f22', '#57575c', '#39393d', '#1f1f22'))
    ribbon = path('M-41 -57Q0 -39 41 -57L38 -41Q0 -24 -38 -41Z', across('#e0a200', '#ffd23f', '#e0a200'))
    brim = path('M-58 -62C-56 -40 56 -40 58 -62C44 -52 -44 -52 -58 -62Z', across('#2b2b2e', '#606066', '#2b2b2e'))
    return crown + ribbon + brim + straws(8, 50, -55, 40)


def wind_face():
    """Blows to the right."""
    breath = line('M46 -50H60M48 -40H58M46 -62H56', '#ffffffdd', 5)
    return (path('M-44 -20C-66 -20 -66 -50 -46 -54C-50 -80 -18 -92 -4 -76C14 -92 42 -78 36 -56C40 -40 34 -20 16 -20Z', fade('#ffffff', '#cfe3f4'))
            + disc(20, -48, 9, '#f9b4b4aa') + ellipse(36, -50, 6, 7, '#7fa6c9')
            + line('M2 -60Q8 -66 14 -61M24 -62Q29 -67 33 -62', '#4a6a8c', 4) + breath)


def cat_asleep():
    lids = each((-25, 25), lambda x: disc(x, -56, 12, '#ffc022') + line(f'M{x - 9} -57Q{x} -47 {x + 9} -57', INK, 4.5))
    return picture('animals/cat-face', 0, 0, 128) + lids


def cat_licking():
    return ellipse(-53, -66, 8, 5, '#ff7f9c') + picture('animals/cat', 0, 0, 128)


def bed():
    """The cat's, from its side; the quilt goes before the cat."""
    return (shadow(0, 0, 66, 8) + box(-62, -66, 11, 66, barrel(WOOD), 4) + box(51, -46, 11, 46, barrel(WOOD), 4)
            + box(-56, -28, 112, 18, soft(WOOD), 4)
            + box(-52, -42, 104, 18, soft('#fdfbf6'), 7) + rounded('M-48 -42C-48 -58 -14 -58 -12 -42Z', soft('#ffffff'), 3))


def quilt():
    marks = each(((-4, -28), (14, -40), (30, -28), (44, -38)), lambda x, y: star(x, y, 4.5, '#fff3b8'))
    return (path('M-22 -20C-26 -44 -12 -52 8 -54C26 -56 54 -50 54 -40V-20Q16 -12 -22 -20Z', soft('#4a9be6'))
            + line('M-22 -22C-26 -42 -14 -51 6 -53', '#fdfbf6', 6) + marks)


def box_inside():
    return (path('M-34 -46H34L42 -56H-42Z', '#8a5a34')
            + path('M-42 -56L-56 -70L-48 -72L-34 -60ZM42 -56L56 -70L48 -72L34 -60Z', soft('#e3b27a')) + box(-36, -54, 72, 20, '#8a5a34'))


def box_rocket():
    """The front of it: a box, with fins of card and a window in crayon."""
    fins = path('M-38 -26L-60 2H-38ZM38 -26L60 2H38Z', soft('#f2594f'))
    return (fins + box(-40, -52, 80, 52, soft('#d9a066'), 3) + box(-40, -52, 80, 7, '#e9bb84')
            + path('M-8 -52h16v14l-4 -3l-4 3l-4 -3l-4 3Z', '#f3d9a8')
            + star(-22, -20, 9, '#ffd23f') + '<circle cx="20" cy="-21" r="10" fill="#a9dcf5" stroke="#4a9be6" stroke-width="3.5"/>')


def flame():
    return (path('M-22 -60H22C28 -34 12 -22 0 0C-12 -22 -28 -34 -22 -60Z', fade('#ffb02e', '#ff6a3c'))
            + path('M-12 -60H12C15 -44 6 -36 0 -24C-6 -36 -15 -44 -12 -60Z', '#ffe98a'))


def bus_inside():
    return box(-56, -80, 112, 54, fade('#fff1cf', '#f0cfa6'), 8) + box(27, -60, 24, 34, '#c98f6a')


HOLES = ((-54, 24), (-27, 24), (0, 24), (29, 20))


def bus():
    """Drives to the right, on wheels of its own. Who sits in it shows in its windows."""
    def hole(x, width):
        high = 26 if width == 24 else 50
        return f'M{x + 4} -76h{width - 8}q4 0 4 4v{high - 8}q0 4 -4 4h{8 - width}q-4 0 -4 -4v{8 - high}q0 -4 4 -4Z'

    shell = 'M-52 -86H50Q60 -86 62 -70V-22Q62 -14 54 -14H-54Q-62 -14 -62 -22V-74Q-62 -86 -52 -86Z'
    panes = each(HOLES[:3], lambda x, width: path(hole(x, width), '#c9efff2e') + line(f'M{x + 4} -67l5 -7', '#ffffff99', 3))
    return (path(shell + ''.join(hole(*each_) for each_ in HOLES), fade('#ffd84d', '#f9b21c'), fill_rule='evenodd')
            + path('M-62 -44H27V-34H-62Z', '#f2594f') + box(51, -44, 11, 10, '#f2594f')
            + box(53, -74, 8, 24, '#a9dcf5', 3) + disc(59, -26, 4, '#fff6c4') + box(-64, -20, 9, 6, '#5a5470', 3)
            + box(54, -20, 11, 6, '#5a5470', 3) + panes
            + each((-36, 40), lambda x: path(f'M{x - 15} -14a15 15 0 0 1 30 0Z', '#4a4464')))


def bus_door():
    """Its two leaves, for when it drives."""
    return box(29, -77, 20, 52, '#e07a1c', 4) + each((31, 40.5), lambda x: box(x, -74, 7.5, 40, fade('#d6f3ff', '#8fd0ee'), 3))


def thought():
    """Three puffs lead down to the left."""
    return (each(((6, -74, 30), (-18, -66, 24), (32, -66, 24), (-4, -56, 24), (20, -54, 24), (-26, -78, 18), (38, -82, 18), (6, -92, 22)),
                 lambda x, y, r: disc(x, y, r, '#ffffff'))
            + disc(-36, -26, 8, '#ffffff') + disc(-48, -10, 5, '#ffffff'))


def table():
    """Wide; things stand on it at -52."""
    return (line('M-48 -46L-52 -2M48 -46L52 -2', dark(WOOD), 8) + box(-62, -56, 124, 11, soft('#e3ab6c'), 5)
            + scallops(-44, -51, 88, 8, 8, ('#f47c6c', '#fff6e3')) + box(-44, -56, 88, 6, '#fff6e3', 2))


def bowl():
    return (path('M-36 -42H36C36 -16 22 -2 0 -2S-36 -16 -36 -42Z', fade('#8fd0f7', '#4a9be6')) + ellipse(0, -42, 36, 9, '#d6efff')
            + ellipse(0, -41, 30, 6.5, '#ffe9b0') + path('M-24 -42Q-10 -54 0 -44Q14 -54 26 -41Q0 -34 -24 -42Z', '#fff3cc'))


def spoon():
    """Of wood, in the dough."""
    return line('M0 -6L26 -74', '#c98d58', 8) + line('M2 -12L26 -72', '#e3ab6c', 3)


def basket():
    """With an egg for somebody; its handle is at -74."""
    return (line('M-26 -30C-26 -90 26 -90 26 -30', '#b9794a', 6)
            + at(0, -22, picture('food/egg', 0, 0, 46)) + path('M-34 -34H34L26 -2Q0 4 -26 -2Z', soft('#e3ab6c'))
            + line('M-30 -24H30M-28 -13H28', '#b9794a', 3.5) + box(-37, -39, 74, 9, soft('#c98d58'), 4))


def bee_with_honey():
    return (line('M-16 -66L-20 -40M16 -66L20 -40', '#8a6a4a', 3) + at(0, 0, picture('food/honey', 0, 0, 56))
            + picture('animals/bee', 2, -52, 72))


def cake_in_the_oven():
    return (box(-50, -12, 100, 12, '#7d7794', 5) + box(-44, -44, 88, 34, barrel('#e9ab5c'), 6)
            + path('M-48 -40C-46 -66 46 -66 48 -40Q0 -30 -48 -40Z', soft('#d98f42')))


def great_cake():
    """Three tiers, as high as can be."""
    def tier(half, top, high, icing):
        return (box(-half, top, half * 2, high, barrel('#f3c27a')) + box(-half, top + high * .55, half * 2, 4, '#fff6e3')
                + box(-half - 2, top - 3, half * 2 + 4, 9, light(icing, .3), 4)
                + scallops(-half - 2, top + 3, half * 2 + 4, round(half / 5), 4, (light(icing, .3),)))

    fruit = (each(((-44, -43), (-30, -42), (30, -42), (44, -43)), lambda x, y: picture('food/strawberry', x, y, 15))
             + each(((-26, -75), (26, -75)), lambda x, y: picture('food/strawberry', x, y, 15)))
    candles = each(((-11, '#7fd0f5'), (0, '#ff9ec0'), (11, '#8fe3c8')), lambda x, colour: box(x - 2, -113, 4, 13, colour, 1)
    + path(f'M{x} -121c4 5 3 8 0 8s-4 -3 0 -8Z', '#ff9a2e'))
    return (shadow(0, 2, 64) + ellipse(0, -3, 62, 7, '#dfe6f7') + ellipse(0, -5, 59, 6, '#fff') + tier(52, -42, 38, '#ff9ec0')
            + tier(37, -74, 32, '#fffaf4') + tier(20, -100, 26, '#8fe3c8') + fruit + candles)


def leap():
    """What a hop leaves below it."""
    return line('M-30 -8Q-14 4 2 -2M-18 -22Q-6 -12 8 -16M10 -6Q20 -8 28 -18', '#ffffffdd', 5)


def crack():
    """Where something bursts."""
    return each(range(8), lambda i: at(0, -60, path('M-7 -24L0 -54L7 -24Z', '#ffd23f' if i % 2 else '#ff8a4d'), turn=i * 45))


PLACES = (meadow, wind, pasture, pond, coop, coop_at_dusk, bedroom, night_window, playroom, heavens, moon, street, square, suburb,
          country_road, grandmas_garden, kitchen, oven, picnic)
FIGURES = (fox, fox_glad, frog, frog_glad, frog_with_hammer, frog_grandma, hen, hen_sitting, hat_nest, hat_nest_front, wind_face,
           cat_asleep, cat_licking, bed, quilt, box_inside, box_rocket, flame, bus_inside, bus, bus_door, thought, table, bowl, spoon,
           basket, bee_with_honey, great_cake, leap, crack)

if __name__ == '__main__':
    def name(draw):
        return draw.__name__.replace('_', '-')

    wanted = sys.argv[1:]
    for draw in PLACES:
        if not wanted or name(draw) in wanted:
            write(f'books/{name(draw)}', (0, 0, WIDTH, HEIGHT), draw())
    for draw in FIGURES:
        if not wanted or name(draw) in wanted:
            write(f'books/{name(draw)}', (0, 0, 128, 128), at(64, 123, draw()))
