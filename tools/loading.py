#!/usr/bin/python3
"""Draws the loading pictures: assets/pictures/loading/*.svg."""
import math
import random

from scenery import bush, cloud, flower, grass, hill, pine, place, ribbon, scatter, shape, sun, sun_defs, tree
from svg import ellipse, glow, limb, line, linear, num, path, radial, save, smooth, spot

WIDE = (0, 0, 2560, 1600)
WIDE_NOTE = 'Fill the screen with it, centred. What matters lies in the middle 1440 x 1080; the rest may be cut.'
TALL = (0, 0, 1600, 2560)
TALL_NOTE = 'For upright screens. Fill the screen with it, centred. What matters lies in the middle 1080 x 1440; the rest may be cut.'


def valley():
    defs = (linear('sky', (0, '#6cc5f5'), (.5, '#c4ebfb'), (.72, '#fff4d4')) + sun_defs()
            + linear('far', (0, '#9fd0f0'), (1, '#cdeaf3')) + linear('blue', (0, '#8fd3c6'), (1, '#b2e3b0'))
            + linear('h1', (0, '#b4e08f'), (1, '#84c977')) + linear('h2', (0, '#a8de76'), (.45, '#74c66a'), (1, '#4fae60'))
            + linear('h3', (0, '#93d465'), (.5, '#57b058'), (1, '#3c9a58')) + linear('h4', (0, '#6cc257'), (1, '#2f8a52'))
            + linear('way', (0, '#fff0cb'), (1, '#f3c983')) + linear('lake', (0, '#8fdcf2'), (1, '#4fb6e2'))
            + tree('tree', '#b9e668', '#73c04c', '#3f9647') + tree('old', '#ffd977', '#f7a83c', '#e07f2d')
            + pine('pine', '#5fbf78', '#24805a') + bush('bush', '#86cf5c', '#3f9a4e') + cloud('cloud')
            + flower('red', '#ff6b7d') + flower('white', '#fff', '#ffc23d', 7) + flower('lilac', '#b18bf5', '#fff1a6') + grass('grass', '#3f9a4e'))
    s = '<rect width="2560" height="1600" fill="url(#sky)"/>' + sun(1760, 420, 92)
    for x, y, size in ((520, 330, 1.25), (1180, 250, .85), (2190, 300, 1.1), (880, 500, .6), (1480, 560, .5), (90, 520, .8)):
        s += place('cloud', x, y, size)
    s += hill([(0, 800), (260, 640), (480, 740), (760, 560), (1040, 730), (1300, 640), (1560, 740), (1860, 590), (2160, 730), (2400, 640), (2560, 700)], 1000, 'url(#far)')
    s += hill([(0, 830), (340, 760), (720, 830), (1120, 760), (1500, 820), (1900, 750), (2260, 810), (2560, 770)], 1100, 'url(#blue)')
    s += hill([(0, 930), (420, 820), (900, 900), (1340, 850), (1760, 900), (2200, 810), (2560, 880)], 1250, 'url(#h1)')
    # a lake in the hollow
    s += path('M640 962C760 926 960 930 1060 960C1130 984 1040 1010 900 1012C760 1014 560 996 640 962Z', 'url(#lake)') + line('M740 968H880M820 986H980', '#fff', 5, opacity=.6)
    s += castle(1352, 872, 1.15)
    for x, y, size in ((300, 864, .52), (372, 852, .62), (440, 862, .5), (2060, 850, .62), (2140, 838, .74), (2222, 834, .6), (1660, 896, .45), (1120, 888, .4)):
        s += place('pine', x, y, size)
    s += hill([(0, 1060), (380, 1000), (820, 1060), (1180, 1030), (1620, 1010), (2080, 960), (2560, 1040)], 1600, 'url(#h2)')
    way = [(1352, 872, 22), (1372, 900, 30), (1450, 936, 40), (1500, 978, 54), (1420, 1030, 74), (1250, 1090, 100), (1130, 1160, 130), (1200, 1250, 168), (1400, 1360, 220), (1480, 1480, 280), (1420, 1620, 350)]
    s += place('tree', 700, 1056, .9) + place('old', 860, 1066, .66) + place('tree', 1900, 1016, .86) + place('old', 2040, 1000, 1.02) + place('tree', 2230, 1008, .8) + place('tree', 160, 1060, 1.05) + place('old', 330, 1036, .7)
    s += ribbon([(x, y + 6 + w * .03, w * 1.1) for x, y, w in way], '#2c7a48', opacity=.2) + ribbon(way, 'url(#way)')
    s += house(1760, 1096, .95)
    s += hill([(0, 1290), (260, 1220), (620, 1250), (940, 1370), (1180, 1600)], 1600, 'url(#h3)')
    s += hill([(1640, 1600), (1780, 1360), (2080, 1230), (2340, 1190), (2560, 1220)], 1600, 'url(#h3)')
    s += place('tree', 420, 1262, 1.75) + place('bush', 640, 1284, .9) + place('bush', 200, 1262, 1.1) + place('old', 2250, 1234, 1.7) + place('bush', 2060, 1264, .95) + place('pine', 2440, 1240, 1.5)
    s += scatter(3, 13, (60, 1340, 860, 1580), .8, 1.6, ('red', 'white', 'lilac', 'grass', 'grass'), avoid=((1000, 1500, 190),))
    s += scatter(8, 13, (1880, 1330, 2520, 1580), .8, 1.6, ('white', 'red', 'lilac', 'grass', 'grass'), avoid=((1800, 1480, 150),))
    s += balloon(1010, 520, .9)
    save('loading/valley', WIDE, s, defs + balloon_defs() + castle_defs(), WIDE_NOTE)


