"""The farm: a barn, a pasture, a puddle of mud and a pond."""
from picturelevels.drawing import BOTTOM, LEFT, RIGHT
from picturelevels.outside import land, sky
from places.animals import barn, lily_pad, mud
from places.food import fruit_tree
from places.outdoors import FLOWERS, fence, hay_bale, plants, reeds, strew
from places.paint import at, blob, fade
from scenery import place
from svg import line


def pond():
    shore = [(-200, 0), (-130, -56), (40, -62), (190, -30), (196, 26), (60, 62), (-120, 52)]
    return (at(0, 0, blob(shore, '#e3d6a0'), size=1.07) + blob(shore, fade('#8fdcf7', '#4fb0ea'))
            + line('M-150 8h46M90 -24h52M-40 38h60', '#ffffff99', 5) + at(124, 24, lily_pad()))


def draw(picture):
    picture.paint(sky(520), land((440, 400, 450, 410, 440, 390, 430), fade('#b4e0cf', '#d9f0d0')),
                  plants(('farTree', 90, 470, .45), ('farFir', 820, 470, .4), ('farTree', 1080, 462, .36), ('farFir', 1900, 460, .5)),
                  land((500, 480, 470, 486, 470, 490, 480), fade('#cdeb86', '#a5dc6c', '#7cc862')),
                  fence([(x, 520) for x in range(760, 2200, 80)]), at(90, 640, hay_bale(), size=1.3), at(1700, 790, reeds(), size=1.2),
                  strew(3, 70, (LEFT, 620, RIGHT, BOTTOM), lambda x, y, chance: place(chance.choice(('tuft', 'paleTuft')), x, y, .55)),
                  strew(5, 30, (LEFT, 930, RIGHT, BOTTOM), lambda x, y, chance: place(chance.choice(FLOWERS), x, y, .9)))
    picture.thing('sun', 'weather/sun', 1290, 385, 180, has_shadow=False)
    picture.drawn('barn', 450, 590, (-184, -318, 432, 330), barn(), 1.1)
    picture.drawn('tree', 1650, 620, (-170, -336, 340, 350), fruit_tree('food/apple'), 1.1)
    picture.drawn('mud', 900, 812, (-200, -70, 400, 120), mud(), 1.05)
    picture.drawn('pond', 1440, 788, (-224, -76, 456, 152), pond())
    picture.thing('tractor', 'road/tractor', 880, 640, 230)
    picture.thing('cow', 'animals/cow', 1150, 690, 210)
    picture.thing('sheep', 'animals/sheep', 1382, 614, 160)
    picture.thing('horse', 'animals/horse', 356, 856, 220)
    for number, (x, y) in enumerate(((516, 736), (622, 764), (728, 734)), 1):
        picture.thing(f'chick{number}', 'animals/chick', x, y, 104)
    picture.area('sky', 720, 190, 440, 220)
    picture.thing('pig', 'animals/pig', 900, 828, 180, is_brought=True)
    picture.thing('duck', 'animals/duck', 1430, 816, 136, is_brought=True)
    picture.thing('frog', 'animals/frog', 1580, 818, 100, is_brought=True)
    picture.thing('balloon', 'things/balloon', 940, 370, 160, is_brought=True)
