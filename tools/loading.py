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


def fish(name, light, main, fin, stripe=''):
    """A fish 170 long that swims to the right, its middle at the origin."""
    return (radial(name + 'Scale', (0, light), (1, main), cx=.55, cy=.25, r=.8)
            + shape(name, path('M-52 0C-76 -42 -100 -48 -108 -40C-114 -28 -100 -12 -98 0C-100 12 -114 28 -108 40C-100 48 -76 42 -52 0Z', fin),
                    path('M-30 -34C-14 -72 28 -70 40 -38ZM-14 36C-18 60 8 64 20 38Z', fin),
                    path('M-66 0C-40 -50 40 -62 78 -8Q82 0 78 8C40 60 -40 48 -66 0Z', f'url(#{name}Scale)'),
                    path('M-26 -33C-36 -12 -36 12 -26 33C-20 35 -12 37 -6 38C-16 14 -16 -16 -6 -39C-12 -38 -20 -36 -26 -33ZM8 -40C0 -16 0 16 8 39C14 39 20 38 26 37C18 14 18 -14 26 -38C20 -40 14 -40 8 -40Z', stripe or '#fff', opacity=.85 if stripe else .35),
                    path('M4 4C-8 6 -18 16 -18 26C-6 26 8 20 14 10Z', fin),
                    ellipse(48, -10, 14, 15, '#fff'), ellipse(51, -9, 9, 10, '#2d2340'), ellipse(48, -13, 3.2, 3.2, '#fff'),
                    line('M56 17Q64 19 70 12', '#2d2340', 4, opacity=.65)))


def weed(name, light, dark, height=260):
    """A soft ribbon of seaweed with a wavy edge."""
    def wave(k):
        return [(math.sin(i * .95 + k * .5) * 15 * min(i / 2, 1) + (k - .5) * 30 * (1 - i / 11), -height * i / 8) for i in range(9)]
    left, right = wave(0), list(reversed(wave(1)))
    tip = (right[0][0] - left[-1][0]) / 2
    return (linear(name + 'Leaf', (0, light), (1, dark))
            + shape(name, ellipse(0, 3, 34, 7, '#7a5a3a', opacity=.22),
                    path(f'M{num(left[0][0])} 0{smooth(left)}A{num(tip)} {num(tip * 1.6)} 0 0 1 {num(right[0][0])} {num(right[0][1])}{smooth(right)}Q0 9 {num(left[0][0])} 0Z', f'url(#{name}Leaf)')))


def coral(name, light, dark):
    """A branching coral, 190 high."""
    return (linear(name + 'Arm', (0, light), (1, dark), x1=0, y1=-190, x2=0, y2=10, extra=' gradientUnits="userSpaceOnUse"')
            + shape(name, ellipse(0, 8, 40, 9, '#7a5a3a', opacity=.22), line('M0 0C-2 -50 4 -90 0 -160M0 -40C-40 -56 -56 -80 -56 -122M-50 -84C-74 -92 -84 -104 -86 -124M2 -62C36 -74 54 -98 54 -142M48 -98C70 -104 82 -116 84 -136M0 -104C-16 -112 -24 -128 -26 -148', f'url(#{name}Arm)', 25)))


