#!/usr/bin/python3
"""Draws the start screen's landscape and the word mark: assets/pictures/start/*.

The landscape is 2560 x 1600; a 1920 x 1080 screen shows the inner part of it. The word mark's letters
are parts of a rig.
"""
import math

from fontTools.pens.areaPen import AreaPen
from fontTools.pens.boundsPen import BoundsPen
from fontTools.pens.recordingPen import DecomposingRecordingPen
from fontTools.pens.svgPathPen import SVGPathPen
from fontTools.pens.transformPen import TransformPen
from fontTools.ttLib import TTFont

from scenery import bush, flower, grass, hill, pine, place, scatter, shape, tree
from svg import ellipse, glow, group, line, linear, num, path, radial, save, save_rig, spot, stops

FONT = '/usr/share/fonts/truetype/andika/Andika-Bold.ttf'
SKY = linear('sky', (0, '#63bdf4'), (.3, '#93d8fa'), (.55, '#cdeffc'), (.7, '#fff3d8'))


def layer(name, width, height, body, defs=''):
    save('start/' + name, (0, 0, width, height), body, defs)


def weather():
    # Behind the loading pictures. The same all the way across, so it is drawn narrow and stretched.
    save('start/sky', (0, 0, 16, 1600), '<rect width="16" height="1600" fill="url(#sky)"/>', SKY, is_smooth=True)
    rays = ''
    for i in range(14):
        wide, reach = .13 if i % 2 else .07, 590
        angle = i * math.pi / 7
        a, b = ((math.sin(angle + side * wide) * reach, -math.cos(angle + side * wide) * reach) for side in (-1, 1))
        rays += f'M600 600L{num(600 + a[0])} {num(600 + a[1])}A{reach} {reach} 0 0 1 {num(600 + b[0])} {num(600 + b[1])}Z'
    layer('sun-rays', 1200, 1200, path(rays, 'url(#ray)'),
          radial('ray', (.15, '#fff6c4', .75), (.55, '#fff6c4', .3), (1, '#fff6c4', 0), cx=600, cy=600, r=590, extra=' gradientUnits="userSpaceOnUse"'))
    layer('sun', 500, 500,
          spot('halo', 250, 250, 250, 250) + ellipse(250, 250, 124, 124, 'url(#disc)') + ellipse(250, 250, 104, 104, '#fff', opacity=.13)
          + ellipse(212, 240, 11, 14, '#8a4b16') + ellipse(288, 240, 11, 14, '#8a4b16') + ellipse(208, 235, 4, 4, '#fff') + ellipse(284, 235, 4, 4, '#fff')
          + line('M222 272Q250 304 278 272', '#8a4b16', 9) + spot('blush', 186, 272, 25, 17) + spot('blush', 314, 272, 25, 17),
          glow('halo', '#fff0a8', .95) + glow('blush', '#ff7a4d', .6) + radial('disc', (0, '#fff0a0'), (.65, '#ffd84d'), (1, '#ffbf2e'), cx=.4, cy=.34, r=.72))
    clouds = (('cloud1', 460, 230, 'M74 208C14 208 4 128 64 116C60 62 122 34 164 58C188 -6 300 -4 318 66C370 50 410 88 398 128C458 136 452 208 394 208Z', 'M158 100C164 66 208 54 236 78M306 126C312 104 338 96 358 108'),
              ('cloud2', 420, 170, 'M60 154C8 154 4 92 56 86C60 44 110 32 142 54C170 8 246 16 262 62C300 42 344 62 344 96C408 92 414 154 362 154Z', 'M128 88C134 68 158 62 178 74M262 104C268 84 296 80 312 92'),
              ('cloud3', 300, 150, 'M50 136C4 136 2 82 46 76C46 36 92 22 122 44C150 4 214 18 220 66C272 58 288 136 240 136Z', 'M108 78C114 58 142 52 160 66'))
    for name, width, height, outline, folds in clouds:
        layer(name, width, height, path(outline, 'url(#puff)') + line(folds, '#cfe8fa', 8, opacity=.65), linear('puff', (.45, '#fff'), (1, '#cfe8fa')))


