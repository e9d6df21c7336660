"""At the seaside: along the beach, from the bathing huts past a sand castle and the rock pools to the lighthouse."""
from places.on_the_road import BLUE, RED, YELLOW, lighthouse
from places.outdoors import CREAM, WOOD, birds, bunting, clouds, door, footpath, ripples, rock, rolling, sky, strew, sun
from places.paint import arch, at, ball, blob, box, curve, dark, dashes, disc, each, fade, picture, rounded, shadow, soft, star
from places.stage import WIDTH, Landscape
from scenery import hill, place
from svg import ellipse, line, path

STOPS = [(280 + 276 * i, 690 if i % 2 else 875) for i in range(12)]
SAND, WET_SAND, SHALLOW, DEEP = '#fbe3a6', '#ecc987', '#7fe0e6', '#2f9fe0'


def hut(colour):
    stripes = each((-42, 0, 42), lambda x: box(x - 10, -130, 20, 130, '#ffffffaa'))
    return (shadow(0, 0, 90) + box(-64, -130, 128, 130, soft(colour), 5) + stripes
            + rounded('M-78 -128L0 -186L78 -128Z', soft(dark(colour)), 7) + disc(0, -148, 11, CREAM) + door(0, 46, 84, dark(colour)))


def parasol(colour):
    return (shadow(20, 0, 90) + line('M0 0L10 -150', WOOD, 7)
            + at(10, -140, path('M-100 0C-84 -84 84 -84 100 0Z', ball(colour)), path('M-34 0Q-26 -50 0 -63Q26 -50 34 0Z', CREAM), turn=6))


def sand_castle():
    def tower(x, height):
        return (box(x - 26, -height, 52, height, soft('#f0c672'), 5)
                + each((-26, -7, 12), lambda dx: box(x + dx, -height - 13, 14, 18, '#f3ce84', 3)) + arch(x, 38 - height, 14, 22, '#c9974a'))

    return (shadow(0, 0, 120) + tower(0, 128) + box(-60, -62, 120, 62, soft('#e9b95e')) + tower(-68, 88) + tower(68, 88)
            + arch(0, 0, 34, 44, '#b9843c') + line('M0 -140V-184', WOOD, 4) + rounded('M2 -183L36 -172L2 -162Z', RED, 2))


def rock_pool():
    return (ellipse(0, 0, 128, 40, WET_SAND) + ellipse(0, -2, 112, 31, fade('#aef0ee', '#5fcde4'))
            + at(-112, 4, rock(), size=.8) + at(104, -12, rock(), size=.6))


def flotsam(x, y, chance):
    colour = chance.choice(('#ff9f7d', '#ffb7d0', '#fff6e3'))
    if chance.random() < .4:
        return at(x, y, star(0, 0, 13, colour), turn=chance.uniform(0, 70))
    return ellipse(x, y, chance.uniform(5, 11), 4, chance.choice((WET_SAND, '#fff6e3')))


def shore(heights, width, bottom):
    """Foam, wet sand and dry sand, each a little nearer than the one before."""
    return each(((-16, '#ffffffcc'), (0, WET_SAND), (22, fade('#fdeebf', SAND, '#f6d48c'))),
                lambda drop, fill: rolling([y + drop for y in heights], fill, width, bottom))


def sea(land):
    land.paint(sky('#4fb4f5', '#96dafb', '#e4f6fb', '#fff3d6'), sun(1560, 190),
               hill([(2300, 350), (2440, 286), (2580, 306), (2720, 350)], 360, fade('#8fd0b8', '#b6e2d0')),
               box(0, 340, WIDTH, 330, fade(DEEP, '#4fc0ea', SHALLOW)), ripples(3, 60, (0, 360, WIDTH, 560)),
               shore((560, 575, 610, 600, 620, 596, 618, 600, 612, 570, 540), WIDTH, 1080))
    clouds(land, (520, 220, 190), (1150, 200, 160), (2150, 215, 200), (2900, 230, 160))
    birds(land, 1850, 220)
    land.sow(lambda is_free: strew(5, 110, (0, 670, WIDTH, 1070), flotsam, is_free))
    for who, x, y, size in (('things/boat', 832, 470, 170), ('animals/dolphin', 1384, 530, 140), ('road/ship', 1660, 368, 150),
                            ('animals/whale', 1936, 510, 200), ('sea/shark', 2488, 520, 150)):
        land.inhabitant(who, x, y, size, 'float', has_shadow=False)


def beach(land):
    land.paint(each(((80, RED), (230, BLUE), (380, YELLOW)), lambda x, colour: at(x, 640, hut(colour), size=.95)),
               bunting(80, 464, 380, 464, 24), at(832, 720, parasol(RED), size=.85), at(1108, 1040, sand_castle()),
               at(1936, 700, parasol(BLUE), size=.7), at(1660, 1020, rock_pool()), at(2212, 1020, rock_pool(), mirrored=True),
               blob([(3070, 600), (3160, 512), (3420, 470), (3620, 500), (3640, 640), (3400, 660)], ball('#b9bfcc')),
               at(3450, 520, lighthouse()), picture('plants/palm', 3540, 870, 240), picture('plants/palm', 60, 1090, 220))
    land.keep_clear((0, 600, 470, 680), (980, 860, 1240, 1060), (1510, 960, 1810, 1070), (2060, 960, 2360, 1070), (3140, 460, 3600, 680))
    land.inhabitant('animals/crab', 556, 1020, 116)
    land.inhabitant('sea/bucket', 1270, 1066, 90, 'still')
    land.inhabitant('animals/octopus', 1660, 1030, 120, 'float', has_shadow=False)
    land.inhabitant('sea/shell', 2212, 1030, 90, 'still', has_shadow=False)
    land.inhabitant('animals/turtle', 2764, 1030, 140)
    land.inhabitant('sea/seal', 3180, 540, 130)


def landscape():
    land = Landscape('Seaside', STOPS)
    sea(land)
    beach(land)
    way = land.way((-60, 800))
    land.paint(footpath(way, '#e6b583'), dashes(curve(way), '#b9794a55', 84, 4, 30).replace('"round"', '"butt"'))
    return land


def backdrop():
    ground = (box(0, -400, 1920, 160, fade('#6cc6f1', '#a8ecee')) + ripples(2, 22, (0, -388, 1920, -320))
              + shore((-280, -264, -286, -268, -284, -270), 1920, 0) + strew(4, 30, (0, -220, 1920, -20), flotsam))
    left = place('cloud', 250, -740, .55) + at(70, -230, hut(RED), size=.9) + at(210, -236, hut(BLUE), size=.8)
    right = at(-110, -372, rock(), size=2) + at(-110, -420, lighthouse(), size=.8) + place('cloud', -330, -640, .4)
    return fade('#9fd8f8', '#d6effa', '#fdf6e0', '#fdf6e0'), ground, left, right


def card():
    return (box(0, 0, 512, 512, fade('#6fc2f7', '#e4f6fb', '#e4f6fb')) + place('cloud', 110, 80, .42) + disc(430, 84, 46, ball(YELLOW))
            + box(0, 250, 512, 130, fade(DEEP, SHALLOW)) + ripples(1, 7, (0, 266, 512, 330)) + picture('things/boat', 70, 290, 100)
            + shore((366, 352, 372, 356), 512, 512) + at(450, 420, parasol(RED), size=.62) + star(60, 460, 18, '#ff9f7d'))
