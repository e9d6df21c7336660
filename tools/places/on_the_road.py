"""On the road: out of the town and over the river, past the railway and the harbour to the airfield."""
from places.outdoors import CREAM, GLASS, WOOD, clouds, door, foreground, hay_bale, meadow, plants, reeds, ripples, rock, rolling, sky, strew, sun, window
from places.paint import arch, at, ball, barrel, blob, box, curve, dark, dashes, disc, each, fade, light, picture, rounded, scallops, shadow, shine, soft
from places.stage import Landscape
from scenery import hill, place
from svg import ellipse, line, path

STOPS = [(330, 840), (700, 780), (1070, 850), (1450, 850), (1810, 790), (2180, 870), (2550, 820), (2910, 870), (3270, 780)]
ASPHALT, STONE, WATER, RED, BLUE, YELLOW = '#8b90ab', '#e3d5c4', '#58bdee', '#f2594f', '#4a9be6', '#ffc93c'


def town_house(wall, roof, floors, awning=None, goods=None):
    """150 wide, with a gable; a shop where it has an awning and goods."""
    top = -100 - floors * 68
    windows = ''.join(window(x, -130 - floor * 68, 30, 38) for floor in range(floors) for x in (-34, 34))
    if awning:
        street = (box(-62, -72, 76, 56, fade('#f0fbff', GLASS), 5) + picture(goods, -24, -17, 44) + door(42, 32, 62, awning)
                  + scallops(-77, -96, 154, 7, 20, (awning, CREAM)))
    else:
        street = door(-30, 38, 70, roof) + window(34, -50, 30, 38)
    return (path(f'M-75 0V{top}L0 {top - 66}L75 {top}V0Z', soft(wall)) + box(63, top, 12, -top, '#4a245614')
            + line(f'M-80 {top + 4}L0 {top - 68}L80 {top + 4}', roof, 18)
            + disc(0, top - 20, 13, CREAM) + disc(0, top - 20, 9, GLASS) + windows + street)


def clock(x, y, r):
    return disc(x, y, r * 1.2, YELLOW) + disc(x, y, r, '#fff') + line(f'M{x} {y - r * .66}V{y}l{r * .45} {r * .2}', '#4a4470', r / 6)


def clock_tower():
    """420 high."""
    return (box(-54, -300, 108, 300, soft('#f6dcb4')) + box(42, -300, 12, 300, '#4a245614')
            + rounded('M-60 -304Q-14 -340 0 -410Q14 -340 60 -304Z', soft('#4fb8a8'), 5) + box(-62, -196, 124, 12, CREAM, 5)
            + clock(0, -250, 31) + arch(0, -112, 32, 54, '#7fb7d9') + door(0, 50, 80, '#b9644c'))


def street_lamp():
    return (shadow(0, 0, 24) + line('M0 0V-132', '#566080', 7) + box(-8, -24, 16, 24, '#566080', 4) + shine(0, -146, 36)
            + disc(0, -146, 15, '#fff6c4') + path('M-19 -152Q0 -178 19 -152Z', '#566080'))


def traffic_light():
    return (shadow(0, 0, 26) + line('M0 0V-90', '#566080', 8) + box(-21, -176, 42, 100, soft('#4a5070'), 16)
            + each(((-155, RED), (-126, YELLOW), (-97, '#5fdc78')), lambda y, colour: disc(0, y, 12, ball(colour))))


def cone():
    return (shadow(0, 0, 32) + rounded('M-16 -6L-3 -50H3L16 -6Z', '#ff8a3c', 3) + path('M-14 -22L-10 -35H10L14 -22Z', '#fff')
            + box(-26, -7, 52, 8, '#ee7428', 4))


def bridge():
    """A red bow on each side of the road."""
    def bow(y, colour):
        hangers = each(((-66, 44), (-33, 62), (0, 68), (33, 62), (66, 44)), lambda x, high: f'M{x} {y}v{-high}')
        return (line(hangers, colour, 5) + line(f'M-108 {y}Q0 {y - 138} 108 {y}Z', colour, 12)
                + each((-108, 108), lambda x: box(x - 13, y - 22, 26, 36, soft(STONE), 6)))

    return path('M-116 70H116V126H84Q0 62 -84 126H-116Z', soft(STONE)) + bow(-68, dark(RED, .08)) + bow(72, RED)


