"""The beach: a lighthouse, the sea, and things in the sand."""
from math import cos, radians, sin

from picturelevels.drawing import BOTTOM, LEFT, RIGHT
from picturelevels.outside import land, sky
from places.on_the_road import lighthouse
from places.outdoors import strew
from places.paint import arch, at, barrel, blob, box, each, fade, rounded, shadow, soft
from places.seaside import RED, parasol
from svg import ellipse, line, path

HORIZON, SAND = 430, '#f2c879'


def sandcastle():
    """200 wide and 210 high."""
    def tower(x, width, height):
        return (box(x - width / 2, -height, width, height, barrel(SAND), 4)
                + each((-1, 0, 1), lambda i: box(x + i * width * .38 - width * .12, -height - 14, width * .24, 18, SAND, 3)))

    return (line('M0 -150V-204', '#a8693f', 5) + path('M2 -206L46 -192L2 -178Z', '#f2546a') + tower(0, 76, 140) + box(-70, -70, 140, 70, soft('#e8b865'))
            + each((-72, 72), lambda x: tower(x, 52, 98) + arch(x, -52, 14, 24, '#a8743f')) + arch(0, 0, 38, 52, '#a8743f') + arch(0, -96, 18, 28, '#a8743f'))


def towel():
    return (rounded('M-110 -40H110L140 40H-140Z', '#ffb0c4')
            + each(range(-2, 3, 2), lambda i: path(f'M{i * 44 - 22} -46h44L{i * 56 + 28} 46h-56Z', '#4fb8f0')))


def stone():
    return blob([(-100, -6), (-74, -62), (0, -84), (80, -56), (104, -4), (0, 6)], fade('#c3c9d6', '#8b93a8')) + ellipse(-30, -56, 26, 8, '#ffffff44')


def shell():
    """116 wide and 88 high. In grey, too, it stands out against the sand."""
    def rim(angle, length=66):
        return f'{length * sin(radians(angle)):.1f} {-8 - length * cos(radians(angle)):.1f}'

    lobes = ''.join(f'A11 11 0 0 1 {rim(angle)}' for angle in range(-27, 63, 18))
    return (rounded('M-17 -14H17L11 0H-11Z', '#e0587c') + rounded(f'M0 -8L{rim(-45)}{lobes}L0 -8Z', fade('#ffb3b8', '#f27a96'))
            + each(range(-27, 45, 18), lambda angle: line(f'M{rim(angle, 16)}L{rim(angle, 60)}', '#d9527a', 4)))


def draw(picture):
    shore = (690, 660, 680, 650, 676, 650, 680)
    picture.paint(sky(HORIZON + 40), box(LEFT, HORIZON, RIGHT - LEFT, 300, fade('#5fbdf0', '#86dbf2', '#b4f0ec')),
                  strew(2, 34, (LEFT, 450, RIGHT, 630), lambda x, y, _: line(f'M{x:.0f} {y:.0f}q16 -10 32 0t32 0', '#ffffff88', 4)),
                  blob([(-300, 520), (-100, 440), (200, 470), (430, 480), (500, 530), (200, 560)], fade('#9bd662', '#c3c9b0')),
                  land([y - 16 for y in shore], '#fff'), land(shore, fade('#f3dca0', '#ffeebc', '#fbe0a6')),
                  strew(4, 90, (LEFT, 720, RIGHT, BOTTOM), lambda x, y, chance: ellipse(x, y, chance.uniform(4, 10), 3, '#dfb870')),
                  shadow(930, 856, 130))
    picture.thing('sun', 'weather/sun', 1450, 370, 170, has_shadow=False)
    picture.drawn('lighthouse', 350, 510, (-70, -290, 140, 294), lighthouse(), 1.05)
    picture.thing('kite', 'things/kite', 1080, 390, 180, has_shadow=False)
    picture.thing('boat', 'things/boat', 680, 560, 240, has_shadow=False)
    picture.thing('whale', 'animals/whale', 1420, 600, 180, has_shadow=False)
    picture.thing('palm', 'plants/palm', 1760, 750, 360)
    picture.drawn('umbrella', 353, 840, (-94, -208, 208, 214), parasol(RED), 1.18)
    picture.drawn('towel', 670, 808, (-150, -54, 300, 108), towel())
    picture.drawn('castle', 930, 856, (-104, -212, 208, 216), sandcastle())
    picture.thing('bucket', 'challenges/things/bucket', 1110, 858, 130)
    picture.drawn('rock', 1540, 850, (-112, -96, 224, 110), stone())
    for number, (x, y) in enumerate(((1283, 778), (1402, 750)), 1):
        picture.paint(shadow(x, y - 2, 44))
        picture.drawn(f'shell{number}', x, y, (-62, -94, 124, 100), shell())
    picture.area('sea', 500, HORIZON, RIGHT - 500, 220)
    picture.thing('crab', 'animals/crab', 1540, 792, 130, is_brought=True)
    picture.thing('teddy', 'things/teddy', 670, 818, 150, is_brought=True)
    picture.thing('dolphin', 'animals/dolphin', 950, 590, 160, is_brought=True)
    picture.thing('fish', 'animals/fish', 1175, 588, 120, is_brought=True)