def landscape():
    """All that stands still, as one opaque picture: that is many times cheaper to draw than layers."""
    defs = SKY
    far = hill([(0, 190), (260, 60), (520, 170), (840, 30), (1160, 160), (1500, 90), (1860, 180), (2200, 50), (2560, 150)], 480, 'url(#far)')
    far += hill([(0, 270), (380, 180), (760, 260), (1180, 190), (1600, 270), (2080, 170), (2560, 260)], 480, 'url(#blue)')
    far += ''.join(place('farPine', x, y, size) for x, y, size in ((330, 192, .3), (368, 190, .36), (1150, 196, .3), (2030, 180, .34), (2070, 176, .42), (2112, 178, .3)))
    defs += linear('far', (0, '#9ccff0'), (1, '#d4eef2')) + linear('blue', (0, '#8fd4c4'), (1, '#b9e6b6')) + pine('farPine', '#7cc9a8', '#4f9f8c', '#6f8f82')
    near = hill([(0, 290), (380, 250), (800, 170), (1240, 270), (1700, 290), (2120, 170), (2560, 260)], 620, 'url(#hill)')
    near += ''.join(place(name, x, y, size) for name, x, y, size in (
        ('pine', 250, 270, .5), ('pine', 310, 264, .64), ('pine', 372, 260, .48), ('tree', 540, 226, .62), ('bush', 1010, 216, .42), ('old', 1130, 250, .52), ('tree', 1260, 280, .64),
        ('pine', 1760, 288, .5), ('pine', 1820, 276, .62), ('old', 2150, 180, .74), ('tree', 2290, 198, .6), ('pine', 2420, 232, .62)))
    defs += linear('hill', (0, '#b9e58a'), (.6, '#86cc72')) + tree('tree', '#c0ea78', '#7fca5a', '#4fa553') + tree('old', '#ffd98a', '#f9b14c', '#e58b36') + pine('pine', '#6cc785', '#338f68') + bush('bush', '#93d568', '#56ad58')
    land = hill([(0, 110), (420, 50), (900, 120), (1380, 80), (1880, 120), (2560, 40)], 560, 'url(#meadow)')
    land += hill([(0, 330), (380, 270), (860, 350), (1420, 300), (2000, 350), (2560, 260)], 560, 'url(#front)')
    land += place('nearBush', 180, 110, .9) + place('nearBush', 2240, 96, 1) + place('nearBush', 2400, 92, .7)
    land += scatter(5, 34, (60, 130, 2500, 320), .55, .95, ('red', 'white', 'lilac', 'grass', 'grass')) + scatter(9, 20, (40, 370, 2520, 540), 1, 1.4, ('white', 'red', 'lilac', 'grass'))
    defs += (linear('meadow', (0, '#a4dc74'), (.6, '#6fc264')) + linear('front', (0, '#84cf5f'), (1, '#3f9f55')) + bush('nearBush', '#8ad45f', '#45a052')
             + flower('red', '#ff6b7d') + flower('white', '#fff', '#ffc23d', 7) + flower('lilac', '#b18bf5', '#fff1a6') + grass('grass', '#46a552'))
    rows = ''.join(f'<g transform="translate(0 {top})">{row}</g>' for top, row in ((690, far), (745, near), (1060, land)))
    layer('land', 2560, 1600, '<rect width="2560" height="1600" fill="url(#sky)"/>' + rows, defs)


