#!/usr/bin/python3
"""Draws the calendar's landscape: an upright map on which 24 days wind up a snowy hill to a Christmas tree."""
import math

from places.outdoors import BRIGHT, cottage, strew
from places.paint import at, box, curve, disc, each, fade, picture, shadow, shine, star, write
from places.stage import FILLS_PARENT, PARTS, save_template, still
from scenery import hill
from svg import line, path

WIDTH, HEIGHT = 1920, 3000
COLUMNS, ROWS = (420, 780, 1140, 1500), [HEIGHT - 170 - 400 * row for row in range(6)]
STOPS = [(x, y + (18 if i % 2 else -18)) for row, y in enumerate(ROWS) for i, x in enumerate(COLUMNS[::-1] if row % 2 else COLUMNS)]
STEPS = 8  # points of the path from one stop to the next


def way():
    """At the end of a row it swings out, and up to the next."""
    points = []
    for (x0, y0), (x1, y1) in zip(STOPS, STOPS[1:]):
        swing = math.copysign(190, x0 - WIDTH / 2) if x0 == x1 else 0
        for step in range(STEPS):
            turn = math.pi * step / STEPS
            points.append((x0 + (x1 - x0) * step / STEPS + swing * math.sin(turn), y0 + (y1 - y0) * (1 - math.cos(turn)) / 2))
    return points + [STOPS[-1]]


def fir(x, y, size):
    caps = path('M0 -176L-30 -122Q-14 -112 0 -124Q14 -112 30 -122Z', '#fff')
    tiers = each(((0, 74), (-44, 58), (-88, 42)), lambda up, half: path(f'M0 {up - 90}L{half} {up - 14}Q0 {up + 2} {-half} {up - 14}Z', fade('#4fb08a', '#27795f'))
                 + line(f'M{6 - half} {up - 15}Q0 {up} {half - 6} {up - 15}', '#fff', 10))
    return at(x, y, shadow(0, 4, 70), box(-9, -16, 18, 22, '#7d5238'), tiers, caps, size=size)


def lights(x0, x1, y):
    sag = [(x0 + (x1 - x0) * i / 6, y - 120 + 44 * math.sin(math.pi * i / 6)) for i in range(7)]
    return (each((x0, x1), lambda x: line(f'M{x} {y}v-124', '#a9713f', 9)) + line(curve(sag), '#5a5f8f', 3)
            + each(zip(sag[1:-1], BRIGHT), lambda point, colour: disc(point[0], point[1] + 9, 10, colour)))


def land():
    shapes = [box(0, 0, WIDTH, 760, fade('#3b3f9e', '#7f8fe0', '#ffd9e0')), strew(4, 70, (0, 10, WIDTH, 440), lambda x, y, chance: star(x, y, chance.uniform(5, 12), '#fff6c9')),
              picture('weather/moon', 1560, 370, 150), hill([(0, 560), (300, 470), (700, 570), (1300, 560), (1650, 480), (WIDTH, 560)], 800, fade('#c9d3fa', '#e9eeff'))]
    for row, y in reversed(list(enumerate(ROWS))):
        top = y - 215
        shapes.append(hill([(x, top + 26 * math.sin(x / 310 + row * 2)) for x in range(0, WIDTH + 1, 240)], min(y + 260, HEIGHT), fade('#ffffff', '#e3eeff', '#c4d9f7')))
    road = curve([(-60, STOPS[0][1]), *way()])
    shapes += [line(road, '#9fbdea', 104), line(road, '#d3ecff', 92), line(road, '#eef9ff', 40), shine(960, 480, 330), shadow(960, 690, 190), picture('winter/christmas-tree', 960, 700, 440)]
    for row, y in enumerate(ROWS):
        free, turning = (150, 1830) if row % 2 == 0 else (1770, 90)
        shapes += [fir(turning, y + 90, .95), fir(600 if row % 2 else 1320, y - 130, .8), lights(1240, 1400, y - 105) if row % 2 else lights(520, 680, y - 105)]
        if row < 5:
            shapes.append(at(960, y - 105, cottage(('#fff0d2', '#ffd9d0', '#dff3d8')[row % 3], BRIGHT[row]), size=.62))
        if row == 0:
            shapes.append(fir(free, y - 90, 1.2))
    return write('landscapes/Winter/land', (0, 0, WIDTH, HEIGHT), ''.join(shapes))


def own(x, y):
    return [round(x), round(HEIGHT / 2 - y)]


def ornament(name, x, y, size, moves):
    return {'template': f'{PARTS}Ornament.json', 'name': name.split('/')[1], 'Box': {'position': own(x, y), 'size': [size, size]},
            'Image': {'picture': f'pictures/{name}.svg'}, 'Animator': {'startState': moves, 'startAt': y % 4}}


if __name__ == '__main__':
    friends = (('weather/snowman', 1830, 2560, 170), ('animals/penguin', 95, 2190, 140), ('animals/deer', 1820, 1770, 170), ('winter/sled', 100, 1400, 150),
               ('animals/hedgehog', 1820, 990, 130), ('weather/snowman', 190, 620, 190))
    save_template('landscapes/Winter', {
        'name': 'Landscape', 'Box': {'pivot': [0, 0.5], 'size': [WIDTH, HEIGHT]},
        'MapPath': {'points': [own(*point) for point in way()], 'stops': [i * STEPS for i in range(len(STOPS))]},
        'children': [still('land', land(), FILLS_PARENT), *(ornament(*friend, 'sway') for friend in friends)]})
