#!/usr/bin/python3
"""Makes the library's books, assets/books/NAME.json and their readings, from books/NAME.txt.

A book's first line is "Title | picture on the cover | colour". Each passage follows after an empty line:

    Animals: animals/pig things/hat      the course in whose place it happens, and up to three figures
    Pig has a big hat.
"""
import json
from pathlib import Path

import voice

import numpy as np

import made
from sounds import RATE, write_ogg
from speech import ASSETS, PACE

PAUSE = 2.2   # seconds to look at a picture before the page turns


def picture(name):
    return f'pictures/{name}.svg'


def passage(block):
    scene, text = block.split('\n', 1)
    place, figures = scene.split(':')
    return {'text': text.strip(), 'place': picture(f'courses/{place}'), 'figures': [picture(name) for name in figures.split()]}


def make(source):
    head, *blocks = source.read_text().split('\n\n')
    title, cover, colour = head.split(' | ')
    passages = [passage(block) for block in blocks]
    reading = np.zeros(0)
    for each in passages:
        each['readFrom'] = round(len(reading) / RATE, 2)
        reading = np.concatenate([reading, np.zeros(RATE // 3), voice.spoken(each['text'], PACE), np.zeros(int(PAUSE * RATE))])

    name = f'books/{source.stem}'
    write_ogg(ASSETS / f'{name}.ogg', reading, quality=2)
    write_ogg(ASSETS / f'{name}-title.ogg', voice.spoken(title + '.', PACE), quality=2)
    book = {'title': title, 'spokenTitle': f'{name}-title.ogg', 'reading': f'{name}.ogg', 'cover': picture(cover),
            'color': colour, 'passages': passages}
    made.save(ASSETS / f'{name}.json', json.dumps({'BookSO': book}, indent=2))


if __name__ == '__main__':
    for file in sorted((Path(__file__).parent / 'books').glob('*.txt')):
        make(file)
