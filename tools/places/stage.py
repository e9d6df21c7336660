"""Turns what a place draws into the app's files: a map's landscape, a game's backdrop.

All that stands still is painted into one picture without clear parts, which costs the least to show.
What moves or answers a tap is an object in front of it.
"""
import math
import os
import sys

import made
from places.paint import shadow, write
from rigs import ASSETS, write as as_text

WIDTH, HEIGHT = 3600, 1080
PARTS = 'templates/landscapes/parts/'
SMALLEST_TARGET = 110
MARGIN = .04                  # the share of a picture that lies below its feet
STEPS = 8                     # points of the path from one stop to the next
ROOM = (85, 320, 75)          # that node and mascot need beside, above and below a stop
FILLS_PARENT = {'anchorMin': [0, 0], 'anchorMax': [1, 1], 'size': [0, 0]}


def save_template(name, template):
    made.save(f'{ASSETS}/templates/{name}.json', as_text(template))


def still(name, picture, place):
    return {'name': name, 'Box': place, 'Image': {'picture': picture, 'keepsShape': False, 'takesHits': False}}


def way_through(stops):
    """Points of a round line through the stops, level at each of them."""
    points = []
    for (x0, y0), (x1, y1) in zip(stops, stops[1:]):
        for step in range(STEPS):
            share = step / STEPS
            points.append((x0 + (x1 - x0) * share, y0 + (y1 - y0) * (1 - math.cos(share * math.pi)) / 2))
    return points + [stops[-1]]


class Landscape:
    """A map, 3600 x 1080, with y counted from the top. What is added later lies in front."""

    def __init__(self, course, stops):
        assert all(460 <= y <= 890 for _, y in stops), f'{course} needs its stops clear of the buttons'
        assert all(math.dist(a, b) >= 330 for a, b in zip(stops, stops[1:])), f'Two stops of {course} are too near'
        self.course, self.stops = course, stops
        self.painted = []
        self.taken = [(x - 110, y - 90, x + 110, y + 120) for x, y in stops]
        self.objects = []

    def way(self, start):
        """The line to paint the path along: it comes from `start`, beyond the edge."""
        points = way_through([start, *self.stops])
        self.keep_clear(*((x - 40, y - 66, x + 40, y + 100) for x, y in points))
        return points

    def paint(self, *shapes):
        self.painted += shapes

    def keep_clear(self, *areas):
        """Nothing is sown in these; each is (left, top, right, bottom)."""
        self.taken += areas

    def sow(self, draw):
        """Paints draw(is_free) at this depth, but only when all is known that it has to keep clear of."""
        self.painted.append(draw)

    def drawing(self, name, width, height, *shapes):
        """A picture of its own for something that moves, drawn around its middle."""
        write(f'landscapes/{self.course}/{name}', (-width / 2, -height / 2, width, height), ''.join(shapes))
        return f'landscapes/{self.course}/{name}'

    def ornament(self, picture, x, y, width, height, moves):
        """Something that only moves, in a state of animations/landscape.json; (x, y) is its middle."""
        self._add('Ornament', picture, x, y, (width, height), moves, {':Image.picture': f'pictures/{picture}.svg'})

    def lights(self, picture, size, places):
        """Each fades and grows bright again in a time of its own."""
        for x, y in places:
            made = self._add('Light', picture, x, y, (size, size), None, {':Image.picture': f'pictures/{picture}.svg'})
            del made['Animator']

    def inhabitant(self, picture, x, y, size, moves='sway', mirrored=False, has_shadow=True):
        """Stands on (x, y), and answers a tap with a hop and the name of its picture. `size` is a square's side, or a pair."""
        width, height = size if isinstance(size, tuple) else (size, size)
        self._check_room(picture, x, y, width, height)
        self.keep_clear((x - width * .6, y - height * .8, x + width * .6, y + 50))
        if has_shadow:
            self.paint(shadow(x, y - height * .02, width * .5))
        changes = {'figure:Image.picture': f'pictures/{picture}.svg', 'figure:Box.size': [width, height],
                   ':Spoken.speech': speech_of(os.path.basename(picture))}
        target = (max(width, SMALLEST_TARGET), max(height, SMALLEST_TARGET))
        made = self._add('Inhabitant', picture, x, y + height * MARGIN, target, moves, changes)
        if mirrored:
            made['scale'] = [-1, 1]

    def confine(self, left, top, width, height):
        """Shows what was added last only within that area, so that it can go into a tunnel or duck behind a log."""
        inside = self.objects.pop()
        origin = self._own(left, top + height / 2)
        inside['Box']['position'] = [own - base for own, base in zip(inside['Box']['position'], origin)]
        place = {'anchorMin': [0, 0.5], 'anchorMax': [0, 0.5], 'pivot': [0, 0.5], 'position': origin, 'size': [width, height]}
        self.objects.append({'name': inside['name'] + 'Place', 'Box': place, 'Mask': {}, 'children': [inside]})

    def save(self):
        shapes = ''.join(shape(self._is_free) if callable(shape) else shape for shape in self.painted)
        land = write(f'landscapes/{self.course}/land', (0, 0, WIDTH, HEIGHT), shapes)
        save_template(f'landscapes/{self.course}', {
            'name': 'Landscape', 'Box': {'pivot': [0, 0.5], 'size': [WIDTH, HEIGHT]},
            'MapPath': {'points': [self._own(*point) for point in way_through(self.stops)],
                        'stops': [i * STEPS for i in range(len(self.stops))]},
            'children': [still('land', land, FILLS_PARENT), *self.objects]})

    def _add(self, template, name, x, y, size, moves, changes):
        name = os.path.basename(name)
        twins = sum(other['name'].rstrip('0123456789') == name for other in self.objects)
        made = {'template': f'{PARTS}{template}.json', 'name': f'{name}{twins + 1 if twins else ""}',
                'Box': {'position': self._own(x, y), 'size': list(size)},
                'Animator': {'startState': moves, 'startAt': round(len(self.objects) * 1.3 % 4, 1)}, 'set': changes}
        self.objects.append(made)
        return made

    def _is_free(self, x, y):
        return not any(left < x < right and top < y < bottom for left, top, right, bottom in self.taken)

    def _check_room(self, picture, x, y, width, height):
        beside, above, below = ROOM
        for number, (stop_x, stop_y) in enumerate(self.stops, 1):
            is_clear = abs(x - stop_x) >= beside + width * .35 or y <= stop_y - above or y - height * .9 >= stop_y + below
            assert is_clear, f'{self.course}: {picture} stands in the way of stop {number}'

    @staticmethod
    def _own(x, y):
        """In the landscape's box, whose origin is the middle of its left edge."""
        return [round(x), round(HEIGHT / 2 - y)]