def tunnel():
    return (arch(0, 4, 92, 146, soft('#d9ccc2')) + dashes('M-38 -8V-96a38 38 0 0 1 76 0V0', '#b8a8a0', 7, 5, 19)
            + arch(0, 4, 62, 130, fade('#3a3050', '#5a4a6a')))


def viaduct(width):
    """The rails lie at y = 0, from x = 0 on."""
    step = width / 6
    return (box(0, 0, width, 104, soft('#e6a586'))
            + each(range(6),
                   lambda i: arch((i + .5) * step, 104, step - 24, 80, '#f6cdb4')
                   + arch((i + .5) * step, 104, step - 38, 72, fade('#6fae72', '#a8de78')))
            + box(0, 0, width, 13, STONE) + box(0, -4, width, 5, '#6b6480'))


def train():
    """300 x 104 around its middle."""
    return picture('things/train', -98, 48, 104) + each((0, 98), lambda x: picture('road/carriage', x + 1, 48, 98))


def lighthouse():
    """300 high."""
    def band(top, bottom):
        return path(f'M{-42 - top * .075} {top}H{42 + top * .075}L{42 + bottom * .075} {bottom}H{-42 - bottom * .075}Z', barrel(RED))

    return (shine(0, -238, 90) + path('M-26 -212H26L42 0H-42Z', barrel('#fbf4ea')) + band(-176, -134) + band(-90, -46)
            + arch(0, 0, 22, 36, '#566080') + box(-20, -256, 40, 44, '#ffe98a')
            + box(-38, -218, 76, 11, '#566080', 5) + path('M-30 -254Q0 -304 30 -254Z', ball(RED)))


def crane():
    """280 high; it reaches to the right."""
    return (shadow(0, 0, 60) + line('M-26 0L-14 -200M26 0L14 -200M-24 -20L21 -70L-19 -110L16 -160L-14 -196', '#f5a81f', 8)
            + line('M-56 -222H150L0 -276L-56 -222M0 -276V-222', YELLOW, 9)
            + box(-28, -232, 58, 44, soft(YELLOW), 8) + box(4, -224, 20, 20, GLASS, 4)
            + line('M132 -220V-160l-30 20m30 -20l30 20', '#566080', 3) + at(132, -100, container('#4fb8a8')))


def container(colour):
    return box(-42, -42, 84, 42, soft(colour), 4) + line(each(range(-28, 30, 14), lambda x: f'M{x} -34v26'), dark(colour, .14), 4)


def control_tower():
    """400 high."""
    return (shadow(0, 0, 80) + path('M-28 -270H28L42 0H-42Z', barrel('#f6f1ea')) + box(-33, -200, 66, 26, barrel(RED))
            + box(-37, -130, 74, 26, barrel(RED)) + line('M0 -350V-400', '#566080', 5) + disc(0, -402, 8, RED)
            + rounded('M-66 -336H66L52 -280H-52Z', fade('#d6f3ff', '#6fbfee'), 4) + line('M-24 -338L-19 -280M24 -338L19 -280', '#fff', 5)
            + path('M-78 -336Q0 -384 78 -336Z', ball(BLUE)) + box(-64, -282, 128, 20, soft(BLUE), 10))


def terminal():
    """380 wide."""
    return (shadow(0, 0, 240, 22) + path('M-180 0V-120Q0 -210 180 -120V0Z', soft('#fbf4ea'))
            + path('M-160 -14V-104Q0 -180 160 -104V-14Z', fade('#d6f3ff', '#7fc8f0'))
            + line('M-106 -14V-126M-54 -14V-140M54 -14V-140M106 -14V-126M-160 -80H160', '#fff', 6)
            + line('M-196 -116Q0 -216 196 -116', BLUE, 22) + arch(0, 0, 84, 92, '#fff') + arch(0, 0, 68, 84, soft(YELLOW))
            + line('M0 0V-82', '#fff', 4)
            + disc(0, -176, 42, BLUE) + disc(0, -176, 35, '#fff') + picture('road/jet', 0, -152, 52))


def windsock():
    return (shadow(0, 0, 20) + line('M0 0V-140', '#fff', 6) + path('M2 -140L84 -122V-106L2 -102Z', '#ff7a3c')
            + path('M22 -136L42 -131V-104L22 -103ZM60 -127L74 -124V-105H60Z', '#fff'))


