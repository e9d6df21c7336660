"""Animals: from the farmyard over the pasture and the pond to the tree house in the wood."""
from places.outdoors import (CREAM, HAY, WOOD, birds, bunting, clouds, cottage, crown, door, fence, footpath, foreground, hay_bale, meadow,
                             plants, reeds, ripples, rock, rolling, sky, smoke, strew, sun, toadstool, trunk, windmill, window)
from places.paint import arch, at, ball, barrel, blob, box, dark, dashes, disc, each, fade, picture, shadow, soft
from places.stage import Landscape
from scenery import hill, place
from svg import ellipse, line, path

STOPS = [(330, 810), (700, 730), (1070, 850), (1440, 740), (1810, 850), (2200, 850), (2560, 730), (2910, 850), (3270, 740)]
RED = '#e5544b'


def barn():
    """330 wide and 300 high, with its silo on the right."""
    silo = (box(140, -250, 96, 250, barrel('#cfdbe8'), 4) + path('M134 -246C134 -322 242 -322 242 -246Z', ball('#6f9fd0'))
            + each(range(-200, -20, 48), lambda y: line(f'M142 {y}Q188 {y + 12} 234 {y}', '#a9bad0', 4)))
    gable = 'M-150 -150L-104 -246L0 -292L104 -246L150 -150'
    doors = each((-72, 4), lambda x: box(x, -124, 68, 120, dark(RED, .12)) + line(f'M{x} -124h68v120h-68zl68 120m0 -120l-68 120', CREAM, 8))
    return (shadow(40, 0, 270, 34) + silo + path(gable + 'V0H-150Z', soft(RED))
            + each(range(-125, 150, 25), lambda x: line(f'M{x} -4V{max(abs(x) * .45 - 285, abs(x) * 2.1 - 455):.0f}', '#a8343c33', 3))
            + line('M-166 -128L-110 -252L0 -300L110 -252L166 -128', '#7a4a52', 24)
            + line('M-156 -122L-103 -241L0 -286L103 -241L156 -122', CREAM, 9) + doors
            + arch(0, -160, 78, 86, CREAM) + arch(0, -167, 62, 71, '#6b3440')
            + path('M-31 -167Q-26 -196 -8 -188Q6 -204 18 -186Q32 -188 31 -167Z', HAY)
            + window(-112, -84, 28, 34) + window(112, -84, 28, 34))


def mud():
    return (blob([(-150, 0), (-90, -34), (20, -38), (130, -22), (150, 14), (50, 38), (-80, 34)], fade('#b98458', '#9a6744'))
            + ellipse(-84, 6, 34, 7, '#ffffff30') + ellipse(92, 8, 24, 5, '#ffffff30') + ellipse(-176, 22, 16, 6, '#a5714b')
            + ellipse(172, -10, 12, 5, '#a5714b'))


def lily_pad():
    return path('M0 0L30 9A40 15 0 1 1 39 -3Z', soft('#58b85f'))


def log():
    """52 high, with a level top to hide behind."""
    return (shadow(0, 0, 120, 16) + box(-90, -52, 180, 52, fade('#b07a4e', '#7c4d36'), 16)
            + dashes('M-50 -36H70M-60 -18H60', '#6b412f66', 4, 40, 22)
            + ellipse(-80, -26, 19, 26, '#e9bf86') + ellipse(-80, -26, 10, 15, '#cf9c62') + place('tuft', 76, 4, .8))


def bridge():
    """Planks over the brook, as wide as the path."""
    def rail(y):
        return (line(f'M-88 {y - 34}Q0 {y - 62} 88 {y - 34}', '#c98d58', 10)
                + each(((-88, 0), (-30, -12), (30, -12), (88, 0)), lambda x, up: box(x - 7, y + up - 44, 14, 50, barrel(WOOD), 6)))

    planks = each(range(-4, 4), lambda i: box(i * 24 + 1, -58 + (i + .5) ** 2, 22, 106, soft('#e2ac72' if i % 2 else '#d99f66'), 5))
    return ellipse(0, 62, 86, 18, '#1d5f8f44') + path('M-96 -42Q0 -68 96 -42V68Q0 42 -96 68Z', '#8f5a3a') + planks + rail(-42) + rail(66)


def tree_house():
    """The great oak, 560 high."""
    leaves = crown([(-150, -440, 92), (150, -440, 96), (-60, -490, 92), (60, -496, 88), (-228, -366, 76), (232, -362, 78),
                    (-120, -350, 84), (124, -350, 84), (0, -400, 100)], '#5cba5c')
    house = (box(-86, -372, 172, 122, soft('#f3c079'), 6) + each(range(-350, -255, 22), lambda y: line(f'M-82 {y}H82', '#d99f5c', 3))
             + path('M-90 -368L0 -436L90 -368Z', '#f3c079') + line('M-108 -362L0 -444L108 -362', RED, 22) + disc(0, -394, 15, CREAM)
             + disc(0, -394, 10, '#ffd75e')
             + at(0, -252, door(-34, 46, 86, '#4fa9e0')) + window(42, -316, 38, 38, glass='#ffd75e')
             + box(-132, -256, 264, 18, soft(WOOD), 8) + fence([(x, -252) for x in (12, 48, 84, 120)], '#e9b57a', 40))
    ladder = (line('M-104 -244L-132 0M-66 -244L-92 4', '#e9b57a', 8)
              + each(range(1, 8), lambda i: line(f'M{-104 - i * 3.5} {-244 + i * 31}h38', '#f6cf98', 7)))
    return (line('M-20 -200Q-120 -230 -220 -330M20 -170Q130 -200 270 -206', '#8a573a', 26) + trunk(116, 330)
            + line('M-18 -30q-8 -50 0 -100M20 -70q6 -40 0 -90', '#7c4d3666', 5)
            + leaves + house + ladder + bunting(-290, -330, -104, -366, 30) + bunting(104, -366, 296, -326, 30))


