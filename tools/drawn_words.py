#!/usr/bin/python3
"""Draws the words for which the picture set has nothing that a beginner would name rightly."""
from places.animals import barn
from places.paint import at, box, fade, light, picture, soft, write
from places.seaside import RED, parasol as beach_parasol
from svg import ellipse, line, linear, path, save

VIEW = (0, 0, 128, 128)


def cup(colour, drink):
    return (line('M94 58C126 52 124 94 88 94', colour, 9) + path('M16 46H98C98 88 86 110 57 110S16 88 16 46Z', 'url(#side)')
            + ellipse(57, 46, 41, 12, '#fff') + ellipse(57, 47, 35, 8.5, drink))


def empty_cup():
    dots = ''.join(ellipse(x, y, 5, 5, '#fff') for x, y in ((32, 72), (57, 76), (82, 72), (44, 94), (70, 94)))
    save('things/cup', VIEW, f'<g transform="translate(0 -8)">{cup("#2f8fdb", "#c4dcef")}{dots}</g>', linear('side', (0, '#62bdf7'), (1, '#2f8fdb'), x2=1, y2=0))


def tea():
    steam = ''.join(line(f'M{x} 32c-8 -9 8 -15 0 -26', '#b9c6d6', 4.5) for x in (38, 57, 76))
    bag = line('M50 48Q42 54 42 76', '#8d6e63', 2) + path('M32 80l10 -7 10 7v19h-20z', '#5bb85d') + path('M37 94q-1 -12 10 -12q1 11 -10 12', '#e6f7d8')
    save('food/tea', VIEW, steam + ellipse(60, 111, 54, 11, '#b7c4d6') + ellipse(60, 108, 52, 9, '#e4ebf4') + cup('#c3cfdf', '#c46a1e') + bag,
         linear('side', (0, '#f4f7fb'), (1, '#c3cfdf'), x2=1, y2=0))


def sock():
    shape = 'M58 8H102V74C102 90 96 96 84 102L48 120C24 130 8 100 30 88L58 70Z'
    stripes = ''.join(f'<rect x="50" y="{y}" width="60" height="8" fill="#fff"/>' for y in (34, 52))
    patches = '<rect x="50" width="60" height="24" fill="#ffc53d"/>' + ellipse(104, 92, 22, 22, '#ffc53d') + ellipse(22, 110, 26, 28, '#ffc53d')
    save('things/sock', VIEW, path(shape, 'url(#wool)') + f'<g clip-path="url(#shape)">{stripes}{patches}</g>',
         linear('wool', (0, '#ff6f7d'), (1, '#e23d57')) + f'<clipPath id="shape"><path d="{shape}"/></clipPath>')


def land():
    ground = (path('M4 84H124C120 108 100 120 64 120S8 108 4 84Z', '#a9703f') + path('M50 80C64 44 106 44 122 82Z', '#5db552')
              + path('M4 86C8 60 44 56 70 70S124 72 124 86C124 102 4 102 4 86Z', soft('#86cc62')))
    write('kinds/land', VIEW, ground + picture('plants/tree', 40, 80, 66))


def farm():
    field = box(2, 90, 124, 34, soft('#86cc62'), 16)
    write('kinds/farm', VIEW, field + at(54, 102, barn(), size=.29) + picture('animals/cow', 100, 122, 50) + picture('animals/pig', 26, 122, 36))


def toys():
    blocks = ''.join(f'<rect x="{x}" y="{y}" width="24" height="24" rx="4" fill="{colour}"/>'
                     for x, y, colour in ((2, 98, '#3fa9f0'), (27, 98, '#ffc53d'), (12, 73, '#58c27d')))
    write('kinds/toys', VIEW, picture('things/teddy', 70, 98, 96) + blocks + picture('things/ball', 104, 122, 46))


def dice():
    write('home/dice', VIEW, picture('home/die', 86, 66, 72, turn=14) + picture('home/die', 44, 122, 78, turn=-8))


def wings():
    write('kinds/wings', VIEW, picture('kinds/wing', 33, 100, 64, mirrored=True) + picture('kinds/wing', 95, 100, 64))


def bridge():
    """Of stone, as the one that falls down in the song."""
    stone, edge = '#c2b8c9', '#8c8199'
    arches = [(22, 13, 78), (64, 19, 64), (106, 13, 78)]    # middle, half the width, and where the round begins
    openings = ''.join(f'M{x - r} 108V{y}a{r} {r} 0 0 1 {2 * r} 0V108Z' for x, r, y in arches)
    rims = ''.join(line(f'M{x - r} 104V{y}a{r} {r} 0 0 1 {2 * r} 0V104', edge, 4) for x, r, y in arches)
    bricks = line('M8 60h8M34 52h8M84 50h8M112 60h8M40 92h3M86 92h3M60 40h8', edge, 3)
    wall = line('M1 50Q64 18 127 50', light(stone, .5), 9) + line('M1 56Q64 24 127 56', edge, 3)
    river = (path('M0 100Q16 92 32 100T64 100T96 100T128 100V114Q128 124 118 124H10Q0 124 0 114Z', '#4fb0e8')
             + line('M14 112q8 -6 16 0t16 0M80 112q8 -6 16 0t16 0', '#fff', 4))
    write('road/bridge', VIEW, path(f'M1 50Q64 18 127 50V108H1Z{openings}', soft(stone), fill_rule='evenodd') + rims + bricks + wall + river)


def rainbow():
    """The set has only its left half."""
    bows = ''.join(line(f'M{64 - r} 98V90a{r} {r} 0 0 1 {2 * r} 0V98', colour, 7.6)
                   for r, colour in zip(range(58, 20, -7), ('#ff5117', '#ff8e00', '#f9d81e', '#97cc39', '#00bfea', '#8279ff')))
    clouds = ''.join(f'<g transform="translate({x} 100)">{ellipse(-13, 3, 12, 9, "#cfe3f5")}{ellipse(13, 3, 12, 9, "#cfe3f5")}{ellipse(0, -2, 15, 13, "#e4f0fb")}</g>'
                     for x in (25, 103))
    write('weather/rainbow', VIEW, bows + clouds)


def waves():
    """So deep that a shark fits into it."""
    def water(y, fill):
        return path(f'M6 {y}{"q14 -16 28 0t28 0" * 4}V140Q230 160 210 160H26Q6 160 6 140Z', fill)
    ripples = line('M40 132q9 -8 18 0t18 0M150 142q9 -8 18 0t18 0M170 62q9 -8 18 0t18 0', '#ffffff90', 4)
    write('sea/waves', (0, 0, 236, 164), water(26, light('#4fb0e8', .5)) + water(38, fade('#5cc0f2', '#2a86cf')) + ripples)


def parasol():
    """Without sand of its own: it stands on any beach."""
    write('challenges/things/parasol', VIEW, at(56, 118, beach_parasol(RED), size=.56))


if __name__ == '__main__':
    for draw in (empty_cup, tea, sock, land, farm, toys, dice, wings, bridge, rainbow, waves, parasol):
        draw()