def underwater():
    chance = random.Random(4)
    defs = (linear('sea', (0, '#b5f5ec'), (.18, '#6fdbe8'), (.55, '#2fa4dc'), (1, '#2673bf')) + linear('ray', (0, '#fff', .5), (1, '#fff', 0))
            + linear('deep', (0, '#3f9fdd'), (1, '#3489cf')) + linear('reef', (0, '#4bb3e0'), (1, '#3d9ad6'))
            + linear('sand1', (0, '#cfe6c0'), (1, '#8fc8b4')) + linear('sand2', (0, '#ffeebb'), (.5, '#f7d592'), (1, '#e3b070'))
            + radial('rock', (0, '#a6a3dc'), (1, '#5f62ae'), cx=.35, cy=.2, r=.9) + glow('foam', '#fff', .9)
            + fish('clown', '#ffc06b', '#ff7f3f', '#f2602c', '#fff') + fish('lemon', '#fff3a0', '#ffd033', '#f7a823') + fish('plum', '#dcb5ff', '#9a68e8', '#7a48cf')
            + weed('kelp', '#8be06f', '#1f8a66') + weed('moss', '#5fd3a3', '#15756f', 200) + coral('pink', '#ff9fb5', '#e84f7f') + coral('gold', '#ffd67a', '#f08a3c')
            + radial('bubble', (0, '#fff', .05), (.75, '#fff', .12), (1, '#fff', .6))
            + shape('air', ellipse(0, 0, 20, 20, 'url(#bubble)'), ellipse(-7, -8, 4.5, 3.5, '#fff', opacity=.9))
            + radial('star', (0, '#ffb27a'), (1, '#f0693f'), cx=.45, cy=.35, r=.7) + linear('shell', (0, '#ffe3ea'), (1, '#ff9fb8')) + linear('jelly', (0, '#ffd9f2'), (1, '#e78fd6')))
    s = '<rect width="2560" height="1600" fill="url(#sea)"/>'
    for top, width, foot, spread, strength in ((420, 130, 60, 420, .55), (860, 90, 700, 300, .45), (1220, 200, 1200, 520, .7), (1640, 100, 1840, 330, .45), (1960, 150, 2300, 460, .55)):
        s += path(f'M{top} -20H{top + width}L{foot + spread} 1300H{foot}Z', 'url(#ray)', opacity=strength)
    s += whale(1790, 560, 1.2)
    s += hill([(0, 900), (180, 820), (360, 980), (640, 1060), (900, 1020), (1220, 1130), (1600, 1080), (1900, 1090), (2120, 960), (2300, 800), (2460, 830), (2560, 780)], 1600, 'url(#deep)', opacity=.55)
    s += hill([(0, 1090), (300, 1010), (560, 1150), (1000, 1180), (1400, 1170), (1800, 1160), (2140, 1040), (2380, 1070), (2560, 980)], 1600, 'url(#reef)', opacity=.8)
    s += hill([(0, 1250), (420, 1190), (900, 1260), (1400, 1230), (1900, 1270), (2560, 1190)], 1600, 'url(#sand1)')
    for name, x, y, size in (('moss', 520, 1230, .8), ('moss', 566, 1238, .6), ('gold', 690, 1246, .55), ('pink', 1890, 1268, .6), ('moss', 1990, 1262, .85), ('moss', 2040, 1258, .65), ('moss', 1240, 1246, .5), ('moss', 1276, 1246, .38)):
        s += place(name, x, y, size, opacity=.75)
    s += hill([(0, 1370), (380, 1310), (860, 1400), (1300, 1420), (1760, 1390), (2160, 1320), (2560, 1360)], 1600, 'url(#sand2)')
    s += line('M880 1470Q960 1446 1050 1470T1210 1468M1330 1520Q1410 1498 1490 1520T1650 1516M1080 1552Q1130 1538 1190 1552M1560 1446Q1610 1432 1670 1446', '#d99f5c', 7, opacity=.35)
    for x, size in ((190, 1.9), (268, 1.5), (116, 1.3), (560, 1.1), (2240, 1.5), (2316, 2), (2392, 1.4), (2010, 1)):
        s += place('kelp', x, 1382 if 500 < x < 2100 else 1360, size, mirrored=x > 1300)
    s += ellipse(462, 1412, 200, 26, '#7a5a3a', opacity=.2) + ellipse(1820, 1402, 112, 16, '#7a5a3a', opacity=.2)
    s += path('M300 1400C270 1300 350 1240 430 1262C470 1210 570 1230 580 1310C640 1320 650 1390 620 1410Q460 1450 300 1400Z', 'url(#rock)') + line('M420 1300Q450 1282 484 1296M520 1350Q548 1338 572 1352', '#fff', 8, opacity=.25)
    s += place('pink', 380, 1290, 1.25) + place('gold', 640, 1412, .95) + place('gold', 2130, 1350, 1.4) + place('pink', 1960, 1394, .95)
    s += brain(1820, 1394, 1) + starfish(850, 1440, 1, -14) + scallop(1700, 1460, 1, 10) + scallop(1010, 1520, .7, -12) + starfish(1500, 1500, .6, 20)
    for name, x, y, size, turn, mirrored in (('clown', 900, 760, 1.5, -6, False), ('clown', 690, 880, .95, -4, False), ('lemon', 1600, 900, 1.15, 5, True), ('lemon', 1790, 980, .8, 2, True), ('lemon', 1740, 850, .65, 4, True),
                                            ('plum', 1180, 1060, 1.05, 4, False), ('plum', 420, 560, 1.2, 6, False), ('clown', 2260, 700, 1.1, 4, True), ('lemon', 250, 900, .9, -4, False), ('plum', 1340, 440, .7, -5, True)):
        s += place(name, x, y, size, turn, mirrored)
    s += jelly(640, 420, 1) + jelly(2350, 430, .72)
    for _ in range(44):
        column = chance.choice((360, 760, 1040, 1420, 1880, 2200))
        s += place('air', column + chance.uniform(-70, 70), chance.uniform(60, 1280), round(chance.uniform(.3, 1.25), 1))
    save('loading/sea', WIDE, s, defs, WIDE_NOTE)