def plane():
    """230 x 130 around its middle, on its wheels."""
    return (path('M70 -8L92 -56Q108 -62 110 -50L106 6Z', soft(RED)) + line('M-46 26L-52 50M76 10L80 50', '#566080', 5)
            + each((-52, 80), lambda x: disc(x, 50, 11, '#4a4470') + disc(x, 50, 4, '#fff'))
            + path('M-58 -24C-46 -58 6 -56 18 -22Z', fade('#f0fbff', '#7fc8f0'))
            + path('M-94 2C-94 -34 -20 -30 108 -10Q114 2 100 8C20 34 -94 46 -94 2Z', soft(YELLOW)) + line('M-84 0L100 -2', RED, 7)
            + path('M-50 8H6L34 38Q0 48 -20 36Z', soft(RED)) + ellipse(-103, 2, 6, 42, '#ffffffbb') + ellipse(-98, 2, 12, 12, ball(RED)))


def lay_by(x, y):
    """Where one van parks, below the road."""
    return (box(x - 150, y - 170, 300, 202, '#f3ece0', 40) + box(x - 138, y - 170, 276, 190, light(ASPHALT, .2), 30)
            + line(f'M{x - 104} {y - 50}V{y + 4}H{x + 104}V{y - 50}', '#fff', 4))


def balloon():
    """130 x 190 around its middle."""
    def gores(half, colour):
        return path(f'M{-half * .28} 48C{-half * .5} 24 {-half} 6 {-half} -32C{-half} -112 {half} -112 {half} -32C{half} 6 {half * .5} 24 {half * .28} 48Z', ball(colour))

    return (line('M-15 46L-12 72M15 46L12 72', '#8a5a3c', 2.5) + gores(62, RED) + gores(42, CREAM) + gores(20, YELLOW)
            + box(-16, 68, 32, 24, soft(WOOD), 6))


def skyline(seed, x0, x1, ground):
    def block(x, _, chance):
        height = chance.uniform(110, 230)
        return (box(x - 45, ground - height, 90, height, chance.choice(('#b9d9f2', '#c6e0f5', '#aed0ee')), 10)
                + each((-20, 0, 20), lambda dx: dashes(f'M{x + dx:.0f} {ground - height + 26:.0f}V{ground}', '#ffffff77', 9, 7, 24)))

    return strew(seed, round((x1 - x0) / 80), (x0, 0, x1, 1), block)


def road(points):
    d, (x, y) = curve(points), points[-1]

    def layer(fill, more, drop=0):
        return at(0, drop, line(d, fill, 112 + 2 * more), ellipse(x, y + 6, 170 + more, 80 + more, fill))

    return layer('#26304a1c', 14, 7) + layer('#f3ece0', 12) + layer(ASPHALT, 0) + dashes(d, '#fff6d6', 7, 28, 30)


def far_country(land):
    land.paint(sky('#56b6f5', '#96dafb', '#d6f2fb', '#fff3d6'), sun(2370, 230), skyline(4, 0, 1130, 500),
               hill([(1300, 500), (1560, 300), (1700, 330), (1820, 270), (2100, 460)], 560, fade('#93c6f0', '#d9f0e6')),
               box(2000, 420, 1600, 140, fade('#9fdcf7', WATER)),
               hill([(2820, 520), (3000, 426), (3300, 396), (3600, 410)], 560, fade('#a8dcb4', '#c9ecb0')),
               hill([(1060, 520), (1220, 400), (1340, 240), (1460, 226), (1520, 380), (1580, 520)], 560, fade('#7fcf86', '#a6de84')),
               hill([(1800, 520), (1856, 380), (1920, 232), (2030, 260), (2130, 430), (2260, 540)], 560, fade('#7fcf86', '#a6de84')),
               plants(('fir', 1330, 280, .36), ('fir', 1290, 350, .3), ('fir', 2040, 310, .36), ('fir', 2110, 460, .3)),
               rolling((500, 500, 500, 490, 484, 490, 510, 560, 510, 490, 490), fade('#b6e67f', '#8bd366', '#56b35b')))
    meadow(land, 40, (0, 560, 3600, 1030))
    clouds(land, (230, 214, 180), (1040, 210, 200), (1690, 212, 170))