def mill():
    """A windmill on the near hills; its sails are a picture of their own that turns about its middle."""
    layer('windmill', 200, 290,
          ellipse(100, 276, 84, 11, '#1f4d35', opacity=.18) + path('M66 92H134L158 274Q100 286 42 274Z', 'url(#wall)') + path('M58 96C58 50 78 26 100 26S142 50 142 96Q100 108 58 96Z', 'url(#roof)')
          + path('M82 278V240A18 18 0 0 1 118 240V278Z', '#9a6547') + ellipse(100, 160, 13, 15, '#7fb7d9') + line('M52 206Q100 218 148 206', '#e2c9ae', 6),
          linear('wall', (0, '#fffaf0'), (1, '#ecd9c4')) + linear('roof', (0, '#ff8a70'), (1, '#e2574c')))
    sail = '<path d="M-5 0V-132H5V0Z" fill="#a9755a"/><path d="M5 -34H34Q40 -34 40 -40V-122Q40 -130 32 -130H5Z" fill="url(#cloth)"/><path d="M8 -62H38M8 -94H38" stroke="#e6c79c" stroke-width="4"/>'
    layer('windmill-sails', 280, 280, '<g transform="translate(140 140)">' + ''.join(f'<g transform="rotate({turn})">{sail}</g>' for turn in (20, 110, 200, 290)) + ellipse(0, 0, 13, 13, '#8a5a3c') + ellipse(-3, -3, 5, 5, '#c99470') + '</g>',
          linear('cloth', (0, '#fff'), (1, '#ffe9c9')))


def without_holes(glyph, glyphs, pen):
    """Draws only the contours that run the way the largest one does."""
    record = DecomposingRecordingPen(glyphs)
    glyph.draw(record)
    contours, current = [], []
    for step in record.value:
        current.append(step)
        if step[0] == 'closePath':
            area = AreaPen()
            for name, points in current:
                getattr(area, name)(*points)
            contours.append((area.value, current))
            current = []
    largest = max((area for area, _ in contours), key=abs)
    for area, steps in contours:
        if area * largest > 0:
            for name, points in steps:
                getattr(pen, name)(*points)


def word_mark():
    """Kelvaro in round, bright letters that stand a little unevenly, each a part of its own."""
    font = TTFont(FONT)
    glyphs, names = font.getGlyphSet(), font.getBestCmap()
    colours = (('#ff8fa0', '#f2486a'), ('#ffc066', '#f98a1f'), ('#ffe26b', '#f9b90f'), ('#95e07c', '#3fae58'), ('#7fd4fb', '#2593dc'), ('#c3a2ff', '#8253dd'), ('#ffa3cf', '#e9559b'))
    lean = (-5, 4, -3, 5, -4, 4, -5)
    rise = (0, 10, -6, 8, -4, 10, 0)
    gaps = (36, 54, 42, 34, 46, 54, 0)
    size, base, x = 330 / font['head'].unitsPerEm, 330, 62
    defs, body, parts = '', '', []
    for i, letter in enumerate('Kelvaro'):
        glyph = glyphs[names[ord(letter)]]
        bounds = BoundsPen(glyphs)
        glyph.draw(bounds)
        left, _, right, top = bounds.bounds
        pen = SVGPathPen(glyphs, ntos=num)
        glyph.draw(TransformPen(pen, (size, 0, 0, -size, -(left + right) / 2 * size, 0)))
        half = (right - left) / 2 * size
        x += half
        light, deep = colours[i]
        name = f'{letter.lower()}{i + 1}'
        paper = SVGPathPen(glyphs, ntos=num)
        without_holes(glyph, glyphs, TransformPen(paper, (size, 0, 0, -size, -(left + right) / 2 * size, 0)))
        defs += f'<path id="{name}Shape" d="{pen.getCommands()}" stroke-linejoin="round"/><path id="{name}Paper" d="{paper.getCommands()}" stroke-linejoin="round"/>'
        defs += f'<linearGradient id="{name}Face" gradientUnits="userSpaceOnUse" x1="0" y1="{num(-top * size)}" x2="0" y2="6">{stops((0, light), (1, deep))}</linearGradient>'

        def copy(colour, width, dy=0, more='', of='Shape'):
            moved = f' y="{dy}"' if dy else ''
            return f'<use xlink:href="#{name}{of}"{moved} fill="{colour}" stroke="{colour}" stroke-width="{width}"{more}/>'
        letters = (copy('#2b2a6b', 48, 16, ' opacity=".22"', 'Paper') + copy('#fff', 46, of='Paper') + copy(deep, 17, 6) + copy(f'url(#{name}Face)', 16)
                   + f'<use xlink:href="#{name}Shape" y="-4" fill="#fff" stroke="#fff" stroke-width="6" opacity=".22"/>')
        y = base + rise[i]
        body += group(name, f'<g transform="translate({num(x)} {y})rotate({lean[i]})">{letters}</g>')
        parts.append((name, (x, y + 8), '', True))
        x += half + gaps[i]
    width = math.ceil(x + 62)
    save('start/logo', (0, 0, width, 400), body, defs, 'Letters and the points they stand on: logo.rig.json')
    save_rig('start/logo', width, 400, base, parts)