def whale(x, y, size):
    """A friendly whale far off, in the blue of the water."""
    body = (path('M-250 -10C-220 -120 -60 -150 60 -120C160 -96 210 -50 262 -62C280 -100 320 -120 350 -112C350 -86 330 -66 312 -54C334 -44 346 -22 340 2C306 6 280 -10 268 -26C220 30 130 84 -20 88C-150 92 -262 70 -250 -10Z', '#4a9fe0')
            + path('M-247 12C-190 50 -40 60 60 34C40 70 0 86 -20 88C-130 92 -236 78 -247 12Z', '#bfe6f8') + line('M-200 48Q-150 62 -110 64M-180 66Q-140 76 -96 76', '#8cc9ea', 5)
            + path('M-40 60C-30 110 10 130 50 128C50 100 30 74 6 54Z', '#3d8fd2') + ellipse(-176, -18, 12, 13, '#234f86') + ellipse(-180, -23, 4, 4, '#fff') + line('M-236 4Q-214 22 -186 20', '#2f74b5', 6))
    return f'<g transform="translate({x} {y})scale({size})" opacity=".62">{body}</g>'


def brain(x, y, size):
    body = (path('M-92 8C-108 -70 -50 -112 0 -112S108 -70 92 8Q0 26 -92 8Z', 'url(#jelly)')
            + line('M-66 -10C-70 -50 -44 -60 -46 -84M-34 0C-40 -34 -12 -44 -14 -98M0 4C-2 -26 20 -50 14 -76M36 -2C28 -34 52 -46 40 -86M68 -8C58 -30 72 -40 66 -58', '#c866b8', 7, opacity=.45))
    return f'<g transform="translate({x} {y})scale({size})">{body}</g>'


def starfish(x, y, size, turn):
    points = []
    for i in range(10):
        r = 66 if i % 2 == 0 else 30
        points.append((math.sin(i * math.pi / 5) * r, -math.cos(i * math.pi / 5) * r))
    d = 'M' + 'L'.join(f'{num(px)} {num(py)}' for px, py in points) + 'Z'
    body = (f'<path d="{d}" fill="#f0693f" stroke="#f0693f" stroke-width="26" stroke-linejoin="round"/><path d="{d}" fill="url(#star)" stroke="#ff9560" stroke-width="10" stroke-linejoin="round"/>'
            + ellipse(-13, -8, 7, 8, '#2d2340') + ellipse(13, -8, 7, 8, '#2d2340') + ellipse(-15, -11, 2.5, 2.5, '#fff') + ellipse(11, -11, 2.5, 2.5, '#fff') + line('M-9 8Q0 18 9 8', '#2d2340', 4.5)
            + ''.join(ellipse(math.sin(i * math.pi / 2.5) * r, -math.cos(i * math.pi / 2.5) * r, 4, 4, '#ffe0b8') for i in range(5) for r in (40, 56)))
    return f'<g transform="translate({x} {y})rotate({turn})scale({size})">{body}</g>'


