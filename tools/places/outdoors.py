"""What several places have under the open sky. Things stand on their origin unless they take a place."""
import math
import random

import scenery
from places.paint import across, arch, at, ball, barrel, blob, box, curve, dark, dashes, define, disc, each, fade, light, mix, rounded, shadow, shine, soft
from places.stage import HEIGHT, WIDTH
from scenery import hill, place
from svg import ellipse, line, num, path

WOOD, HAY, CREAM, GLASS = '#b9794a', '#f7cd5c', '#fff6e3', '#a9dcf5'
BRIGHT = ('#ff6b7d', '#ffc93c', '#4fb8f0', '#7fd065', '#b18bf5')
FLOWERS = ('poppy', 'daisy', 'violet', 'buttercup')

for _name, _draw, *_colours in (
        ('oak', scenery.tree, '#c0ea78', '#7fca5a', '#4fa553'), ('beech', scenery.tree, '#8fdc86', '#4fb468', '#2f8a5e'),
        ('maple', scenery.tree, '#ffd98a', '#f9b14c', '#e58b36'), ('blossom', scenery.tree, '#ffe6ee', '#ffb7d0', '#ef8bb4'),
        ('farTree', scenery.tree, '#b4e3ae', '#8bcf9c', '#6fbb98', '#8fae98'),
        ('fir', scenery.pine, '#5fc283', '#27825f'), ('farFir', scenery.pine, '#8fd3b4', '#62b0a0', '#7aa398'),
        ('bush', scenery.bush, '#93d568', '#4fa856'), ('hedge', scenery.bush, '#56b562', '#2a8552'),
        ('poppy', scenery.flower, '#ff6b7d'), ('daisy', scenery.flower, '#fff', '#ffc23d', 7),
        ('violet', scenery.flower, '#b18bf5', '#fff1a6'), ('buttercup', scenery.flower, '#ffd84d', '#f9902f'),
        ('tuft', scenery.grass, '#55ad55'), ('paleTuft', scenery.grass, '#b4e582'), ('cloud', scenery.cloud)):
    define(_name, _draw(_name, *_colours))


def plants(*spots):
    """Each is (name, x, y, size)."""
    return each(spots, place)


def sky(*colours):
    return box(0, 0, WIDTH, 560, fade(*colours)) + box(0, 558, WIDTH, HEIGHT - 558, colours[-1])


def sun(x, y):
    return (shine(x, y, 230, '#fffdf0') + disc(x, y, 104, '#fffbd055') + disc(x, y, 84, '#fff6b899')
            + disc(x, y, 66, fade('#fff2a0', '#ffd23f')))


