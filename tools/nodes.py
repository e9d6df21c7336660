#!/usr/bin/python3
"""Draws the glossy buttons of the maps, and a basket: assets/pictures/map/*.svg.

The ring is white with greys, so that a tint gives it any colour; a face lies on it in the same place.
"""
from svg import ellipse, line, linear, path, save

VIEW = (0, 0, 200, 200)


def ring():
    save('map/ring', VIEW, ellipse(100, 105, 93, 92, '#cfcadf') + ellipse(100, 97, 93, 92, 'url(#ring)'),
         linear('ring', (.4, '#fff'), (1, '#f0edf8')))


def face(name, light, main, edge):
    gloss = path('M46 72C52 42 76 28 100 28S148 42 154 72C138 62 120 58 100 58S62 62 46 72Z', 'url(#gloss)')
    save('map/face-' + name, VIEW, ellipse(100, 99, 79, 79, edge) + ellipse(100, 94, 77, 74, 'url(#face)') + gloss,
         linear('face', (0, light), (.75, main)) + linear('gloss', (0, '#fff', .7), (1, '#fff', .15)))


def basket():
    weave = ''.join(line(f'M{32 + i * 5} {58 + i * 24}H{168 - i * 5}', '#b9773a', 5, opacity=.55) for i in range(3))
    weave += ''.join(line(f'M{100 + i * 30} 40L{100 + i * 24} 122', '#b9773a', 5, opacity=.55) for i in range(-2, 3))
    body = path('M18 30H182L166 112Q163 130 144 130H56Q37 130 34 112Z', 'url(#cane)')
    save('map/basket', (0, 0, 200, 136), body + weave + line('M18 26H182', '#c98743', 30) + line('M18 22H182', '#f3c07e', 24),
         linear('cane', (0, '#eeb56e'), (1, '#d99650')))


if __name__ == '__main__':
    ring()
    face('playable', '#ff8fa6', '#fb4d74', '#d32d58')
    face('played', '#ffd460', '#ffa921', '#dd7d10')
    face('locked', '#efebfa', '#d6d0ee', '#b1a9d6')
    face('go', '#83e38c', '#2fb85a', '#1d9145')
    basket()