def scallop(x, y, size, turn):
    body = (path('M-12 26L-58 -20C-66 -66 -30 -82 0 -82S66 -66 58 -20L12 26Z', 'url(#shell)') + path('M-22 16H22L16 32H-16Z', '#ff8fac') + line('M0 20V-74M-6 20L-30 -66M6 20L30 -66M-10 20L-52 -38M10 20L52 -38', '#ff7f9f', 5, opacity=.45))
    return f'<g transform="translate({x} {y})rotate({turn})scale({size})">{body}</g>'


def jelly(x, y, size):
    body = (line('M-50 20C-66 60 -36 80 -52 130M-18 26C-32 70 -4 100 -20 160M16 26C4 66 32 96 16 156M48 20C36 60 64 84 50 132', '#f7b7e6', 11, opacity=.75)
            + path('M-82 22C-92 -56 -44 -92 0 -92S92 -56 82 22C68 40 56 20 42 28S14 42 0 28S-30 42 -42 28S-68 40 -82 22Z', 'url(#jelly)', opacity=.95)
            + ellipse(-22, -18, 8, 9, '#5b2a66') + ellipse(22, -18, 8, 9, '#5b2a66') + ellipse(-24, -21, 2.7, 2.7, '#fff') + ellipse(20, -21, 2.7, 2.7, '#fff') + line('M-9 -2Q0 8 9 -2', '#5b2a66', 4.5)
            + spot('foam', -36, -56, 22, 13, -34))
    return f'<g transform="translate({x} {y})scale({size})">{body}</g>'


def notes():
    """Three kinds of musical notes, each 120 high on its head: quaver, crotchet, two quavers with a beam."""
    head = '<ellipse rx="21" ry="16" transform="translate({0} -16)rotate(-20)"/>'
    return (shape('quaver', head.format(0), '<path d="M13 -18V-116H21C24 -94 52 -88 46 -50C44 -66 32 -72 21 -74V-18Z"/>')
            + shape('crotchet', head.format(0), '<rect x="13" y="-118" width="8" height="102" rx="4"/>')
            + shape('beamed', head.format(-36), head.format(36), '<path d="M-23 -18V-100Q-23 -108 -15 -110L49 -120Q57 -121 57 -113V-18H49V-90L-15 -80V-18Z"/>'))