def town(land):
    houses = ((70, '#ffd98a', '#e2705c', 2), (222, '#ffb0a8', '#7a6bc4', 1, RED, 'things/teddy'), (374, '#a8dcf0', '#e2705c', 2),
              (660, '#c4e8a8', '#e2705c', 2, '#3fae78', 'food/apple'), (812, '#ffe9c4', BLUE, 1),
              (964, '#dcc4f7', '#e2705c', 2, '#f9902f', 'food/cake'))
    street = 'M-40 642H960Q1070 642 1070 740V840'
    land.keep_clear((0, 500, 1150, 740), (500, 900, 900, 1080))
    land.paint(box(-40, 566, 1130, 70, '#f3ece0', 30), line(street, '#f3ece0', 96), line(street, ASPHALT, 76),
               dashes(street, '#fff6d6', 4, 20, 24),
               each(range(4), lambda i: box(676, 608 + i * 18, 60, 11, '#fff', 3)),
               each(houses, lambda x, *looks: at(x, 578, town_house(*looks))), at(517, 578, clock_tower()),
               each((298, 888), lambda x: at(x, 596, street_lamp(), size=.85)), at(984, 770, traffic_light(), size=.72),
               plants(('blossom', 1110, 570, .75)),
               ellipse(700, 996, 210, 42, '#eedcae'), plants(('bush', 470, 1000, .55), ('bush', 930, 1020, .45)))
    land.inhabitant('road/taxi', 130, 668, 130, 'rumble')
    land.inhabitant('things/bus', 516, 672, 176, 'rumble')
    land.inhabitant('things/car', 870, 664, 124, 'rumble', mirrored=True)
    land.inhabitant('road/bike', 620, 1008, 124, 'still', mirrored=True)
    land.inhabitant('road/scooter', 790, 1008, 96, 'still')


def river(land):
    def water(more, fill):
        return path(f'M{1226 - more / 3} 488C{1160 - more} 540 {1250 - more} 580 {1200 - more} 680S{1210 - more} 880 {1160 - more} 970Q{1130 - more} 1030 {1080 - more} 1080H{1420 + more}'
                    f'C{1380 + more} 1000 {1340 + more} 960 {1336 + more} 860S{1310 + more} 740 {1320 + more} 660S{1220 + more} 540 {1240 + more / 3} 487Z', fill)

    land.paint(water(9, '#eadba6'), water(0, fade('#b4e6f8', WATER, WATER)), ripples(5, 3, (1236, 600, 1280, 740)),
               ripples(6, 2, (1130, 1056, 1400, 1070)), at(1426, 1050, reeds()), at(1350, 660, reeds(), size=.7))
    land.keep_clear((1120, 480, 1370, 900), (1060, 900, 1470, 1080))
    land.inhabitant('road/canoe', 1256, 1076, 130, 'float', has_shadow=False)


def railway(land):
    land.paint(at(1440, 410, tunnel()), at(1940, 410, tunnel()), at(1410, 410, viaduct(560)),
               plants(('beech', 1390, 536, .56), ('bush', 1440, 534, .45), ('oak', 1990, 536, .56), ('bush', 1940, 534, .42)),
               blob([(1470, 670), (1560, 600), (1800, 584), (1960, 630), (1900, 700), (1620, 716)], fade('#f9e488', '#efc95e')),
               dashes('M1570 622Q1760 592 1900 626M1530 656Q1740 622 1920 654M1560 690Q1740 658 1880 682', '#dcae4488', 5, 26, 14),
               at(1790, 640, hay_bale(), size=.55), at(1880, 666, hay_bale(), size=.65),
               lay_by(1810, 1000), lay_by(2550, 1016), at(1630, 1020, cone()), at(1996, 1010, cone()))
    land.keep_clear((1460, 570, 1980, 760), (1590, 860, 2040, 1080), (2380, 860, 2740, 1080))
    land.inhabitant(land.drawing('train', 300, 104, train()), 1690, 406, (300, 104), 'ride', has_shadow=False)
    land.confine(1410, 230, 560, 190)
    land.inhabitant('road/tractor', 1626, 690, 140, 'rumble', mirrored=True)
    land.inhabitant('road/truck', 1810, 1008, 146, 'rumble')
    land.inhabitant('road/ambulance', 2550, 1020, 132, 'rumble')