def castle_defs():
    return linear('roof', (0, '#ff8a70'), (1, '#e2574c')) + linear('wall', (0, '#fffaf0'), (1, '#ecd9c4'))


def castle(x, y, size):
    """A small, friendly castle on a hill, its gate at the origin."""
    def tower(cx, width, top, roof):
        return (path(f'M{cx - width / 2} 4V{top}H{cx + width / 2}V4Z', 'url(#wall)')
                + path(f'M{cx - width * .68:.0f} {top + 4}Q{cx - width * .1:.0f} {top - roof * .4:.0f} {cx} {top - roof}Q{cx + width * .1:.0f} {top - roof * .4:.0f} {cx + width * .68:.0f} {top + 4}Q{cx} {top + 14} {cx - width * .68:.0f} {top + 4}Z', 'url(#roof)')
                + line(f'M{cx} {top - roof + 2}v-20', '#a9755a', 3) + path(f'M{cx} {top - roof - 18}q14 -4 26 4q-12 2 -26 8Z', '#ffc23d'))
    body = (tower(0, 44, -130, 62) + path('M-62 4V-70H62V4Z', 'url(#wall)') + path('M-66 -66v-14h14v8h12v-8h16v8h14v-8h20v8h14v-8h16v8h12v-8h14v14Z', '#e8cdb4')
            + tower(-74, 38, -96, 54) + tower(74, 38, -96, 54)
            + path('M-17 4V-20A17 17 0 0 1 17 -20V4Z', '#9a6547') + ellipse(0, -104, 7, 9, '#7fb7d9') + ellipse(-74, -66, 6, 8, '#7fb7d9') + ellipse(74, -66, 6, 8, '#7fb7d9'))
    return f'<g transform="translate({x} {y})scale({size})">{body}</g>'


def house(x, y, size):
    body = (ellipse(0, 4, 120, 14, '#1f4d35', opacity=.18) + path('M52 -150h26v50h-26Z', '#d98f6c') + path('M-84 4V-84L0 -146L84 -84V4Q0 12 -84 4Z', 'url(#wall)')
            + path('M-112 -78C-116 -86 -110 -92 -104 -96L-12 -162Q0 -170 12 -162L104 -96C110 -92 116 -86 112 -78C108 -72 100 -72 94 -76L0 -138L-94 -76C-100 -72 -108 -72 -112 -78Z', 'url(#roof)')
            + path('M-20 6V-42A20 20 0 0 1 20 -42V6Z', '#4f9fd8') + ellipse(11, -22, 3.5, 3.5, '#fff3b8')
            + '<g fill="#ffe9a3"><rect x="-66" y="-66" width="32" height="32" rx="9"/><rect x="34" y="-66" width="32" height="32" rx="9"/></g>'
            + '<g fill="#6cc257"><circle cx="-72" cy="-4" r="17"/><circle cx="-46" cy="0" r="13"/><circle cx="72" cy="-4" r="17"/><circle cx="46" cy="0" r="13"/></g>'
            + ''.join(ellipse(px, py, 4, 4, c) for px, py, c in ((-76, -10, '#ff6b7d'), (-62, -4, '#fff'), (-46, -4, '#ff6b7d'), (76, -8, '#fff'), (62, -4, '#ff6b7d'), (46, -2, '#ffd54f'))))
    return f'<g transform="translate({x} {y})scale({size})">{body}</g>'


def balloon_defs():
    return (linear('silk', (0, '#ff9a6b'), (1, '#ee5a5a')) + linear('stripe', (0, '#ffe28a'), (1, '#ffbe3d')) + linear('basket', (0, '#d39a5f'), (1, '#a86c3c'))
            + glow('shineSoft', '#fff', .5))


def balloon(x, y, size):
    """A hot-air balloon, 330 high, the middle of its silk at the origin."""
    body = (line('M-46 88L-22 168M46 88L22 168M-14 104L-10 168M14 104L10 168', '#8a6a55', 3)
            + path('M0 -128C80 -128 122 -72 118 -8C114 48 60 84 40 108H-40C-60 84 -114 48 -118 -8C-122 -72 -80 -128 0 -128Z', 'url(#silk)')
            + path('M0 -128C-50 -112 -72 -60 -70 -8C-66 48 -32 84 -24 108H-8C-14 60 -26 30 -26 -14C-26 -64 -16 -108 0 -128Z M0 -128C50 -112 72 -60 70 -8C66 48 32 84 24 108H8C14 60 26 30 26 -14C26 -64 16 -108 0 -128Z', 'url(#stripe)')
            + spot('shineSoft', -52, -62, 30, 46, 24) + path('M-42 106H42L38 120H-38Z', '#c9453f')
            + path('M-28 164H28L24 200Q0 208 -24 200Z', 'url(#basket)') + line('M-28 166H28', '#e9bd84', 9))
    return f'<g transform="translate({x} {y})scale({size})">{body}</g>'


if __name__ == '__main__':
    valley()