def night():
    chance = random.Random(11)
    defs = (linear('sky', (0, '#231a5e'), (.35, '#4a2f9a'), (.62, '#8f4fc0'), (.8, '#ef86b4'), (.92, '#ffc79a'))
            + glow('gleam', '#fff', .9, .3) + glow('mist', '#ff9ae0', .42) + glow('blueMist', '#58b4ff', .4) + glow('moonlight', '#ffeeb0', .55)
            + radial('moon', (0, '#fffbe0'), (.7, '#ffe9a0'), (1, '#f6cf70'), cx=.4, cy=.35, r=.7)
            + linear('giant', (0, '#ffd08a'), (1, '#f0785a'), x1=.1, x2=.7) + linear('ring', (0, '#fff0c8'), (.5, '#ffb5a0'), (1, '#d98cf0'), x2=1, y2=0)
            + radial('teal', (0, '#9df5e4'), (.6, '#36bfc0'), (1, '#1b7f9f'), cx=.35, cy=.3, r=.8) + radial('rose', (0, '#ffc0dc'), (1, '#d9558f'), cx=.35, cy=.3, r=.8)
            + radial('shade', (.55, '#2a1b66', 0), (1, '#2a1b66', .5), cx=.36, cy=.32, r=.8)
            + linear('staff', (0, '#fff', 0), (.12, '#ffe9b0', .75), (.88, '#bfe8ff', .75), (1, '#fff', 0), x2=1, y2=0) + linear('tail', (0, '#fff', 0), (1, '#fff', .85), x2=1, y2=0)
            + linear('hill1', (0, '#9a58c4'), (1, '#6e3fa8')) + linear('hill2', (0, '#6b43ad'), (1, '#45308c')) + linear('hill3', (0, '#46358f'), (1, '#2a2166'))
            + pine('pine', '#5b4bb5', '#33297d', '#2a2166') + tree('tree', '#8a63d6', '#5d45b4', '#3e3190', '#2f2570')
            + shape('spark', '<path d="M0 -16C2 -4 4 -2 16 0C4 2 2 4 0 16C-2 4 -4 2 -16 0C-4 -2 -2 -4 0 -16Z" fill="#fff"/>') + notes())
    s = '<rect width="2560" height="1600" fill="url(#sky)"/>' + spot('mist', 620, 560, 760, 300, -24) + spot('blueMist', 1900, 380, 720, 300, -18)
    for _ in range(110):
        y = 1060 * chance.random() ** 1.3
        s += ellipse(chance.uniform(0, 2560), y, *[chance.choice((2.2, 2.8, 3.6, 4.6))] * 2, chance.choice(('#fff', '#fff', '#ffe9b0', '#bfe4ff')), opacity=round(chance.uniform(.45, 1) * (1 - y / 1500), 2))
    for _ in range(26):
        s += place('spark', chance.uniform(60, 2500), chance.uniform(40, 900), round(chance.uniform(.7, 1.6), 1), opacity=.9)
    # the moon, with a sleeping face
    s += spot('moonlight', 1850, 400, 400, 400) + ellipse(1850, 400, 150, 150, 'url(#moon)')
    s += ''.join(ellipse(x, y, r, r * .9, '#f0c868', opacity=.5) for x, y, r in ((1772, 330, 24), (1930, 460, 20), (1916, 310, 13), (1800, 500, 15), (1850, 284, 9)))
    s += line('M1788 396Q1808 414 1828 396M1876 396Q1896 414 1916 396', '#7a4a3c', 8) + line('M1832 438Q1852 458 1872 438', '#7a4a3c', 8) + ellipse(1778, 430, 18, 11, '#ff9a7a', opacity=.5) + ellipse(1926, 430, 18, 11, '#ff9a7a', opacity=.5)
    # planets
    ring = '<path d="M-268 62C-250 -6 -150 -8 0 -40C150 -74 250 -90 268 -62C280 -34 190 24 20 66C-150 106 -262 96 -268 62Z" fill="none" stroke="url(#ring)" stroke-width="26" opacity=".95"/>'
    front = '<path d="M-268 62C-262 96 -150 106 20 66C190 24 280 -34 268 -62" fill="none" stroke="url(#ring)" stroke-width="26" stroke-linecap="round"/>'
    s += f'<g transform="translate(700 420)rotate(-6)">{ring}' + ellipse(0, 0, 158, 158, 'url(#giant)')
    s += path('M-150 -50Q0 -10 150 -50A158 158 0 0 1 158 -6Q0 36 -158 -6A158 158 0 0 1 -150 -50ZM-146 60Q0 96 146 60A158 158 0 0 1 126 96Q0 126 -126 96A158 158 0 0 1 -146 60Z', '#fff3d0', opacity=.38) + ellipse(0, 0, 158, 158, 'url(#shade)') + front + '</g>'
    s += ellipse(1170, 500, 74, 74, 'url(#teal)') + path('M1102 482Q1170 502 1238 476A74 74 0 0 1 1244 500Q1170 526 1097 506Z', '#e0fff5', opacity=.45) + ellipse(1170, 500, 74, 74, 'url(#shade)')
    s += ellipse(2290, 640, 92, 92, 'url(#rose)') + ''.join(ellipse(x, y, r, r, '#b83a78', opacity=.35) for x, y, r in ((2262, 606, 18), (2320, 660, 22), (2272, 690, 12), (2318, 596, 9))) + ellipse(2290, 640, 92, 92, 'url(#shade)')
    s += ellipse(240, 760, 58, 58, 'url(#teal)') + ellipse(240, 760, 58, 58, 'url(#shade)')
    s += f'<g transform="translate(1560 150)rotate(-24)">{path("M-300 -3L0 -13A13 13 0 0 1 0 13L-300 3Z", "url(#tail)")}{spot("gleam", 0, 0, 46, 46)}{ellipse(0, 0, 14, 14, "#fff")}</g>'
    # five lines of music that swing over the valley
    def wave(x, k):
        return 870 + k * 34 + 92 * math.sin(x / 2560 * math.pi * 2.3 + .5) + (k - 2) * 13 * math.sin(x / 2560 * math.pi * 3)
    for k in range(5):
        points = [(x, wave(x, k)) for x in range(-80, 2700, 160)]
        s += f'<path d="M{num(points[0][0])} {num(points[0][1])}{smooth(points)}" fill="none" stroke="url(#staff)" stroke-width="6"/>'
    tune = ((500, 2, 'crotchet', '#ff8fb0'), (690, 1, 'beamed', '#7fe3d6'), (900, 2.5, 'quaver', '#ffb066'), (1080, 4, 'crotchet', '#fff'), (1270, 3, 'beamed', '#ffd54f'),
            (1480, 1.5, 'quaver', '#ff8fb0'), (1660, 2, 'crotchet', '#7fe3d6'), (1850, 3.5, 'beamed', '#ffb066'), (2050, 2, 'quaver', '#fff'))
    for x, k, kind, colour in tune:
        y = wave(x, k) + 16
        s += spot('gleam', x, y - 50, 96, 96).replace('<circle', '<circle opacity=".35"') + f'<g fill="{colour}">{place(kind, x, y, 1.25, chance.uniform(-7, 7))}</g>'
    # the sleeping land
    s += hill([(0, 1200), (300, 1120), (700, 1210), (1080, 1140), (1500, 1220), (1900, 1130), (2260, 1200), (2560, 1130)], 1600, 'url(#hill1)')
    s += ''.join(place('pine', x, y, size) for x, y, size in ((570, 1192, .5), (630, 1206, .62), (1840, 1146, .55), (1910, 1138, .7), (1050, 1150, .42), (1110, 1150, .55)))
    s += hill([(0, 1300), (420, 1260), (900, 1330), (1400, 1270), (1900, 1330), (2560, 1240)], 1600, 'url(#hill2)')
    for x, y, size in ((820, 1322, .9), (990, 1326, .7), (1560, 1292, .85), (1700, 1312, .65)):
        s += cottage(x, y, size)
    s += place('tree', 690, 1316, .7) + place('pine', 1110, 1318, .75) + place('pine', 1440, 1284, .7) + place('tree', 1830, 1328, .8)
    s += hill([(0, 1420), (360, 1360), (800, 1440), (1280, 1470), (1760, 1440), (2200, 1360), (2560, 1400)], 1600, 'url(#hill3)')
    s += place('tree', 300, 1376, 1.7) + place('pine', 520, 1392, 1.2) + place('pine', 96, 1410, 1.35) + place('tree', 2290, 1370, 1.8) + place('pine', 2060, 1392, 1.25) + place('pine', 2480, 1396, 1.4)
    for _ in range(16):
        s += spot('gleam', chance.uniform(560, 2000), chance.uniform(1380, 1540), *[chance.choice((14, 18, 24))] * 2)
    save('loading/night', WIDE, s, defs, WIDE_NOTE)


