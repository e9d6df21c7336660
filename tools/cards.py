#!/usr/bin/python3
"""Draws assets/pictures/cards/: the backs of cards, the rhythms and melodies of the memory games, and the notes of the
two theory games. Plays assets/sounds/pairs/, one sound for each pair of the sound memory.

Clef and rest are the engraver's own glyphs, taken from a page that songs.py has made.
"""
import os
import re

import numpy as np

import midi
import sounds
import tune
from places.paint import at, box, disc, each, fade, star, write
from rigs import ASSETS
from svg import ellipse, line, path

INK, SPACE = '#2b2150', 30   # from one line of a staff to the next
RHYTHMS = ('q q q', 'ee q', 'h q', 'w', 'q r q', 'ee ee', 'h h', 'r ee')
MELODIES = ((2, 4, 6), (8, 6, 4), (4, 4, 4), (2, 8, 2), (8, 3, 8), (2, 2, 9), (9, 9, 3), (6, 2, 2))   # in steps above middle C
# General MIDI programme and notes; they differ in sound, height and shape.
PAIRS = ((56, (67, 72, 76)), (58, (41, 36)), (9, (96, 91, 96, 91)), (24, (52, 55, 59, 64, 59)), (73, (84,)), (116, (55, 55, 55)))


def glyph(code, x, y):
    with open(os.path.join(ASSETS, 'tunes', 'first-rhythm.mid.svg.txt' if code == 'E4E5' else 'scale.mid.svg.txt'), encoding='utf-8') as page:
        outline = re.search(rf'id="{code}[^>]*>\s*<path[^>]*\bd="([^"]+)"', page.read())[1]
    return f'<g transform="translate({x} {y})scale({SPACE / 250} {-SPACE / 250})">{path(outline, INK)}</g>'


def head(x, y, kind):
    if kind == 'w':
        return ellipse(x, y, 25, 15.5, INK) + at(x, y, ellipse(0, 0, 13, 9, '#fff'), turn=55)
    return at(x, y, ellipse(0, 0, 19, 13.5, INK), ellipse(0, 0, 15, 6, '#fff') if kind == 'h' else '', turn=-22)


def note(x, y, kind, is_down=False):
    stem = box(x - 18.5, y + 3, 4.5, 98, INK) if is_down else box(x + 14, y - 101, 4.5, 98, INK)
    return head(x, y, kind) + ('' if kind == 'w' else stem)


def staff(width):
    return each(range(-2, 3), lambda i: line(f'M{-width / 2} {i * SPACE}h{width}', '#8b83a8', 2.5))


def height_of(step):
    return (6 - step) * SPACE / 2


def rhythm(text):
    shapes, x = '', 0
    for sign in text.split():
        if sign == 'ee':
            shapes += note(x, 40, 'q') + note(x + 52, 40, 'q') + box(x + 14, -62, 56.5, 15, INK)
            x += 52
        else:
            shapes += glyph('E4E5', x - 14, 0) if sign == 'r' else note(x, 0 if text == 'w' else 40, sign)
        x += 72
    return at(-(x - 72) / 2, 0, shapes)


def melody(steps):
    """A ribbon behind the notes shows their way to those who don't read yet."""
    places = [(70 * (i - 1), height_of(step)) for i, step in enumerate(steps)]
    return (line('M' + 'L'.join(f'{x} {y}' for x, y in places), '#ffd557aa', 26) + staff(220)
            + ''.join(note(x, y, 'q', is_down=y <= 0) for x, y in places))


def back():
    dots = each(((-84, -84), (84, -84), (-84, 84), (84, 84)), lambda x, y: star(x, y, 15, '#ffd557'))
    return (box(-120, -120, 240, 240, fade('#9b86f2', '#6a52d0'), 22) + disc(0, 0, 78, '#ffffff30') + dots
            + at(-22, 30, note(0, 0, 'q'), note(62, 0, 'q'), box(14, -104, 66.5, 22, INK), size=.72).replace(INK, '#ffffff'))


def play_pair(number, programme, notes):
    length = 96 // len(notes)
    events = [(0, bytes((0xc0, programme)))]
    for start, pitch in enumerate(notes):
        events += [(start * length, bytes((0x90, pitch, 100))), ((start + 1) * length, bytes((0x80, pitch, 0)))]
    played = tune.render(midi.file([events], 96 + 48, quarter=64)).mean(axis=0)[:sounds.RATE]
    played *= np.minimum(1, np.linspace(8, 0, len(played)))
    sounds.write(f'pairs/pair{number}', played * .5 / np.max(np.abs(played)))


if __name__ == '__main__':
    square = (-120, -120, 240, 240)
    write('cards/back', square, back())
    for number, (beats, steps) in enumerate(zip(RHYTHMS, MELODIES), 1):
        write(f'cards/rhythm{number}', square, rhythm(beats))
        write(f'cards/melody{number}', square, melody(steps))
    write('cards/staff', (-240, -130, 480, 260), staff(460) + glyph('E050', -210, SPACE))
    write('cards/whole', (-40, -40, 80, 80), head(0, 0, 'w'))
    write('cards/whole-ledger', (-40, -40, 80, 80), line('M-36 0H36', INK, 3) + head(0, 0, 'w'))
    for name, colours in (('answer', ('#ffffff', '#f1ebff')), ('answer-right', ('#a8f0b0', '#5bd46f')), ('answer-wrong', ('#ffc2c8', '#ff8792'))):
        write(f'cards/{name}', square, box(*square, fade(*colours), 52))
    for name, kind, beats in (('quarter', 'q', 1), ('half', 'h', 2), ('whole', 'w', 4)):
        dots = each(range(beats), lambda i: disc(28 * i - 14 * (beats - 1), 76, 11, '#fb4d74'))
        write(f'cards/{name}-beats', (-60, -90, 120, 190), note(0, 24, kind) + dots)
    os.makedirs(os.path.join(ASSETS, 'sounds', 'pairs'), exist_ok=True)
    for number, pair in enumerate(PAIRS, 1):
        play_pair(number, *pair)