def harbour(land):
    def water(more, fill):
        return path(f'M{2240 - more} 520C{2200 - more} 560 {2090 - more} 570 {2100 - more} 640S2260 {720 + more} 2500 {730 + more}S{2800 + more} {720 + more} {2850 + more} 630S{2900 + more} 540 {2880 + more} 520Z', fill)

    land.paint(water(16, '#f3e2ae'), box(2240, 514, 640, 12, '#6cc6f1'), water(0, fade('#6cc6f1', '#3fa9e6')),
               ripples(7, 14, (2280, 450, 2780, 700)),
               at(2850, 536, rock(), size=1.9), at(2850, 484, lighthouse(), size=.9),
               each(range(2120, 2400, 52), lambda x: box(x, 610, 14, 46, dark(WOOD), 5)), box(2030, 584, 380, 42, soft('#dfb183'), 8),
               at(2230, 604, crane()),
               at(2090, 612, container(RED), size=.85), at(2162, 612, container(BLUE), size=.85),
               at(2124, 576, container(YELLOW), size=.85))
    land.keep_clear((2000, 500, 2930, 790))
    land.inhabitant('road/ship', 2560, 500, 200, 'float', has_shadow=False)
    land.confine(2420, 220, 280, 262)
    land.paint(line('M2456 484' + 'q13 8 26 0' * 8, '#ffffffcc', 6))
    land.inhabitant('things/boat', 2720, 670, 130, 'float', has_shadow=False)


def airfield(land):
    land.paint(box(2960, 590, 700, 100, '#f3ece0', 44), box(2970, 598, 700, 84, light(ASPHALT, .25), 38),
               line('M3250 670V760', light(ASPHALT, .25), 100), at(3470, 590, control_tower()), at(3250, 604, terminal()),
               at(2970, 570, windsock(), size=.8), box(2980, 950, 700, 84, '#f3ece0', 14), box(2988, 957, 700, 70, ASPHALT, 10),
               dashes('M3090 992H3600', '#fff', 6, 40, 34),
               line('M3006 970h44M3006 985h44M3006 1000h44M3006 1015h44', '#fff', 7))
    land.keep_clear((2930, 500, 3600, 740), (2950, 700, 3500, 1080), (3500, 900, 3600, 1080))
    land.inhabitant('road/helicopter', 3490, 670, 150, 'rumble')
    land.inhabitant(land.drawing('plane', 230, 130, plane()), 3190, 1004, (230, 130), 'rumble')
    land.inhabitant('road/jet', 3090, 330, 130, 'hover', has_shadow=False)
    land.inhabitant(land.drawing('balloon', 130, 190, balloon()), 2720, 310, (130, 190), 'hover', has_shadow=False)


def landscape():
    land = Landscape('OnTheRoad', STOPS)
    far_country(land)
    for part in (town, river, harbour, railway, airfield):
        part(land)
    land.paint(road(land.way((-60, 860))), at(1260, 850, bridge()))
    foreground(land, 5, 0, 1000)
    foreground(land, 9, 2060, 2320)
    foreground(land, 11, 2790, 2920)
    return land


def backdrop():
    ground = (rolling((-370, -390, -350, -356, -384, -366), '#c9e9cf', 1920, 0) + box(0, -320, 1920, 320, fade('#bfe892', '#8fd376'))
              + box(0, -296, 1920, 72, '#f6f0e6') + box(0, -288, 1920, 56, '#c2c6d9') + dashes('M20 -260H1920', '#fffaf0', 5, 36, 40))
    left = (place('cloud', 260, -760, .6) + at(56, -298, town_house('#ffd98a', '#e2705c', 2), size=.85)
            + at(185, -298, town_house('#ffb0a8', '#7a6bc4', 1, RED, 'things/teddy'), size=.85) + plants(('bush', 290, -302, .4))
            + shadow(150, -246, 56) + picture('things/car', 150, -246, 104, mirrored=True)
            + plants(('daisy', 260, -110, .8), ('tuft', 330, -50, .8)))
    right = at(-190, -660, balloon(), size=.8) + plants(('oak', -60, -300, 1.05)) + at(-270, -298, traffic_light(), size=.85)
    return fade('#a5d8f8', '#d6effa', '#f6f8ea', '#f6f8ea'), ground, left, right


def card():
    return (box(0, 0, 512, 512, fade('#6fc2f7', '#dff5fb', '#dff5fb')) + skyline(2, 0, 512, 350) + place('cloud', 100, 70, .42)
            + at(436, 96, balloon(), size=.66) + box(0, 336, 512, 176, fade('#b6e67f', '#5cb85c'))
            + at(46, 350, town_house('#ffd98a', '#e2705c', 2), size=.6) + at(470, 352, traffic_light(), size=.75)
            + box(0, 372, 512, 120, '#f3ece0') + box(0, 382, 512, 100, ASPHALT) + dashes('M14 432H512', '#fff6d6', 7, 32, 32))