def cottage(x, y, size):
    body = (spot('moonlight', 0, -26, 130, 96) + path('M-60 4V-56L0 -100L60 -56V4Z', '#7a62c4') + path('M-80 -52L0 -116L80 -52Q76 -44 68 -46L0 -98L-68 -46Q-76 -44 -80 -52Z', '#d4688f') + path('M30 -120h18v34l-18 -14Z', '#d4688f')
            + '<g fill="#ffe08a"><rect x="-44" y="-46" width="26" height="26" rx="7"/><rect x="18" y="-46" width="26" height="26" rx="7"/></g>' + path('M-11 4V-14A11 11 0 0 1 11 -14V4Z', '#ffc26b'))
    return f'<g transform="translate({x} {y})scale({size})">{body}</g>'


def island(x, y, width, seed):
    """A piece of land that floats, its grass at y: draw what stands on it afterwards."""
    chance = random.Random(seed)
    half, deep = width / 2, width * .62
    under = [(-half * .96, 6), (-half * .72, deep * .32), (-half * .5, deep * .4), (-half * .26, deep * .78), (-half * .04, deep), (half * .2, deep * .68), (half * .46, deep * .46), (half * .7, deep * .3), (half * .96, 6)]
    s = path(f'M{num(under[0][0])} {num(under[0][1])}{smooth(under)}Z', 'url(#earth)')
    for px, py, r in ((-.48, .16, .1), (-.1, .34, .13), (.3, .2, .11), (.02, .62, .07), (-.3, .44, .06), (.58, .1, .06)):
        s += ellipse(px * half, py * deep + 18, r * half, r * half * .62, '#fff', opacity=.13)
    edge = [(-half * 1.02, 0)]
    for i in range(1, 12):
        edge.append((half * (-1.02 + 2.04 * i / 12), width * (.075 if i % 2 else .035) + chance.uniform(0, width * .02)))
    edge.append((half * 1.02, 0))
    s += path(f'M{num(edge[0][0])} 0{smooth(edge)}C{num(half)} {num(-width * .1)} {num(-half)} {num(-width * .1)} {num(-half * 1.02)} 0Z', 'url(#turf)')
    return f'<g transform="translate({x} {y})">{s}</g>'


