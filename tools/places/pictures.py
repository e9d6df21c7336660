"""Pictures: from the farm past a cottage with a table outside to the beach, with an easel at each."""
from picturelevels.beach import sandcastle, towel
from picturelevels.pencils import PENCILS, pencil
from places.animals import barn, mud
from places.at_home import low_table
from places.food import fruit_tree
from places.on_the_road import lighthouse
from places.outdoors import (CREAM, WOOD, birds, bunting, clouds, cottage, fence, footpath, foreground, hay_bale, meadow, plants, ripples,
                             rolling, sky, smoke, sun)
from places.paint import at, blob, box, each, fade, picture, shadow, soft
from places.stage import Landscape
from scenery import hill
from svg import line

STOPS = [(330 + 295 * i, 705 if i % 2 else 860) for i in range(11)]


def easel(subject):
    """250 high."""
    return (shadow(0, 0, 90) + line('M-56 0L-14 -246M56 0L14 -246', WOOD, 11) + box(-82, -226, 164, 140, soft('#e3ab6c'), 10)
            + box(-73, -217, 146, 122, CREAM, 5) + picture(subject, 0, -104, 104) + box(-92, -90, 184, 13, WOOD, 6))


def pencils(x, y, size):
    """A fence of them."""
    colours = [colour for colour, _ in PENCILS.values()][:7]
    return each(enumerate(colours), lambda i, colour: at(x + i * 66 * size, y - (200 - i % 2 * 22) * size, pencil(colour), size=size))


def far_country(land):
    shore = [(2380, 520), (2700, 600), (3100, 570), (3700, 600), (3700, 1200), (2300, 1200), (2400, 950), (2330, 740)]
    land.paint(sky('#66c2f2', '#a9e0f7', '#e6f7f2', '#fdf2d8'), sun(2750, 260), box(2000, 410, 1600, 260, fade('#4fb0ea', '#9fe6ee')),
               ripples(4, 24, (2600, 430, 3600, 550)),
               hill([(0, 400), (500, 360), (1000, 410), (1600, 370), (2200, 410), (2520, 540)], 600, fade('#a6dcc4', '#d5eda4')),
               plants(('farTree', 1020, 440, .34), ('farFir', 1300, 420, .34), ('farTree', 2200, 450, .34)),
               rolling((490, 480, 500, 484, 496, 486, 560), fade('#c8e87c', '#9bd662', '#63b858'), 2600))
    meadow(land, 31, (0, 560, 2280, 1030))
    land.paint(at(0, -12, blob(shore, '#fff')), blob(shore, fade('#fff0c4', '#f7d998')))
    birds(land, 3050, 280)
    clouds(land, (240, 228, 200), (1000, 230, 220), (2200, 238, 230))


def farm(land):
    land.paint(fence([(x, 540) for x in range(20, 1200, 66)]), at(500, 600, barn()), at(90, 640, easel('animals/cow-face')),
               at(900, 600, hay_bale()), at(700, 990, mud(), size=.8))
    land.keep_clear((0, 500, 1000, 670), (550, 940, 850, 1040))
    land.inhabitant('animals/pig', 700, 1000, 130, has_shadow=False)
    land.inhabitant('animals/cow', 1362, 660, 160)
    land.inhabitant('animals/sheep', 130, 1010, 120)
    land.inhabitant('animals/duck', 1260, 1010, 100)


def garden(land):
    land.paint(at(1380, 540, fruit_tree('food/apple'), size=.8), at(1680, 590, cottage('#fff0d2', '#ef8a70'), size=1.3), pencils(1850, 560, .5),
               at(2270, 560, easel('things/teapot'), size=.9), at(1980, 690, low_table('#ff9ec0'), size=.9), at(1770, 1030, low_table('#8fd3f7')))
    smoke(land, 1766, 280)
    land.keep_clear((1500, 500, 2360, 710), (1630, 930, 1910, 1060))
    land.inhabitant('food/cake', 1980, 640, 90, 'still', has_shadow=False)
    land.inhabitant('food/apple', 1770, 975, 76, 'still', has_shadow=False)
    land.inhabitant('animals/cat', 2330, 1020, 120)


def beach(land):
    land.paint(at(3480, 610, lighthouse(), size=1.1), picture('plants/palm', 2470, 640, 260), at(3110, 690, easel('things/boat'), size=.9),
               at(2740, 700, sandcastle(), size=.7), at(3060, 1010, towel(), size=.9), picture('challenges/things/parasol', 3490, 860, 190))
    land.ornament('things/kite', 3260, 290, 110, 110, 'hover')
    land.inhabitant('things/boat', 2840, 470, 130, has_shadow=False)
    land.inhabitant('animals/crab', 2870, 1020, 100)
    land.inhabitant('things/ball', 3060, 1020, 80, has_shadow=False)


def landscape():
    land = Landscape('Pictures', STOPS)
    far_country(land)
    land.paint(footpath(land.way((-60, 800))))
    for part in (farm, garden, beach):
        part(land)
    foreground(land, 6, 0, 2250)
    return land


def card():
    return (box(0, 0, 512, 512, fade('#ffc9de', '#fff4d6', '#fff4d6')) + bunting(-10, 20, 522, 20, 34) + pencils(-22, 470, 1.12)
            + rolling((440, 424, 444, 428), fade('#c8e87c', '#7cc862'), 512, 512))