def gate():
    """The gate between two courses: an arch of leaves on stone posts, and its left door."""
    defs = (linear('stone', (0, '#fff3dc'), (1, '#e3c9a2'), x2=1, y2=0) + radial('leaves', (0, '#8fdc6a'), (1, '#3fa55a'), cx=.38, cy=.28, r=.8)
            + bush('bush', '#7fd268', '#3f9f55') + flower('pink', '#ff8fb8') + flower('white', '#fff'))
    body = ellipse(180, 572, 176, 16, '#1f4d35', opacity=.2)
    for x in (8, 296):
        body += f'<rect x="{x}" y="206" width="56" height="366" rx="14" fill="url(#stone)"/>'
        for row, y in enumerate(range(262, 560, 52)):
            body += line(f'M{x + 6} {y}h44M{x + (20 if row % 2 else 36)} {y}v-20', '#c9a97c', 4, opacity=.55)
    along = [(180 - 140 * math.cos(math.pi * i / 10), 196 - 146 * math.sin(math.pi * i / 10)) for i in range(11)]
    body += ''.join(ellipse(x, y + 5, 39, 39, '#2f8748') for x, y in along)
    body += ''.join(ellipse(x, y, 37, 37, 'url(#leaves)') for x, y in along[::2] + along[1::2])
    for i, (x, y) in enumerate(along):
        x, y, petal = x + (8, -8)[i % 2], y + (-6, 8)[i % 2], ('#ff8fb8', '#fff', '#ff6b6b')[i % 3]
        body += ''.join(ellipse(x + 10 * math.sin(k * math.tau / 5), y - 10 * math.cos(k * math.tau / 5), 7.5, 7.5, petal) for k in range(5))
        body += ellipse(x, y, 6, 6, '#ffd54f')
    body += (place('bush', 44, 572, .38) + place('bush', 316, 572, .38, mirrored=True)
             + place('pink', 26, 580, .9) + place('white', 334, 580, .9))
    layer('gate-arch', 360, 590, body, defs)

    planks = ''.join(f'<rect x="{2 + 39 * i}" y="{top}" width="37" height="{396 - top}" rx="17" fill="url(#wood)"/>'
                     + line(f'M{16 + 39 * i} {top + 26}v44M{26 + 39 * i} 190v70', '#9c5f2c', 3, opacity=.3) for i, top in enumerate((70, 28, 4)))
    rails = ''.join(f'<rect y="{y}" width="120" height="30" rx="8" fill="#a8652f"/>'
                    + ''.join(ellipse(20 + 39 * i, y + 15, 5, 5, '#ffe0a3') for i in range(3)) for y in (116, 316))
    layer('gate-door', 120, 400, '<rect x="10" y="90" width="110" height="290" fill="#7d4a22"/>' + planks + rails,
          linear('wood', (0, '#f0b36a'), (1, '#cf8843')))


if __name__ == '__main__':
    weather()
    landscape()
    mill()
    word_mark()
    gate()