def speech_of(word):
    """The courses' words are spoken already; the others stand in tools/speech/landscapes.txt."""
    for folder in ('landscapes', 'words'):
        if os.path.exists(os.path.join(ASSETS, 'speech', folder, word + '.ogg')):
            return f'speech/{folder}/{word}.ogg'
    sys.exit(f'Nobody says "{word}": add it to tools/speech/landscapes.txt and run speech.py')


GROUND, SIDE = 400, (560, 900)


def save_backdrop(course, sky, ground, left, right):
    """Fills any shape: sky and ground hold nothing that minds being stretched, and the sides keep to their corners.

    All are drawn upwards from y = 0. `sky` is a fill, `ground` is 1920 x 400, and the sides are 560 x 900, with
    x = 0 at the screen's edge.
    """
    def layer(name, x, width, height, shapes):
        return write(f'backdrops/{course}/{name}', (x, -height, width, height), shapes)

    def corner(x):
        return {'anchorMin': [x, 0], 'anchorMax': [x, 0], 'pivot': [x, 0], 'size': list(SIDE)}

    sky_picture = write(f'backdrops/{course}/sky', (0, 0, 16, HEIGHT), f'<rect width="16" height="{HEIGHT}" fill="{sky}"/>', is_smooth=True)
    save_template(f'backdrops/{course}', {'name': 'Backdrop', 'Box': FILLS_PARENT, 'children': [
        still('sky', sky_picture, FILLS_PARENT),
        still('ground', layer('ground', 0, 1920, GROUND, ground),
              {'anchorMin': [0, 0], 'anchorMax': [1, 0], 'pivot': [0.5, 0], 'size': [0, GROUND]}),
        still('left', layer('left', 0, *SIDE, left), corner(0)),
        still('right', layer('right', -SIDE[0], *SIDE, right), corner(1))]})