def far_country(land):
    land.paint(sky('#5fbcf5', '#9bdcfb', '#d9f3fb', '#fff3d6'), sun(1720, 235),
               rolling((380, 310, 370, 290, 360, 400, 330, 380, 300, 350, 290, 340), fade('#93cdf2', '#d6f2ee'), bottom=520),
               rolling((420, 390, 440, 380, 420, 450, 410, 380, 400, 370), fade('#97d9ae', '#c9eeb0'), bottom=520),
               hill([(700, 520), (980, 420), (1240, 404), (1520, 460), (1760, 530)], 600, fade('#f6e388', '#e9cf6a')),
               each(range(5), lambda i: line(f'M{960 + i * 110} {436 - (0, 14, 18, 8, -10)[i]}q-60 30 -110 90', '#d9b84f66', 5)),
               strew(1, 34, (2250, 430, 3620, 480),
                     lambda x, y, chance: place(chance.choice(('farFir', 'farFir', 'farTree')), x, y,
                                                chance.uniform(.4, .6) + (x - 2250) / 4000)),
               plants(('farTree', 60, 440, .4), ('farTree', 830, 450, .34), ('farTree', 1540, 450, .3), ('farFir', 1930, 466, .3),
                      ('farFir', 1970, 464, .38)))
    windmill(land, 1250, 424, .74)
    land.paint(rolling((500, 480, 500, 476, 500, 490, 484, 510, 490, 480), fade('#b6e67f', '#8bd366', '#56b35b')))
    meadow(land, 10, (0, 560, 3600, 1030))
    birds(land, 2400, 250)
    clouds(land, (100, 222, 180), (930, 235, 230), (1500, 280, 150), (2090, 240, 270))


def farmyard(land):
    land.paint(blob([(60, 560), (300, 520), (720, 530), (800, 580), (600, 640), (560, 760), (470, 770), (430, 650), (160, 620)], '#ecd9a0'),
               plants(('maple', 20, 520, 1), ('oak', 300, 505, .85), ('beech', 830, 520, .9)),
               at(150, 560, cottage('#fff0d2', '#5f9fd8', RED), size=.95), at(520, 560, barn(), size=1.08),
               at(296, 584, hay_bale(), size=.66), plants(('bush', 30, 580, .5)), at(700, 965, mud()),
               each(((40, 694, 96), (108, 706, 116), (176, 700, 86)),
                    lambda x, y, size: shadow(x, y, 30) + picture('plants/sunflower', x, y, size)))
    land.keep_clear((0, 500, 880, 680), (0, 600, 220, 750), (500, 900, 900, 1050))
    smoke(land, 214, 336)
    land.inhabitant('animals/rooster', 490, 680, 116, 'peck', mirrored=True)
    land.inhabitant('animals/chick', 572, 668, 58, 'peck')
    land.inhabitant('animals/pig', 700, 976, 150)
    land.inhabitant('animals/dog', 440, 1020, 130, mirrored=True)