def bank(y, r, seed, fill):
    """A bank of clouds over the whole width, its top at about y."""
    chance = random.Random(seed)
    x, d = -chance.uniform(0, r), ''
    while x < 1600:
        width = r * chance.uniform(.9, 1.9)
        d += f'a{num(width * .52)} {num(width * .46)} 0 0 1 {num(width)} {num(chance.uniform(-14, 14))}'
        x += width
    return path(f'M-{r} {y + 700}V{y}h{num(r - chance.uniform(0, r))}{d}V{y + 700}Z', fill)


def islands():
    defs = (linear('sky', (0, '#4fa9ef'), (.4, '#a5defa'), (.68, '#ffeed2'), (.85, '#ffd0c4')) + sun_defs()
            + ''.join(linear(f'bank{i}', (0, top), (.4, low)) for i, top, low in ((1, '#fff3ea', '#ffd6cf'), (2, '#fff9f4', '#ffdcd6'), (3, '#fffdfb', '#ffe1de'), (4, '#fff', '#ffe6ea')))
            + linear('earth', (0, '#c98f66'), (.4, '#a96f58'), (1, '#8a5a66')) + linear('turf', (0, '#b5e872'), (.55, '#7acb5c'), (1, '#4fa955'))
            + linear('fall', (0, '#bdeeff'), (.7, '#e8fbff'), (1, '#fff', 0)) + linear('way', (0, '#fff0cb'), (1, '#f3c983'))
            + tree('tree', '#b9e668', '#73c04c', '#3f9647') + tree('pinkTree', '#ffd3e2', '#ff9dbd', '#e56f9c') + pine('pine', '#5fbf78', '#24805a') + bush('bush', '#86cf5c', '#3f9a4e')
            + cloud('cloud') + cloud('dawn', '#ffd3d6', '#fffaf5') + flower('red', '#ff6b7d') + flower('white', '#fff', '#ffc23d', 7) + flower('lilac', '#b18bf5', '#fff1a6')
            + castle_defs() + balloon_defs() + shape('bird', line('M-30 -8Q-14 -22 0 0Q14 -22 30 -8', '#fff', 7)))
    s = '<rect width="1600" height="2560" fill="url(#sky)"/>' + sun(1210, 600, 110, 3.6)
    # a rainbow behind the large island
    for i, colour in enumerate(('#ff8a8a', '#ffb870', '#ffe37a', '#9be08a', '#84cdf5', '#b79cf2')):
        r = 640 - i * 30
        defs += linear(f'bow{i}', (.3, colour, .6), (1, colour, 0), y1=860, y2=1500, extra=' gradientUnits="userSpaceOnUse"')
        s += f'<path d="M{800 - r} 1500A{r} {r} 0 0 1 {800 + r} 1500" fill="none" stroke="url(#bow{i})" stroke-width="30.5"/>'
    for x, y, size, kind in ((250, 330, 1.2, 'cloud'), (1350, 240, 1, 'cloud'), (820, 180, .7, 'cloud'), (1450, 900, 1, 'cloud'), (130, 1120, 1.05, 'cloud')):
        s += place(kind, x, y, size)
    s += place('bird', 960, 880, .9) + place('bird', 1040, 830, .65) + place('bird', 1060, 900, .55)
    # small islands
    s += place('pine', 330, 858, .62) + island(390, 866, 330, 2) + place('pinkTree', 420, 858, .95) + place('bush', 300, 872, .5) + place('red', 500, 874, .8) + place('white', 352, 878, .7)
    s += place('pine', 1300, 1168, .8) + island(1290, 1176, 300, 5) + place('pine', 1236, 1174, .68) + place('pine', 1362, 1172, .6) + place('lilac', 1300, 1190, .8)
    # the large one, with water that falls from it
    s += place('pine', 400, 1500, .85) + place('pine', 470, 1490, 1.05) + place('pine', 1150, 1490, .95) + island(800, 1520, 960, 9)
    s += path('M1010 1540C1022 1510 1080 1506 1100 1536C1112 1640 1104 1800 1120 1960H1000C1016 1800 1016 1640 1010 1540Z', 'url(#fall)') + line('M1036 1560V1760M1060 1590V1840M1082 1556V1720', '#fff', 7, opacity=.8)
    s += path('M880 1500C940 1482 1060 1490 1100 1538H1010C980 1530 900 1524 880 1500Z', '#8fdcf2')
    s += ribbon([(800, 1466, 22), (790, 1482, 34), (740, 1502, 46), (700, 1530, 62), (716, 1566, 80)], 'url(#way)')
    s += castle(800, 1470, 2) + place('tree', 560, 1500, 1.3) + place('pinkTree', 1060, 1494, 1.05) + place('bush', 430, 1526, .75) + place('bush', 1196, 1520, .7) + place('bush', 960, 1492, .5)
    s += ''.join(place(kind, x, y, size) for kind, x, y, size in (('red', 520, 1546, 1), ('white', 580, 1562, 1.1), ('lilac', 640, 1548, .9), ('white', 840, 1556, 1), ('red', 900, 1566, 1.1), ('lilac', 960, 1556, .9), ('red', 1160, 1546, .9), ('white', 400, 1548, .8)))
    s += balloon(740, 620, 1.15) + balloon(200, 1400, .72)
    # the sea of clouds
    s += bank(1960, 150, 1, 'url(#bank1)') + place('dawn', 260, 1950, .9) + place('dawn', 1340, 1990, .8)
    s += bank(2090, 180, 2, 'url(#bank2)') + bank(2240, 210, 3, 'url(#bank3)') + bank(2410, 240, 4, 'url(#bank4)')
    save('loading/islands', TALL, s, defs, TALL_NOTE)


if __name__ == '__main__':
    valley()
    underwater()
    night()
    islands()