def clouds(land, *spots):
    """Each is (x, y, width); they drift 70 to each side, in front of all that is painted. Keep them below the white buttons."""
    for number, (x, y, width) in enumerate(spots):
        land.ornament(f'start/cloud{number % 3 + 1}', x, y, width, width // 2, 'drift')


def birds(land, x, y):
    """Three of them, far off."""
    flock = each(((-50, 12, 1), (6, -14, .8), (52, 16, .65)),
                 lambda a, b, size: at(a, b, line('M-22 -4Q-9 -12 0 3Q9 -12 22 -4', '#fff', 5), size=size))
    land.ornament(land.drawing('birds', 160, 60, flock), x, y, 160, 60, 'hover')


def smoke(land, x, y):
    puff = land.drawing('smoke', 56, 44, each(((-11, 6, 15), (3, -4, 17), (14, 8, 13)), lambda a, b, r: disc(a, b, r, '#fff')))
    for _ in range(3):
        land.ornament(puff, x, y, 56, 44, 'rise')


def rolling(heights, fill, width=WIDTH, bottom=HEIGHT):
    """Land from edge to edge whose top goes through the heights, evenly spread."""
    return hill([(width * i / (len(heights) - 1), y) for i, y in enumerate(heights)], bottom, fill)


def strew(seed, count, area, draw, is_free=lambda x, y: True):
    """Calls draw(x, y, chance) for spots spread over the area (x0, y0, x1, y1), the far ones first."""
    chance = random.Random(seed)
    x0, y0, x1, y1 = area
    spots = [(x0 + (x1 - x0) * (i + chance.uniform(.2, .8)) / count, chance.uniform(y0, y1)) for i in range(count)]
    return ''.join(draw(x, y, chance) for x, y in sorted(spots, key=lambda spot: spot[1]) if is_free(x, y))


def meadow(land, seed, area):
    """Sunny patches, grass and clumps of flowers, larger where they are nearer."""
    def size(y):
        return .3 + (y - 480) / 600 * .5

    def patch(x, y, chance):
        return ellipse(x, y, chance.uniform(70, 170), chance.uniform(12, 24), chance.choice(('#f4ffb022', '#2f8a4a14')))

    def tuft(x, y, chance):
        return place(chance.choice(('tuft', 'tuft', 'paleTuft')), x, y, size(y) * .8, mirrored=chance.random() < .5)

    def clump(x, y, chance):
        kind = chance.choice(FLOWERS)
        return each(((-32, 3, .72), (30, 5, .62), (0, 0, 1.1))[chance.randrange(2):],
                    lambda dx, dy, share: place(kind, x + dx * size(y), y + dy, size(y) * share))

    count = (area[2] - area[0]) / 100
    land.paint(strew(seed, round(count * 1.4), area, patch))
    land.sow(lambda is_free: strew(seed + 1, round(count * 6), area, tuft, is_free)
             + strew(seed + 2, round(count * 2), area, clump, is_free))


def foreground(land, seed, x0, x1):
    """Dark leaves and tall flowers along the lower edge, which set all else back."""
    def leaves(x, y, chance):
        return place('hedge', x, y, chance.uniform(.7, 1.05), mirrored=chance.random() < .5)

    def flower(x, y, chance):
        return place(chance.choice(FLOWERS), x, y, chance.uniform(.8, 1.1), turn=chance.uniform(-12, 12))

    count = round((x1 - x0) / 140)
    land.paint(strew(seed, count, (x0, 1105, x1, 1130), leaves))
    land.sow(lambda is_free: strew(seed + 1, count, (x0, 1082, x1, 1104), flower, lambda x, y: is_free(x, y - 45)))


def footpath(points, colour='#fbe0a6'):
    """A sandy path that ends in a round place."""
    d, (x, y) = curve(points), points[-1]
    chance = random.Random(3)

    def layer(fill, more, drop=0):
        return at(0, drop, line(d, fill, 92 + 2 * more), ellipse(x, y + 6, 165 + more, 74 + more, fill))

    pebbles = each(points[1::2],
                   lambda a, b: ellipse(a + chance.uniform(-20, 20), b + chance.choice((-27, 29)), chance.uniform(5, 10), 4,
                                        mix(colour, '#c98a4b', .35)))
    return (layer('#26304a1c', 8, 8) + layer(mix(colour, '#c98a4b', .45), 5, 3) + layer(colour, 0) + line(d, light(colour, .35), 44)
            + pebbles)


def fence(points, colour=CREAM, height=62):
    """Two rails over a post at each point."""
    def rail(share):
        return line('M' + 'L'.join(f'{num(x)} {num(y - height * share)}' for x, y in points), dark(colour, .1), height * .14)

    return (rail(.7) + rail(.32)
            + each(points,
                   lambda x, y: shadow(x, y, height * .3) + box(x - height * .11, y - height, height * .22, height, soft(colour), 6)))


def bunting(x0, y0, x1, y1, sag=40):
    def point(share):
        return x0 + (x1 - x0) * share, y0 + (y1 - y0) * share + 4 * sag * share * (1 - share)

    def flag(i):
        (a, b), (c, d) = point((i + .15) / count), point((i + .85) / count)
        return rounded(f'M{num(a)} {num(b + 2)}L{num(c)} {num(d + 2)}L{num((a + c) / 2)} {num((b + d) / 2 + 28)}Z',
                       BRIGHT[i % len(BRIGHT)], 2)

    count = round(math.dist((x0, y0), (x1, y1)) / 38)
    return line(curve([point(i / 6) for i in range(7)]), CREAM, 3) + each(range(count), flag)


def window(x, y, width, height, frame=CREAM, glass=GLASS):
    """With a cross and a sill; (x, y) is its middle."""
    left, top = x - width / 2, y - height / 2
    return (box(left - 5, top - 5, width + 10, height + 10, frame, 8) + box(left, top, width, height, fade(light(glass, .45), glass), 5)
            + line(f'M{num(x)} {num(top)}v{height}M{num(left)} {num(y)}h{width}', frame, 4)
            + box(left - 9, top + height + 2, width + 18, 7, dark(frame, .12), 4))


def door(x, width, height, colour):
    return (arch(x, 0, width + 12, height + 6, CREAM) + arch(x, 0, width, height, soft(colour))
            + disc(x, -height * .68, width * .17, light(GLASS)) + disc(x + width * .28, -height * .36, width * .07, '#ffe07a'))


def cottage(wall, roof, door_colour='#4f9fd8'):
    """240 wide and 230 high; the chimney ends at (66, -222)."""
    return (shadow(0, 0, 160) + box(50, -218, 32, 70, soft('#d9805f')) + box(45, -226, 42, 13, '#b9644c', 4)
            + box(-100, -125, 200, 125, soft(wall), 5) + box(-100, -125, 200, 26, '#4a245622')
            + rounded('M-116 -118L-78 -194H78L116 -118Z', soft(roof), 8)
            + dashes('M-84 -172H88M-94 -150H98M-104 -128H108', dark(roof, .14), 4, 18, 12)
            + door(0, 42, 76, door_colour) + window(-62, -58, 34, 38) + window(62, -58, 34, 38))


def windmill(land, x, y, size):
    land.paint(at(x, y, shadow(0, 0, 90), path('M-34 -184H34L58 -2Q0 10 -58 -2Z', barrel('#fbeedb')),
                  path('M-42 -180C-42 -226 -22 -250 0 -250S42 -226 42 -180Q0 -168 -42 -180Z', ball('#ee6a58')),
                  arch(0, 3, 36, 56, '#9a6547'), disc(0, -112, 14, '#7fb7d9'), line('M-48 -72Q0 -60 48 -72', '#e2c9ae', 6), size=size))
    land.ornament('start/windmill-sails', x, y - 196 * size, round(280 * size), round(280 * size), 'turn')


def hay_bale():
    return (shadow(6, 0, 66) + box(-20, -76, 76, 76, soft('#e9b447'), 32) + disc(-14, -38, 38, ball(HAY))
            + line('M-14 -38a5 5 0 0 1 10 0a12 12 0 0 1 -24 0a19 19 0 0 1 38 0a24 24 0 0 1 -24 26', '#d59a36', 4))


def rock():
    return (shadow(0, 0, 56) + blob([(-40, -2), (-32, -30), (4, -42), (36, -22), (40, 0), (0, 5)], ball('#b9bfcc'))
            + ellipse(42, -4, 18, 12, ball('#cdd2dc')))


def ripples(seed, count, area):
    return strew(seed, count, area, lambda x, y, chance: line(f'M{num(x - 22)} {num(y)}q11 7 22 0q11 7 22 0', '#ffffff88', 4))


def reeds():
    def reed(x, height):
        return (line(f'M{x * .4} 0Q{x * .6} {-height * .5} {x} {-height}', '#3f9a55', 4)
                + box(x - 5.5, -height - 6, 11, 32, barrel('#9a6240'), 6))

    return each(((-22, 82), (2, 108), (24, 74)), reed) + place('tuft', 0, 2, 1.3)


def toadstool():
    return (shadow(0, 0, 30) + path('M-8 -26H8L11 0Q0 5 -11 0Z', barrel('#fbeedb'))
            + path('M-30 -24C-30 -62 30 -62 30 -24Q0 -16 -30 -24Z', ball('#f2544f'))
            + each(((-14, -34, 5), (3, -44, 4.5), (16, -31, 4)), lambda x, y, r: disc(x, y, r, '#fff')))


def crown(lumps, colour):
    """Leaves in round lumps (x, y, r), each lit from above."""
    def leaves(x, y, r):
        def leaf(across_by, down_by, turn, tone):
            return at(x + across_by * r, y + down_by * r, path('M-9 0Q0 -9 10 0Q0 9 -9 0Z', tone), turn=turn)

        pale, deep = light(colour, .45), mix(colour, '#1c7a58', .4)
        marks = each(((-.5, -.36, 40, pale), (-.26, -.56, 70, pale), (.4, -.3, -50, pale), (.1, .22, -60, deep), (-.44, .3, 50, deep)),
                     leaf)
        return disc(x, y, r, fade(mix(colour, '#e8f78a', .5), colour, deep)) + marks

    return each(lumps, lambda x, y, r: disc(x, y + 14, r - 3, mix(colour, '#1c6a58', .6))) + each(lumps, leaves)


def trunk(width, height):
    half = width / 2
    foot, waist, top, knee = (num(value) for value in (half * 1.6, half * .8, half * .85, height * .15))
    d = f'M-{foot} 2Q-{waist} -{knee} -{top} -{height}H{top}Q{waist} -{knee} {foot} 2Q0 {num(half * .4)} -{foot} 2Z'
    return shadow(0, 0, width * 1.1 + 40, 16) + path(d, across('#b07a4e', '#9a6540', '#7c4d36'))
