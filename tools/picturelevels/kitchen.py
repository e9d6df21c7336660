"""The kitchen: fridge, counter, a shelf of cups and a table."""
from picturelevels.drawing import BOTTOM, LEFT, RIGHT, TOP
from places.at_home import CORAL, WHITE, counter, curtained_window, frame, fridge, low_table, rug, shelf, tiles
from places.outdoors import bunting
from places.paint import at, ball, box, disc, each, fade, heart, soft
from svg import line, path

FLOOR, SIDE = 680, 160


def clock():
    return (disc(0, 0, 64, ball('#a46bf0')) + disc(0, 0, 51, WHITE) + line('M0 -32V0L22 12', '#3a2a68', 6)
            + each(range(0, 360, 30), lambda turn: at(0, 0, disc(0, -43, 2.6, '#8b76e6'), turn=turn)))


def bowl():
    return path('M-90 -56H90Q84 -6 36 -4V0H-36V-4Q-84 -6 -90 -56Z', soft('#4fb8f0')) + box(-94, -62, 188, 13, '#c4e9fb', 6)


def room():
    hearts = ''.join(heart(x + row % 2 * 60, y, 11, '#ffffff90') for row, y in enumerate(range(TOP + 30, FLOOR - 30, 90)) for x in range(LEFT, RIGHT, 120))
    squares = ''.join(box(x + row % 2 * SIDE, y, SIDE, 97, '#f3d9b4')
                      for row, y in enumerate(range(FLOOR, BOTTOM, 97)) for x in range(LEFT, RIGHT, 2 * SIDE))
    return (box(LEFT, TOP, RIGHT - LEFT, BOTTOM - TOP, '#fff4e0') + box(LEFT, TOP, RIGHT - LEFT, FLOOR - TOP, fade('#ffe39a', '#fff0c4')) + hearts + squares
            + box(LEFT, FLOOR - 26, RIGHT - LEFT, 28, soft(WHITE)) + box(LEFT, FLOOR + 2, RIGHT - LEFT, 50, fade('#4a245628', '#4a245600')))


def draw(picture):
    picture.paint(room(), tiles(520, 470, 1170, 620, '#c4ebe6', 50), bunting(-240, 10, 960, 10, 60), bunting(960, 10, 2160, 10, 60),
                  at(845, 730, counter(), size=1.27), at(1530, 430, shelf(300), size=1.5), at(110, 420, frame(CORAL, 'plants/tulip'), size=1.4))
    picture.drawn('window', 720, 310, (-134, -112, 268, 216), curtained_window(CORAL), 1.1)
    picture.drawn('fridge', 370, 730, (-70, -296, 140, 306), fridge(), 1.55)
    picture.drawn('clock', 1130, 300, (-66, -66, 132, 132), clock(), 1.15)
    picture.drawn('rug', 850, 806, (-194, -54, 388, 112), rug('#b18bf5', 190, 50))
    picture.drawn('table', 1580, 844, (-128, -92, 256, 104), low_table('#ff9ec0'), 1.7)
    picture.thing('teapot', 'things/teapot', 610, 556, 140, has_shadow=False)
    for number, x in enumerate((1365, 1475, 1585, 1695), 1):
        picture.thing(f'cup{number}', 'things/cup', x, 430, 108, has_shadow=False)
    picture.thing('chair', 'things/chair', 1240, 855, 250)
    picture.thing('mouse', 'animals/mouse', 545, 860, 130)
    picture.thing('broom', 'home/broom', 1478, 680, 170, has_shadow=False)
    picture.drawn('bowl', 910, 548, (-96, -130, 192, 134), bowl())
    picture.thing('cat', 'animals/cat', 850, 822, 180, is_brought=True)
    picture.thing('cake', 'food/cake', 1630, 754, 160, is_brought=True)
    picture.thing('apple', 'food/apple', 868, 498, 88, is_brought=True)
    picture.thing('banana', 'food/banana', 952, 498, 96, is_brought=True)