def pasture(land):
    land.paint(fence([(x, 528 - (x // 70 % 3) * 3) for x in range(900, 1700, 70)]), plants(('blossom', 1690, 530, .9)),
               at(1290, 1000, hay_bale(), size=.9))
    land.keep_clear((1220, 900, 1370, 1040))
    land.inhabitant('animals/cow', 908, 700, 200, mirrored=True)
    land.inhabitant('animals/horse', 1258, 680, 210)
    land.inhabitant('animals/goat', 1620, 668, 140)
    land.inhabitant('animals/sheep', 1450, 990, 136)
    land.inhabitant('animals/sheep', 1570, 1015, 92, mirrored=True)


def pond(land):
    def water(more, fill):
        return (blob([(1730 - more, 640), (1820, 560 - more), (2060, 536 - more), (2320, 556 - more), (2420 + more, 630),
                      (2300, 704 + more), (2020, 730 + more), (1820, 706 + more)], fill)
                + path(f'M{1860 - more} {712 + more}C{1990 - more} {730 + more} {1970 - more} 880 {1920 - more} 960S{1850 - more} 1050 {1830 - more} 1080H{2090 + more}C{2050 + more} 980 {2060 + more} 940 {2066 + more} 880S{2030 + more} {730 + more} {2180 + more} {716 + more}V700Z', fill))

    land.paint(water(20, '#6fb95c'), water(11, '#eadba6'), water(0, '#62c3ee'),
               blob([(1790, 620), (1860, 574), (2060, 554), (2300, 572), (2360, 616), (2080, 650)], fade('#a8e4f8', '#62c3ee')),
               ripples(2, 9, (1800, 590, 2340, 690)), ripples(3, 3, (1930, 960, 2020, 1050)),
               each(((1870, 672, .9), (2200, 684, .8), (2270, 590, .6)), lambda x, y, size: at(x, y, lily_pad(), size=size)),
               picture('plants/hibiscus', 1864, 678, 34),
               each(((1770, 590, .8), (2130, 540, .6), (2400, 580, .7), (2116, 1056, 1), (1820, 1050, .9)),
                    lambda x, y, size: at(x, y, reeds(), size=size)), at(1900, 552, rock(), size=.7))
    land.keep_clear((1690, 500, 2470, 780), (1780, 700, 2160, 1080))
    land.inhabitant('animals/swan', 2000, 644, 126, 'float', has_shadow=False)
    land.inhabitant('animals/fish', 1980, 1030, 76, 'float', has_shadow=False)
    land.inhabitant('animals/duck', 2366, 722, 108, 'peck')
    land.inhabitant('animals/turtle', 2250, 1030, 104)
    land.ornament('animals/butterfly', 2200, 470, 54, 54, 'flutter')


def wood(land):
    land.paint(plants(('fir', 2470, 520, .8), ('beech', 2600, 520, 1.05), ('fir', 2830, 510, 1.15), ('fir', 2720, 535, 1.3),
                      ('maple', 2930, 540, 1.1), ('fir', 3480, 530, 1.2), ('fir', 3580, 590, 1.5),
                      ('bush', 2520, 556, .55), ('hedge', 3050, 566, .6), ('hedge', 3470, 630, .7)),
               at(3270, 668, tree_house(), size=1.02), at(2440, 950, rock(), size=.8),
               each(((2860, 600, .7), (2895, 610, .5), (3490, 760, 1), (3536, 776, .7), (2720, 990, 1.1), (2764, 1004, .75)),
                    lambda x, y, size: at(x, y, toadstool(), size=size)))
    land.keep_clear((2440, 500, 3600, 660), (3080, 660, 3600, 860), (2670, 920, 2810, 1050), (2380, 900, 2510, 990),
                    (2960, 940, 3220, 1080))
    land.inhabitant('animals/deer', 2742, 690, 180)
    land.paint(at(3084, 1030, log()))
    land.inhabitant('animals/fox', 3090, 984, 92, 'peek', has_shadow=False)
    land.confine(3020, 830, 140, 148)
    land.inhabitant('animals/owl', 3490, 450, 100, has_shadow=False)
    land.inhabitant('animals/rabbit', 2570, 970, 116, mirrored=True)
    land.inhabitant('animals/hedgehog', 3270, 950, 106)
    land.ornament('animals/bee', 3080, 640, 46, 46, 'flutter')


def landscape():
    land = Landscape('Animals', STOPS)
    far_country(land)
    farmyard(land)
    pasture(land)
    pond(land)
    land.paint(footpath(land.way((-60, 770))), at(2005, 850, bridge()))
    wood(land)
    foreground(land, 4, 0, 1720)
    foreground(land, 6, 2230, 3600)
    return land


def backdrop():
    ground = (rolling((-370, -396, -340, -350, -390, -360), '#c4e9c4', 1920, 0)
              + rolling((-320, -310, -280, -290, -312, -322), fade('#bfe892', '#86cf70'), 1920, 0))
    left = (place('cloud', 230, -760, .75) + plants(('beech', 40, -305, 1)) + at(160, -280, barn(), size=.7)
            + fence([(x, -236) for x in range(-10, 300, 60)], height=52)
            + plants(('daisy', 250, -150, .8), ('poppy', 290, -140, .65), ('tuft', 340, -60, .8), ('tuft', 60, -190, .6)))
    right = (place('cloud', -200, -700, .5) + plants(('fir', -40, -300, 1.25), ('oak', -160, -290, 1.15), ('bush', -270, -278, .5))
             + at(-326, -258, toadstool(), size=.7))
    return fade('#a5dcf8', '#d6f1fa', '#f4fae6', '#f4fae6'), ground, left, right


def card():
    return (box(0, 0, 512, 512, fade('#7fcdf7', '#dff5fb', '#dff5fb')) + place('cloud', 96, 76, .42) + at(430, 84, sun(0, 0), size=.55)
            + rolling((290, 262, 300, 270), '#b3e2b0', 512, 512)
            + rolling((330, 318, 326, 312), fade('#b6e67f', '#5cb85c'), 512, 512) + at(66, 330, barn(), size=.42)
            + plants(('oak', 462, 330, .7))
            + fence([(x, 372) for x in range(-8, 540, 66)], height=48)
            + plants(('daisy', 40, 470, 1), ('poppy', 82, 486, .85), ('violet', 470, 476, 1), ('buttercup', 430, 490, .8)))
