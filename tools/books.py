#!/usr/bin/python3
"""Makes the library's books, assets/books/NAME.json with their readings and pictures, from books/NAME.txt.

A book's first line is "Title | picture on the cover | colour". Each passage follows after an empty line:

    meadow                             its place, a picture of book_pictures.py, 700 x 620
      animals/pig 350 580 400          who stands at (350, 580), from the upper left, and is 400 high
      + things/hat 268 300 190 -10     belongs to the pig: it hops along, here turned to the left
      animals/cow 480 560 340 mirrored hover
    Pig has a big hat.

What comes later stands in front. A last word may name a movement of animations/landscape.json.
`books.py --pictures` leaves the readings as they are.
"""
import json
import re
import sys
from pathlib import Path

import made
from rigs import ASSETS, write

PAUSE = 2.2   # seconds to look at a picture before the page turns
FEET = .04    # the share of a picture that lies below its feet
FILLS_PARENT = {'anchorMin': [0, 0], 'anchorMax': [1, 1], 'size': [0, 0]}


def picture(name):
    return f'pictures/{name}.svg'


class Figure:
    def __init__(self, line):
        self.picture, x, y, size, *others = line.split()
        self.x, self.y, self.size = int(x), int(y), int(size)
        self.turn = next((int(word) for word in others if re.match(r'-?\d', word)), 0)
        self.is_mirrored = 'mirrored' in others
        self.moves = next((word for word in others if word.isalpha() and word != 'mirrored'), None)

    def image(self, leader):
        """As a part of the leader's figure, which turns as a whole."""
        drawn = {'name': Path(self.picture).name,
                 'Box': {'pivot': [0.5, FEET], 'position': [self.x - leader.x, leader.y - self.y], 'size': [self.size, self.size]}}
        if self.turn and self is not leader:
            drawn['rotation'] = -self.turn
        if self.is_mirrored:
            drawn['scale'] = [-1, 1]
        return drawn | {'Image': {'picture': picture(self.picture)}}

    def template(self, others):
        made = {'template': 'templates/library/Figure.json', 'name': Path(self.picture).name, 'Box': {'position': [self.x, -self.y]}}
        if self.turn:
            made['rotation'] = -self.turn
        if self.moves:
            made['Animator'] = {'startState': self.moves}
        return made | {'set': {'body.children': [figure.image(self) for figure in (self, *others)]}}


class Passage:
    def __init__(self, block):
        self.place, *lines = block.strip().split('\n')
        self.figures = []     # each with those that belong to it
        while lines[0].startswith('  '):
            line = lines.pop(0).strip()
            if line.startswith('+'):
                self.figures[-1].append(Figure(line[1:]))
            else:
                self.figures.append([Figure(line)])
        self.text = ' '.join(lines)

    def scene(self, number):
        return {'name': f'picture{number}', 'active': False, 'Box': FILLS_PARENT,
                'Image': {'picture': picture(f'books/{self.place}'), 'takesHits': False},
                'children': [leader.template(others) for leader, *others in self.figures]}


def read_aloud(name, title, passages):
    """Records it, and returns when each passage begins."""
    import numpy as np
    import voice
    from sounds import RATE, write_ogg
    from speech import PACE

    reading, starts = np.zeros(0), []
    for passage in passages:
        starts.append(round(len(reading) / RATE, 2))
        reading = np.concatenate([reading, np.zeros(RATE // 3), voice.spoken(passage.text, PACE), np.zeros(int(PAUSE * RATE))])
    write_ogg(f'{ASSETS}/{name}.ogg', reading, quality=2)
    write_ogg(f'{ASSETS}/{name}-title.ogg', voice.spoken(title + '.', PACE), quality=2)
    return starts


def make(source, is_read):
    head, *blocks = source.read_text().split('\n\n')
    title, cover, colour = head.split(' | ')
    passages = [Passage(block) for block in blocks]
    name = f'books/{source.stem}'
    starts = read_aloud(name, title, passages) if is_read else [
        passage['readFrom'] for passage in made.load(f'{ASSETS}/{name}.json')['BookSO']['passages']]

    made.save(f'{ASSETS}/templates/{name}.json',
              write({'name': 'Pictures', 'Box': FILLS_PARENT, 'children': [passage.scene(i + 1) for i, passage in enumerate(passages)]}))
    book = {'title': title, 'spokenTitle': f'{name}-title.ogg', 'reading': f'{name}.ogg', 'cover': picture(cover), 'color': colour,
            'pictures': f'templates/{name}.json',
            'passages': [{'text': passage.text, 'readFrom': start} for passage, start in zip(passages, starts, strict=True)]}
    made.save(f'{ASSETS}/{name}.json', json.dumps({'BookSO': book}, indent=2))


if __name__ == '__main__':
    for file in sorted((Path(__file__).parent / 'books').glob('*.txt')):
        make(file, '--pictures' not in sys.argv)
